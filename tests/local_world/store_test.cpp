/*
 * Checks which accounts a Store forgets and when, and that its database file can stand alone. The
 * first two tests keep the store in memory and pass the time in by hand, so months go by at once.
 * They create guests, let days pass with the clean-up calls a running world would make, and then
 * look at who is left. The last test works with real files and copies them at chosen moments to
 * imitate a killed process.
 */
#include "local_world/store.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace local_world {
namespace {

// Times are in milliseconds, so a day is 86400000.
constexpr std::int64_t day = 24 * 3'600'000, year = 365 * day;

TEST(StoreTest, OnlyGuestsAreForgottenAndOnlyAfterMonthsHoweverTheClockLeaps) {
    std::int64_t now = 57 * year;
    Store store = std::move(*Store::open(":memory:", now));
    const auto create = [&](std::string name) {
        const std::int64_t account = *store.create_guest({.name = name}, {{name, "tamrik"}}, now);
        EXPECT_TRUE(store.put_session(name, {account, now + 14 * day}));
        return account;
    };
    // One for each fate: never seen again, back every day, given a login, and signed out. Signing
    // out keeps the session's row but sets its end to 0.
    const std::int64_t gone = create("gone"), playing = create("playing"), registered = create("registered"),
                       signed_out = create("signed out");
    EXPECT_TRUE(store.set_login(registered, "fern@example.org", ""));
    EXPECT_TRUE(store.end_session("signed out"));
    EXPECT_EQ((*store.session("signed out"))->expires_at, 0);

    // Lets days pass one by one. The ten calls within each day must count as one day together, or
    // guests would be forgotten ten times too soon. Only "playing" renews its session.
    const auto live = [&](std::int64_t days) {
        for (; days > 0; --days) {
            now += day;
            for (int steps = 0; steps < 10; ++steps) EXPECT_TRUE(store.forget_unused(now));
            EXPECT_TRUE(store.put_session("playing", {playing, now + 14 * day}));
        }
    };
    // The leap of three years comes with the first of the 30 days and must count as a single day.
    // The leap back must not undo days already counted.
    now += 3 * year;
    live(30);
    now -= 5 * year;
    // 30 and remembered_days - 31 make one day less than the limit, so all four are still there.
    // The one day after that reaches it.
    live(Store::remembered_days - 31);
    for (const std::int64_t account : {gone, playing, registered, signed_out}) EXPECT_TRUE(store.account(account));
    live(1);
    EXPECT_FALSE(store.account(gone));
    EXPECT_FALSE(store.account(signed_out));
    EXPECT_TRUE(store.account(playing));
    EXPECT_TRUE(store.account(registered));
    // The registered account stays, but its session, never renewed, is gone.
    EXPECT_FALSE(*store.session("registered"));
    EXPECT_TRUE(store.items(gone)->empty());
}

TEST(StoreTest, GuestsWhoNeverCameInAreForgottenAfterADay) {
    std::int64_t now = 57 * year;
    Store store = std::move(*Store::open(":memory:", now));
    const auto create = [&](const std::string& name) {
        const std::int64_t account = *store.create_guest({.name = name}, {{name, "tamrik"}}, now);
        EXPECT_TRUE(store.put_session(name, {account, now + 14 * day}));
        return account;
    };
    std::vector<std::int64_t> strangers;
    for (int i = 0; i < 1000; ++i) strangers.push_back(create(fmt::format("stranger {}", i)));
    // Three ways not to count as a stranger: a saved condition, a login, and a session renewed on
    // a later day.
    const std::int64_t played = create("played"), registered = create("registered"), asks_again = create("asks again");
    EXPECT_TRUE(store.save_conditions({{played, 500, 100, 0, 0}}));
    EXPECT_TRUE(store.set_login(registered, "fern@example.org", ""));
    const auto live_a_day = [&] {
        now += day;
        EXPECT_TRUE(store.forget_unused(now));
        EXPECT_TRUE(store.put_session("asks again", {asks_again, now + 14 * day}));
        // Clearing is spread over many calls. For 1000 strangers to be gone after 110 of them, a
        // call has to manage about ten.
        for (int beats = 0; beats < 110; ++beats) EXPECT_TRUE(store.forget_passers_by());
    };
    live_a_day();
    EXPECT_TRUE(store.account(strangers.front())) << "perhaps midnight has just passed";
    live_a_day();
    for (const std::int64_t stranger : strangers) EXPECT_FALSE(store.account(stranger));
    for (const std::int64_t kept : {played, registered, asks_again}) EXPECT_TRUE(store.account(kept));
}

TEST(StoreTest, TheFileIsWholeByItselfAfterTheWorldAndAgainAfterOneThatWasKilled) {
    // mkdtemp writes the folder's real name over the six X's, so the string has to be changeable.
    std::string name = std::filesystem::temp_directory_path() / "store-XXXXXX";
    const std::filesystem::path folder = mkdtemp(name.data());
    const auto copy = [&](const char* from, const char* to) {
        std::filesystem::copy_file(folder / from, folder / to, std::filesystem::copy_options::overwrite_existing);
    };
    // Copies the main file without its -wal file and opens the copy, so it finds only what the
    // main file holds by itself.
    const auto has_character = [&](const char* file) {
        copy(file, "alone");
        auto store = Store::open(folder / "alone", 0);
        return store && store->find_characters("fern", 0, "", 1)->size() == 1;
    };
    {
        Store running = std::move(*Store::open(folder / "world", 0));
        EXPECT_TRUE(running.create_guest({.name = "fern"}, {}, 0));
        // Copied while the store is still open, the pair is what a killed process would leave:
        // fern is so far only in the write-ahead log.
        copy("world", "killed");
        copy("world-wal", "killed-wal");
        EXPECT_FALSE(has_character("killed"));
    }
    EXPECT_TRUE(has_character("world"));
    // Opening must bring the log into the main file. This store stays open during the check, so
    // closing it can't be what did it.
    const Store next = std::move(*Store::open(folder / "killed", 0));
    EXPECT_TRUE(has_character("killed"));
    std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace local_world
