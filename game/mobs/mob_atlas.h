#pragma once
// The baked pictures of enemies: a page with its depth for those who live together, and which picture shows when.
#include <map>

#include "engine/base/task.h"
#include "engine/canvas/palette_image.h"
#include "engine/files/files.h"
#include "game/avatar/figure_picture.h"
#include "game/view/facing.h"

namespace game {

struct MobPicture {
    FigurePicture picture;
    engine::Rect body;  // what is drawn of it, about its foot
};

struct MobFrame {
    double starts = 0;  // seconds in its clip
    engine::Rect rect;  // on the page
    engine::Vec2 pivot;
    double hat = 0;  // so far over its foot sits the middle of what it wears on its head; 0: not there
    mutable const MobPicture* shown = nullptr;  // none: it never was
};

struct MobClip {
    double duration = 0;  // seconds
    bool loop = false;    // else the last picture stays
    std::vector<MobFrame> frames;

    static MobClip read(const engine::JsonReader& json);
    const MobFrame& at(double seconds) const;
};

class MobAtlas {
public:
    static engine::Task<engine::Result<std::shared_ptr<const MobAtlas>>> load(const engine::Package& package,
                                                                              engine::Scheduler& scheduler,
                                                                              std::string manifest);

    // Null for what was never drawn.
    const MobClip* clip(std::string_view profile, Facing facing, std::string_view name) const;
    const FigurePicture& picture(const MobFrame& frame) const { return shown(frame).picture; }
    const engine::Rect& body(const MobFrame& frame) const { return shown(frame).body; }

private:
    const MobPicture& shown(const MobFrame& frame) const;
    MobPicture cut_out(const MobFrame& frame) const;

    using Clips = std::map<std::string, MobClip, std::less<>>;  // by name

    engine::PaletteImage color_, depth_;
    // Cut out when first shown, by their corners on the page: several moments and sides share one.
    mutable std::map<std::pair<double, double>, MobPicture> pictures_;
    std::map<std::string, std::array<Clips, facing_count>, std::less<>> profiles_;
};

}  // namespace game
