// Who comes to a world over the network, and what they may do there. Another address of this machine's own stands for
// the network's.
#include "local_world/friends.h"

#include <openssl/ssl.h>

#include <fstream>

#include "local_world/networks.h"
#include "tests/local_world/server_test.h"

namespace local_world {
namespace {

using engine::Error;
using engine::Result;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

constexpr std::int64_t day = 24LL * 3600 * 1000;
constexpr const char* there = "127.0.0.2";

// Sends just this, and gives all that comes back.
std::string ask_just(const std::string& host, const std::string& text, bool encrypted = true) {
    const std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> tls(SSL_CTX_new(TLS_client_method()), SSL_CTX_free);
    const std::unique_ptr<BIO, decltype(&BIO_free_all)> line(
        encrypted ? BIO_new_ssl_connect(tls.get()) : BIO_new(BIO_s_connect()), BIO_free_all);
    BIO_set_conn_hostname(line.get(), host.c_str());
    BIO_write(line.get(), text.data(), static_cast<int>(text.size()));
    std::string answer;
    std::array<char, 4096> part;
    for (int size; (size = BIO_read(line.get(), part.data(), part.size())) > 0;)
        answer.append(part.data(), static_cast<std::size_t>(size));
    return answer;
}

class FriendsTest : public ServerTest {
protected:
    FriendsTest() { open(); }

    void open() {
        server_->open_to_friends({.address = [] { return std::string(there); },
                                  .tell = [this](const Result<std::string>& link) { link_ = link ? *link : ""; }});
    }
    std::string host() const { return link_.substr(8, link_.find('/', 8) - 8); }
    std::string word() const { return link_.substr(link_.rfind('/') + 1); }

    // Who has followed the link.
    Player& guest_from_there() {
        Player& made = *players_.emplace_back(
            std::make_unique<Player>(io_, WorldAddress{"https://" + host(), state_ / "friends" / there / "ca.pem"}));
        run(made.ask("/friends/" + word(), nullptr, "GET"));
        made.invitation = std::exchange(made.cookie, "");
        return made;
    }

    std::string link_;
};

TEST_F(FriendsTest, WhoeverHasTheLinkMeetsThoseAtHome) {
    Player& ann = player_in_the_world();
    Player& bob = guest_from_there();
    EXPECT_THAT(bob.invitation, testing::MatchesRegex("__Host-brackenfold_friend_[0-9]+=[0-9a-f]{32}"));
    run(bob.enter());
    EXPECT_EQ(bob.tables.players.count(ann.actor), 1u);
    hear_until(ann, [&] { return ann.tables.players.contains(bob.actor); });

    restart();
    const std::string before = std::exchange(link_, "");
    open();
    EXPECT_EQ(link_, before) << "it was sent already";
    Player& back = guest_from_there();
    back.cookie = bob.cookie;
    EXPECT_EQ(run(back.ask("/api/account")).status, 200);
}

TEST_F(FriendsTest, TheLinkGivesNothingButACookieAndTheAuthority) {
    const auto get = [&](const std::string& path) {
        return ask_just(host(), fmt::format("GET {} HTTP/1.1\r\nHost: {}\r\n\r\n", path, host()));
    };
    const std::string in = get("/friends/" + word());
    EXPECT_THAT(in, StartsWith("HTTP/1.1 303 "));
    for (const char* line : {"Location: /\r\n", "Cache-Control: no-store\r\n", "Referrer-Policy: no-referrer\r\n",
                             "; Path=/; Secure; HttpOnly; SameSite=Lax; Max-Age=34560000\r\n"})
        EXPECT_THAT(in, HasSubstr(line));
    const std::string authority = get("/friends/" + word() + ".crt");
    EXPECT_THAT(authority, HasSubstr("Content-Type: application/x-x509-ca-cert\r\n"));
    EXPECT_THAT(authority, HasSubstr("Brackenfold local world authority"));
    EXPECT_THAT(authority, Not(HasSubstr("Set-Cookie")));
}

TEST_F(FriendsTest, StrangersWhoStandInTheDoorKeepNobodyOut) {
    const auto port = static_cast<std::uint16_t>(std::stoi(host().substr(host().rfind(':') + 1)));
    std::vector<boost::asio::ip::tcp::socket> strangers;
    for (int i = 0; i < 300; ++i) strangers.emplace_back(io_).connect({boost::asio::ip::make_address(there), port});
    run(guest_from_there().enter());
}

TEST_F(FriendsTest, StrangersGetNoPageNoGuestAndNoSocket) {
    Player& ann = player_in_the_world();
    std::filesystem::create_directory(state_ / "web");
    std::ofstream(state_ / "web/index.html") << "the page";
    const std::string home = server_->origin().substr(8),
                      cookie = fmt::format("__Host-brackenfold_friend_{}=", host().substr(10));
    std::string wrong = word();
    wrong.back() = wrong.back() == '0' ? '1' : '0';
    const std::string socket =
        "/v1/database/brackenfold/subscribe?compression=None HTTP/1.1\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n"
        "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n"
        "Sec-WebSocket-Protocol: v2.bsatn.spacetimedb\r\n";
    const struct {
        std::string asked, host, rest;
    } cases[] = {
        {"GET / HTTP/1.1\r\n", host(), ""},
        {"GET / HTTP/1.1\r\n", home, ""},
        {"GET / HTTP/1.1\r\n", "evil.example:7443", "Cookie: " + cookie + word() + "\r\n"},
        {"GET / HTTP/1.1\r\n", host(), "Cookie: " + cookie + wrong + "\r\n"},
        {"GET / HTTP/1.1\r\n", host(), "Cookie: " + cookie + "\r\n"},
        {"GET / HTTP/1.1\r\n", host(), "Cookie: " + ann.cookie + "\r\n"},
        {"GET /friends/ HTTP/1.1\r\n", host(), ""},
        {"GET /friends/" + wrong + " HTTP/1.1\r\n", host(), ""},
        {"GET /friends/" + wrong + ".crt HTTP/1.1\r\n", host(), ""},
        {"GET /friends/" + word().substr(1) + " HTTP/1.1\r\n", host(), ""},
        {"GET /absent HTTP/1.1\r\n", host(), ""},
        {"GET /api/warehouse-tamrik-chart HTTP/1.1\r\n", host(), ""},
        {"GET " + socket, host(), ""},
        {"GET " + socket, host(), "Origin: https://evil.example\r\nCookie: " + cookie + word() + "\r\n"},
        // The body never comes, and nobody waits for it.
        {"POST /api/session HTTP/1.1\r\n", host(), "Content-Length: 60000\r\nOrigin: https://" + host() + "\r\n"},
        {"POST /api/playlists/upload/chunk/x/0 HTTP/1.1\r\n", host(), "Content-Length: 1000000\r\n"},
    };
    for (const auto& each : cases) {
        const std::string request = fmt::format("{}Host: {}\r\n{}\r\n", each.asked, each.host, each.rest);
        const std::string answer = ask_just(host(), request);
        EXPECT_THAT(answer, StartsWith("HTTP/1.1 403 ")) << request;
        EXPECT_THAT(answer, EndsWith("\r\n\r\nAsk for the link\n")) << request;
        EXPECT_THAT(answer, Not(HasSubstr("Set-Cookie"))) << request;
    }
    Player& next = player();
    EXPECT_EQ(run(next.ask("/api/session")).body["id"], "account-2") << "nobody else has become a guest";
    EXPECT_EQ(run(next.ask("/", nullptr, "GET")).content, "the page") << "at home nobody needs a word";
}

TEST_F(FriendsTest, OnlyBrowsersAtHomeMayComeWithoutEncryption) {
    const std::string home = server_->origin().substr(8);
    const auto ask = [](const std::string& at, const std::string& host, const std::string& rest = "") {
        const std::string answer =
            ask_just(at,
                     fmt::format("GET /api/warehouse-tamrik-chart HTTP/1.1\r\nHost: {}\r\n{}Connection: close\r\n\r\n",
                                 host, rest),
                     false);
        return answer.substr(0, answer.find("\r\n"));
    };
    EXPECT_EQ(ask(home, home), "HTTP/1.1 200 OK");
    EXPECT_EQ(ask(home, home, "Origin: http://" + home + "\r\n"), "HTTP/1.1 200 OK");
    EXPECT_EQ(ask(home, home, "Origin: http://localhost:1\r\n"), "HTTP/1.1 403 Forbidden");
    EXPECT_EQ(ask(home, "evil.example:7443"), "HTTP/1.1 403 Forbidden");
    EXPECT_EQ(ask(host(), host()), "");
}

TEST_F(FriendsTest, NobodyFromTheNetworkIsAGameMaster) {
    const auto is_master = [this](Player& who) {
        const bool known = run(who.ask("/api/session")).body["role"] == "game_master";
        const engine::Json renewed = run(who.ask("/api/session/renew")).body["account"];
        EXPECT_EQ(renewed["role"] == "game_master", known);
        EXPECT_EQ(run(who.ask("/api/account")).body["role"] == "game_master", known);
        const struct {
            const char* path;
            engine::Json body;
        } tools[] = {{"/api/wardrobe", {{"action", "load"}}},
                     {"/api/gm/item-tools", engine::Json::object()},
                     {"/api/playlists", engine::Json::object()},
                     {"/api/dj/mix", engine::Json::object()},
                     {"/api/playlists/upload/start", engine::Json::object()},
                     {"/api/playlists/upload/jobs", engine::Json::object()},
                     {"/api/playlists/upload/chunk/x/0", engine::Json::object()},
                     {"/api/playlists/upload/finish/x", engine::Json::object()}};
        for (const auto& tool : tools) EXPECT_EQ(run(who.ask(tool.path, tool.body)).status != 403, known) << tool.path;
        for (const char* page : {"/playlists/", "/dj/", "/masters/masters.js"})
            EXPECT_EQ(run(who.ask(page, nullptr, "GET")).status == 200, known) << page;
        return known;
    };
    Player& ann = player();
    set_role(ann, "game_master");
    EXPECT_TRUE(is_master(ann));
    Player& bob = guest_from_there();
    bob.cookie = ann.cookie;  // the same account
    EXPECT_FALSE(is_master(bob));

    all_masters_ = true;
    restart();
    open();
    Player& cat = player();
    EXPECT_TRUE(is_master(cat));
    Player& dan = guest_from_there();
    EXPECT_FALSE(is_master(dan));
    const engine::Json login = {{"email", "dan@example.org"}, {"password", "correct horse battery"}};
    engine::Json proof = login;
    proof["nonce"] = run(dan.ask("/api/email/entry", login)).body["nonce"];
    proof["code"] = code_;
    EXPECT_EQ(run(dan.ask("/api/register/email/finish", proof)).body["account"]["role"], "player");
    EXPECT_EQ(run(dan.ask("/api/sign-in", login)).body["account"]["role"], "player");
}

// The door itself, with the network and time in the test's hand.
class FriendsDoorTest : public testing::Test {
protected:
    FriendsDoorTest() {
        std::string name = testing::TempDir() + "/friends-XXXXXX";
        folder_ = mkdtemp(name.data());
    }
    ~FriendsDoorTest() override { std::filesystem::remove_all(folder_); }

    Friends friends() {
        return {folder_,
                {[this] { return address_; },
                 [this](const Result<std::string>& link) { told_.push_back(link ? *link : link.error()); }}};
    }

    std::filesystem::path folder_;
    boost::asio::io_context io_;
    Result<std::string> address_ = std::string(there);
    std::vector<std::string> told_;
    std::int64_t now_ = engine::SystemClock().unix_msec();
};

TEST_F(FriendsDoorTest, FollowsThisMachineThroughItsNetworks) {
    Friends own = friends();
    address_ = Error{"no network"};
    EXPECT_FALSE(own.look(io_, now_));
    EXPECT_FALSE(own.look(io_, now_));
    EXPECT_THAT(told_, testing::ElementsAre("no network")) << "once";

    address_ = std::string(there);
    const auto first = own.look(io_, now_);
    ASSERT_TRUE(first);
    EXPECT_EQ(told_.back(), first->link());
    EXPECT_FALSE(own.look(io_, now_));
    address_ = Error{"no network"};
    EXPECT_FALSE(own.look(io_, now_));
    EXPECT_TRUE(first->acceptor.is_open()) << "it may come back";

    address_ = std::string("127.0.0.3");
    const auto second = own.look(io_, now_);
    ASSERT_TRUE(second);
    EXPECT_FALSE(first->acceptor.is_open());
    EXPECT_EQ(second->port(), first->port());
    EXPECT_THAT(told_.back(), StartsWith("https://127.0.0.3:"));
    EXPECT_EQ(told_.size(), 3u);
}

TEST_F(FriendsDoorTest, TheCertificateIsRenewedWhileTheWorldRuns) {
    Friends own = friends();
    const auto authority = [&] { return own.look(io_, now_)->authority(); };
    const std::string first = authority();
    now_ += 101 * day;
    EXPECT_EQ(authority(), first) << "phones trust it";
    now_ += 400 * day;
    EXPECT_NE(authority(), first);
    EXPECT_EQ(told_.size(), 1u) << "the link is the same";
}

TEST_F(FriendsDoorTest, APortThatIsTakenIsLeftAndTheOtherOneKept) {
    Friends ours = friends();
    const auto door = ours.look(io_, now_);
    Friends again = friends();  // as after a restart, while something else has the port
    const auto other = again.look(io_, now_);
    ASSERT_TRUE(door && other);
    EXPECT_NE(other->port(), door->port());
    const std::string link = other->link();
    again.close();
    EXPECT_EQ(friends().look(io_, now_)->link(), link);

    using std::filesystem::perms;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder_))
        if (file.is_regular_file()) {
            EXPECT_EQ(file.status().permissions(), perms::owner_read | perms::owner_write) << file.path();
        }
}

TEST(NetworksTest, TheNetworkThatLeadsEverywhereIsShared) {
    const std::string head = "Iface Destination Gateway Flags RefCnt Use Metric Mask MTU Window IRTT\n";
    const std::string wifi = "wlan0 00000000 0101A8C0 0003 0 0 600 00000000 0 0 0\n",
                      cable = "eth0 00000000 0101A8C0 0003 0 0 100 00000000 0 0 0\n",
                      tunnel = "tun0 00000000 00000000 0001 0 0 50 00000000 0 0 0\n",
                      containers = "docker0 000011AC 00000000 0001 0 0 0 0000FFFF 0 0 0\n",
                      near = "wlan0 0001A8C0 00000000 0001 0 0 600 00FFFFFF 0 0 0\n";
    const std::vector<Network> all = {{"docker0", "172.17.0.1"},
                                      {"lo", "127.0.0.1", false},
                                      {"tun0", "10.8.0.2", false},
                                      {"wlan0", "192.168.1.5"},
                                      {"eth0", "192.168.1.6"}};
    const struct {
        std::string routes, named, address, problem;
    } cases[] = {
        {head + containers + near + wifi, "", "192.168.1.5", ""},
        {head + tunnel + wifi + cable + containers, "", "192.168.1.6", ""},
        {head + containers + tunnel, "", "", "10.8.0.2 (tun0)"},
        {head + "br0 00000000 0101A8C0 0003 0 0 1 00000000 0 0 0\n", "", "", "172.17.0.1 (docker0)"},
        {"", "", "", "--friends"},
        {"", "10.8.0.2", "10.8.0.2", ""},
        {head + wifi, "0.0.0.0", "", "doesn't have the address 0.0.0.0"},
        {head + wifi, "192.168.1.99", "", "192.168.1.5 (wlan0)"},
    };
    for (const auto& each : cases) {
        const Result<std::string> chosen = choose_address(all, each.routes, each.named);
        EXPECT_EQ(chosen ? *chosen : "", each.address) << each.routes;
        EXPECT_THAT(chosen ? "" : chosen.error(), HasSubstr(each.problem));
    }
    EXPECT_EQ(choose_address({all[1]}, "", "").error(), "This machine is in no network that others share.");
}

}  // namespace
}  // namespace local_world
