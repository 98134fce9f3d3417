#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "tests/support/scripted_wallet.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr const char* session = R"("Set-Cookie: __Host-mirevane_session=abc; Secure; HttpOnly; Max-Age=600")";

struct WalletTest : testing::Test {
    engine::ManualClock clock;
    engine::Scheduler scheduler{clock};
    ScriptedWallet plugin;
    WalletSignIn wallet{scheduler, &plugin, "https://game.test"};
    std::vector<std::string> texts;
    engine::Connection heard = wallet.status_changed.connect([this](const auto& text) { texts.push_back(text); });
    engine::Tasks tasks;

    std::shared_ptr<WalletSignIn::Outcome> login(WalletSignIn& with, std::string cookie = "") {
        auto outcome = std::make_shared<WalletSignIn::Outcome>();
        tasks.start(
            [](WalletSignIn& to, std::string sent, std::shared_ptr<WalletSignIn::Outcome> out) -> engine::Task<> {
                *out = co_await to.login(std::move(sent));
            }(with, std::move(cookie), outcome));
        return outcome;
    }
};

TEST_F(WalletTest, FollowsTheWalletToTheSession) {
    const auto outcome = login(wallet);
    EXPECT_EQ(login(wallet)->status, "busy");
    plugin.stage = R"({"status":"a new stage"})";
    scheduler.run();
    plugin.ready = true;
    plugin.result = std::string(R"({"ok":true,"status":"signed-in","headers":["Date: today",)") + session + "]}";
    scheduler.run();
    EXPECT_TRUE(outcome->ok);
    EXPECT_EQ(outcome->headers.size(), 1u);
    EXPECT_FALSE(wallet.busy());
    EXPECT_THAT(plugin.cancelled, IsEmpty());
    EXPECT_THAT(texts, ElementsAre("Choose your Solana wallet", "Approve the connection in your wallet",
                                   "Wallet sign-in is unavailable. Try again.", "Wallet sign-in complete"));
}

TEST_F(WalletTest, RefusesWhateverIsNotExactlyOneSession) {
    const std::string head = R"({"ok":true,"status":"signed-in","headers":[)";
    const struct {
        std::string result;
        const char* status;
    } cases[] = {
        {"nonsense", "unavailable"},
        {R"({"ok":false,"status":"no-wallet"})", "no-wallet"},
        {R"({"ok":false,"status":"surprise"})", "unavailable"},
        {R"({"ok":true,"status":"authorizing","headers":[]})", "invalid-session"},
        {R"({"ok":true,"status":"signed-in"})", "invalid-session"},
        {head + "]}", "invalid-session"},
        {head + session + "," + session + "]}", "invalid-session"},
        {head + session + ",5]}", "invalid-session"},
        {head + R"("Set-Cookie: __Host-mirevane_session=abc; Secure; HttpOnly"]})", "invalid-session"},
        {head + R"("Set-Cookie: __Host-mirevane_session=abc; Secure"]})", "invalid-session"},
    };
    plugin.ready = true;
    for (const auto& row : cases) {
        plugin.result = row.result;
        const auto outcome = login(wallet);
        EXPECT_FALSE(outcome->ok) << row.result;
        EXPECT_EQ(outcome->status, row.status) << row.result;
        EXPECT_THAT(outcome->headers, IsEmpty()) << row.result;
    }
    EXPECT_EQ(login(wallet, "theme=dark")->status, "invalid-session");
    plugin.id = 0;
    EXPECT_EQ(login(wallet)->status, "busy");
}

TEST_F(WalletTest, EndsWhenItTakesTooLongOrIsGivenUp) {
    auto outcome = login(wallet);
    clock.advance(300);
    scheduler.run();
    EXPECT_EQ(outcome->status, "timeout");
    EXPECT_THAT(plugin.cancelled, ElementsAre(7));

    plugin.cancelled.clear();
    outcome = login(wallet);
    wallet.cancel();
    EXPECT_EQ(wallet.description(), "Wallet sign-in cancelled");
    scheduler.run();
    EXPECT_EQ(outcome->status, "cancelled");
    EXPECT_THAT(plugin.cancelled, ElementsAre(7, 7));

    outcome = login(wallet);
    wallet.dispose();
    scheduler.run();
    EXPECT_EQ(outcome->status, "cancelled");
    EXPECT_EQ(login(wallet)->status, "closed");
}

TEST_F(WalletTest, IsUnavailableWithoutThePlugin) {
    WalletSignIn none(scheduler, nullptr, "https://game.test");
    int changes = 0;
    const auto counted = none.status_changed.connect([&](const auto&) { ++changes; });
    EXPECT_EQ(login(none)->status, "unavailable");
    EXPECT_EQ(login(none)->status, "unavailable");
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(none.metadata()["available"], false);
}

}  // namespace
}  // namespace game
