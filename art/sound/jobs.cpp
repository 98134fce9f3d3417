// Puts the cues into the package, as the two services that play them read them.
#include "art/jobs.h"

#include <fmt/format.h>

#include "art/sound/cues.h"
#include "art/synth/vorbis.h"

namespace art {
namespace {

using engine::Json;

constexpr char game_folder[] = "ports/soundscape-v1";
constexpr char interface_folder[] = "ports/city-playability-v1";

std::string wave(const sound::Mono& samples) {
    std::string file;
    const auto number = [&file](unsigned value, int bytes) {
        for (int i = 0; i < bytes; ++i) file += static_cast<char>(value >> (8 * i));
    };
    const unsigned bytes = static_cast<unsigned>(samples.size()) * 2;
    constexpr unsigned rate = sound::rate;
    file += "RIFF", number(36 + bytes, 4), file += "WAVEfmt ", number(16, 4), number(1, 2), number(1, 2);
    number(rate, 4), number(2 * rate, 4);
    number(2, 2), number(16, 2), file += "data", number(bytes, 4);
    for (const float sample : samples) {
        const double level = std::clamp(static_cast<double>(sample), -1.0, 1.0);
        number(static_cast<unsigned>(static_cast<int>(std::floor(level * 32767 + 0.5))), 2);
    }
    return file;
}

// A tenth of it, and nobody hears the difference.
std::string packed(sound::Mono samples, bool loops, bool has_highs) {
    sound::VorbisForm form{.quality = 0.5f, .loops = loops};
    if (!has_highs) {
        for (std::size_t i = 0; 2 * i < samples.size(); ++i) samples[i] = samples[2 * i];
        samples.resize(samples.size() / 2), form.rate /= 2;
    }
    return sound::as_vorbis({&samples}, form);
}

// When voices run out, what has the higher rank stays. Steps go first, then swings, then what a blow did.
struct Rule {
    std::string name;
    int priority = 0, interval = 0;  // milliseconds
    double gain = 1;
};

// The cues that the game asks for by name.
const std::vector<Rule>& game_rules() {
    static const std::vector<Rule> rules = {
        {"step-grass", 0, 0, 0.8},
        {"step-road", 0, 0, 0.8},
        {"step-wood", 0, 0, 0.8},
        {"jump"},
        {"land"},
        {"punch", 1},
        {"kick", 1},
        {"swing", 1},
        {"blaster", 1},
        {"dodge", 1},
        {"body-hit", 2, 60},
        {"blade-hit", 2, 60},
        {"wood-hit", 2, 60},
        {"hurt", 3, 120},
        {"death", 4},
        {"respawn", 4},
        {"bankai", 4},
        {"power-down", 4},
        {"mob-death", 3},
        {"slime-hit", 2, 60},
        {"slime-hop", 0, 400},
        {"slime-spawn", 1},
        {"slime-strike", 2, 100},
        {"slam", 4},
        {"slime-death", 3},
        {"pickup", 2, 400},
        {"equip", 2},
        {"unequip", 2},
        {"heal", 3},
        {"mana", 3},
        {"low-resource", 3, 400},
        {"door-open", 1},
        {"door-close", 1},
        {"elevator", 1},
        {"chat", 3, 250},
        {"chat-send", 3},
        {"level-up", 4},
        {"race-count", 4},
        {"race-start", 4},
        {"race-lap", 4},
        {"race-finish", 4},
        {"race-motor"},
        {"amb-wind"},
        {"amb-interior"},
        {"amb-dungeon"},
        {"king-notice", 3},
        {"king-gel-spit", 4},
        {"king-crown-crush", 4},
        {"king-royal-feast", 4},
        {"king-hurt", 1, 600},
        {"king-death", 4},
        {"foreman-notice", 3},
        {"foreman-press", 4},
        {"foreman-shockwave", 4},
        {"foreman-hurt", 1, 600},
        {"foreman-death", 4},
        {"green-notice", 1, 400},
        {"green-warn", 4},
        {"green-hurt", 1, 250},
        {"green-death", 3},
        {"blossom-notice", 1, 400},
        {"blossom-warn", 4},
        {"blossom-hurt", 1, 250},
        {"blossom-death", 3},
        {"horn-notice", 1, 400},
        {"horn-warn", 4},
        {"horn-hurt", 1, 250},
        {"horn-death", 3},
        {"ember-notice", 1, 400},
        {"ember-warn", 4},
        {"ember-hurt", 1, 250},
        {"ember-death", 3},
    };
    return rules;
}

std::map<std::string, std::pair<sound::Cue, bool>> all_cues() {  // and whether each loops
    std::map<std::string, std::pair<sound::Cue, bool>> all;
    for (const auto& list : {sound::moves(), sound::fights(), sound::mobs(), sound::things()})
        for (const sound::Cue& cue : list) all.emplace(cue.name, std::pair(cue, cue.name == "race-motor"));
    for (const sound::Cue& cue : sound::beds()) all.emplace(cue.name, std::pair(cue, true));
    return all;
}

void bake_game_cues(Tray& tray) {
    const auto cues = all_cues();
    Json catalog = Json::object();
    for (const Rule& rule : game_rules()) {
        const auto& [cue, loops] = cues.at(rule.name);
        Json variants = Json::array();
        for (int variant = 0; variant < cue.variants; ++variant) {
            const std::string path = fmt::format("{}/{}-{}.ogg", game_folder, cue.name, variant + 1);
            tray.write(path, packed(sound::render(cue, variant, loops), loops, !cue.name.starts_with("amb-")));
            variants.push_back({{"path", path}, {"sha256", tray.written(path)}});
        }
        catalog[cue.name] = {
            {"variants", variants}, {"gain", rule.gain}, {"priority", rule.priority}, {"minIntervalMs", rule.interval}};
    }
    const Json playback = {{"maxVoices", 24}, {"cacheCues", 80}, {"maxDistance", 18}, {"masterGain", 1}};
    tray.write_json(fmt::format("{}/policy-v4.json", game_folder), {{"cues", catalog}, {"playback", playback}});
}

void bake_interface_cues(Tray& tray) {
    Json catalog = Json::object();
    for (const sound::Cue& cue : sound::interface()) {
        const std::string path = fmt::format("{}/{}.wav", interface_folder, cue.name), file = wave(render(cue, 0));
        tray.write(path, file);
        const int interval = cue.name == "gameplay_press" ? 200 : 30;  // a turn of the view follows its button
        catalog[cue.name] = {{"path", path},
                             {"bytes", file.size()},
                             {"sha256", tray.written(path)},
                             {"gainDb", 0},
                             {"minIntervalMs", interval}};
    }
    tray.write_json(fmt::format("{}/ui-policy-v1.json", interface_folder),
                    {{"format", "wav-pcm16-mono"},
                     {"hoverGlobalIntervalMs", 70},
                     {"voices", 4},
                     {"preferencePath", "ui-sound-v1.cfg"},
                     {"cues", catalog},
                     {"bindings",
                      {{"hover", "hover"},
                       {"press", "press"},
                       {"toggleOn", "toggle_on"},
                       {"toggleOff", "toggle_off"},
                       {"menuSelect", "menu_select"},
                       {"tabSelect", "tab_select"}}},
                     {"textCueOverrides", {{"Close", "back"}, {"Cancel", "back"}, {"Back", "back"}}}});
}

}  // namespace

void add_sound_jobs(Bakery& files) {
    files.add({"sound/game", {}, bake_game_cues});
    files.add({"sound/interface", {}, bake_interface_cues});
}

}  // namespace art
