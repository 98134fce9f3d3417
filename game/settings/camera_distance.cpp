#include "game/settings/camera_distance.h"

#include <algorithm>

namespace game {
namespace {

constexpr char definition_file[] = "ports/camera-zoom-v1/definition-v1.json";
constexpr char schema[] = "brackenfold.camera-preference.v1";

}  // namespace

engine::Result<CameraDistance::Definition> CameraDistance::Definition::load(const engine::Package& package) {
    return engine::read_document(package, definition_file, [](const engine::JsonReader& json) {
        Definition definition{.initial = json["default"].text(),
                              .least = json["minimum"].number(),
                              .most = json["maximum"].number(),
                              .storage = json["settingsPath"].text()};
        for (const engine::JsonReader& preset : json["presets"].items())
            definition.presets.push_back({preset["id"].text(), preset["label"].text(), preset["zoom"].number()});
        return definition;
    });
}

CameraDistance::CameraDistance(Definition definition, engine::UserFiles& files)
    : definition_(std::move(definition)), files_(files), selected_(find(definition_.initial)) {
    const auto saved = files_.read_json(definition_.storage);
    if (!saved || engine::text_or(*saved, "schema") != schema) return;
    if (const int known = find(engine::text_or(*saved, "preset")); known >= 0) selected_ = known;
}

int CameraDistance::find(std::string_view id) const {
    const auto& all = definition_.presets;
    const auto found = std::find_if(all.begin(), all.end(), [&](const Preset& preset) { return preset.id == id; });
    return found == all.end() ? -1 : static_cast<int>(found - all.begin());
}

void CameraDistance::choose(int preset) {
    selected_ = preset;
    const std::string& id = presets()[static_cast<std::size_t>(preset)].id;
    (void)files_.write_json(definition_.storage, {{"schema", schema}, {"preset", id}});
}

double CameraDistance::zoom() const {
    if (selected_ < 0) return definition_.most;
    return std::clamp(presets()[static_cast<std::size_t>(selected_)].zoom, definition_.least, definition_.most);
}

}  // namespace game
