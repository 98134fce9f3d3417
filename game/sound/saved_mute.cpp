#include "game/sound/saved_mute.h"

#include <fmt/format.h>

#include "engine/base/output.h"

namespace game {

void SavedMute::load(std::string file) {
    file_ = std::move(file);
    const auto saved = files_.read_json(file_);
    const engine::Json* section = saved ? engine::find(*saved, kind_) : nullptr;
    on_ = section && engine::bool_or(*section, "muted", false);
}

void SavedMute::set(bool on) {
    on_ = on;
    if (!files_.write_json(file_, {{kind_, {{"muted", on}}}}))
        engine::print_line(fmt::format("The mute of \"{}\" holds until the game is closed: it can't be saved.", kind_));
    changed.emit(on);
}

}  // namespace game
