#include "game/social/demo_labels.h"

#include "game/view/draw_order.h"
#include "game/view/writing_scale.h"

namespace game {
namespace {

constexpr std::string_view theirs = "demo:";
const engine::Color ink = engine::Color::rgb(0xb5f5d4), rim = engine::Color::rgb(0x111c29);

std::string_view role_of(std::string_view actor) {
    const std::string_view role = actor.substr(theirs.size());
    return role == "tank" ? " · TANK" : role == "healer" ? " · HEALER" : role == "dps" ? " · DPS" : " · ";
}

}  // namespace

DemoLabels::DemoLabels(const GameFonts& fonts)
    : letters_{.font = fonts.text, .size = 14, .outline = rim, .outline_width = 2} {}

void DemoLabels::draw(const engine::Painter& painter, const Moment& now, const Peers& peers, Captions& captions) const {
    const double scale = writing_scale(now.screen);
    engine::Lettering letters = letters_;
    letters.scale = scale;
    const engine::Rect& view = now.screen.viewport();
    for (const auto& peer : peers.list()) {
        if (!peer->actor_id.starts_with(theirs) || !peer->avatar.picture()) continue;
        const engine::Rect person = now.person(peer->position);
        if (!view.contains(person.center())) continue;  // the end of a name tells nothing, nor does a tuft of hair
        const std::string_view role = role_of(peer->actor_id);
        const double name = letters.width(peer->name), width = name + letters.width(role);
        const engine::Vec2 ground = now.place.local(peer->position);
        const auto spot = captions.place({.id = std::hash<std::string>()(peer->actor_id),
                                          .away = (ground - now.self).length(),
                                          .figure = person,
                                          .size = engine::Vec2(width, letters.line_height()) * scale});
        if (!spot) continue;
        const engine::Painter pen =
            painter.at(order::people_names)
                .transformed(engine::Transform::translation({std::round(spot->x), std::round(spot->y)}) *
                             engine::Transform::scaling(scale));
        letters.draw(pen, peer->name, {}, ink);
        letters.draw(pen, role, {name, 0}, ink);
    }
}

}  // namespace game
