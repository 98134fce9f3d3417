#pragma once
// The starting area with people who walk about: one who is followed by the camera, and as many others as wanted.
#include <memory>
#include <vector>

#include "game/avatar/avatar.h"
#include "game/render/landscape.h"

namespace bench {

class LandScene {
public:
    // Reads everything at once; the package outlives the scene.
    static engine::Result<std::unique_ptr<LandScene>> load(const engine::Package& package);

    void invite(int people);
    void update(double seconds);  // since the beginning
    void draw(const engine::Painter& painter, engine::Vec2 viewport);

    game::Navigation navigation;
    std::unique_ptr<game::Landscape> landscape;
    engine::Vec2 character{10.8, 9.2};

private:
    struct Person {
        game::Avatar avatar;
        engine::Vec2 center;
        double radius, phase;
        engine::Vec2 place;
    };
    LandScene(game::Navigation view, std::unique_ptr<game::Landscape> land, std::shared_ptr<game::Wardrobe> wardrobe);
    void draw(const engine::Painter& painter, const game::ScreenMapping& screen, std::uint64_t id,
              const game::Avatar& avatar, engine::Vec2 place);

    std::shared_ptr<game::Wardrobe> wardrobe_;
    game::Avatar own_;
    std::vector<Person> people_;
    double seconds_ = 0;
};

}  // namespace bench
