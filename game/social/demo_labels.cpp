#include "game/social/demo_labels.h"

#include "game/view/writing_scale.h"

namespace game {
namespace {

constexpr std::string_view theirs = "demo:";
constexpr double over_head = 60;  // pixels of the art, from the feet
const engine::Color ink = engine::Color::rgb(0xb5f5d4), rim = engine::Color::rgb(0x111c29);

std::string_view role_of(std::string_view actor) {
    const std::string_view role = actor.substr(theirs.size());
    return role == "tank" ? " · TANK" : role == "healer" ? " · HEALER" : role == "dps" ? " · DPS" : " · ";
}

}  // namespace

DemoLabels::DemoLabels(const GameFonts& fonts)
    : letters_{.font = fonts.text, .size = 14, .outline = rim, .outline_width = 2} {}

// Those who stand together have their names one above the other.
void DemoLabels::draw(const engine::Painter& painter, const Moment& now, const Peers& peers, Captions& captions) {
    const double scale = writing_scale(now.screen);
    engine::Lettering letters = letters_;
    letters.scale = scale;
    const engine::Rect& view = now.screen.viewport();
    written_.clear();
    for (const auto& peer : peers.list()) {
        if (!peer->actor_id.starts_with(theirs) || !peer->avatar.picture()) continue;
        const std::string_view role = role_of(peer->actor_id);
        const double name = letters.width(peer->name), width = name + letters.width(role),
                     left = -std::floor(width / 2), height = letters.line_height();
        const engine::Vec2 ground = now.place.local(peer->position), foot = now.pixel(peer->position);
        if (foot.x < view.x || foot.x > view.right()) continue;  // the end of a name tells nobody anything
        double bottom = foot.y - over_head * now.screen.sprite_scale(ground);
        const auto place = [&] {
            return engine::Rect{foot.x + left * scale, bottom - height * scale, width * scale, height * scale};
        };
        for (const engine::Rect& other : written_)  // from the lowest up
            if (!other.intersection(place()).empty()) bottom = other.y;
        written_.push_back(place());
        // Who is farther away gives way.
        captions.claim(place(), (ground - now.self).length(), std::hash<std::string>()(peer->actor_id));
        const engine::Painter pen =
            painter.at(now.view().depth_order(ground) + 1)
                .transformed(engine::Transform::translation({std::round(foot.x), std::round(bottom)}) *
                             engine::Transform::scaling(scale));
        letters.draw(pen, peer->name, {left, -height}, ink);
        letters.draw(pen, role, {left + name, -height}, ink);
    }
}

}  // namespace game
