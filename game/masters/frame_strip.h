#pragma once
// All frames of a clip in a row, as large as in the world where that fits, with the one that is seen now marked. Press
// one to hold it.
#include "engine/ui/scroll_area.h"
#include "game/avatar/avatar.h"
#include "game/ui/interface.h"

namespace game {

class FrameStrip final : public engine::Control {
public:
    FrameStrip(const Interface& interface, std::function<void(double)> on_seek);

    // `clip` is the avatar's; null: there is none.
    void show(const Avatar& avatar, std::string_view name, Facing facing, const SpriteClip* clip);
    void mark(std::size_t frame);  // keeps it in sight

    bool pointer(const engine::PointerEvent& event) override;
    std::string_view text() const override { return "Frames"; }

protected:
    double measure_width() const override;
    double measure_height(double) const override;
    void draw(const engine::Painter& painter) const override;

private:
    struct Frame {
        double seconds = 0;
        std::shared_ptr<const FigurePicture> picture;  // null while its page is on its way
    };
    double cell_width() const;
    engine::Rect cell(std::size_t frame) const;

    const Interface& interface_;
    const std::function<void(double)> on_seek_;
    std::vector<Frame> frames_;
    std::size_t marked_ = 0;
    engine::Rect bounds_;  // of all their pictures about the foot point, in pixels of the art
    double scale_ = 1;     // of those
    std::optional<std::size_t> pressed_;
};

}  // namespace game
