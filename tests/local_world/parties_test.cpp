#include "tests/local_world/fight_test.h"

namespace local_world {
namespace {

using testing::ElementsAre;

class PartyTest : public FightTest {
protected:
    std::string ask(Game& game, std::string_view action, const std::string& target = {}) {
        return call(game, "social_action_v_1", [&](WireWriter& out) {
            for (const std::string_view word : {action, std::string_view(target), std::string_view()}) out.text(word);
            out.u32(0);
        });
    }
    std::string invite(Game& host, Game& guest) {
        if (const std::string refusal = ask(host, "invite_party", guest.visitor->actor); !refusal.empty())
            return refusal;
        const Json state = *engine::parse_json(world_.tables.social.find(guest.visitor->actor)->state);
        return ask(guest, "accept", state["requests"].back()["id"]);
    }
    std::string say(Game& game, std::string_view line) {
        return call(game, "send_party_chat_v1", [&](WireWriter& out) { out.text(line); });
    }
    std::vector<std::string> lines(const Game& game) const {
        std::vector<std::string> texts;
        world_.tables.party_chat.each([&](const PartyChatRow& row) {
            if (row.reader == game.visitor->actor) texts.push_back(row.text);
        });
        return texts;
    }
    std::size_t members(const Game& game) const {
        return (*engine::parse_json(world_.tables.parties.find(game.visitor->actor)->state))["members"].size();
    }
    Game& join_square() { return join({-20012, 0, 24}); }
};

TEST_F(PartyTest, ThreeAreOneAndWhatTheySayStaysInIt) {
    Game &ann = join_square(), &bob = join_square(), &eve = join_square(), &kit = join_square();
    EXPECT_EQ(invite(ann, bob), "");
    EXPECT_EQ(invite(bob, eve), "") << "whoever is in it may invite";
    EXPECT_EQ(members(ann), 3u);
    EXPECT_EQ(invite(ann, kit), "Party full. Someone must leave first");
    EXPECT_EQ(say(eve, "the three of us"), "");
    for (const Game* game : {&ann, &bob, &eve}) EXPECT_THAT(lines(*game), ElementsAre("the three of us"));
    EXPECT_THAT(lines(kit), ElementsAre());

    EXPECT_EQ(ask(eve, "leave_party"), "");
    EXPECT_THAT(lines(eve), ElementsAre()) << "that was another party's";
    EXPECT_EQ(members(ann), 2u);
    EXPECT_EQ(invite(kit, eve), "");
    EXPECT_EQ(say(kit, "welcome"), "");
    EXPECT_THAT(lines(eve), ElementsAre("welcome"));
    EXPECT_THAT(lines(ann), ElementsAre("the three of us"));

    EXPECT_EQ(ask(ann, "leave_party"), "");
    EXPECT_EQ(members(bob), 0u) << "nobody is a party alone";
    EXPECT_THAT(lines(bob), ElementsAre());
}

}  // namespace
}  // namespace local_world
