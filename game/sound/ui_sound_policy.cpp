#include "game/sound/ui_sound_policy.h"

#include "game/sound/cue_file.h"

namespace game {
namespace {

using engine::JsonReader;

constexpr std::int64_t longest = 5000;  // milliseconds of any interval
constexpr std::size_t most_cues = 32;
constexpr std::int64_t least_bytes = 44, most_bytes = 65536, most_bytes_together = 1 << 20;

// The document calls buttons by these words, whatever they say by now.
constexpr std::pair<std::string_view, Purpose> worded_purposes[] = {
    {"Close", Purpose::close}, {"Cancel", Purpose::close}, {"Back", Purpose::back}};

std::int64_t within(const JsonReader& number, std::int64_t least, std::int64_t most) {
    const std::int64_t value = number.integer();
    if (value < least || value > most) number.refuse(fmt::format("has to lie within {} and {}", least, most));
    return value;
}

// Neither absolute nor out of its folder.
std::string path_of(const JsonReader& path) {
    std::string text = path.text();
    if (text.empty() || text.front() == '/' || text.find("..") != std::string::npos) path.refuse("leads elsewhere");
    return text;
}

UiSoundPolicy::Cue read_cue(const JsonReader& json, const engine::Package& package, std::int64_t& bytes_so_far) {
    UiSoundPolicy::Cue cue{.gain_db = json["gainDb"].number(),
                           .interval = static_cast<double>(within(json["minIntervalMs"], 0, 2000))};
    if (cue.gain_db < -40 || cue.gain_db > 0) json["gainDb"].refuse("has to lie within -40 and 0");
    const std::string path = path_of(json["path"]);
    const std::int64_t bytes = within(json["bytes"], least_bytes, most_bytes);
    bytes_so_far += bytes;
    if (bytes_so_far > most_bytes_together) json["bytes"].refuse("is more than all may have together");
    if (!json.done()) return cue;

    const auto file = package.read(path);
    if (!file || static_cast<std::int64_t>(file->size()) != bytes) return json.refuse("has another file"), cue;
    auto clip = load_cue_file(package, path, json["sha256"].text());
    if (!clip) return json.refuse(clip.error()), cue;
    cue.clip = *std::move(clip);
    if (cue.clip->channels != 1 || !cue.clip->packed.empty() || cue.clip->loops || cue.clip->seconds() > 1)
        json.refuse("has to be a mono WAV of at most a second, without a loop");
    return cue;
}

}  // namespace

engine::Result<UiSoundPolicy> UiSoundPolicy::read(const JsonReader& json, const engine::Package& package) {
    if (json["format"].text() != "wav-pcm16-mono") json["format"].refuse("is unknown");
    UiSoundPolicy policy{.hover_interval = static_cast<double>(within(json["hoverGlobalIntervalMs"], 0, longest)),
                         .voices = static_cast<std::size_t>(within(json["voices"], 1, 8)),
                         .preference_file = path_of(json["preferencePath"])};
    const std::vector<JsonReader> cues = json["cues"].members();
    if (cues.empty() || cues.size() > most_cues) json["cues"].refuse("has to hold 1 to 32 cues");
    std::int64_t bytes = 0;
    for (const JsonReader& cue : cues) policy.cues[cue.key()] = read_cue(cue, package, bytes);

    const auto known = [&policy](const JsonReader& name) {
        std::string cue = name.text();
        if (!policy.cues.contains(cue)) name.refuse("names no cue");
        return cue;
    };
    const JsonReader bindings = json["bindings"];
    policy.hover = known(bindings["hover"]);
    policy.press = known(bindings["press"]);
    policy.toggle_on = known(bindings["toggleOn"]);
    policy.toggle_off = known(bindings["toggleOff"]);
    policy.menu_select = known(bindings["menuSelect"]);
    policy.tab_select = known(bindings["tabSelect"]);
    if (json.has("textCueOverrides"))
        for (const auto& [words, purpose] : worded_purposes)
            if (const JsonReader own = json["textCueOverrides"]; own.has(words))
                policy.by_purpose[purpose] = known(own[words]);
    return json.done(std::move(policy));
}

engine::Result<UiSoundPolicy> UiSoundPolicy::load(const engine::Package& package) {
    constexpr char file[] = "ports/city-playability-v1/ui-policy-v1.json";
    const auto document = package.read_json(file);
    if (!document) return engine::Error{document.error()};
    return read(JsonReader(*document, file), package);
}

}  // namespace game
