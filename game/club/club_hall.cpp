#include "game/club/club_hall.h"

#include <algorithm>
#include <cmath>

#include "engine/base/slices.h"
#include "engine/canvas/still_texture.h"
#include "engine/files/pack.h"
#include "game/render/see_through.h"
#include "game/render/shade.h"
#include "game/view/draw_order.h"
#include "game/view/writing_scale.h"

namespace game {

using engine::Color;
using engine::Error;
using engine::Painter;
using engine::pi;
using engine::Rect;
using engine::Result;
using engine::Task;
using engine::TextureRef;
using engine::Vec2;
using engine::Vec3;

namespace {

const std::string things_pages = "ports/pixel-club-v1/bakes-v3/props-",
                  ball_pages = "ports/pixel-club-v1/bakes-v3/disco-",
                  crowd_pages = "ports/pixel-club-v1/bakes-v1/crowd-",
                  beam_pages = "ports/pixel-club-v1/finish-v1/beams-";

// The hall, in metres from its middle.
constexpr double half_width = 26, half_depth = 36, height = 24;
constexpr double stage_half = 15, stage_height = 1.2, stage_edge = -22, ramp_end = -18;
constexpr double reflections_half = 20, above_floor = 0.035, before_wall = 0.3;
constexpr Rect chart{-12, 13.8, 24, 7};  // its upper edge counts upwards
constexpr double chart_at = -34.13;
constexpr Vec3 turntables{0, stage_height, -31};

// Draw orders: whoever is in the hall stands before all of it.
enum Order {
    nothing = order::club_hall,
    floor_order,
    light_order,
    side_order,
    stage_order,
    ramp_order,
    wall_order,
    field_order,
    chart_order
};

constexpr Color dark = Color::rgb(0x0b1325), ink = Color::rgb(0xe2e7ee);
constexpr double steps_a_second = 12, farthest = 80;  // metres
constexpr double name_height = 2.7;                   // metres
constexpr double quietest = 0.0005, loud = 0.3, speakers_bass = 0.08;

// From which eighth of a circle one looks.
std::size_t side_of(double angle) {
    return static_cast<std::size_t>(engine::positive_modulo(std::round(angle * 4 / pi), ClubPlan::sides));
}

Rect whole(const TextureRef& texture) { return {0, 0, double(texture->width()), double(texture->height())}; }

}  // namespace

// ---- Loading

Task<Result<std::unique_ptr<ClubHall>>> ClubHall::load(const engine::Package& package, engine::Scheduler& scheduler,
                                                       const ClubPlan& plan, const GameFonts& fonts) {
    engine::Slices slices(scheduler);
    Pictures pictures;
    std::vector<std::pair<std::string, TextureRef*>> files{
        {plan.files.floor, &pictures.floor},  {plan.files.reflections, &pictures.reflections},
        {plan.files.north, &pictures.north},  {plan.files.south, &pictures.south},
        {plan.files.west, &pictures.west},    {plan.files.east, &pictures.east},
        {plan.files.fields, &pictures.fields}};
    for (const auto& [name, pages] : {std::pair(&things_pages, &pictures.things),
                                      {&crowd_pages, &pictures.crowd},
                                      {&ball_pages, &pictures.balls},
                                      {&beam_pages, &pictures.beams}})
        for (std::size_t side = 0; side < pages->size(); ++side)
            files.emplace_back(*name + std::to_string(side) + ".png", &(*pages)[side]);
    co_await engine::arrival(package, scheduler, plan.files.floor);
    EarlyPictures early;
    for (const auto& [file, texture] : files) {
        const auto read = engine::PackedTexture::read(package, file);
        if (!read) co_return Error{read.error()};
        *texture = *read;
        early.add(*texture);
        co_await slices.rest();
    }
    auto chart = ChartArt::load(package);
    if (!chart) co_return Error{chart.error()};
    std::unique_ptr<ClubHall> hall(new ClubHall(plan, fonts, std::move(pictures), *std::move(chart)));
    hall->early_ = std::move(early);
    co_return hall;
}

ClubHall::ClubHall(const ClubPlan& plan, const GameFonts& fonts, Pictures pictures, ChartArt chart_art)
    : plan_(plan),
      pictures_(std::move(pictures)),
      chart_(std::move(chart_art)),
      letters_{.font = fonts.text, .size = 16, .outline = dark, .outline_width = 2} {
    const auto surface = [this](const TextureRef& texture, const Rect& source, Vec3 corner, Vec3 right, Vec3 down,
                                int order) -> Face& {
        Face& face = surfaces_.emplace_back(Face::picture(texture, source, corner, right, down));
        face.order = order;
        return face;
    };
    const TextureRef& floor = pictures_.floor;
    const double across = floor->width() / (2 * half_width), along = floor->height() / (2 * half_depth);
    const auto part = [&](double x, double z, double width, double depth) {  // of the floor's picture
        return Rect{(x + half_width) * across, (z + half_depth) * along, width * across, depth * along};
    };
    surface(floor, whole(floor), {-half_width, 0, -half_depth}, {2 * half_width, 0, 0}, {0, 0, 2 * half_depth},
            floor_order);
    const double stage_depth = stage_edge + half_depth, ramp = ramp_end - stage_edge;
    surface(floor, part(-stage_half, -half_depth, 2 * stage_half, stage_depth),
            {-stage_half, stage_height, -half_depth}, {2 * stage_half, 0, 0}, {0, 0, stage_depth}, stage_order);
    surface(floor, part(-stage_half, stage_edge, 2 * stage_half, ramp), {-stage_half, stage_height, stage_edge},
            {2 * stage_half, 0, 0}, {0, -stage_height, ramp}, ramp_order);
    // Beside the stage its sides, as dark as the floor there.
    const Rect shade = part(-half_width + 1, -half_depth + 1, 1, 1);
    for (const int side : {-1, 1}) {
        const double x = side * stage_half, back = -half_depth;
        const Vec3 far_top{x, stage_height, back}, edge_top{x, stage_height, stage_edge}, ramp_foot{x, 0, ramp_end},
            far_foot{x, 0, back};
        Face& face = surface(floor, shade, {}, {}, {}, side_order);
        const Vec3 corners[] = {far_top, edge_top, ramp_foot, far_foot};
        for (std::size_t i = 0; i < 4; ++i) face.corners[i].at = corners[side < 0 ? i : 3 - i];
    }

    struct Wall {
        const TextureRef& picture;
        Vec3 corner, right, inward;
    };
    const Wall walls[] = {{pictures_.north, {-half_width, height, -half_depth}, {2 * half_width, 0, 0}, {0, 0, 1}},
                          {pictures_.south, {half_width, height, half_depth}, {-2 * half_width, 0, 0}, {0, 0, -1}},
                          {pictures_.west, {-half_width, height, half_depth}, {0, 0, -2 * half_depth}, {1, 0, 0}},
                          {pictures_.east, {half_width, height, -half_depth}, {0, 0, 2 * half_depth}, {-1, 0, 0}}};
    for (std::size_t i = 0; i < fields_.size(); ++i) {
        const Wall& wall = walls[i];
        surface(wall.picture, whole(wall.picture), wall.corner, wall.right, {0, -height, 0}, wall_order);
        for (std::size_t frame = 0; frame < plan_.fields.size(); ++frame) {
            fields_[i][frame] = Face::picture(pictures_.fields, plan_.fields[frame],
                                              wall.corner + wall.inward * before_wall, wall.right, {0, -height, 0});
            fields_[i][frame].order = field_order;
        }
    }
    for (const Dancer& dancer : plan_.dancers) names_.push_back({dancer.place, dancer.name + " · BOT"});
    screen_ = Face::picture(chart_.texture(), whole(chart_.texture()), {chart.x, chart.y, chart_at},
                            {chart.width, 0, 0}, {0, -chart.height, 0});
    screen_.order = chart_order;
    reflections_ = Face::picture(pictures_.reflections, whole(pictures_.reflections), {}, {}, {});
    reflections_.order = light_order;
}

// ---- One picture

struct ClubHall::Pen {
    Sprite sprite(const ClubFrame& frame, Vec3 place, double lift = 0) const {
        const Navigation& view = screen.navigation();
        const Vec2 ground{place.x, place.z};
        const double scale = screen.sprite_scale(ground) * view.camera().bake.pixels_per_meter / frame.density;
        if (scale <= 0 || (ground - view.focus).length() >= farthest) return {};
        const Vec2 foot = screen.screen_pixel(ground, place.y + lift);
        const Rect target{std::round(foot.x - frame.foot.x * scale), std::round(foot.y - frame.foot.y * scale),
                          frame.source.width * scale, frame.source.height * scale};
        if (target.intersection(screen.viewport()).empty()) return {};
        const int raised = static_cast<int>(std::round(place.y * order::per_meter_up));
        return {frame.source, target, view.depth_order(ground) + raised};
    }
    void draw(const TextureRef& page, const Sprite& sprite, float opacity = 1) const {
        if (!sprite.target.empty())
            painter.at(sprite.order).region(page, sprite.source, sprite.target, Color{.a = opacity});
    }
    void draw_thing(const TextureRef& page, const ClubFrame& frame, Vec3 place) const {
        const Sprite thing = sprite(frame, place);
        draw(page, thing, see_through(screen, {place.x, place.z}, thing.target, screen.navigation().focus));
    }

    const Painter& painter;
    const ScreenMapping& screen;
};

void ClubHall::draw(Painter painter, const Moment& now, const Show& show, OwnShape& own) {
    const double angle = now.view().view_angle();
    const int jockey = !show.jockey ? -1
                       : show.still ? 0
                                    : static_cast<int>(engine::positive_modulo(*show.jockey, 1) * 3);
    const std::pair step{show.still ? 0 : static_cast<int>(show.seconds * steps_a_second), jockey};
    const bool news = chart_.update(show.prices);
    if (std::exchange(step_, step) != step || news) picture_.forget();
    picture_.draw(painter, now.screen, [&](const Painter& kept) {
        const Pen pen{kept, now.screen};
        const double ball = show.still ? 0 : show.seconds * plan_.ball_speed;
        draw_surfaces(kept, now.screen, show, ball * plan_.reflections_part);
        draw_things(pen, show, angle, ball);
        draw_crowd(pen, show, side_of(angle), jockey);
        draw_names(kept, now);
    });
    for (const Sprite& robot : robots_)
        if (auto shape = own.pen(painter, robot.target, robot.order))
            shape->region(pictures_.crowd[side_of(angle)], robot.source, robot.target);
}

void ClubHall::draw_surfaces(const Painter& painter, const ScreenMapping& screen, const Show& show, double angle) {
    painter.at(nothing).rect(screen.viewport(), dark);
    const FaceView camera(screen);
    for (const Face& face : surfaces_) camera.draw(painter, face);

    constexpr double half = reflections_half;
    constexpr Vec3 corners[] = {
        {-half, above_floor, -half}, {half, above_floor, -half}, {half, above_floor, half}, {-half, above_floor, half}};
    for (std::size_t i = 0; i < 4; ++i) reflections_.corners[i].at = turned(corners[i], angle);
    camera.draw(painter, reflections_);

    const bool plays = !show.still && show.music.playing && show.music.energy > quietest;
    const std::size_t level = show.music.energy > loud ? ClubPlan::field_frames : 0,
                      step = static_cast<std::size_t>(show.seconds / 47 * 8);
    for (std::size_t wall = 0; wall < fields_.size(); ++wall)
        camera.draw(painter, fields_[wall][level + (plays ? (step + 2 * wall) % ClubPlan::field_frames : 0)]);
    camera.draw(painter, screen_);
}

void ClubHall::draw_things(const Pen& pen, const Show& show, double angle, double ball) const {
    const bool plays = !show.still && show.music.playing && show.music.energy > quietest;
    const std::size_t side = side_of(angle), beams = side_of(angle - ball * plan_.reflections_part),
                      mirrors = side_of(angle - ball);
    pen.draw(pictures_.beams[beams], pen.sprite(plan_.beams, {}));
    for (const ClubPlan::Thing& thing : plan_.things) {
        std::size_t state = 0;
        if (plays && thing.id == "booth") state = static_cast<std::size_t>(show.seconds / 0.6) % 3;
        if (plays && thing.id.starts_with("speaker") && show.music.bass > speakers_bass)
            state = 1 + static_cast<std::size_t>(show.seconds * 18) % 2;
        const std::vector<ClubFrame>& states = thing.states[side];
        pen.draw_thing(pictures_.things[side], states[std::min(state, states.size() - 1)], thing.place);
    }
    pen.draw_thing(pictures_.balls[mirrors], plan_.ball.states[mirrors][0], plan_.ball.place);
}

void ClubHall::draw_crowd(const Pen& pen, const Show& show, std::size_t side, int jockey) {
    robots_.clear();
    const std::vector<Dancer>& dancers = show.crowd.dancers();
    for (std::size_t i = 0; i < dancers.size(); ++i) {
        const Crowd::Step step = show.crowd.step(i);
        const Vec2 ground = dancers[i].place;
        draw_shade(pen.painter, pen.screen, ground);
        robots_.push_back(pen.sprite(plan_.figures[i * ClubPlan::poses + static_cast<std::size_t>(step.pose)],
                                     {ground.x, 0, ground.y}, step.lift));
    }
    if (jockey >= 0)
        robots_.push_back(
            pen.sprite(plan_.figures[dancers.size() * ClubPlan::poses + static_cast<std::size_t>(jockey)], turntables));
    for (const Sprite& robot : robots_) pen.draw(pictures_.crowd[side], robot);
}

void ClubHall::draw_names(const Painter& painter, const Moment& now) {
    const auto away = [&](const Name& name) { return (name.place - now.self).length(); };
    const auto shown = names_.begin() + static_cast<std::ptrdiff_t>(plan_.labels);
    std::partial_sort(names_.begin(), shown, names_.end(),
                      [&](const Name& a, const Name& b) { return away(a) < away(b); });
    const double scale = writing_scale(now.screen);
    engine::Lettering letters = letters_;
    letters.scale = scale;
    const BakeView& bake = now.view().camera().bake;
    written_.clear();
    for (const Name& name : std::span(names_).first(plan_.labels)) {
        const double size = now.screen.sprite_scale(name.place);
        if (away(name) >= plan_.label_distance || size <= 0) continue;
        // Upright like the robot below.
        const double up = name_height * std::cos(bake.pitch) * bake.pixels_per_meter * size;
        const Vec2 foot = now.screen.screen_pixel(name.place);
        const double width = letters.width(name.text) * scale, height = letters.line_height() * scale;
        Rect line{std::round(foot.x - width / 2), std::round(foot.y - up) - height, width, height};
        for (const Rect& nearer : written_)
            if (!line.intersection(nearer).empty()) line.y = nearer.y - height;
        written_.push_back(line);
        const Painter pen =
            painter.at(order::club_names)
                .transformed(engine::Transform::translation(line.position()) * engine::Transform::scaling(scale));
        letters.draw(pen, name.text, {}, ink);
    }
}

}  // namespace game
