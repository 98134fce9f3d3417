#include "game/settings/preferences.h"

#include <algorithm>

namespace game {

using engine::Json;

namespace {

constexpr char file_name[] = "dor119-preferences-v2.json";

template <std::size_t Count>
std::string one_of(const std::string_view (&choices)[Count], std::string wish, std::string_view otherwise) {
    const bool known = std::find(std::begin(choices), std::end(choices), wish) != std::end(choices);
    return known ? wish : std::string(otherwise);
}

}  // namespace

Preferences::Preferences(engine::UserFiles& files) : files_(files) {
    const engine::Result<Json> json = files_.read_json(file_name);
    if (!json || !json->is_object()) return;
    const Values usual;

    std::string resolution = engine::text_or(*json, "resolution");
    if (resolution.ends_with('p')) resolution.pop_back();
    constexpr std::string_view resolutions[] = {"auto", "720", "1080", "1440", "native"};
    values_.resolution = one_of(resolutions, resolution, usual.resolution);

    // Files from before there were three modes have a switch for two of them.
    constexpr std::string_view modes[] = {"palette", "ink", "toon"};
    values_.render_mode = json->contains("render_mode")
                              ? one_of(modes, engine::text_or(*json, "render_mode"), usual.render_mode)
                          : engine::bool_or(*json, "muted_palette", true) ? "palette"
                                                                          : "toon";
    const auto volume = [&](const char* key, double otherwise) {
        return std::clamp(engine::number_or(*json, key, otherwise), 0.0, 1.0);
    };
    values_.master_volume = volume("master_volume", usual.master_volume);
    values_.music_volume = volume("music_volume", usual.music_volume);
    values_.effects_volume = volume("effects_volume", usual.effects_volume);
    values_.muted = engine::bool_or(*json, "muted", usual.muted);
    values_.reduced_motion = engine::bool_or(*json, "reduced_motion", usual.reduced_motion);
}

engine::Result<void> Preferences::set(const Values& values) {
    values_ = values;
    const Json saved = {{"resolution", values.resolution},
                        {"muted_palette", values.render_mode != "toon"},
                        {"render_mode", values.render_mode},
                        {"master_volume", values.master_volume},
                        {"music_volume", values.music_volume},
                        {"effects_volume", values.effects_volume},
                        {"muted", values.muted},
                        {"reduced_motion", values.reduced_motion}};
    const bool written = bool(files_.write_json(file_name, saved));
    changed.emit(values_);
    if (!written) return engine::Error{"Unable to save preferences on this device."};
    return {};
}

}  // namespace game
