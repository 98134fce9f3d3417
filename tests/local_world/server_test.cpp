// The whole local world over real connections, with time in the test's hand.
#include "tests/local_world/server_test.h"

#include <fstream>
#include <thread>

namespace local_world {
namespace {

using testing::HasSubstr;
using testing::Not;

engine::Json credentials(std::string_view email, std::string_view password) {
    return {{"email", email}, {"password", password}};
}

TEST_F(ServerTest, PlayersSeeEachOtherWalkAndFindTheirPlaceAfterARestart) {
    Player& ann = player_in_the_world();
    Player& bob = player_in_the_world();
    EXPECT_EQ(ann.tables.combat_actors.count(ann.actor), 1u);
    EXPECT_TRUE(bob.tables.armor.at(ann.actor).mask & 2) << "the leaf top, with which everybody begins";

    Point place = ann.tables.players.at(ann.actor).place;
    place.x += 1.5f;
    run(ann.walk(place));
    run(ann.call_and_hear("heartbeat", {}));
    pass(0.05);
    hear_until(bob, [&] { return bob.tables.players[ann.actor].place.x == place.x; });
    EXPECT_EQ(bob.tables.players[ann.actor].clip, "walk");

    ann.leave();
    hear_until(bob, [&] { return !bob.tables.players.contains(ann.actor); });
    restart();
    Player& again = player();
    again.cookie = ann.cookie;
    run(again.enter());
    EXPECT_EQ(again.tables.players.at(again.actor).place.x, place.x);
}

TEST_F(ServerTest, WhomTheWorldMovesWalksOnFromThere) {
    Player& ann = player_in_the_world();
    const auto own = [&]() -> const PlayerRow& { return ann.tables.players.at(ann.actor); };
    server_->inside([&](const Server::Workings& workings) {
        workings.world.transact([&] {
            PlayerRow row = *workings.world.tables.players.find(ann.actor);
            row.place = {-19978, 0, -22};
            ++row.motion_revision;
            workings.world.tables.players.put(row);
        });
    });
    hear_until(ann, [&] { return own().place.z == -22; });
    run(ann.walk({-19978.2f, 0, -22}));  // this step waits for the beat
    EXPECT_EQ(run(ann.call_and_hear("enter_portal", text_argument("rudada-sluice"))).error, "");
    Point below = own().place;
    ASSERT_LT(below.x, -23000);
    below.z -= 0.2f;
    run(ann.walk(below));
    run(ann.call_and_hear("heartbeat", {}));  // now it has arrived
    pass(0.05);
    run(ann.call_and_hear("heartbeat", {}));
    EXPECT_TRUE(ann.tables.corrections.empty());
    EXPECT_EQ(own().place.z, below.z);
}

TEST_F(ServerTest, WhoeverIsTooFastIsSetBackAndNobodyElseHearsOfIt) {
    Player& ann = player_in_the_world();
    Player& bob = player_in_the_world();
    const Point start = ann.tables.players.at(ann.actor).place;
    Point far = start;
    far.x += 200;
    run(ann.walk(far));
    run(ann.call_and_hear("heartbeat", {}));
    ASSERT_TRUE(ann.tables.corrections.contains(ann.actor));
    EXPECT_EQ(ann.tables.corrections[ann.actor].place.x, start.x);
    EXPECT_GT(ann.tables.corrections[ann.actor].updated_at, ann.tables.players[ann.actor].updated_at);
    pass(0.05);
    run(bob.call_and_hear("heartbeat", {}));
    EXPECT_EQ(bob.tables.players[ann.actor].place.x, start.x);
    EXPECT_TRUE(bob.tables.corrections.empty());

    const auto step = [&](std::uint32_t number, float x, std::uint32_t revision) {
        return run(ann.call_and_hear("move_intent", movement(number, {start.x + x, 0, start.z}, revision))).error;
    };
    EXPECT_EQ(step(5, 1, 1), "");
    EXPECT_EQ(step(5, 2, 1), "Movement out of order");
    EXPECT_EQ(step(4, 2, 1), "Movement out of order");
    EXPECT_EQ(step(6, 2, 2), "") << "of a motion that the world has ended";
    pass(0.05);
    run(ann.call_and_hear("heartbeat", {}));
    EXPECT_EQ(ann.tables.players[ann.actor].place.x, start.x + 1);

    const std::string malformed[] = {"", std::string(35, 'x'), std::string(36, '\xff')};
    for (const std::string& payload : malformed)
        EXPECT_EQ(run(ann.call_and_hear("move_intent", text_argument(payload))).error, "Malformed movement");
}

TEST_F(ServerTest, ChatReachesEveryoneAndPartyChatOnlyTheParty) {
    Player& ann = player_in_the_world();
    Player& bob = player_in_the_world();
    Player& eve = player_in_the_world();
    EXPECT_EQ(run(ann.call_and_hear("send_general_chat_v1", text_argument(" hi\n\u202e "))).error, "");
    hear_until(bob, [&] { return !bob.tables.general_chat.empty(); });
    EXPECT_EQ(bob.tables.general_chat.begin()->second.text, "hi");
    for (const char* broken : {"\xc3(", "\xed\xa0\x80", "end\xe2\x82"})
        EXPECT_EQ(run(ann.call_and_hear("send_general_chat_v1", text_argument(broken))).error,
                  "Write 1 to 240 letters, then send");
    EXPECT_EQ(run(ann.call_and_hear("send_party_chat_v1", text_argument("alone"))).error,
              "No party yet. Invite someone first");

    EXPECT_EQ(run(ann.call_and_hear("social_action_v_1", social_action("invite_party", bob.actor))).error, "");
    hear_until(bob, [&] { return bob.tables.social[bob.actor].state.find("\"id\"") != std::string::npos; });
    const auto state = engine::parse_json(bob.tables.social[bob.actor].state);
    const std::string invitation = (*state)["requests"][0]["id"];
    EXPECT_NE(run(eve.call_and_hear("social_action_v_1", social_action("accept", invitation))).error, "");
    EXPECT_EQ(run(bob.call_and_hear("social_action_v_1", social_action("accept", invitation))).error, "");
    EXPECT_EQ(run(bob.call_and_hear("send_party_chat_v1", text_argument("psst"))).error, "");
    hear_until(ann, [&] { return !ann.tables.party_chat.empty(); });
    run(eve.call_and_hear("heartbeat", {}));
    EXPECT_TRUE(eve.tables.party_chat.empty());
    EXPECT_THAT(eve.tables.parties[eve.actor].state, Not(HasSubstr("\"name\"")));
    EXPECT_FALSE(eve.tables.parties.contains(ann.actor));

    const auto spam = [&](Player& by) {
        int lines = 0;
        std::string refusal;
        for (; refusal.empty(); ++lines)
            refusal = run(by.call_and_hear("send_general_chat_v1", text_argument("spam"))).error;
        EXPECT_EQ(refusal, "Too fast. Wait, then send it again");
        return lines - 1;
    };
    EXPECT_EQ(spam(eve), 6);
    int lines = 0;
    for (int guests = 0; guests < 8; ++guests) lines += spam(player_in_the_world());
    EXPECT_LT(lines, 30) << "however many come for it";
    Player& kit = player_of_many_days();
    run(kit.enter());
    EXPECT_EQ(run(kit.call_and_hear("send_general_chat_v1", text_argument("What a noise"))).error, "");
}

TEST_F(ServerTest, AGuestRegistersWithTheCodeAndKeepsTheCharacter) {
    Player& guest = player();
    const Player::Answer first = run(guest.ask("/api/session"));
    EXPECT_EQ(first.body["role"], "guest");
    EXPECT_EQ(first.body["registered"], false);
    EXPECT_THAT(first.cookie, testing::MatchesRegex("__Host-mirevane_session=[0-9a-f]{64}; Path=/; Secure; HttpOnly; "
                                                    "SameSite=Strict; Max-Age=1209600"));
    const std::string guest_cookie = guest.cookie;

    const auto login = credentials(" Ann@Example.org", "correct horse battery");
    const Player::Answer entry = run(guest.ask("/api/email/entry", login));
    EXPECT_EQ(entry.body["stage"], "verify_email");
    const std::string nonce = entry.body["nonce"];
    EXPECT_EQ(nonce.size(), 36u);
    const auto finish = [&](std::string code, std::string password) {
        return run(guest.ask("/api/register/email/finish", {{"nonce", nonce}, {"code", code}, {"password", password}}));
    };
    EXPECT_EQ(finish(code_, "ёлка и дом").status, 400) << "ten letters, however many bytes";
    EXPECT_EQ(finish(code_ == "00000000" ? "1" : "00000000", "correct horse battery").status, 403);
    const Player::Answer done = finish(code_, "correct horse battery");
    EXPECT_EQ(done.body["ok"], true);
    EXPECT_EQ(done.body["account"]["id"], first.body["id"]);
    EXPECT_EQ(done.body["account"]["registered"], true);
    EXPECT_NE(guest.cookie, guest_cookie);

    Player& thief = player();  // with the cookie from before the registration
    thief.cookie = guest_cookie;
    EXPECT_EQ(run(thief.ask("/api/account")).status, 401);

    restart();
    Player& other = player();
    run(other.ask("/api/session"));
    EXPECT_EQ(run(other.ask("/api/email/entry", credentials("ann@example.org", "wrong horse battery"))).status, 403);
    const Player::Answer back = run(other.ask("/api/email/entry", login));
    EXPECT_EQ(back.body["stage"], "signed_in");
    EXPECT_EQ(back.body["account"]["id"], first.body["id"]);
    EXPECT_EQ(run(other.ask("/api/sign-out", engine::Json::object())).status, 200);
    EXPECT_EQ(run(other.ask("/api/account")).status, 401);
    for (int tries = 0; tries < 8; ++tries) {
        run(other.ask("/api/session"));
        run(other.ask("/api/sign-in", credentials("ann@example.org", "guess")));
    }
    EXPECT_EQ(run(other.ask("/api/sign-in", login)).status, 429);
    Player& owner = player();
    run(owner.ask("/api/session"));
    EXPECT_EQ(run(owner.ask("/api/sign-in", login)).status, 200) << "whoever guesses locks nobody else out";
}

// Both windows of a browser are one session.
TEST_F(ServerTest, AGuestWhoSignsInLeavesTheWorldInTheOtherWindow) {
    Player& ann = player();
    run(ann.ask("/api/session"));
    const auto login = credentials("ann@example.org", "correct horse battery");
    const std::string nonce = run(ann.ask("/api/email/entry", login)).body["nonce"];
    run(ann.ask("/api/register/email/finish",
                {{"nonce", nonce}, {"code", code_}, {"password", "correct horse battery"}}));

    Player& guest = player();
    run(guest.enter());
    const auto is_there = [&] {
        bool there = false;
        server_->inside([&](const Server::Workings& workings) { there = workings.world.visitor_of(2); });
        return there;
    };
    ASSERT_TRUE(is_there());
    EXPECT_EQ(run(guest.ask("/api/email/entry", credentials("ann@example.org", "wrong horse battery"))).status, 403);
    EXPECT_TRUE(is_there());
    EXPECT_EQ(run(guest.ask("/api/email/entry", login)).body["stage"], "signed_in");
    while (is_there()) std::this_thread::yield();
}

TEST_F(ServerTest, GuestsNeverRunOutOfNames) {
    engine::Json newcomers = *package_.read_json("local-world/newcomers.json");
    newcomers["names"] = {"Thistle"};
    std::filesystem::create_directories(state_ / "data/local-world");
    std::ofstream(state_ / "data/local-world/newcomers.json") << newcomers;
    package_ = engine::FolderPackage({state_ / "data", BAKED_DATA, "data"});
    restart();
    auto database = Sqlite::open(state_ / "world.sqlite");
    ASSERT_TRUE(database->script(
        "WITH RECURSIVE numbers (n) AS (VALUES (100) UNION ALL SELECT n + 1 FROM numbers WHERE n < 99999) "
        "INSERT INTO accounts (id, role, created_at) SELECT n, 'guest', 0 FROM numbers;"
        "INSERT INTO characters SELECT id, 'Thistle_' || id, 0, 0, 0, 0, 0 FROM accounts"));
    Player& late = player();
    EXPECT_EQ(run(late.ask("/api/session")).status, 200);
    const std::string name = run(late.ask("/api/character-name", {{"action", "read"}})).body["name"];
    EXPECT_LE(name.size(), 18u) << name;
}

TEST_F(ServerTest, SessionsEndAndAreRenewed) {
    Player& ann = player();
    const Player::Answer linked = run(ann.ask("/api/session", nullptr, "GET"));
    EXPECT_EQ(linked.status, 405);
    EXPECT_EQ(linked.cookie, "") << "a link on any site could replace the player's session";
    run(ann.ask("/api/session"));
    pass(13.0 * 24 * 3600);
    const Player::Answer renewed = run(ann.ask("/api/session/renew", {{"identityKey", ""}}));
    EXPECT_GT(renewed.body["expiresAt"], renewed.body["serverTime"]);
    pass(13.0 * 24 * 3600);
    EXPECT_EQ(run(ann.ask("/api/account")).status, 200);
    pass(2.0 * 24 * 3600);
    EXPECT_EQ(run(ann.ask("/api/session/renew")).status, 401);
}

TEST_F(ServerTest, AWrongClockEndsSessionsOnlyUntilItIsRight) {
    constexpr double leap = 20.0 * 24 * 3600;
    Player& ann = player();
    const engine::Json account = run(ann.ask("/api/session")).body["id"];
    const std::string key = ann.cookie;
    clock_.leap(leap);
    restart();
    Player& later = player();
    later.cookie = key;
    EXPECT_EQ(run(later.ask("/api/account")).status, 401);
    server_->inside([&](const Server::Workings&) { clock_.leap(-leap); });
    EXPECT_EQ(run(later.ask("/api/account")).body["id"], account);
}

// Each of these is a way to spoil it for others that cost a script nothing.
TEST_F(ServerTest, NobodyKeepsAnOwnerOut) {
    const auto login = credentials("ann@example.org", "correct horse battery");
    Player &ann = player_of_many_days(), &eve = player();
    run(eve.ask("/api/session"));
    const std::string nonce = run(ann.ask("/api/email/entry", login)).body["nonce"], code = code_;
    int sent = 0;
    for (int guests = 0; guests < 20; ++guests) {
        Player& guest = player();
        run(guest.ask("/api/session"));
        sent += run(guest.ask("/api/email/entry", login)).status == 200;
    }
    EXPECT_LE(sent, 5) << "to one address, however many ask";
    EXPECT_EQ(run(ann.ask("/api/email/entry", login)).status, 200) << "she is no stranger";
    EXPECT_EQ(run(ann.ask("/api/register/email/finish",
                          {{"nonce", nonce}, {"code", code}, {"password", "correct horse battery"}}))
                  .status,
              200)
        << "somebody else's code doesn't spoil hers";
    run(ann.ask("/api/sign-out", engine::Json::object()));

    int guesses = 0, refused = 0;
    for (; refused < 8; ++guesses) {
        if (guesses % 8 == 0) eve.cookie.clear();
        if (guesses % 8 == 0) run(eve.ask("/api/session"));
        refused += run(eve.ask("/api/sign-in", credentials("ann@example.org", "guess"))).status == 429;
    }
    EXPECT_EQ(guesses, 208);
    run(ann.ask("/api/session"));
    EXPECT_EQ(run(ann.ask("/api/sign-in", login)).status, 200) << "she has been in this browser before";
}

TEST_F(ServerTest, NamesThatAreMistakenForOthersAreTaken) {
    const auto register_as = [&](std::string_view email) -> Player& {
        Player& made = player();
        run(made.ask("/api/session"));
        const auto started = run(made.ask("/api/register/email/start", {{"email", email}}));
        run(made.ask("/api/register/email/finish",
                     {{"nonce", started.body["nonce"]}, {"code", code_}, {"password", "correct horse battery"}}));
        return made;
    };
    const auto rename = [&](Player& of, std::string_view name) {
        const auto now = run(of.ask("/api/character-name", {{"action", "read"}})).body["name"];
        return run(of.ask("/api/character-name", {{"action", "rename"}, {"name", name}, {"expectedName", now}})).status;
    };
    Player &ann = register_as("ann@example.org"), &eve = register_as("eve@example.org");
    EXPECT_EQ(rename(ann, "Illuminated"), 200);
    EXPECT_EQ(rename(ann, "illuminated"), 200) << "her own name";
    for (const char* taken : {"lIIuminated", "I1luminated", "Illumi_nated", "Dumpling", "Rowan", "GameMaster",
                              "Sy_stem", "Vossk", "F0reman"})
        EXPECT_EQ(rename(eve, taken), 409) << taken;
    EXPECT_EQ(rename(eve, "Systematic"), 200);
}

TEST_F(ServerTest, AGuestAsksForSoManyCodesAndNoMore) {
    const auto asks = [this](Player& guest, int number) {
        const std::string email = fmt::format("{}@example.org", number);
        return run(guest.ask("/api/register/email/start", {{"email", email}})).status;
    };
    Player &eve = player(), &ann = player();
    for (Player* guest : {&eve, &ann}) run(guest->ask("/api/session"));
    for (int i = 0; i < 10; ++i) EXPECT_EQ(asks(eve, i), 200);
    EXPECT_EQ(asks(eve, 10), 429);
    EXPECT_EQ(asks(ann, 10), 200) << "nobody else has to wait";
    pass(10 * 60);
    EXPECT_EQ(asks(eve, 11), 200);
}

TEST_F(ServerTest, WhoeverTakesALineJoinsInTime) {
    Player& ann = player_in_the_world();
    Player& late = player();
    run(late.ask("/api/session"));
    run(late.connect());
    pass(29);
    EXPECT_EQ(run(late.call_and_hear("heartbeat", {})).error, "Join the world first");
    pass(1);
    EXPECT_THROW(run(late.hear()), std::exception);
    EXPECT_EQ(run(ann.call_and_hear("heartbeat", {})).error, "");
}

TEST_F(ServerTest, PagesComeWhole) {
    std::string page;
    while (page.size() < 300'000) page += fmt::format("{} ", page.size());
    std::filesystem::create_directory(state_ / "web");
    std::ofstream(state_ / "web/game.pack") << page;
    Player& ann = player();
    const auto get = [&](std::string path) { return run(ann.ask(std::move(path), nullptr, "GET")); };
    EXPECT_EQ(get("/game.pack").content, page);
    EXPECT_THAT(get("/playlists/").content, HasSubstr("<html"));
    EXPECT_EQ(get("/absent").status, 404);
    EXPECT_EQ(run(ann.ask("/game.pack")).status, 405);
}

TEST_F(ServerTest, ATicketIsGoodOnceForOneConnection) {
    Player& ann = player();
    run(ann.ask("/api/session"));
    run(ann.connect());
    EXPECT_EQ(run(ann.call_and_hear("heartbeat", {})).error, "Join the world first");
    EXPECT_EQ(run(ann.call_and_hear("join_android_room_v1", text_argument("made up"))).error,
              "That took too long. Try again");
    const std::string ticket = run(ann.ticket());
    Player& thief = player();
    run(thief.ask("/api/session"));
    run(thief.connect());
    EXPECT_EQ(run(thief.call_and_hear("join_android_room_v1", text_argument(ticket))).error,
              "That took too long. Try again");
    EXPECT_EQ(run(ann.call_and_hear("join_android_room_v1", text_argument(ticket))).error, "");
    EXPECT_EQ(run(ann.call_and_hear("join_android_room_v1", text_argument(ticket))).error, "Already in the world");

    Player& back = player();  // after a loss that nobody noticed: the newer connection counts
    back.cookie = ann.cookie;
    run(back.enter());
    EXPECT_THROW(run(ann.hear()), std::exception);
    EXPECT_EQ(back.tables.players.count(ann.actor), 0u);
    EXPECT_EQ(back.tables.players.count(back.actor), 1u);

    EXPECT_EQ(run(back.call_and_hear("no_such_thing", {})).error, "Unknown reducer");
    EXPECT_EQ(run(back.call_and_hear("send_general_chat_v1", {1, 2, 3})).error, "Malformed arguments");
    run(back.say(Bytes{9, 9, 9}));
    EXPECT_THROW(run(back.hear()), std::exception);  // hung up
}

TEST_F(ServerTest, EquipmentIsKeptAndSeenByOthers) {
    Player& ann = player_in_the_world();
    Player& bob = player_in_the_world();
    const auto wear = [&](std::string_view kind) {
        const Player::Answer list = run(ann.ask("/api/inventory", {{"action", "list"}}));
        for (const engine::Json& item : list.body["items"])
            if (item["kind"] == kind)
                return run(ann.ask("/api/inventory", {{"action", "equip"}, {"itemId", item["id"]}}));
        return Player::Answer{};
    };
    server_->inside([](const Server::Workings& inside) {
        EXPECT_TRUE(inside.store.put_item(1, {"plate", "metal_cuirass"}));
    });
    EXPECT_EQ(wear("metal_cuirass").status, 200);
    hear_until(bob, [&] { return bob.tables.armor[ann.actor].mask & 32; });
    EXPECT_FALSE(bob.tables.armor[ann.actor].mask & 1) << "in place of the coat";
    EXPECT_EQ(run(ann.ask("/api/inventory", {{"action", "toggle_mount"}})).status, 409);
    EXPECT_EQ(wear("white_levitation_wings").status, 200);
    EXPECT_EQ(run(ann.ask("/api/inventory", {{"action", "toggle_mount"}})).body["mount"]["active"], true);
    EXPECT_EQ(run(ann.ask("/api/inventory", {{"action", "equip"}, {"itemId", "another's"}})).status, 404);
}

TEST_F(ServerTest, WhatIsDestroyedOnceIsNotDestroyedAgainAfterARestart) {
    Player& ann = player_in_the_world();
    server_->inside([](const Server::Workings& inside) {
        EXPECT_TRUE(inside.store.put_item(1, {"found", "mana_potion", false, 2}));
    });
    const engine::Json destroy = {{"action", "destroy"}, {"itemId", "found"}, {"commandId", std::string(32, 'a')}};
    EXPECT_EQ(run(ann.ask("/api/item-disposition", destroy)).status, 200);
    restart();
    Player& again = player();  // whose game never heard the answer
    again.cookie = ann.cookie;
    EXPECT_EQ(run(again.ask("/api/item-disposition", destroy)).status, 200);
    server_->inside([](const Server::Workings& inside) {
        const std::vector<Item> items = *inside.store.items(1);
        const auto left = std::ranges::find(items, "found", &Item::id);
        ASSERT_NE(left, items.end());
        EXPECT_EQ(left->quantity, 1);
    });
}

TEST_F(ServerTest, CompanionsWalkAroundPeople) {
    // In the middle of Rowan's way; he comes from one end and goes to the other.
    Player& ann = player_in_the_world();
    const auto rowan = [&] { return ann.tables.players.at("companion:0").place; };
    const Point from{-20006.5f, 0, 7.5f}, to{-19998.5f, 0, 5.5f};
    const Point middle{(from.x + to.x) / 2, 0, (from.z + to.z) / 2};
    run(ann.walk(middle));
    const auto away = [](const Point& a, const Point& b) { return std::hypot(a.x - b.x, a.z - b.z); };
    float nearest = 100, arrives = 100;
    for (int beat = 0; beat < 20 * 30; ++beat) {
        pass(0.05);
        run(ann.call_and_hear("heartbeat", {}));
        nearest = std::min(nearest, away(rowan(), ann.tables.players.at(ann.actor).place));
        arrives = std::min(arrives, away(rowan(), to));
    }
    EXPECT_EQ(ann.tables.players.at(ann.actor).place.x, middle.x);
    EXPECT_GT(nearest, 0.6f) << "games would push one of them";
    EXPECT_LT(arrives, 0.1f);
}

TEST_F(ServerTest, PricesAreForEverybodyAndFollowTheClock) {
    Player& stranger = player();
    const auto prices = [&] { return run(stranger.ask("/api/warehouse-tamrik-chart", nullptr, "GET")); };
    const engine::Json before = prices().body["candles"];
    server_->inside([&](const Server::Workings&) { clock_.advance(300); });
    const engine::Json after = prices().body["candles"];
    ASSERT_GT(before.size(), 1u);
    EXPECT_EQ(after.size(), before.size());
    EXPECT_EQ(after[0], before[1]);
    server_->inside([](const Server::Workings& inside) { inside.faults.prices = "unavailable"; });
    EXPECT_FALSE(prices().body.contains("candles"));
}

TEST_F(ServerTest, TheWorldKnowsWhoIsFarAway) {
    server_->inside([](const Server::Workings& inside) { inside.faults.delay = std::chrono::milliseconds(20); });
    Player& ann = player_in_the_world();
    const auto round_trip = [this] {
        std::int64_t msec = 0;
        server_->inside([&](const Server::Workings& inside) { msec = inside.world.round_trip_msec(1); });
        return msec;
    };
    hear_until(ann, [&] { return round_trip() >= 20; });
}

TEST_F(ServerTest, StrangersSendNothingLong) {
    Player &stranger = player(), &guest = player(), &master = player();
    run(guest.ask("/api/session"));
    set_role(master, "game_master");
    const auto send = [&](Player& from, std::size_t bytes, const char* path = "/api/inventory") {
        return run(from.send(path, "\"" + std::string(bytes - 2, '.') + "\"", "application/json")).status;
    };
    constexpr const char* song = "/api/playlists/upload/chunk/1/0";
    EXPECT_EQ(send(stranger, 1025), 401);
    EXPECT_EQ(send(stranger, 1 << 20, song), 401);
    EXPECT_EQ(send(guest, 8 * 1024), 400);
    EXPECT_EQ(send(guest, 8 * 1024 + 1), 413);
    EXPECT_EQ(send(guest, 1 << 20, song), 403);
    EXPECT_EQ(send(master, 64 * 1024), 400);
}

TEST_F(ServerTest, AGameThatReadsNoMoreIsLetGoAndTheOthersPlayOn) {
    player_in_the_world();
    Player& bob = player_in_the_world();
    const auto is_here = [this](std::int64_t account) {
        bool here = false;
        server_->inside([&](const Server::Workings& inside) { here = inside.world.visitor_of(account) != nullptr; });
        return here;
    };
    ASSERT_TRUE(is_here(1));
    const Bytes news = subscription_error(99, std::string(1 << 20, '.'));
    while (is_here(1)) {
        server_->inside([&](const Server::Workings& inside) { inside.faults.say(news); });
        EXPECT_EQ(run(bob.call_and_hear("heartbeat", {})).error, "");
    }
    EXPECT_TRUE(is_here(2));
}

// Each answer that waits takes many times the room of its question.
TEST_F(ServerTest, WhoAsksAndNeverReadsIsHeardNoMoreUntilTheyRead) {
    Player &ann = player_in_the_world(), &bob = player_in_the_world();
    std::atomic<int> heard = 0;
    server_->inside([&](const Server::Workings& inside) {
        inside.world.on_call("count", [&heard](Visitor&) -> Result<void> { return ++heard, Result<void>(); });
        inside.faults.say(subscription_error(99, std::string(15 << 20, '.')));  // more than the system keeps for them
    });
    constexpr int questions = 10'000, most_answers = 1000;
    for (int i = 0; i < questions; ++i) run(ann.call("count", {}));
    while (heard < most_answers) run(bob.call_and_hear("heartbeat", {}));
    for (int i = 0; i < 200; ++i) run(bob.call_and_hear("heartbeat", {}));
    EXPECT_LT(heard, 2 * most_answers) << "some may be under way already";
    while (heard < questions) run(ann.hear());
}

TEST_F(ServerTest, FaultsAreThereWhenATestWantsThem) {
    Player& ann = player_in_the_world();
    server_->inside([&](const Server::Workings& inside) {
        inside.faults.answers["/api/account"] = {502, "<html>"};
        inside.world.refused_query_sets.insert(7);
        const Bytes half = {0, 3, 1, 0};
        inside.faults.say(half);
    });
    EXPECT_EQ(run(ann.ask("/api/account")).status, 502);
    EXPECT_TRUE(run(ann.ask("/api/world/solid-actors", {{"actorId", "rivizere"}})).body["actors"].empty());
    EXPECT_THROW(run(ann.hear()), std::runtime_error);  // half a message
    run(ann.subscribe(7, {"world_players"}));
    server_->inside([](const Server::Workings& inside) { inside.faults.cut(); });
    EXPECT_THROW(run(ann.hear()), std::exception);
}

}  // namespace
}  // namespace local_world
