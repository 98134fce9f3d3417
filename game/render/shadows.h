#pragma once
// The shadows of figures, in the shape of their pictures: thrown by sun or moon and by the first lamps into a target of
// half the screen's size, which the ground reads. The mask of a picture is made once and kept.
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/canvas/painter.h"
#include "game/avatar/figure_picture.h"
#include "game/render/ground_mask.h"
#include "game/render/lighting.h"
#include "game/view/screen_mapping.h"

namespace game {

class Shadows {
public:
    explicit Shadows(const Lighting& lighting) : lighting_(lighting) {}

    // Opens a frame; `character` is the own one's place. The land does it.
    void begin(engine::Painter painter, const ScreenMapping& screen, engine::Vec2 character, double seconds);

    // `caster` tells figures apart, `height`: metres above the ground. In each frame that draws the figure, after the
    // land. Once there are too many casters, newcomers have none until others leave.
    void cast(std::uint64_t caster, const FigurePicture& picture, engine::Vec2 ground, double height = 0);

    void forget() { masks_.clear(); }  // once the sun comes from elsewhere

    engine::TextureRef target() const { return target_; }
    double strength() const;  // what full coverage in the target stands for, 0 to 1
    std::size_t casters() const { return seen_.size(); }
    std::size_t shapes() const { return masks_.size(); }  // that are kept

private:
    struct MaskKey {
        const engine::Texture* picture;
        int quarter, lift;                      // centimetres
        int lamp = -1, lamp_x = 0, lamp_z = 0;  // its place from the foot, in steps
        friend bool operator==(const MaskKey&, const MaskKey&) = default;
    };
    struct MaskHash {
        std::size_t operator()(const MaskKey& key) const;
    };
    struct Mask {
        engine::TextureRef picture;  // held, so that no other gets its address
        engine::TextureRef texture;  // null: no shadow
        engine::Rect area;           // metres from the foot, in the camera's frame at the key's quarter
        double used_at = 0;
    };
    struct Frame {
        engine::Painter painter;
        ScreenMapping screen;
        engine::Vec2 character;
        double seconds;
    };

    void sweep(double seconds);  // masks that nobody used for long, and more while there are too many
    bool holds_too_much() const;
    bool admitted(std::uint64_t caster, engine::Vec2 ground);
    const Mask& mask(const MaskKey& key, const FigurePicture& picture, const ThrownLight& light);
    void draw(const Mask& mask, engine::Vec2 ground, int order, double opacity);

    const Lighting& lighting_;
    std::shared_ptr<const engine::Target> target_;
    std::optional<Frame> frame_;
    std::unordered_map<std::uint64_t, double> seen_;  // casters, and when they last cast
    std::unordered_map<MaskKey, Mask, MaskHash> masks_;
    double swept_at_ = 0;
};

}  // namespace game
