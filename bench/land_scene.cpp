/*
 * Builds and draws a crowd whose movement depends on nothing but the time it is given. Loading
 * hands back either a complete scene or the first error. After that invite fills the crowd, update
 * works out from the seconds where people stand and how they look, and draw turns the camera to
 * the character and draws the land, then the figures. Invited people get their place only in
 * update, so it has to run between invite and draw.
 */
#include "bench/land_scene.h"

#include <cmath>

#include "game/places/places.h"

namespace bench {

using engine::Error;
using engine::Result;
using engine::Vec2;

namespace {

game::Loadout clothes(const game::LoadoutResolver& known, int i) {
    const game::Loadout worn[] = {{.armor = known.pieces_of("verdant_set")},
                                  {},
                                  {.armor = known.pieces_of("metal_set"), .weapon = "lightsaber"},
                                  {.weapon = "tamrik"}};
    return worn[i % 4];
}

}  // namespace

// own_ is made from the member wardrobe_, as the parameter has been moved from by then. This works
// because wardrobe_ is declared before own_.
LandScene::LandScene(game::Navigation view, std::unique_ptr<game::Landscape> land,
                     std::shared_ptr<game::Wardrobe> wardrobe)
    : navigation(std::move(view)), landscape(std::move(land)), wardrobe_(std::move(wardrobe)), own_(wardrobe_) {
    own_.set_loadout({});
}

Result<std::unique_ptr<LandScene>> LandScene::load(const engine::Package& package) {
    auto camera = game::HorizonCamera::load(package);
    if (!camera) return Error{camera.error()};
    const auto policy = game::NavigationPolicy::load(package);
    if (!policy) return Error{policy.error()};
    const auto places = game::Places::load(package);
    if (!places) return Error{places.error()};
    auto land = engine::at_once(
        [&](engine::Scheduler& frames) { return game::Landscape::load(package, frames, places->outdoors()); });
    if (!land) return Error{land.error()};
    auto wardrobe = engine::at_once([&](engine::Scheduler& frames) { return game::Wardrobe::load(package, frames); });
    if (!wardrobe) return Error{wardrobe.error()};
    // The constructor is private, so make_unique couldn't call it.
    return std::unique_ptr<LandScene>(
        new LandScene(game::Navigation(std::move(*camera), *policy), std::move(*land), std::move(*wardrobe)));
}

void LandScene::invite(int people) {
    people_.clear();
    for (int i = 0; i < people; ++i) {
        // All of it follows from the index, so the same number gives the same crowd each time.
        // Person 7 walks a circle of 0.6 + 2 * 0.5 = 1.6. The radius is never 0, and update
        // divides by it.
        people_.push_back({game::Avatar(wardrobe_),
                           Vec2{12 + 7 * std::sin(i * 2.4), 4 + 5 * std::cos(i * 1.7)},
                           0.6 + i % 5 * 0.5,
                           i * 1.3,
                           {}});
        people_.back().avatar.set_loadout(clothes(wardrobe_->resolver(), i));
    }
}

void LandScene::update(double seconds) {
    seconds_ = seconds;
    for (Person& p : people_) {
        // Dividing by the radius gives everybody the same pace of 1.2 a second: at a radius of 0.6
        // the angle grows by 2 a second, and 2 * 0.6 = 1.2.
        const double angle = p.phase + seconds * 1.2 / p.radius;
        p.place = p.center + Vec2{std::sin(angle), std::cos(angle)} * p.radius;
        // The derivative of the place on the circle, so people look where they are going.
        const auto facing = game::world_facing({std::cos(angle), -std::sin(angle)});
        // The phase shifts the animation too, which keeps the crowd out of step.
        p.avatar.present({navigation.facing(facing), "walk", seconds + p.phase});
    }
    own_.present({navigation.facing(game::Facing::back), "walk", seconds});
}

void LandScene::draw(const engine::Painter& painter, const game::ScreenMapping& screen, std::uint64_t id,
                     const game::Avatar& avatar, Vec2 place) {
    if (!avatar.picture()) return;
    avatar.draw(painter.at(navigation.depth_order(place)), screen.screen_pixel(place), screen.sprite_scale(place),
                landscape->lighting().figure_light(place));
    landscape->shadows().cast(id, *avatar.picture(), place);
}

void LandScene::draw(const engine::Painter& painter, Vec2 viewport) {
    // Must come before the mapping, which is built from the navigation.
    navigation.focus = character;
    const double logical_width = viewport.x / viewport.y * game::ScreenMapping::canvas_height;
    const game::ScreenMapping screen(navigation, {0, 0, viewport.x, viewport.y}, {logical_width / 2, 576});
    landscape->draw(painter, screen, character, seconds_);
    draw(painter, screen, 0, own_, character);
    // Shadows are cast by id: 0 is the character, so the others start at 1.
    for (std::size_t i = 0; i < people_.size(); ++i) draw(painter, screen, i + 1, people_[i].avatar, people_[i].place);
}

}  // namespace bench
