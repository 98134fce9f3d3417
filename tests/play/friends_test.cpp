// Two newcomers who meet in their first minute and play on together for an hour and a half, by everyone's rules:
// errands, what they find and wear, a race, the sluice, the King. tools/adventure makes a film of it.
#include <list>

#include "game/city/quest_log.h"
#include "game/items/item_catalog.h"
#include "local_world/rules/tiers.h"
#include "tests/play/adventurer.h"
#include "tests/play/racing.h"

namespace {

using engine::Key;
using engine::Player;
using engine::Vec2;
using local_world::Item;
using test::Adventurer;

// The evening is the least the whole game lasts, as it is checked only between rounds.
constexpr double evening = 90, picture_every = 0.5;  // minutes

constexpr Vec2 square{-20000, 0}, hill{-20000, 23}, horns{-19981, 15}, camp{-20003.8, 11}, sluice{-19978, -22},
    way_to_sluice[] = {{-19992, 8}, {-19984, -14}};
// Givers have their places relative to this point: one at 10, 5 stands at -20002, 5 in the world.
constexpr Vec2 city{-20012, 0};  // where its own maps begin

// meet() comes first, since everything else relies on the two friends it makes. Most deeds then go
// through until(), which gives both a turn in each round, takes pictures meanwhile and brings them
// to rest at the end.
class Friends : public test::Racing {
protected:
    // One person with all that is needed to play: the screen to read and click, a body that walks
    // and fights, and a driver for races. It only refers to the program, which has to outlive it.
    struct Friend {
        Friend(Friends& fixture, Program& played, std::int64_t account)
            : player(played.player),
              ui(played.application.services().ui),
              hands(player),
              body(hands, *fixture.server, fixture.clock, account),
              driver(played, fixture.course, Hands::keys),
              name(fixture.row_of(account).name) {}

        Player& player;
        engine::Ui& ui;
        // Members are made in this order, and the body is built on these hands.
        test::ProgramHands hands;
        Adventurer body;
        Driver driver;
        const std::string name;
        // Remembered between turns, so that hunt() knows whether somebody is on the way back.
        bool strayed = false;
        std::set<std::string> outgrown;  // what has been worn, by id
    };
    using Deed = std::function<void(Friend&)>;

    Friends() : Racing(Time::own) {}

    // The first is in the world before the second arrives, which fits the accounts 1 and 2 given
    // to them below.
    void meet() {
        reach_world();
        second = start_program(second_files);
        play_with(*second);
        second->reach_world();
        for (Program* program : {running.get(), second.get()}) program->player.resize(1280, 720);
        friends.emplace_back(*this, *running, 1);
        friends.emplace_back(*this, *second, 2);
    }

    double minutes() const { return (clock.seconds() - begun) / 60; }
    // What both see.
    void shoot(const std::string& what) {
        // Every picture is told in the output with its minute, also one without words. The same
        // number is in both names: the seventh gives friends-007-1 and friends-007-2.
        fmt::print("{:5.1f} {:03} {}\n", minutes(), ++pictures, what);
        std::fflush(stdout);
        for (Friend& who : friends)
            photograph(who.player, fmt::format("friends-{:03}-{}", pictures, who.body.account()));
        // Any picture puts off the next regular one by half a minute, so a deed just shown isn't
        // followed by a near copy.
        next_picture = minutes() + picture_every;
    }
    // One finishes the whole deed before the other begins, unlike in until(), where they take
    // turns.
    void each(const Deed& deed) {
        for (Friend& who : friends) deed(who);
    }
    bool all(const std::function<bool(Friend&)>& holds) { return std::ranges::all_of(friends, holds); }
    // Both go on until it is done, or no longer.
    bool until(const std::function<bool()>& done, double most_minutes, const Deed& deed) {
        // A deed has to let the game go on for a moment, as race() does with a frame, for the time
        // to reach this limit.
        const double latest = minutes() + most_minutes;
        while (!done() && minutes() < latest) {
            each(deed);
            if (minutes() > next_picture) shoot("");
        }
        each([](Friend& who) { who.body.rest(); });
        // Asked once more after the time is up, so what was reached in the last round still
        // counts.
        return done();
    }

    void walk(Vec2 to, double metres = 1.5) {
        EXPECT_TRUE(until([&] { return all([&](Friend& who) { return who.body.is_at(to, metres); }); }, 3,
                          [&](Friend& who) { who.body.walk_to(to, metres); }))
            << "on the way to " << to.x << ", " << to.y;
    }
    // Whoever chases a slime too far comes back.
    static void hunt(Friend& who, Vec2 ground) {
        // Two distances keep them from turning back and forth at the edge. At 12 metres a hunter
        // goes on; at 16 one turns back, and at 12 is still returning, until within 5 the hunt
        // begins again.
        who.strayed = !who.body.is_at(ground, who.strayed ? 5 : 15);
        who.strayed ? who.body.walk_to(ground) : who.body.fight();
    }

    // The name has to be one of those in the rules.
    const game::QuestGiver& giver(std::string_view name) const {
        return *std::ranges::find(rules.givers, name, &game::QuestGiver::name);
    }
    // The second text is both the sign that the conversation is open and the button to click in
    // it. Each friend has the whole talk alone, one after the other.
    void talk_to(std::string_view name, std::string_view then) {
        const game::QuestGiver& whom = giver(name);
        // They stop 1.6 metres in front: for a giver at 10, 5 that is -20002, 6.6.
        const Vec2 before = city + whom.place + Vec2{0, 1.6};
        each([&](Friend& who) {
            for (int tries = 0; tries < 5 && !who.player.sees(then); ++tries) {
                // Both walk there, but only the one whose turn it is has to arrive.
                until([&] { return who.body.is_at(before, 0.6); }, 2,
                      [&](Friend& either) { either.body.walk_to(before, 0.6); });
                // Without the offer this try is spent, and the next begins with walking up again.
                if (!who.player.wait_until([&] { return who.player.sees("Talk to " + whom.name); }, 5)) continue;
                who.player.tap(Key::e);
                who.player.wait_until([&] { return who.player.sees(then); }, 3);
            }
            // After five tries in vain this is where the missing text comes to light.
            who.player.wait_for(then);
            shoot(fmt::format("{} hears {}", who.name, whom.name));
            who.player.click(then);
            who.player.wait(1);
            shoot(fmt::format("{}: {}", who.name, then));
            // Some choices may leave the window open and others not, so it is closed only where
            // that is offered.
            if (who.player.sees("Close")) who.player.click("Close");
        });
    }
    // Read from the world's store, so it doesn't depend on what a screen shows just then. Progress
    // beyond the target counts as done, too.
    bool has_done(const Friend& who, const game::QuestGiver& errand) {
        bool done = false;
        server->inside([&](const auto& workings) {
            const auto quests = *workings.store.quests(who.body.account());
            for (const local_world::QuestProgress& quest : quests)
                done |= quest.quest == errand.quest && quest.progress >= errand.target;
        });
        return done;
    }
    // Both accept before either hunts, and the hunt lasts until both are done, at most 12 minutes.
    // New clothes are tried on right after the reward.
    void errand(std::string_view name, Vec2 ground) {
        talk_to(name, "Accept quest");
        EXPECT_TRUE(until([&] { return all([&](Friend& who) { return has_done(who, giver(name)); }); }, 12,
                          [&](Friend& who) { hunt(who, ground); }));
        talk_to(name, "Receive reward");
        each([&](Friend& who) { dress(who); });
    }

    // The list is copied out, so it can be used after the world goes on, but it is as old as this
    // call.
    std::vector<Item> items(const Friend& who) {
        std::vector<Item> items;
        server->inside([&](const auto& workings) { items = *workings.store.items(who.body.account()); });
        return items;
    }
    // The same kind may lie in several places, so quantities are added: 2 and 3 give 5, and none
    // at all gives 0.
    std::int64_t count(const Friend& who, std::string_view kind) {
        std::int64_t count = 0;
        for (const Item& item : items(who)) count += item.kind == kind ? item.quantity : 0;
        return count;
    }
    // What is at least as good as what one wears there, and hasn't been worn yet.
    std::optional<Item> better(Friend& who) {
        const std::vector<Item> owned = items(who);
        const auto slot = [&](const Item& item) { return catalog.info(item.kind).worn_in; };
        for (const Item& item : owned) {
            // Passed over is what is worn now, what can't be worn, mounts, and whatever has had
            // its try.
            if (item.equipped || slot(item).empty() || slot(item) == "mount" || who.outgrown.contains(item.id))
                continue;
            const auto worn = std::ranges::find_if(
                owned, [&](const Item& other) { return other.equipped && slot(other) == slot(item); });
            // An empty place takes anything. Equal rank is enough, which is why worn things are
            // remembered: two equal ones would otherwise replace each other forever.
            if (worn == owned.end() || tiers.rank(tiers.of(item)) >= tiers.rank(tiers.of(*worn))) return item;
        }
        return {};
    }
    // Things are put on one at a time, and the store is asked again after each, because a change
    // can make another piece the better one.
    void dress(Friend& who) {
        auto found = better(who);
        // Nothing to try leaves the bag closed, and no picture is taken.
        if (!found) return;
        // Clicks only what is there and tells whether it was, so a missing control is no failure.
        const auto press = [&](std::string_view control) {
            const bool there = who.ui.find(control);
            if (there) who.player.click(control);
            return there;
        };
        who.player.click("Inventory");
        for (; found; found = better(who)) {
            // Noted before the attempt, so a piece that can't be put on is not found again and the
            // loop comes to an end.
            who.outgrown.insert(found->id);
            const std::string& name = catalog.info(found->kind).name;
            // The cards have to be up to date before a name is looked for among them.
            who.player.wait_until([&] { return !who.player.sees("Updating cards…"); });
            // It may lie on another page, or be found first where it is worn already.
            if (press(name) && !press("Equip")) press("OK");
            who.player.wait(1);
        }
        shoot(who.name + " has dressed");
        who.player.click("OK");
    }

    void talk() {
        const auto say = [](Friend& who, std::string_view what) {
            who.player.tap(Key::enter);
            who.player.type(what);
            who.player.tap(Key::enter);
        };
        say(ada(), "Is this your first day, too?");
        say(ben(), "My first minute. Shall we go on together?");
        // The last sentence arriving on the other screen shows that the talk goes through the
        // world.
        ada().player.wait_for("Shall we go on together?");
        shoot("They talk");
    }
    void race() {
        each([](Friend& who) { who.driver.queue(); });
        ASSERT_TRUE(player().wait_until([&] { return all([](Friend& who) { return who.driver.races(); }); }, 60));
        // Both could be racing in different matches, so the ids are compared.
        EXPECT_EQ(ada().driver.match()->id(), ben().driver.match()->id());
        shoot("They race");
        EXPECT_TRUE(until([&] { return all([](Friend& who) { return who.driver.arrived(); }); }, 4,
                          [](Friend& who) {
                              who.driver.steer();
                              // Steering is followed by a frame for each, so both cars and the
                              // clock move on in step.
                              who.player.frame();
                          }));
        // Keys held while driving would otherwise still be down when they are back in the world.
        each([](Friend& who) { who.driver.let_go(); });
        player().wait(2);
        shoot("The race is over");
        each([](Friend& who) { who.driver.press("Return · save result"); });
        each([](Friend& who) { EXPECT_TRUE(who.driver.back_in_world()); });
        // Each sees the other's name again after the race, which shows that both came back to the
        // same place.
        ada().player.wait_for(ben().name + " · ");
        ben().player.wait_for(ada().name + " · ");
        shoot("Back from the race");
    }
    void share_a_potion() {
        // Counted before the drop, since ben may have potions already; one more is what proves the
        // gift.
        const std::int64_t before = count(ben(), "hp_potion");
        ada().player.click("Inventory");
        ada().player.click("Health potion");
        ada().player.click("Drop 1");
        ada().player.wait(1);
        shoot(ada().name + " drops a potion");
        ada().player.click("OK");
        // She walks 6 metres off and leaves the potion to him, while his fight() takes what lies
        // about. The place is worked out once, so it doesn't move away ahead of her.
        const Vec2 aside = ada().body.place() + Vec2{0, 6};
        EXPECT_TRUE(until([&] { return count(ben(), "hp_potion") > before; }, 0.5,
                          [&](Friend& who) { &who == &ben() ? who.body.fight() : who.body.walk_to(aside); }));
        shoot(ben().name + " has it");
    }
    void ask_companion() {
        // Nettle can be invited only from close by, so both go to the camp first.
        walk(camp);
        ada().player.click("Menu");
        ada().player.click("Party");
        ada().player.wait_for("Invite Nettle");
        ada().player.click("Invite Nettle");
        ada().player.wait_for("Nettle · ");
        shoot("Nettle comes along");
        ada().player.tap(Key::escape);
    }
    // Meanwhile the other stands at the entrance, and reads who is missing.
    void train() {
        // He has to be away in training before she opens the window at the sluice, as the line
        // about him is what is tested.
        ben().player.click("Menu");
        ben().player.click("Training");
        ben().player.wait(10);
        open_sluice();
        ada().player.wait_for(fmt::format("Stays outside: {} · training", ben().name));
        for (int blow = 0; blow < 10; ++blow) ben().player.tap(Key::e), ben().player.wait(1);
        shoot(ben().name + " trains");
        // The window was opened only to be read, and nobody enters yet.
        ada().player.click("Close");
        ben().player.click("Menu");
        ben().player.click("Return to starting area");
        EXPECT_TRUE(ben().driver.back_in_world());
        ben().player.wait(2);
        shoot(ben().name + " is back from training");
    }

    // Leaves the window open with the party ready; the caller either enters or closes it.
    void open_sluice() {
        ada().player.wait_for("Enter / Party");
        ada().player.tap(Key::e);
        ada().player.wait_for("Enter together");
    }
    void go_to_sluice() {
        for (const Vec2 corner : way_to_sluice) walk(corner, 2);
        walk(sluice, 2);
    }
    // Tells whether it was cleared and doesn't fail if not, so that the evening goes on. Either
    // way both come out and dress.
    bool clear_sluice() {
        go_to_sluice();
        open_sluice();
        shoot("Before the sluice");
        ada().player.click("Enter together");
        each([](Friend& who) { who.player.wait_for("PACK 1 / 3"); });
        // The run is shared, so asking one of the two is enough.
        const bool cleared = until([&] { return ada().body.run().value("completed", false); }, 15,
                                   [](Friend& who) { who.body.fight(); });
        player().wait(2);
        shoot(cleared ? "The sluice is cleared" : "The sluice isn't cleared");
        each([&](Friend& who) {
            const Vec2 out{who.body.place().x, -39};
            // They aim for 3 metres and need only 4, so nobody stops just short of the mark.
            until([&] { return who.body.is_at(out, 4); }, 1, [&](Friend& either) { either.body.walk_to(out, 3); });
            who.player.tap(Key::e);
            who.player.wait_for("Enter / Party");
        });
        shoot("Out of the sluice");
        each([&](Friend& who) { dress(who); });
        return cleared;
    }
    bool beat_king() {
        // The King's state is kept as JSON in the row of the first friend's actor, and is read
        // afresh with every question.
        const auto dead = [&] {
            std::string phase;
            server->inside([&](const auto& workings) {
                const auto* row = workings.world.tables.king.find(workings.world.visitor_of(1)->actor);
                phase = (*engine::parse_json(row->state))["boss"]["phase"];
            });
            return phase == "dead";
        };
        // A dead King has to return first. They wait up to 5 minutes for that and hunt on the
        // square meanwhile; if he stays away there is no fight.
        if (!until([&] { return !dead(); }, 5, [](Friend& who) { hunt(who, square); })) return false;
        const bool beaten = until(dead, 6, [](Friend& who) { who.body.fight_king(); });
        player().wait(2);
        shoot(beaten ? "The King is beaten" : "The King stands");
        // The condition never holds, so this simply lasts 0.2 minutes, which is 12 seconds.
        until([] { return false; }, 0.2, [](Friend& who) { who.body.fight(); });  // there is something to take
        if (beaten) each([&](Friend& who) { dress(who); });
        return beaten;
    }

    // Sorts everything owned into worn and kept. Rarity and quantity appear only where they say
    // something, as in "Ring (rare) ×3".
    void tell(Friend& who) {
        std::string worn, kept;
        for (const Item& item : items(who)) {
            std::string& list = item.equipped ? worn : kept;
            list += fmt::format("{}{}{}{}", list.empty() ? "" : ", ", catalog.info(item.kind).name,
                                item.rarity.empty() ? "" : " (" + item.rarity + ")",
                                item.quantity > 1 ? fmt::format(" ×{}", item.quantity) : "");
        }
        server->inside([&](const auto& workings) {
            const auto condition = *workings.store.condition(who.body.account());
            fmt::print("{}: {} XP, {} victories, {} falls\n", who.name, condition->experience, condition->victories,
                       who.body.falls());
        });
        fmt::print("  wears {}\n  has {}\n", worn, kept);
        // The bag stays open, for the last picture of the test shows it.
        who.player.click("Inventory");
        who.player.wait(1);
    }

    // First and last of the two, so neither may be asked for before meet().
    Friend& ada() { return friends.front(); }
    Friend& ben() { return friends.back(); }

    // Comes before the program that uses it, and that before the friends who refer to it: they are
    // destroyed in reverse.
    engine::MemoryUserFiles second_files;
    std::unique_ptr<Program> second;
    // A list, because each body refers to the hands beside it and a friend must therefore never
    // move in memory.
    std::list<Friend> friends;
    const game::CityRules rules = *game::CityRules::load(package);
    const game::ItemCatalog catalog = *game::ItemCatalog::load(package);
    const local_world::Tiers tiers = *local_world::Tiers::load(package);
    const double begun = clock.seconds();
    double next_picture = 0;
    int pictures = 0;
};

TEST_F(Friends, SpendTheirFirstHourAndAHalfTogether) {
    if (!whole_run()) GTEST_SKIP() << "takes half an hour";
    meet();
    talk();
    errand("Fennel", hill);
    // The party is needed before the sluice, which they enter together.
    form_party(ada().player, ada().name, ben().player, ben().name);
    shoot("A party of two");
    race();
    errand("Brass", horns);
    share_a_potion();
    // Accepted before the sluice and rewarded after it, so the run in between can count for the
    // errand.
    talk_to("Ledger", "Accept quest");
    go_to_sluice();
    train();
    clear_sluice();
    talk_to("Ledger", "Receive reward");
    ask_companion();
    // The King is fought before the tries are counted, so there are up to five fights, and none
    // after a victory.
    for (int tries = 0; !beat_king() && tries < 4;) ++tries;
    // A round once begun is finished, so the end may come well after the ninetieth minute.
    while (minutes() < evening) {
        until([] { return false; }, 5, [](Friend& who) { hunt(who, horns); });
        each([&](Friend& who) { dress(who); });
        clear_sluice();
        beat_king();
    }
    each([&](Friend& who) { tell(who); });
    shoot("What they wear");
}

}  // namespace
