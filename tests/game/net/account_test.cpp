#include "tests/support/scripted_world.h"

namespace game {
namespace {

using engine::Json;
using engine::Task;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

constexpr const char* good_cookie =
    "Set-Cookie: __Host-mirevane_session=new; Path=/; Secure; HttpOnly; SameSite=Strict; Max-Age=600";

// A device's store that answers when the test lets it.
struct ScriptedStore final : SecureSessionPlugin {
    std::vector<std::string> asked;
    std::string answer = R"({"ok":false,"status":"empty"})";
    bool ready = true;

    int begin(std::string what) {
        asked.push_back(std::move(what));
        return static_cast<int>(asked.size());
    }
    int session_restore() override { return begin("restore"); }
    int session_save(const std::string& cookie, std::int64_t) override { return begin("save " + cookie.substr(24)); }
    int session_clear() override { return begin("clear"); }
    bool session_operation_ready(int) override { return ready; }
    std::string session_take_result(int) override { return answer; }
    void session_discard_result(int) override { asked.push_back("discard"); }
};

struct AccountTest : ScriptedWorld {
    ScriptedStore store;
    engine::Tasks tasks;
    std::vector<std::string> profiles;
    engine::Connection profile_heard;

    void make_with_store() {
        make({.secure_session = &store});
        profile_heard = connection->account_changed.connect([this](const SessionProfile& profile) {
            profiles.push_back(profile.role + (profile.registered.value_or(false) ? " registered" : ""));
        });
    }
    AccountTest() { make_with_store(); }

    // The answer arrives with some later frame.
    std::shared_ptr<std::optional<ApiResult>> ask(std::string path, Json body = nullptr, int token = 0) {
        auto answer = std::make_shared<std::optional<ApiResult>>();
        tasks.start([](WorldConnection& to, std::string at, Json what, int flow,
                       std::shared_ptr<std::optional<ApiResult>> out) -> Task<> {
            *out = co_await to.api(std::move(at), std::move(what), "POST", flow);
        }(*connection, std::move(path), std::move(body), token, answer));
        return answer;
    }
    ApiResult answered(std::string path, Json body = nullptr, int token = 0) {
        const auto answer = ask(std::move(path), std::move(body), token);
        frame(0.02, 5);
        EXPECT_TRUE(*answer);
        return answer->value_or(ApiResult::failure("no answer"));
    }
    std::string sent_cookie() {
        for (const auto& [name, value] : http.calls.back().request.headers)
            if (name == "Cookie") return value.substr(value.find('=') + 1);
        return "";
    }
    void sign_in_as(const char* value) {
        replies["/api/sign-in"] =
            ok("{}", {std::string("set-cookie: __Host-mirevane_session=") + value + "; Secure; HttpOnly; Max-Age=600"});
        EXPECT_TRUE(answered("/api/sign-in"));
        store.asked.clear();
    }
};

TEST(SessionCookieTest, OnlyALineThatKeepsTheRulesCarriesTheSession) {
    using Kind = SessionCookieLine::Kind;
    const std::string pair = "__Host-mirevane_session=abc", safe = "; Secure; HttpOnly";
    const std::string longest(4096, 'x');
    const struct {
        std::string header;
        Kind kind;
        std::int64_t expires_at;
    } cases[] = {
        {"SET-COOKIE:  " + pair + "; path=/ ;secure; HTTPONLY; SameSite=STRICT; Max-Age=60; Expires=never",
         Kind::cookie, 1060},
        {"Set-Cookie: " + pair + safe, Kind::cookie, 0},
        {"Set-Cookie: " + pair + safe + "; Max-Age=2592000", Kind::cookie, 2593000},
        {"Set-Cookie: " + pair + safe + "; Max-Age=2592001", Kind::invalid, 0},
        {"Set-Cookie: " + pair + safe + "; Max-Age=soon", Kind::invalid, 0},
        {"Set-Cookie: " + pair + safe + "; Max-Age=+5", Kind::cookie, 1005},
        {"Set-Cookie: " + pair + safe + "; Max-Age=+-5", Kind::invalid, 0},
        {"Set-Cookie: " + pair + safe + ";", Kind::cookie, 0},
        {"Set-Cookie: " + pair + safe + ";;", Kind::invalid, 0},
        {"Set-Cookie: " + pair + safe + "; Max-Age=0", Kind::clear, 0},
        {"Set-Cookie: __Host-mirevane_session=" + safe + "; Max-Age=-1", Kind::clear, 0},
        {"Set-Cookie: __Host-mirevane_session=" + safe, Kind::invalid, 0},
        {"Set-Cookie: " + pair + safe + "; Domain=game.test", Kind::invalid, 0},
        {"Set-Cookie: " + pair + safe + "; SameSite=Lax", Kind::invalid, 0},
        {"Set-Cookie: " + pair + safe + "; Path=/api", Kind::invalid, 0},
        {"Set-Cookie: " + pair + safe + "; SECURE", Kind::invalid, 0},
        {"Set-Cookie: " + pair + "; Secure", Kind::invalid, 0},
        {"Set-Cookie: " + pair + "; HttpOnly", Kind::invalid, 0},
        {"Set-Cookie: " + pair + "=d" + safe, Kind::invalid, 0},
        {"Set-Cookie: __Host-mirevane_session=" + longest + safe, Kind::cookie, 0},
        {"Set-Cookie: __Host-mirevane_session=" + longest + "x" + safe, Kind::invalid, 0},
        {"Set-Cookie: other=abc" + safe, Kind::other, 0},
        {"Cookie: " + pair + safe, Kind::other, 0},
    };
    for (const auto& row : cases) {
        const SessionCookieLine line = SessionCookieLine::parse(row.header, 1000);
        EXPECT_EQ(static_cast<int>(line.kind), static_cast<int>(row.kind)) << row.header.substr(0, 100);
        EXPECT_EQ(line.expires_at, row.expires_at) << row.header.substr(0, 100);
    }
}

TEST_F(AccountTest, RequestsCarryTheSessionAndTakeOnlySoundReplies) {
    sign_in_as("abc");
    Json body = {{"b", 0.1}, {"a", 1}};
    replies["/api/inventory"] = ok("[1]");
    EXPECT_EQ(answered("/api/inventory", body).data, Json({{"value", {1}}}));
    EXPECT_EQ(http.calls.back().request.body, R"({"a":1,"b":0.1})");
    EXPECT_EQ(sent_cookie(), "abc");

    const struct {
        engine::HttpReply reply;
        const char* error;
        int status;
    } cases[] = {
        {{}, "Connection unavailable", 0},
        {{.outcome = engine::HttpReply::Outcome::refused}, "Unable to start request", 0},
        {refused(500, "<html>"), "Service unavailable", 500},
        {refused(409, R"({"error":"Taken"})"), "Taken", 409},
        {ok(R"({"_error":"Odd"})"), "Odd", 0},
        {ok(std::string(2 << 20, '[')), "Connection unavailable", 0},
    };
    for (const auto& row : cases) {
        replies["/api/inventory"] = row.reply;
        const ApiResult result = answered("/api/inventory");
        EXPECT_EQ(result.error, row.error);
        EXPECT_EQ(result.status, row.status) << row.error;
    }
    const std::size_t sent = http.calls.size();
    EXPECT_EQ(answered("/else").error, "Invalid service path");
    EXPECT_EQ(answered("/api/a\r\nCookie: b").error, "Invalid service path");
    EXPECT_EQ(http.calls.size(), sent);
    for (const char* lease : {R"({"serverTime":5,"expiresAt":5})", R"({"serverTime":"4","expiresAt":5})"}) {
        replies["/api/session/renew"] = ok(lease, {good_cookie});
        EXPECT_EQ(answered("/api/session/renew").error, "Invalid session lease");
    }
    EXPECT_THAT(connection->cookie(), testing::EndsWith("=abc"));
}

TEST_F(AccountTest, ALostSessionIsForgottenEverywhere) {
    sign_in_as("abc");
    EXPECT_TRUE(answered("/api/session"));
    replies["/api/account"] = refused(401);
    EXPECT_EQ(answered("/api/account").status, 401);
    EXPECT_EQ(connection->cookie(), "");
    EXPECT_THAT(store.asked, ElementsAre("clear"));
    EXPECT_THAT(profiles, ElementsAre("player registered", ""));
}

TEST_F(AccountTest, SigningOutForgetsBeforeItAsks) {
    sign_in_as("abc");
    replies.erase("/api/sign-out");
    const std::uint64_t epoch = connection->session_epoch().value();
    const auto pending = ask("/api/inventory");
    const auto answer = ask("/api/sign-out", Json::object());
    frame(0.02, 3);
    EXPECT_EQ(sent_cookie(), "abc") << "the service must know whom to sign out";
    EXPECT_EQ(connection->cookie(), "");
    EXPECT_THAT(store.asked, ElementsAre("clear"));
    EXPECT_EQ(connection->session_epoch().value(), epoch + 1);
    http.calls.back().reply.resolve(ok("{}", {good_cookie}));
    http.calls[http.calls.size() - 2].reply.resolve(ok("{}", {good_cookie}));
    frame(0.02, 3);
    EXPECT_TRUE((*answer)->error.empty());
    EXPECT_EQ((*pending)->error, "Request cancelled");
    EXPECT_EQ(connection->cookie(), "");
}

TEST_F(AccountTest, SignOutLeavesTheWorldAndKeepsEverybodyElseWaiting) {
    enter();
    replies.erase("/api/sign-out");
    std::vector<std::string> outcomes;
    const auto leave = [&] {
        tasks.start([](WorldConnection& from, std::vector<std::string>& out) -> Task<> {
            const ApiResult result = co_await from.sign_out();
            out.push_back(result ? engine::write_json(result.data) : result.error);
        }(*connection, outcomes));
    };
    leave();
    leave();
    EXPECT_EQ(answered("/api/inventory").error, "Request cancelled");
    http.calls.back().reply.resolve(refused(401));
    frame();
    EXPECT_THAT(outcomes, ElementsAre("Signing out…", R"({"ok":true,"alreadySignedOut":true})"));
    EXPECT_FALSE(connection->active());
    EXPECT_THAT(log, Contains("Signing out…"));

    replies["/api/session"] = ok(R"({"id":"g","role":"guest","registered":false})");
    EXPECT_TRUE(answered("/api/session")) << "a guest after a sign-out is no lost session";
}

TEST_F(AccountTest, AGuestInPlaceOfARegisteredPlayerIsALostSession) {
    EXPECT_TRUE(answered("/api/session"));
    replies["/api/session"] = ok(R"({"id":"g","role":"guest","registered":false})");
    const ApiResult result = answered("/api/session");
    EXPECT_EQ(result.error, "Session expired · sign in again");
    EXPECT_EQ(result.status, 401);
}

TEST_F(AccountTest, TheStoredSignInIsAskedForOnce) {
    store.answer =
        fmt::format(R"({{"ok":true,"status":"stored","cookie":"__Host-mirevane_session=old","expiresAt":{}}})",
                    clock.unix_msec() / 1000 + 60);
    store.ready = false;
    const auto first = ask("/api/session"), second = ask("/api/account");
    frame(0.02, 3);
    EXPECT_THAT(http.calls, IsEmpty());
    store.ready = true;
    frame(0.02, 4);
    ASSERT_EQ(http.calls.size(), 2u);
    EXPECT_THAT(store.asked, ElementsAre("restore"));
    EXPECT_EQ(sent_cookie(), "old");
    EXPECT_EQ(connection->session_storage_description(),
              "Sign-in is encrypted on this device until it expires or you sign out.");
    clock.advance(61);
    EXPECT_TRUE(answered("/api/session"));
    EXPECT_EQ(sent_cookie(), "") << "it has expired";

    make_with_store();
    store.asked.clear();
    store.ready = false;
    ask("/api/session");
    frame(10.1, 2);
    EXPECT_THAT(store.asked, ElementsAre("restore", "discard"));
    EXPECT_EQ(connection->session_storage_metadata()["status"], "unavailable");
}

TEST_F(AccountTest, RegistrationSignsInWithinItsAttemptOnly) {
    sign_in_as("guest");
    const char* account = R"({"ok":true,"account":{"registered":true}})";
    const struct {
        const char *path, *body;
        std::vector<std::string> headers;
        const char* error;
        const char* cookie;
    } cases[] = {
        {"/api/register/email/start", R"({"nonce":"n"})", {good_cookie}, "", "guest"},
        {"/api/email/entry", R"({"stage":"verify_email","nonce":"n"})", {good_cookie}, "", "guest"},
        {"/api/register/email/finish", R"({"ok":false})", {good_cookie}, "Invalid registration response", "guest"},
        {"/api/register/email/finish", "<html>", {good_cookie}, "Registration service unavailable", "guest"},
        {"/api/register/email/finish", account, {}, "Invalid sign-in session", "guest"},
        {"/api/register/email/finish", account, {good_cookie, good_cookie}, "Invalid sign-in session", "guest"},
        {"/api/register/email/finish", account, {"Set-Cookie: theme=dark", good_cookie}, "", "new"},
    };
    for (const auto& row : cases) {
        replies[row.path] = ok(row.body, row.headers);
        const int flow = connection->begin_auth_flow();
        EXPECT_EQ(answered(row.path, Json::object(), flow).error, row.error) << row.path << row.body;
        EXPECT_THAT(connection->cookie(), testing::EndsWith(std::string("=") + row.cookie)) << row.path << row.body;
    }
    EXPECT_EQ(connection->session_profile(), (SessionProfile{"guest", true, "browser"}));
    EXPECT_THAT(profiles, ElementsAre("guest registered"));

    const std::size_t sent = http.calls.size();
    EXPECT_EQ(answered("/api/email/entry").error, "Request cancelled") << "outside any attempt";
    EXPECT_EQ(answered("/api/session", nullptr, connection->begin_auth_flow()).error, "Request cancelled");
    EXPECT_EQ(http.calls.size(), sent);
}

TEST_F(AccountTest, ASignInGivenUpWhileItIsStoredLeavesNothing) {
    sign_in_as("old");
    replies["/api/sign-in"] = ok("{}", {good_cookie});
    const std::uint64_t epoch = connection->session_epoch().value();
    const int first = connection->begin_auth_flow();
    store.ready = false;
    const auto given_up = ask("/api/sign-in", Json::object(), first);
    frame(0.02, 3);
    EXPECT_THAT(store.asked, ElementsAre("save new"));
    const auto second = ask("/api/sign-in", Json::object(), connection->begin_auth_flow());
    frame(0.02, 3);
    ASSERT_TRUE(*second);
    EXPECT_EQ((*second)->error, "Previous sign-in is closing. Try again shortly.");
    store.ready = true;
    frame(0.02, 5);
    ASSERT_TRUE(*given_up);
    EXPECT_EQ((*given_up)->error, "Request cancelled");
    EXPECT_THAT(store.asked, ElementsAre("save new", "save old"));
    EXPECT_THAT(connection->cookie(), testing::EndsWith("=old"));
    EXPECT_EQ(connection->session_epoch().value(), epoch);
    EXPECT_TRUE(answered("/api/sign-in", Json::object(), connection->begin_auth_flow()));
    EXPECT_THAT(connection->cookie(), testing::EndsWith("=new"));
}

TEST(AccountProjectionTest, KeepsWhatAReplyLeavesOutForTheSamePersonOnly) {
    AccountProjection projection;
    const struct {
        const char *profile, *path;
        std::uint64_t epoch;
        bool taken;
        SessionProfile expected;
    } steps[] = {
        {R"({"id":"a","role":"player","registered":true,"saveMode":"account"})",
         "/api/session",
         1,
         true,
         {"player", true, "account", "a"}},
        {R"({"role":"game_master"})", "/api/account", 1, true, {"game_master", true, "account", "a"}},
        {R"({"role":""})", "/api/account", 1, false, {"game_master", true, "account", "a"}},
        {R"({"role":"x","registered":"yes"})", "/api/account", 1, false, {"game_master", true, "account", "a"}},
        {R"({"role":"x","saveMode":"cloud"})", "/api/account", 1, false, {"game_master", true, "account", "a"}},
        {R"({"id":"b","role":"player"})", "/api/session", 1, true, {"player", {}, "", "b"}},
        {R"({"role":"player","registered":true})", "/api/account", 1, true, {"player", true, "", "b"}},
        {R"({"role":"player"})", "/api/account", 2, true, {"player", {}, ""}},
    };
    for (const auto& step : steps) {
        EXPECT_EQ(projection.apply(Json::parse(step.profile), step.path, step.epoch), step.taken) << step.profile;
        EXPECT_EQ(projection.profile(), step.expected) << step.profile;
    }
}

TEST_F(AccountTest, InABrowserThePageKeepsTheSession) {
    make({.browser_keeps_cookie = true});
    replies["/api/sign-in"] = ok("{}", {good_cookie});
    const std::uint64_t epoch = connection->session_epoch().value();
    EXPECT_TRUE(answered("/api/sign-in"));
    EXPECT_EQ(connection->cookie(), "");
    EXPECT_EQ(connection->session_epoch().value(), epoch + 1);
    EXPECT_EQ(http.calls.back().request.headers.size(), 1u) << "origin and cookie are the browser's";
    replies["/api/register/email/finish"] = ok(R"({"ok":true})");
    EXPECT_EQ(answered("/api/register/email/finish", Json::object(), connection->begin_auth_flow()).error,
              "Invalid sign-in response");
}

}  // namespace
}  // namespace game
