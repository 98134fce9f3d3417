// Nothing is given twice, and no grant is lost.
#include "game/masters/item_lookup.h"

#include "tests/support/feature_test.h"

namespace game {
namespace {

using testing::HasSubstr;

struct ItemLookupTest : FeatureTest {
    ItemLookupTest() {
        replies["/api/session"] = ok(R"({"id":"u1","role":"game_master","registered":true})");
        tasks.start(ask("/api/session"));
        pass();
    }
    engine::Task<> ask(std::string path) { co_await connection->api(std::move(path)); }
    // Lets the scripted world and the simulated player take turns for three rounds, so that a
    // reply or click can work its way through tasks and interface before a test looks.
    void pass() {
        for (int i = 0; i < 3; ++i) frame(), game.player.frame();
    }
    // What was last asked, and its answer.
    Json question() const { return *engine::parse_json(http.calls.back().request.body); }
    // Resolves the newest call only, so a test must answer a request before anything else is
    // asked.
    void answer(const engine::HttpReply& reply) {
        http.calls.back().reply.resolve(reply);
        pass();
    }
    void open() {
        lookup->open();
        pass();
        answer(ok(R"({"items":[{"kind":"hp_potion","name":"Health potion","category":"potions","grantable":true},
                               {"kind":"skin_tan","name":"Skin","category":"looks","restriction":"Not this."}],
                      "self":{"id":"7","name":"Ada"}})"));
    }
    // Takes two clicks: the first leads to the step where the second one confirms.
    void grant() {
        game.player.click("Grant item");
        game.player.click("Grant");
        pass();
    }
    // Empty means no file was ever written, whereas "{}" is a file whose grant has been settled.
    std::string saved() const {
        const auto file = user_files.read("gm-item-grant-pending-v1.json");
        return file ? std::string(engine::text_view(*file)) : "";
    }
    // Stands in for a restart: user_files stays, so the new lookup can find the saved grant. It is
    // built before the old one is destroyed, as the right side of the assignment runs first.
    void start_anew() {
        lookup = std::make_unique<ItemLookup>(game.services(), *interface, *connection, gate, pictures);
    }

    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    Thumbnails pictures;
    MasterGate gate{*connection};
    // Declared after interface, pictures and gate, which it is given, so it is also destroyed
    // before them.
    std::unique_ptr<ItemLookup> lookup =
        std::make_unique<ItemLookup>(game.services(), *interface, *connection, gate, pictures);
    engine::Tasks tasks;
};

TEST_F(ItemLookupTest, FindsItemsHoweverTheyAreWritten) {
    const ItemLookup::Article article{.kind = "white_levitation_wings", .name = "White wings", .category = "mounts"};
    // Case, spaces, dashes and underscores don't count, so " -_" is as good as empty and fits
    // everything. "wingswhite" fits where the end of the kind meets the start of the name. A dot
    // does count, which is why "wings." fails below.
    for (const char* wanted : {"", " -_", "WHITE WINGS", "levitation-wings", "wingswhite", "mount"})
        EXPECT_TRUE(article.fits(wanted)) << wanted;
    for (const char* wanted : {"wings.", "black"}) EXPECT_FALSE(article.fits(wanted)) << wanted;
}

TEST_F(ItemLookupTest, AGrantIsSavedFirstAndAskedAgainUntilItIsSettled) {
    open();
    grant();
    const Json sent = question();
    EXPECT_EQ(sent["recipientId"], "7");
    EXPECT_EQ(sent["requestId"].get<std::string>().size(), 32u);
    EXPECT_THAT(saved(), HasSubstr(sent["requestId"].get<std::string>()));
    // A 500 leaves open whether the grant was carried out, so it stays saved.
    answer(refused(500));
    EXPECT_TRUE(game.player.sees("Use Retry saved grant to check the same request."));

    start_anew();
    open();
    EXPECT_TRUE(game.player.sees("An earlier grant needs confirmation. Retry it safely."));
    game.player.click("Retry saved grant");
    pass();
    // The retry repeats the whole body, request id included, so it can be recognised as the same
    // grant.
    EXPECT_EQ(question(), sent);
    // "applied" alone isn't enough: the reply must carry the id that was sent.
    answer(ok(R"({"applied":true,"requestId":"another"})"));
    EXPECT_TRUE(game.player.sees("Grant not confirmed. Retry the saved request."));
    game.player.click("Retry saved grant");
    pass();
    // dump() brings its own quotes for the id. The reply names Wren, id 8, though 7 was asked for,
    // which shows that the message follows the reply.
    answer(ok(fmt::format(R"({{"applied":true,"requestId":{},"quantity":1,"recipient":{{"id":"8","name":"Wren"}}}})",
                          sent["requestId"].dump())));
    EXPECT_TRUE(game.player.sees("Granted 1 × Health potion to Wren."));
    EXPECT_EQ(saved(), "{}");
}

TEST_F(ItemLookupTest, ARefusalForGoodSetsTheGrantFree) {
    // Unlike the 500 above, these statuses settle the matter. Each round can grant again only
    // because the one before left nothing pending.
    for (const int status : {400, 404, 429}) {
        open();
        grant();
        answer(refused(status, R"({"error":"Their bag is full"})"));
        EXPECT_TRUE(game.player.sees("Their bag is full")) << status;
        EXPECT_TRUE(game.player.sees("Grant item")) << status;
        EXPECT_EQ(saved(), "{}") << status;
    }
}

TEST_F(ItemLookupTest, WhatCantBeSavedIsNotSent) {
    open();
    // Set only after opening, so that just the saving of the grant fails.
    user_files.full = true;
    const std::size_t before = http.calls.size();
    grant();
    EXPECT_TRUE(game.player.sees("Unable to save the request for safe retries."));
    EXPECT_EQ(http.calls.size(), before);
}

TEST_F(ItemLookupTest, ClosesWithTheRoleAndDropsWhatComesLate) {
    open();
    grant();
    // The grant is still unanswered here, so its saved request has to outlive the closing.
    const std::string kept = saved();
    tasks.start(ask("/api/account"));  // a player now
    pass();
    EXPECT_FALSE(game.player.sees("ITEM LOOKUP"));
    lookup->open();
    pass();
    EXPECT_FALSE(game.player.sees("ITEM LOOKUP"));
    EXPECT_EQ(saved(), kept) << "the next game master here is asked again";
}

}  // namespace
}  // namespace game
