#include "game/sluice/sluice_view.h"

#include <array>
#include <cmath>

#include "engine/base/output.h"
#include "game/render/decal.h"

namespace game {

using engine::Color;
using engine::Vec2;

namespace {

constexpr Color mint = Color::rgb(0x7cddb0), pink = Color::rgb(0xf09aba), plain_mist = Color::rgb(0x172c29);
constexpr double arrival_radius = 1.6, exit_radius = 2.2;  // metres
constexpr double near_entrance = 20, far_away = 40;        // metres; the former is a walk of some seconds
constexpr double entrance_texels = 48;                     // a metre

}  // namespace

void SluiceView::arrive(const Expedition& expedition) {
    stage_ = expedition.stage;
    if (land_) land_->gates.arrive(stage_);
    light(true);
}

void SluiceView::light(bool inside) {
    if (!land_ || lit_ == inside) return;
    landscape_.exchange_lighting(land_->lighting);
    lit_ = inside;
}

void SluiceView::update(const Moment& now) {
    light(now.place.is(SluicePlan::id));
    const double away = now.place.away_from(SluicePlan::id, now.self);
    if (!asked_ && away < near_entrance) {
        asked_ = true;
        tasks_.start(load());
    } else if (asked_ && away > far_away) {
        asked_ = false;
        tasks_.stop();
        land_.reset();
    }
}

engine::Task<> SluiceView::load() {
    auto land = co_await SluiceLand::load(services_.package, services_.scheduler, plan_);
    if (!land) {
        engine::print_line("DUNGEON_UNAVAILABLE " + land.error());
        co_return;
    }
    land_ = *std::move(land);
    land_->gates.arrive(stage_);
}

void SluiceView::draw_ring(engine::Painter painter, const Moment& now, Vec2 middle, double radius, Color color) const {
    std::array<Vec2, 32> points;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const double angle = 2 * engine::pi * static_cast<double>(i) / static_cast<double>(points.size());
        points[i] = middle + Vec2{std::cos(angle), std::sin(angle)} * radius;
    }
    const Clipper::Polygon& seen = clipper_.present(points, now.screen);
    if (seen.size() >= 3) painter.polygon(seen, color.faded(0.18f));
    for (std::size_t i = 0; i < points.size(); ++i)
        if (const auto edge = clipper_.segment(points[i], points[(i + 1) % points.size()], now.screen))
            painter.line(edge->first, edge->second, color, 3 * now.screen.canvas_scale());
}

void SluiceView::draw(const engine::Painter& painter, const Moment& now, const Expedition& expedition,
                      const Mobs& mobs) {
    if (now.place.is(SluicePlan::id)) {
        stage_ = expedition.stage;  // also while its pictures are on their way
        if (lit_) {
            land_->draw(painter, now, landscape_);
            land_->gates.draw(painter, now, plan_, clipper_, expedition.stage);
        } else {
            engine::Painter(painter).rect(now.screen.viewport(), plain_mist);
        }
        draw_ring(painter, now, {0, plan_.spawn_z}, arrival_radius, mint);
        if (expedition.completed) return draw_ring(painter, now, {0, plan_.foreman.z}, exit_radius, mint);
        for (const auto& [id, mob] : mobs.list())
            if (mob.row().alive() && mob.row().attack_at < 0 && plan_.boss(id))
                draw_ring(painter, now, now.place.local(mob.place()), plan_.foreman.shockwave_radius, pink);
    } else if (now.place.outdoors()) {
        const Vec2 entry = now.place.local({plan_.entry.place.x, 0, plan_.entry.place.y});
        if (land_) {
            const engine::Rect picture{0, 0, double(land_->entrance->width()), double(land_->entrance->height())};
            const Vec2 size = picture.size() / entrance_texels;
            draw_decal(painter.tinted(landscape_.lighting().ground_color(entry).tint()), now.screen, land_->entrance,
                       {picture, entry - size / 2, {size.x, 0}, {0, size.y}});
        }
        draw_ring(painter, now, entry, arrival_radius, mint);
    }
}

}  // namespace game
