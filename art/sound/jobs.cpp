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

void bake_game_cues(Tray& tray) {
    Json catalog = Json::object();
    const auto add = [&](const sound::Cue& cue, bool loops) {
        Json variants = Json::array();
        for (int variant = 0; variant < cue.variants; ++variant) {
            const std::string path = fmt::format("{}/{}-{}.ogg", game_folder, cue.name, variant + 1);
            tray.write(path, packed(sound::render(cue, variant, loops), loops, !cue.name.starts_with("amb-")));
            variants.push_back({{"path", path}, {"sha256", tray.written(path)}});
        }
        catalog[cue.name] = {
            {"variants", variants}, {"gain", cue.gain}, {"priority", cue.priority}, {"minIntervalMs", cue.interval}};
    };
    for (const auto& list : {sound::moves(), sound::fights(), sound::mobs(), sound::things()})
        for (const sound::Cue& cue : list) add(cue, false);
    for (const sound::Cue& bed : sound::beds()) add(bed, true);
    const Json playback = {{"maxVoices", 24}, {"cacheCues", 80}, {"maxDistance", 18}, {"masterGain", 1}};
    tray.write_json(fmt::format("{}/policy-v4.json", game_folder), {{"cues", catalog}, {"playback", playback}});
}

void bake_interface_cues(Tray& tray) {
    Json catalog = Json::object();
    for (const sound::Cue& cue : sound::interface()) {
        const std::string path = fmt::format("{}/{}.wav", interface_folder, cue.name), file = wave(render(cue, 0));
        tray.write(path, file);
        catalog[cue.name] = {{"path", path},
                             {"bytes", file.size()},
                             {"sha256", tray.written(path)},
                             {"gainDb", 0},
                             {"minIntervalMs", std::max(cue.interval, 30)}};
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
