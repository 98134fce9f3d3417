#pragma once
// Illustrated scenes behind the start and the loading screen: one is held for 12 seconds, then the next fades in over
// 3. They are small: reading one takes a few milliseconds.
#include "engine/files/files.h"
#include "engine/ui/control.h"

namespace game {

class LoginGallery final : public engine::Control {
public:
    static constexpr std::array<std::string_view, 5> scene_keys{"breakfast", "classroom", "carnival", "duo-dungeon",
                                                                "party-dungeon"};

    // `art` is the folder of the five pictures; an unknown scene shows the first.
    LoginGallery(const engine::Package& package, std::string art, std::string_view scene_key);

    void update(double seconds);
    void transition_to_scene(std::string_view key);
    void set_blend(double blend);  // 0 to 1: a little darker behind the sign-in
    double blend() const { return blend_; }
    std::string_view scene_key() const { return scene_keys[scene_]; }

protected:
    void draw(const engine::Painter& painter) const override;

private:
    engine::TextureRef decode(std::size_t scene) const;
    void fade_to(std::size_t scene);

    const engine::Package& package_;
    const std::string art_;
    std::size_t scene_, next_scene_ = 0;
    engine::TextureRef picture_, next_;
    double held_ = 0, fade_ = 0, blend_ = 0;  // seconds, seconds, share
};

}  // namespace game
