#include "tests/local_world/fight_test.h"

namespace local_world {
namespace {

class ItemToolsTest : public FightTest {
protected:
    ApiReply ask(Json body, std::string_view role = "game_master") {
        return requests_.find("/api/gm/item-tools")->at("POST")({1, "", std::string(role)}, body);
    }
    static Json wish(std::string_view kind, int quantity, std::string_view recipient = "1", char request = 'a') {
        return {{"action", "grant"},
                {"kind", kind},
                {"quantity", quantity},
                {"recipientId", recipient},
                {"requestId", std::string(32, request)}};
    }
    std::int64_t owned(std::string_view kind, std::int64_t account = 1) {
        std::int64_t count = 0;
        const auto items = store_->items(account);
        for (const Item& item : *items)
            if (item.kind == kind) count += item.quantity;
        return count;
    }
};

TEST_F(ItemToolsTest, AGrantHappensOnceHoweverOftenItIsAskedFor) {
    join({-20000, 0, 0});
    const ApiReply first = ask(wish("hp_potion", 3));
    EXPECT_EQ(first.status, 200);
    EXPECT_EQ(first.body["applied"], true);
    EXPECT_EQ(first.body["recipient"], Json({{"id", "1"}, {"name", "Fern_1"}}));
    EXPECT_EQ(ask(wish("hp_potion", 3)).body, first.body);
    EXPECT_EQ(ask(wish("hp_potion", 20)).body, first.body) << "the number is what counts";
    EXPECT_EQ(owned("hp_potion"), 3);
    EXPECT_EQ(ask(wish("hp_potion", 2, "1", 'b')).status, 200);
    EXPECT_EQ(owned("hp_potion"), 5);
    EXPECT_EQ(ask(wish("lightsaber", 2, "1", 'c')).status, 200);
    EXPECT_EQ(std::ranges::count(*store_->items(1), "lightsaber", &Item::kind), 2) << "each can be worn";
}

TEST_F(ItemToolsTest, TheirGameHearsOfAGiftForAWhile) {
    Game &ann = join({-20000, 0, 0}), &bob = join({-20000, 0, 5});
    const auto gifts = [this](const Game& game) {
        return FightTest::ask(game, "/api/inventory", {{"action", "list"}}).body["gifts"];
    };
    ask(wish("hp_potion", 3));
    pass(90'000);
    const Json told = Json::array({{{"id", std::string(32, 'a')}, {"kind", "hp_potion"}}});
    EXPECT_EQ(gifts(ann), told) << "also when it comes back to the world";
    EXPECT_EQ(gifts(ann), told) << "the answer may have been lost";
    EXPECT_EQ(gifts(bob), Json::array());
    pass(61'000);
    EXPECT_EQ(gifts(ann), Json::array());
}

TEST_F(ItemToolsTest, WhatIsRefusedForGoodLeavesNoTrace) {
    join({-20000, 0, 0});
    const std::size_t before = store_->items(1)->size();
    Json guessable = wish("hp_potion", 1);
    guessable["requestId"] = "1";
    const std::pair<Json, int> cases[] = {{wish("hp_potion", 0), 400},
                                          {wish("hp_potion", 21), 400},
                                          {wish("hp_potion", 1, "99"), 404},
                                          {wish("hp_potion", 1, "1x"), 404},
                                          {wish("excalibur", 1), 404},
                                          {wish("skin_tan", 1), 400},
                                          {guessable, 400},
                                          {{{"action", "dance"}}, 400},
                                          {nullptr, 400}};
    for (const auto& [body, status] : cases) EXPECT_EQ(ask(body).status, status) << body.dump();
    for (char request = 'a'; ask(wish("lightsaber", 20, "1", request)).status == 200; ++request)
        if (request == 'f') break;
    for (int i = 0; i < 200; ++i) static_cast<void>(store_->put_item(1, {fmt::format("filler{}", i), "tamrik"}));
    const std::size_t full = store_->items(1)->size();
    EXPECT_GT(full, before);
    EXPECT_EQ(ask(wish("lightsaber", 1, "1", '9')).status, 400);
    EXPECT_EQ(store_->items(1)->size(), full);
    for (const char* role : {"guest", "player", ""}) EXPECT_EQ(ask({{"action", "catalog"}}, role).status, 403) << role;
}

TEST_F(ItemToolsTest, PlayersAreFoundByNameAndNumberInPages) {
    for (int i = 0; i < 25; ++i) join({-20000, 0, 0});
    const auto find = [&](std::string_view search, std::string_view cursor = "") {
        return ask({{"action", "players"}, {"search", search}, {"cursor", cursor}}).body;
    };
    const Json first = find("fern"), second = find("fern", first["nextCursor"].get<std::string>());
    EXPECT_EQ(first["players"].size(), 20u);
    EXPECT_EQ(second["players"].size(), 5u);
    EXPECT_FALSE(second.contains("nextCursor"));
    std::set<std::string> names;
    for (const Json& page : {first, second})
        for (const Json& player : page["players"]) names.insert(player["name"]);
    EXPECT_EQ(names.size(), 25u);
    EXPECT_EQ(find("7")["players"].size(), 2u) << "Fern_7 and Fern_17";
    for (const char* nobody : {"%", "_1%", "' OR 1"}) EXPECT_TRUE(find(nobody)["players"].empty()) << nobody;
}

TEST_F(ItemToolsTest, TheCatalogHasEverythingWithAReasonWhereItCantBeGiven) {
    join({-20000, 0, 0});
    const Json catalog = ask({{"action", "catalog"}}).body;
    EXPECT_EQ(catalog["self"]["name"], "Fern_1");
    std::set<std::string> kinds;
    for (const Json& item : catalog["items"]) {
        kinds.insert(item["kind"]);
        EXPECT_EQ(item.contains("restriction"), !item["grantable"].get<bool>()) << item["kind"];
    }
    EXPECT_EQ(kinds.size(), catalog["items"].size());
    for (const char* kind : {"tamrik", "hp_potion", "stone_moss"}) EXPECT_TRUE(kinds.contains(kind)) << kind;
}

}  // namespace
}  // namespace local_world
