#include "local_world/store.h"

#include <gtest/gtest.h>

namespace local_world {
namespace {

constexpr std::int64_t day = 24 * 3'600'000, year = 365 * day;

TEST(StoreTest, OnlyGuestsAreForgottenAndOnlyAfterMonthsHoweverTheClockLeaps) {
    std::int64_t now = 57 * year;
    Store store = std::move(*Store::open(":memory:", now));
    const auto create = [&](std::string name) {
        const std::int64_t account = *store.create_guest({.name = name}, {{name, "tamrik"}}, now);
        EXPECT_TRUE(store.put_session(name, {account, now + 14 * day}));
        return account;
    };
    const std::int64_t gone = create("gone"), playing = create("playing"), registered = create("registered"),
                       signed_out = create("signed out");
    EXPECT_TRUE(store.set_login(registered, "fern@example.org", ""));
    EXPECT_TRUE(store.end_session("signed out"));
    EXPECT_EQ((*store.session("signed out"))->expires_at, 0);

    const auto live = [&](std::int64_t days) {
        for (; days > 0; --days) {
            now += day;
            for (int steps = 0; steps < 10; ++steps) EXPECT_TRUE(store.forget_unused(now));
            EXPECT_TRUE(store.put_session("playing", {playing, now + 14 * day}));
        }
    };
    now += 3 * year;
    live(30);
    now -= 5 * year;
    live(Store::remembered_days - 31);
    for (const std::int64_t account : {gone, playing, registered, signed_out}) EXPECT_TRUE(store.account(account));
    live(1);
    EXPECT_FALSE(store.account(gone));
    EXPECT_FALSE(store.account(signed_out));
    EXPECT_TRUE(store.account(playing));
    EXPECT_TRUE(store.account(registered));
    EXPECT_FALSE(*store.session("registered"));
    EXPECT_TRUE(store.items(gone)->empty());
}

}  // namespace
}  // namespace local_world
