#pragma once
// Illustrated scenes behind the start and the loading screen: one is held for 12 seconds, then the next fades in over
// 3. Small things move in them: steam, petals, somebody blinks. Reading one takes a few milliseconds.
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
    void leave_free(double foot);  // the lower part of an upright screen: the pictures move into the upper one
    void set_blend(double blend);  // 0 to 1: a little darker behind the sign-in
    double blend() const { return blend_; }
    std::string_view scene_key() const { return scene_keys[scene_]; }

protected:
    void draw(const engine::Painter& painter) const override;

private:
    struct Loop {
        int x, y;                           // in the picture
        std::vector<engine::Image> frames;  // the first is the picture at rest
        double rest;                        // seconds that it lasts
        std::size_t shown = 0;
    };
    struct Scene {
        std::shared_ptr<engine::Texture> picture;  // null: it can't be read
        std::vector<Loop> loops;
    };
    std::string name_of(std::size_t scene) const;  // of its files
    void show_first();
    Scene decode(std::size_t scene) const;
    std::vector<Loop> read_loops(const std::string& file) const;
    void fade_to(std::size_t scene);
    void move(double seconds);

    const engine::Package& package_;
    const std::string art_;
    std::size_t scene_, next_scene_ = 0;
    Scene now_, next_;
    bool awaited_ = false;                    // the first picture, which a browser still fetches
    double held_ = 0, fade_ = 0, blend_ = 0;  // seconds, seconds, share
    double moved_ = 0;                        // seconds
    double foot_ = 0, wanted_foot_ = 0;       // pixels
};

}  // namespace game
