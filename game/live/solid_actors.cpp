#include "game/live/solid_actors.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/font.h"

namespace game {

using engine::Color;
using engine::Json;
using engine::Rect;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr double window = 80;  // metres from the area's origin; z counts from the world's
constexpr std::int64_t known_revision = 3;

constexpr std::string_view label = "Rivizere · solid footprint";
constexpr double label_size = 16;
const Color fill = Color::rgb(0x345c62, 0x40 / 255.0f), line = Color::rgb(0x82b6b9),
            backdrop = Color::rgb(0x081220, 0xcc / 255.0f), ink = Color::rgb(0xb9e4d9);

}  // namespace

engine::Result<SolidActors::Policy> SolidActors::Policy::load(const engine::Package& package) {
    auto clipper = Clipper::load(package);
    if (!clipper) return engine::Error{clipper.error()};
    return engine::read_document(
        package, "ports/loot-contact-v1/solid-policy-v1.json", [&](const engine::JsonReader& json) {
            const auto geometry = json["geometry"], offset = geometry["proxyOffsetLocal"];
            return Policy{.endpoint = json["endpoint"].text(),
                          .actor = json["request"]["actorId"].text(),
                          .request = json["request"].json(),
                          .poll_seconds = json["pollMs"].number() / 1000,
                          .most = static_cast<std::size_t>(std::max<std::int64_t>(json["maxActors"].integer(), 0)),
                          .offset = {offset["x"].number(), offset["z"].number()},
                          .half_width = geometry["halfWidthMeters"].number(),
                          .half_length = geometry["halfLengthMeters"].number(),
                          .height = geometry["heightMeters"].number(),
                          .clipper = *std::move(clipper)};
        });
}

void SolidActors::publish(std::vector<Hull> hulls) {
    hulls_ = std::move(hulls);
    contact_.set_actors(hulls_);
}

void SolidActors::update(const Moment& now) {
    if (const std::uint64_t session = world_.generation().value(); session != std::exchange(session_, session)) {
        publish({});
        newest_ = -1;
    }
    wait_ -= now.dt;
    if (wait_ > 0 || asking_ || !world_.ready()) return;
    wait_ = policy_.poll_seconds;
    tasks_.start(ask(now.place.origin));
}

engine::Task<> SolidActors::ask(Vec2 origin) {
    asking_ = true;
    const engine::Guard session(world_.generation());
    Json question = policy_.request;
    question["controllerActorId"] = world_.actor_id();
    const ApiResult reply = co_await world_.api(policy_.endpoint, std::move(question));
    asking_ = false;
    if (!session.holds()) co_return;
    const bool accepted = reply && accept(reply.data, origin);
    error_ = accepted ? "" : "World collision state unavailable";
}

// All of a reply or nothing.
bool SolidActors::accept(const Json& reply, Vec2 origin) {
    const Json* actors = engine::find(reply, "actors");
    if (!actors || !actors->is_array()) return false;
    std::vector<Hull> hulls;
    double newest = newest_;
    for (std::size_t i = 0; i < std::min(policy_.most, actors->size()); ++i) {
        const Json& row = (*actors)[i];
        const auto number = [&](const char* key) { return engine::number_or(row, key, NAN); };
        if (engine::text_or(row, "id") != policy_.actor || !hulls.empty()) return false;
        const Vec3 place{number("x"), number("y"), number("z")};
        const double yaw = number("yaw"), stamp = number("updatedAt");
        if (!std::isfinite(place.x + place.y + place.z + yaw + stamp)) return false;
        if (std::abs(place.x - origin.x) > window || std::abs(place.z) > window) continue;
        if (engine::integer_or(row, "revision", 0) != known_revision || stamp < newest_) return false;
        newest = std::max(newest, stamp);
        hulls.push_back(hull(place, yaw));
    }
    newest_ = newest;
    publish(std::move(hulls));
    return true;
}

Hull SolidActors::hull(Vec3 place, double yaw) const {
    Hull hull{.id = policy_.actor,
              .x = place.x,
              .z = place.z,
              .yaw = yaw,
              .half_width = policy_.half_width,
              .half_length = policy_.half_length,
              .bottom = place.y,
              .top = place.y + policy_.height};
    const Vec3 center = hull.world(policy_.offset, 0);
    hull.x = center.x, hull.z = center.z;
    return hull;
}

void SolidActors::draw(engine::Painter painter, const Moment& now) const {
    for (const Hull& hull : hulls_) {
        std::array<Vec2, 4> ground;
        constexpr std::array<Vec2, 4> corners = {Vec2{-1, -1}, {1, -1}, {1, 1}, {-1, 1}};
        for (std::size_t i = 0; i < corners.size(); ++i)
            ground[i] =
                now.place.local(hull.world({corners[i].x * hull.half_width, corners[i].y * hull.half_length}, 0));
        const Clipper::Polygon& seen = policy_.clipper.present(ground, now.screen);
        if (seen.size() < 3) continue;
        painter.polygon(seen, fill);
        for (std::size_t i = 0; i < ground.size(); ++i)
            if (const auto edge = policy_.clipper.segment(ground[i], ground[(i + 1) % ground.size()], now.screen))
                painter.line(edge->first, edge->second, line, 2);

        Vec2 middle;
        for (const Vec2 point : seen) middle += point / static_cast<double>(seen.size());
        const Rect& view = now.screen.viewport();
        const double width = font_->width(label, label_size), aside = width / 2 + 8;
        middle.x = std::clamp(middle.x, view.x + aside, std::max(view.x + aside, view.right() - aside));
        middle.y = std::clamp(middle.y, view.y + 23, std::max(view.y + 23, view.bottom() - 8));
        painter.rect({middle.x - aside, middle.y - 21, width + 16, 26}, backdrop);
        painter.text(font_, label_size, label, {middle.x - width / 2, middle.y - 2}, ink);
    }
}

}  // namespace game
