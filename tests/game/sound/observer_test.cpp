// What happens in a world that the test plays, and which cues are heard of it.
#include "game/sound/sound_observer.h"
#include "game/ui/interface.h"
#include "tests/game/live/live_session.h"
#include "tests/support/headless_game.h"
#include "tests/support/land.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A session whose snapshots feed the observer as they do in the game loop here: tests change
// tables with tell(), move time with play() and ask new_cues() what was heard since they last
// asked.
struct ObserverTest : LiveSession {
    ObserverTest() {
        // Connected before enter(), so the first snapshot is read too. The clock is read before
        // the combat that is built on it, and the observer comes last, as it looks at the combat.
        heard.push_back(connection->snapshot.connect([this](const Tables& tables) {
            world_clock.read(tables, connection->actor_id());
            combat.read(tables);
            observer.read();
        }));
        enter();
        told = {{"world_players", own_player(0)},
                {"world_combat_actors_v1", own_fighter(R"({"health":5,"mana":5,"maxMana":5})")}};
        tell("world_players",
             {{{"actorId", actor}, {"x", -20006}, {"z", 12}, {"motionRevision", 2}, {"updatedAt", 2}}});
        say_own();
        play(0.1);
        // Throws away what the arrival caused, so a test starts with nothing heard.
        new_cues();
    }
    double at() const { return 1000 + clock.seconds() * 1000; }
    // A full and healthy state, stamped with the present time; fields replace single values of it.
    // The table holds the state as JSON text inside the row.
    void say_own(const Json& fields = Json::object()) {
        Json state = {{"health", 100}, {"maxHealth", 100}, {"mana", 100}, {"updatedAt", at()}};
        state.update(fields);
        tell("world_combat_actors_v1", {{{"actorId", actor}, {"state", engine::write_json(state)}}});
    }
    // By default a blow of the own character that hits "mob" here and now. Tests override just the
    // field that should make a difference.
    Json event(const char* id, const Json& fields = Json::object()) const {
        Json happened = {{"id", id},    {"kind", "hit"},  {"actorId", actor}, {"targetId", "mob"},
                         {"damage", 5}, {"x", place().x}, {"z", place().z},   {"at", at()}};
        happened.update(fields);
        return happened;
    }
    void play(double seconds, engine::Vec2 axis = {}) {
        for (; seconds > 0; seconds -= 0.02) {
            pass(0.02, axis);
            // Made anew in each step, because the view can move with the character.
            const ScreenMapping mapping(view, {0, 0, 1280, 720}, {640, 430});
            // The mobs go first, so the observer sees them as they are in this step.
            mobs.update(moment(mapping, 0.02));
            observer.update(moment(mapping, 0.02));
            speaker.update(0.02);
            screen.services().sound.update(0);
        }
    }
    std::vector<std::string> new_cues() {
        std::vector<std::string> cues;
        for (const GameSound::Event& one : sound.event_log())
            if (one.at > asked_at) cues.emplace_back(one.cue);
        asked_at = clock.ticks_msec();
        // Ticks are whole milliseconds and the comparison above is strict, so a cue in the same
        // millisecond as this question would be lost. Two milliseconds more put the next ones
        // clearly after it.
        clock.advance(0.002);
        return cues;
    }

    test::HeadlessScreen screen{*this};
    const std::unique_ptr<Interface> interface = *Interface::open(screen.services());
    Preferences preferences{user_files};
    GameSound sound{screen.services(), preferences};
    WorldClock world_clock{clock};
    CombatController combat{*connection, world_clock, *CombatRules::load(package), [] {}};
    const std::unique_ptr<Landscape> landscape = load_land(package);
    Mobs mobs{package, scheduler, *landscape, interface->theme.fonts(), *MobPolicy::load(package)};
    // Has to stay below the objects it is given, since members are built in the order they are
    // declared.
    SoundObserver observer{sound, {*connection, live, combat, mobs, *landscape}};
    std::int64_t asked_at = 0;
};

TEST_F(ObserverTest, WhoIsOutOfBreathHearsIt) {
    connection->command_error.emit({"combat_action_v_1", "Finish this blow first"});
    EXPECT_THAT(new_cues(), IsEmpty());
    // Same command, other text: it is the message that decides whether a cue is heard.
    connection->command_error.emit({"combat_action_v_1", "Out of breath. Wait a moment"});
    EXPECT_THAT(new_cues(), ElementsAre("low-resource"));
}

TEST_F(ObserverTest, BlowsAndWoundsAreHeardOnce) {
    tell("world_combat_events_v1", {event("a", {{"skill", "tamrik_slash"}})});
    EXPECT_THAT(new_cues(), ElementsAre("blade-hit"));
    play(0.2);
    const Json fist = event("b");
    tell("world_combat_events_v1", {fist});
    play(0.2);
    // The table still holds "b", as a server may send it again; its id keeps it from sounding
    // twice. The one cue found below comes from its first arrival.
    tell("world_combat_events_v1", {fist, event("c", {{"kind", "whiff"}}), event("d", {{"at", at() - 900}}),
                                    event("e", {{"targetId", actor}}), event("f", {{"x", place().x + 100}})});
    EXPECT_THAT(new_cues(), ElementsAre("body-hit")) << "the rest is known, missed, old, the own wound, or far away";

    // Each step is judged against the health before: 100 to 80 hurts, 80 to 0 kills, and 0 to 100
    // is a return.
    for (const auto& [health, cue] :
         std::vector<std::pair<int, const char*>>{{80, "hurt"}, {0, "death"}, {100, "respawn"}}) {
        play(0.3);
        say_own({{"health", health}});
        EXPECT_THAT(new_cues(), ElementsAre(cue));
    }
    say_own({{"health", 100}, {"burstUntil", at() + 5000}});
    EXPECT_THAT(new_cues(), ElementsAre("bankai"));

    // Without this the fall from 100 to 20 would be heard as a wound; after it the next state is
    // just a new start.
    observer.lose_world();
    say_own({{"health", 20}});
    tell("world_combat_actors_v1", {});  // no state is no death
    EXPECT_THAT(new_cues(), IsEmpty());
}

TEST_F(ObserverTest, EachKindOfEnemyHasAVoice) {
    Json mob = {{"mobId", "meadow:green:1"}, {"x", place().x + 2}, {"z", place().z}, {"health", 30},
                {"maxHealth", 30},           {"life", 1}};
    // Changes stay in mob from call to call, so a later call starts from the health that an
    // earlier one left.
    const auto say = [&](const Json& changes) {
        mob.update(changes);
        tell("world_mobs", {mob});
        mobs.read(connection->tables());
        play(0.2);
        return new_cues();
    };
    // A mob seen for the first time has nothing to be compared with and is silent.
    EXPECT_THAT(say(Json::object()), IsEmpty());
    EXPECT_THAT(say({{"health", 20}, {"hitAt", at()}}), ElementsAre("green-hurt"));
    tell("world_combat_events_v1", {event("a", {{"targetId", "meadow:green:1"}})});
    EXPECT_THAT(new_cues(), ElementsAre("body-hit", "slime-hit"));
    tell("world_combat_enemies_v1",
         {{{"id", "meadow:green:1"}, {"state", R"({"action":{"startedAt":1,"activeAt":1}})"}}});
    EXPECT_THAT(say(Json::object()), ElementsAre("green-warn"));
    // The warning came with the action; the strike is heard when the action is gone from the
    // table.
    tell("world_combat_enemies_v1", {});
    EXPECT_THAT(say(Json::object()), ElementsAre("slime-strike"));
    EXPECT_THAT(say({{"health", 0}}), ElementsAre("mob-death", "green-death"));
}

TEST_F(ObserverTest, StepsTellTheGroundAndLeapsHaveNone) {
    const OwnCharacter& own = live.own();
    std::size_t rounds = 0;  // of the legs
    double before = 1;
    // The animation time starts over with each round, so a value below the last one marks a new
    // round. Starting before at 1 lets the first frame count as well.
    for (int frame = 0; frame < 150; ++frame, before = own.animation_seconds()) {
        play(0.02, {0, 1});
        rounds += own.animation_seconds() < before;
    }
    const auto steps = new_cues();
    EXPECT_GT(rounds, 3);
    EXPECT_EQ(steps.size(), rounds);
    // The ground is looked up once, where the walk ended, so this wants the whole way of three
    // seconds to lie on one kind.
    EXPECT_THAT(steps, testing::Each(landscape->grass_at(outdoors.local(place())) ? "step-grass" : "step-road"));
    live.own().jump();
    play(1.5);
    EXPECT_THAT(new_cues(), ElementsAre("jump", "land"));
}

}  // namespace
}  // namespace game
