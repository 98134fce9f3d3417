/*
 * Clicks and points at real controls and tells by loudness which cue was played, then checks that
 * a policy with one wrong entry is refused. The fixture ships eight files with the same wave and
 * gives their cues different gains; heard() turns the level back into a name. The policy stays in
 * the fixture, so the second test can change copies of it.
 */
#include "game/sound/ui_sound.h"

#include "engine/ui/tabs.h"
#include "engine/ui/ui.h"
#include "game/ui/purpose.h"
#include "tests/game/sound/shipped_sounds.h"

namespace game {
namespace {

struct UiSoundTest : ShippedSounds {
    static constexpr char policy_file[] = "ports/city-playability-v1/ui-policy-v1.json";

    UiSoundTest() {
        Json cues = Json::object();
        // Each has a level of its own, so that a test hears which one it was; pointing at a button is hardly heard.
        for (const char* name : {"press", "on", "off", "menu", "tab", "back", "own", "hover"}) {
            ship(name, wav(0.1));
            // The size is taken before the new entry is added, so "press" gets 0 dB, "on" -2,
            // "off" -4 and so on to "own" with -12.
            cues[name] = {{"path", name},
                          {"bytes", package.files.find(name)->second.size()},
                          {"sha256", digest(name)},
                          {"gainDb", name == std::string_view("hover") ? -40 : -2 * static_cast<int>(cues.size())},
                          {"minIntervalMs", 50}};
        }
        policy = {{"format", "wav-pcm16-mono"},
                  {"hoverGlobalIntervalMs", 80},
                  {"voices", 2},
                  {"preferencePath", "ui-sound.cfg"},
                  {"cues", cues},
                  {"bindings",
                   {{"hover", "hover"},
                    {"press", "press"},
                    {"toggleOn", "on"},
                    {"toggleOff", "off"},
                    {"menuSelect", "menu"},
                    {"tabSelect", "tab"}}},
                  {"textCueOverrides", {{"Back", "back"}}}};
        ship(policy_file, engine::write_json(policy));
    }

    std::string heard() {
        const double loud = level(0.05);
        // Outlasts the 0.1 s of the file and both intervals, 50 and 80 ms, so the next cue is
        // neither covered nor held back.
        player.wait(0.2);
        if (loud == 0) return "";
        const double place = engine::to_db(loud * 32768 / 8000) / -2;
        // Undoes the gains: a quarter of the wave is -12 dB, place 6, "own". The -40 dB of "hover"
        // would be place 20 and is held at 7, the last. This needs cues that keep the order they
        // were added in.
        return std::next(policy["cues"].begin(), std::min(7l, std::lround(place))).key();
    }

    // Path, size and digest all fit the new file, so just its format or length can be the reason
    // for a refusal.
    void replace(Json& changed, const std::string& file) {
        ship("other", file);
        changed["cues"]["own"].update({{"path", "other"}, {"bytes", file.size()}, {"sha256", digest("other")}});
    }

    Json policy;
};

TEST_F(UiSoundTest, EveryControlIsHeardByItself) {
    UiSound sound(services);
    auto& layer = services.ui.add<engine::Layer>(1);
    auto& column = layer.add<engine::Column>();
    column.place({0, 0, 400, 700});
    column.add<engine::Button>("Go");
    column.add<engine::CheckBox>("Night");
    // The text has no override in the policy, so "back" must come from the purpose.
    set_purpose(column.add<engine::Button>("Never mind"), Purpose::back);
    column.add<engine::Button>("Odd").set_mark("ui_sound_press", "own");
    column.add<engine::Button>("Quiet").set_mark("ui_sound_silent");
    column.add<engine::Button>("Not now").set_enabled(false);
    column.add<engine::Tabs>().add_tab("Things");
    player.frame();

    const auto press = [this](const char* name) {
        player.click(name);
        return heard();
    };
    EXPECT_EQ(press("Go"), "press");
    EXPECT_EQ(press("Night"), "on");
    EXPECT_EQ(press("Night"), "off");
    EXPECT_EQ(press("Never mind"), "back");
    EXPECT_EQ(press("Odd"), "own");
    // An empty name means that nothing at all sounded; even the faint "hover" would have been told
    // by its name.
    EXPECT_EQ(press("Quiet"), "");
    EXPECT_EQ(press("Not now"), "");
    EXPECT_EQ(press("Things"), "tab");

    // Away from the column, which is 400 wide, so that the next move enters the button anew;
    // heard() lets leftovers fade.
    player.point({900, 600});
    heard();
    player.point(services.ui.find("Go")->global_rect().center());
    EXPECT_EQ(heard(), "hover");

    sound.mute.set(true);
    EXPECT_EQ(press("Go"), "");
    EXPECT_TRUE(UiSound(services).mute.on()) << "after a restart";
}

TEST_F(UiSoundTest, OneWrongCueRefusesThePolicy) {
    // Each case spoils one thing in a fresh copy of the policy.
    const std::pair<const char*, std::function<void(Json&)>> cases[] = {
        {"no cue", [](Json& p) { p["cues"] = Json::object(); }},
        {"nine voices", [](Json& p) { p["voices"] = 9; }},
        {"an unknown binding", [](Json& p) { p["bindings"]["hover"] = "none"; }},
        {"a missing binding", [](Json& p) { p["bindings"].erase("tabSelect"); }},
        {"another length", [](Json& p) { p["cues"]["own"]["bytes"] = 100; }},
        {"another digest", [](Json& p) { p["cues"]["own"]["sha256"] = std::string(64, 'a'); }},
        {"too loud", [](Json& p) { p["cues"]["own"]["gainDb"] = 1; }},
        {"a path out of the package", [](Json& p) { p["cues"]["own"]["path"] = "../own"; }},
        {"stereo", [this](Json& p) { replace(p, wav(0.1, 2)); }},
        {"too long", [this](Json& p) { replace(p, wav(1.1)); }},
        {"8 bits", [this](Json& p) { replace(p, wav(0.1, 1, 8)); }},
    };
    const engine::JsonReader good(policy, "policy");
    // The unchanged policy passes, so a refusal below comes from the change.
    EXPECT_TRUE(UiSoundPolicy::read(good, package));
    for (const auto& [what, change] : cases) {
        Json changed = policy;
        change(changed);
        EXPECT_FALSE(UiSoundPolicy::read(engine::JsonReader(changed, "policy"), package)) << what;
    }
}

}  // namespace
}  // namespace game
