/*
 * Plays out the life of parties: asking, accepting, talking, leaving, and being cut off for
 * shorter or longer than a minute. The helpers act through a game's calls and then read the
 * world's own tables rather than what the game was told. An empty string stands for success, and
 * anything else is the refusal. Time moves on by pass() alone, so each wait is chosen to fall just
 * inside or outside a limit.
 */
#include "tests/local_world/fight_test.h"

namespace local_world {
namespace {

using testing::ElementsAre;

class PartyTest : public FightTest {
protected:
    // Asks and accepts in one go. If the asking is refused, that refusal comes back and the guest
    // does nothing.
    std::string invite(Game& host, Game& guest) {
        const std::string refusal = meet(host, "invite_party", guest.visitor->actor);
        return refusal.empty() ? accept(guest) : refusal;
    }
    std::string accept(Game& guest) {
        // Takes the last request in the guest's list, the newest in these tests. There has to be
        // one, or there is no id to read.
        const Json state = *engine::parse_json(world_.tables.social.find(guest.visitor->actor)->state);
        return meet(guest, "accept", state["requests"].back()["id"].get<std::string>());
    }
    std::string say(Game& game, std::string_view line) { return call(game, "send_party_chat_v1", text_argument(line)); }
    std::vector<std::string> lines(const Game& game) const {
        std::vector<std::string> texts;
        // A line is stored with its reader, so what one member still has can differ from what
        // another has.
        world_.tables.party_chat.each([&](const PartyChatRow& row) {
            if (row.reader == game.visitor->actor) texts.push_back(row.text);
        });
        return texts;
    }
    // The list is empty for somebody without a party, but the row itself must exist, as it is read
    // without a look.
    Json party(const Game& game) const {
        return (*engine::parse_json(world_.tables.parties.find(game.visitor->actor)->state))["members"];
    }
    std::size_t members(const Game& game) const { return party(game).size(); }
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

    EXPECT_EQ(meet(eve, "leave_party"), "");
    EXPECT_THAT(lines(eve), ElementsAre()) << "that was another party's";
    EXPECT_EQ(members(ann), 2u);
    EXPECT_EQ(invite(kit, eve), "");
    EXPECT_EQ(say(kit, "welcome"), "");
    // Eve hears what is said after she came, while ann still has the line of the party that eve
    // left. The lines go with the membership, not with the square.
    EXPECT_THAT(lines(eve), ElementsAre("welcome"));
    EXPECT_THAT(lines(ann), ElementsAre("the three of us"));

    EXPECT_EQ(meet(ann, "leave_party"), "");
    // Two were left, so when ann goes the party ends for bob too and takes its lines along.
    EXPECT_EQ(members(bob), 0u) << "nobody is a party alone";
    EXPECT_THAT(lines(bob), ElementsAre());
}

TEST_F(PartyTest, ItOutlivesALostLineForAMinute) {
    Game &ann = join_square(), &bob = join_square();
    const std::int64_t account = ann.visitor->account;
    EXPECT_EQ(invite(ann, bob), "");
    for (const Game* game : {&ann, &bob}) world_.disconnect(*game->visitor);
    // Both are gone for 50 seconds, which is still within the minute.
    pass(50'000);
    Game& back = join_as(account);
    EXPECT_EQ(members(back), 2u);
    // It is now 100 seconds since the line was lost, but ann has been back for half of that, and
    // one member present is enough.
    pass(50'000);
    EXPECT_EQ(members(back), 2u);
    world_.disconnect(*back.visitor);
    // This time nobody is there for more than a minute, so even ann's return finds no party.
    pass(61'000);
    EXPECT_EQ(members(join_as(account)), 0u);
}

TEST_F(PartyTest, WhoRacesOrTrainsIsStillInIt) {
    Game &ann = join_square(), &bob = join_square(), &eve = join_square();
    const std::int64_t racer = ann.visitor->account, trainee = bob.visitor->account;
    EXPECT_EQ(invite(ann, bob), "");
    EXPECT_EQ(meet(ann, "invite_party", eve.visitor->actor), "");
    world_.disconnect(*ann.visitor);
    // Looks at the first member, who is ann because she did the inviting, as another member sees
    // her.
    const auto ann_is = [&](bool online, std::string_view pastime, const Game& seer) {
        const Json seen = party(seer)[0];
        EXPECT_EQ(seen["online"], online) << seen;
        EXPECT_EQ(seen["pastime"], pastime) << seen;
        EXPECT_EQ(seen["health"], 100) << seen;
    };
    pass(1'000);
    ann_is(true, "", bob);  // on the way there
    pass_beside(15'000, {{racer, "glasswake"}});
    ann_is(true, "Racing", bob);
    EXPECT_EQ(accept(eve), "") << "she has asked before she went";

    for (const Game* game : {&bob, &eve}) world_.disconnect(*game->visitor);
    // Nobody of the party is in the world for five minutes. It lasts because two of them are
    // reported elsewhere all that time.
    pass_beside(300'000, {{racer, "glasswake"}, {trainee, "training-room"}});
    Game& back = join_as(trainee);
    EXPECT_EQ(members(back), 3u);
    ann_is(true, "Racing", back);
    // Without further reports ann counts as away after 41 seconds, though she keeps her seat in
    // the party.
    pass(41'000);  // she has closed her browser
    ann_is(false, "", back);
    world_.disconnect(*back.visitor);
    pass(63'000);
    EXPECT_EQ(members(join_as(racer)), 0u);
}

TEST_F(PartyTest, ItKnowsANewName) {
    Game &ann = join_square(), &bob = join_square();
    EXPECT_EQ(invite(ann, bob), "");
    // The name changes in the store alone, so ann has to join again before the party can show it.
    EXPECT_TRUE(store_->rename(ann.visitor->account, "Queen_Ann"));
    join_again(ann);
    EXPECT_EQ(party(bob)[0]["name"], "Queen_Ann");
}

TEST_F(PartyTest, WhoeverAcceptsAfterAllOthersAreCutOffKeepsItAlive) {
    Game &ann = join_square(), &bob = join_square(), &eve = join_square();
    const std::int64_t account = ann.visitor->account;
    EXPECT_EQ(invite(ann, bob), "");
    EXPECT_EQ(meet(ann, "invite_party", eve.visitor->actor), "");
    for (const Game* game : {&ann, &bob}) world_.disconnect(*game->visitor);
    pass(10'000);
    EXPECT_EQ(accept(eve), "");
    // The other two have now been away for 71 seconds, but eve came in after 10 and holds the
    // party. Their seats are kept, so it still has three members.
    pass(61'000);
    EXPECT_EQ(say(eve, "anybody?"), "");
    EXPECT_EQ(members(eve), 3u);
    EXPECT_EQ(meet(eve, "leave_party"), "");
    EXPECT_EQ(members(eve), 0u);
    // Eve's leaving does not end it at once for the two who were cut off, so their minute has to
    // run out before ann looks.
    pass(61'000);
    EXPECT_EQ(members(join_as(account)), 0u) << "nobody was left in it";
}

TEST_F(PartyTest, WhoeverComesAnewMayNotSayAndAskMoreThanBefore) {
    // A pointer, because each new connection gives another Game and eve has to follow it.
    Game &ann = join_square(), *eve = &join_square();
    const std::int64_t account = eve->visitor->account;
    int said = 0, asked = 0;
    const auto flood = [&] {
        // Twenty connections try one message and one invitation each, and an empty answer counts
        // as accepted. Six of each must get through, so the allowance belongs to the account and a
        // new connection does not refill it. Ten seconds later there are six more, 12 in all.
        for (int connection = 0; connection < 20; ++connection) {
            said += call(*eve, "send_general_chat_v1", text_argument("spam")).empty();
            asked += meet(*eve, "invite_party", ann.visitor->actor).empty();
            eve = &join_as(account);
        }
    };
    flood();
    EXPECT_EQ(said, 6);
    EXPECT_EQ(asked, 6);
    pass(10'000);
    flood();
    EXPECT_EQ(said, 12);
    EXPECT_EQ(asked, 12);
}

TEST_F(PartyTest, NobodyKeepsThePeopleOfTheSquareByStandingAbout) {
    Game &eve = join_square(), &ann = join_square();
    // Goes to where he stands now before asking, so that distance is never the reason for a
    // refusal.
    const auto asks = [&](Game& game) {
        stand(game, world_.tables.players.find("demo:tank")->place);
        return meet(game, "invite_party", "demo:tank");
    };
    EXPECT_EQ(asks(eve), "");
    EXPECT_EQ(meet(eve, "invite_party", "demo:healer"), "");
    pass(170'000);
    EXPECT_EQ(asks(ann), "Dumpling has a party. Ask someone else");
    pass(20'000);
    // 190 seconds after he joined he may be asked away, as ann's success in the next line shows,
    // but eve cannot start his time anew by asking him herself.
    EXPECT_EQ(asks(eve), "Dumpling has a party. Ask someone else") << "her own";
    EXPECT_EQ(asks(ann), "");
    // Eve still has the healer with her, and ann has the tank.
    EXPECT_EQ(members(eve), 2u);
    EXPECT_EQ(members(ann), 2u);
    EXPECT_EQ(asks(eve), "Dumpling has a party. Ask someone else") << "he has just come";

    // Longer than he stays bound to one party, which was still so after 170 seconds and over after
    // 190.
    pass(185'000);
    const std::int64_t account = ann.visitor->account;
    world_.disconnect(*ann.visitor);
    pass(10'000);
    EXPECT_EQ(asks(eve), "") << "her party waits for nobody but her";
    pass(61'000);
    EXPECT_EQ(members(join_as(account)), 0u);
}

TEST_F(PartyTest, WhoeverHasAPartyIsAskedIntoNoOther) {
    Game &ann = join_square(), &bob = join_square(), &eve = join_square();
    const auto requests = [&](const Game& game) {
        return (*engine::parse_json(world_.tables.social.find(game.visitor->actor)->state))["requests"].size();
    };
    // Ann is asked by bob and then by eve, which makes two requests. Eve's is the last, and
    // accept() will take that one.
    for (const auto& [host, guest] : {std::pair{&ann, &bob}, {&bob, &ann}, {&eve, &ann}})
        EXPECT_EQ(meet(*host, "invite_party", guest->visitor->actor), "");
    EXPECT_EQ(requests(ann), 2u);
    EXPECT_EQ(accept(bob), "");
    // The requests are hidden while she has a party, not dropped: both are there again once she
    // leaves.
    EXPECT_EQ(requests(ann), 0u) << "both have asked each other";
    EXPECT_EQ(meet(ann, "leave_party"), "");
    EXPECT_EQ(requests(ann), 2u);
    EXPECT_EQ(accept(ann), "");
    EXPECT_EQ(members(eve), 2u);
}

}  // namespace
}  // namespace local_world
