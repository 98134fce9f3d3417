#include "game/live/role_labels.h"

#include <fmt/format.h>

namespace game {
namespace {

constexpr std::string_view demo = "demo:";
constexpr double head = 64;  // pixels of the art above the feet

std::string_view role_of(std::string_view actor_id) {
    static constexpr std::pair<std::string_view, std::string_view> roles[] = {
        {"tank", "TANK"}, {"healer", "HEALER"}, {"dps", "DPS"}};
    for (const auto& [member, role] : roles)
        if (actor_id.substr(demo.size()) == member) return role;
    return "";
}

}  // namespace

RoleLabels::RoleLabels(engine::FontRef font) : letters_{std::move(font), 14, engine::Color::rgb(0x0b1325), 1} {}

void RoleLabels::draw(const engine::Painter& painter, const Moment& now, const Peer& peer) {
    if (!peer.actor_id.starts_with(demo) || !peer.avatar.picture()) return;
    std::string& text = texts_[peer.actor_id];
    if (!text.starts_with(peer.name) || text.empty()) text = fmt::format("{} · {}", peer.name, role_of(peer.actor_id));
    const engine::Vec2 ground = now.place.local(peer.position), feet = now.pixel(peer.position);
    const double scale = now.screen.canvas_scale();
    const engine::Vec2 top{std::round(feet.x), std::round(feet.y - head * now.screen.sprite_scale(ground))};
    letters_.draw(painter.at(now.view().depth_order(ground) + 1)
                      .transformed(engine::Transform::translation(top) * engine::Transform::scaling(scale)),
                  text, {-letters_.width(text) / 2, -letters_.line_height()}, {});
}

}  // namespace game
