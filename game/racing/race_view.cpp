#include "game/racing/race_view.h"

#include "game/racing/prediction.h"

namespace game {

using engine::Color;
using engine::Painter;
using engine::Rect;
using engine::Vec2;

namespace {

constexpr double rows = 360, least_columns = 300;  // pixels of the art
constexpr double drawn_size = 12;                  // metres away; there a figure has its own size
constexpr double prop_zoom = 1.5;                  // things are larger than the ground asks for
constexpr std::size_t trail_points = 12;
constexpr double trail_step = 1.2;     // metres
constexpr double slowest_frame = 0.3;  // seconds
constexpr double name_size = 8;
constexpr double sliding = 1.5;  // how far a rider turns into a bend, of the front wheel's angle
constexpr double waves = 2.2;    // a second
constexpr Color own_name = Color::rgb(0x93ffdc), other_name = Color::rgb(0xf1dbff);

Vec2 whole(Vec2 at) { return {std::round(at.x), std::round(at.y)}; }

int eighths(double depth) { return int(std::lround(drawn_size * 8 / depth)); }  // of a figure's own size

// Each has two pictures, half of them apart: with one arm up, and with both.
constexpr int other_pose = 4;

const std::string& watcher_name(int who, bool left) {
    static const std::vector<std::string> names = [] {
        std::vector<std::string> all;
        for (int i = 0; i < 16; ++i) all.push_back(fmt::format("watcher-{}-{}", i / 2, i % 2 ? "left" : "right"));
        return all;
    }();
    return names[std::size_t(who * 2 + left)];
}

art::Ramp light_of(const Racer& racer) {
    constexpr art::Ramp lights[] = {art::neon, art::sakura, art::violet, art::gold};
    return lights[racer.id.empty() ? 0 : std::size_t(racer.id.back()) % 4];
}

}  // namespace

RaceView::RaceView(const Course& course, const ChaseCamera& camera, const RaceScenery& scenery,
                   std::shared_ptr<Wardrobe> wardrobe, engine::FontRef letters)
    : course_(course),
      camera_(camera),
      scenery_(scenery),
      street_(course, scenery_),
      wardrobe_(std::move(wardrobe)),
      letters_(std::move(letters)),
      expected_(wardrobe_) {}

RaceView::Rider RaceView::Rider::of(const Racer& racer, const Car& shown, bool self) {
    constexpr double least_brake = 0.15, least_speed = 8;
    return {.racer = &racer,
            .place = shown.place,
            .yaw = shown.yaw,
            .speed = std::abs(shown.forward),
            .lean = shown.steering,
            .slides = shown.controls.handbrake > least_brake && shown.forward > least_speed,
            .self = self};
}

void RaceView::draw(Painter painter, Vec2 screen, const Moment& now) {
    const double columns = std::max(least_columns, std::ceil(rows * screen.x / screen.y / 2) * 2);
    const double high = std::ceil(columns * screen.y / screen.x);
    if (!target_ || target_->width() != int(columns) || target_->height() != int(high))
        target_ = std::make_shared<engine::Target>(int(columns), int(high));
    ChaseCamera camera = camera_;
    camera.middle = columns / 2;
    camera.horizon += (high - rows) / 3;  // an upright screen shows more sky, and more road
    camera.follow(now.place, now.yaw);
    hour_ = now.hour;
    const StreetColors& colors = StreetColors::at(hour_);

    ChasePen pen(painter.into(target_), camera);
    draw_sky(pen, colors);
    draw_lake(pen, colors);
    draw_street(pen, colors, now);
    for (const Rider& rider : now.riders) draw_trail(pen, rider);  // also of who is out of sight
    for (const Standing& thing : standing_) draw_standing(pen, colors, now, thing);
    draw_names(pen, now);
    draw_petals(pen, now.seconds, now.speed);
    painter.picture(target_, {0, 0, screen.x, screen.y});
}

// ---- Sky and water

double RaceView::column(const ChasePen& pen, double at) const {
    const double round = scenery_.shores[0]->width();
    return engine::positive_modulo(at - pen.camera.yaw * round / (2 * engine::pi), round);
}

void RaceView::draw_sky(ChasePen& pen, const StreetColors& colors) const {
    const double horizon = std::round(pen.camera.horizon), wide = pen.camera.middle * 2;
    for (std::size_t band = 0; band < colors.sky.size(); ++band) {
        const double from = horizon * double(band) / 6.3, to = band == 5 ? horizon : horizon * double(band + 1) / 6.3;
        pen.pen.rect({0, std::round(from), wide, std::round(to) - std::round(from)}, colors.sky[band]);
    }
    if (hour_ == Hour::night) {
        for (int i = 0; i < 90; ++i)
            if (const double x = column(pen, chance(i, 1) * 2048); x < wide)
                pen.pen.rect({std::floor(x), std::floor(chance(i, 2) * chance(i, 3) * horizon * 0.64), 1, 1},
                             tone(art::cloth, 4, i % 4 ? 0.45f : 0.95f));
        const Vec2 moon{column(pen, 1425), 27};
        pen.pen.circle(moon, 12, Color::rgb(0xd9cdee));
        pen.pen.circle(moon - Vec2{1, 1}, 10.4, tone(art::cloth, 4));
    }
    const engine::TextureRef& shore = scenery_.shores[std::size_t(hour_)];
    const double round = shore->width(), high = shore->height(), start = std::round(column(pen, 0));
    for (double x = start - round; x < wide; x += round) pen.pen.picture(shore, {x, horizon - high, round, high});
}

// A mirror: rows of the shore upside down, each moved a little, and more of the water's own colour toward the viewer.
void RaceView::draw_lake(ChasePen& pen, const StreetColors& colors) const {
    const engine::TextureRef& shore = scenery_.shores[std::size_t(hour_)];
    const double horizon = std::round(pen.camera.horizon), wide = pen.camera.middle * 2, bottom = target_->height(),
                 round = shore->width(), high = shore->height(), start = std::round(column(pen, 0));
    pen.pen.rect({0, horizon, wide, bottom - horizon}, colors.water);
    for (double below = 0; below * 0.86 + 2 < high; below += 2) {
        const int row = int(below < 24 ? below / 2 : 12 + (below - 24) / 3);
        const double sway = std::round((chance(row, 7) - 0.5) * (1 + below * 0.07));
        const auto shine = float(1 - std::min(0.86, 0.28 + below * 0.006));
        const double from = high - 2 - std::floor(below * 0.86);
        for (double x = start - round + sway; x < wide; x += round)
            pen.pen.region(shore, {0, from, round, 2}, {x, horizon + below, round, 2}, Color{1, 1, 1, shine});
    }
    for (int i = 0; i < 160; ++i) {  // ripples that catch the light
        const double depth = 9 + 110 * chance(i, 31) * chance(i, 32);
        const Vec2 at = whole(pen.camera.project({(chance(i, 33) - 0.5) * depth * 2.4, depth}));
        pen.pen.rect({at.x, at.y, std::max(2.0, std::round(660 / depth * chance(i, 34))), 1},
                     (i % 3 ? colors.sky[5] : colors.glint).faded(0.34f));
    }
}

// ---- The road

void RaceView::draw_street(ChasePen& pen, const StreetColors& colors, const Moment& now) {
    const ChaseCamera& camera = pen.camera;
    const int nearest = course_.nearest(camera.at);
    nodes_.clear(), things_.clear(), watchers_.clear(), standing_.clear();
    const auto depth = [&](int i) { return camera.seen(course_.node(i)).depth; };
    const int reach = std::min(int(camera.far / 4), course_.count() / 2);  // either way: some turn around
    for (int i = 0; i < course_.count(); ++i) {
        const int apart = std::abs(i - nearest), along = std::min(apart, course_.count() - apart);
        if (depth(i) < camera.far && depth(i) > -6 && (along <= reach || street_.faces(i, camera.at)))
            nodes_.push_back(i);
    }
    std::ranges::stable_sort(nodes_, std::greater(), [&](int i) { return depth(i) + depth(i + 1); });
    for (const int i : nodes_) street_.draw_ground(pen, i, colors);
    for (const int i : nodes_) street_.draw_road(pen, i, colors);
    for (const int i : nodes_) street_.draw_marks(pen, i, colors);

    using Kind = Standing::Kind;
    const auto stand = [&](Vec2 place, Kind kind, std::size_t index) {
        const ChaseCamera::Seen seen = camera.seen(place);
        if (seen.depth >= camera.near && seen.depth <= camera.far && std::abs(seen.aside) < 1.5 * seen.depth + 4)
            standing_.push_back({seen.depth, kind, index});
    };
    for (const int i : nodes_) {
        if (i == course_.start) stand(course_.node(i), Kind::gate, 0);
        for (const RaceScenery::Thing& thing : scenery_.things[std::size_t(i)]) things_.push_back(&thing);
        find_watchers(i);
    }
    for (std::size_t i = 0; i < scenery_.houses.size(); ++i) {
        const RaceScenery::House& house = scenery_.houses[i];
        const double front = camera.seen(house.corner).depth, back = camera.seen(house.along).depth;
        if (std::max(front, back) > camera.near && std::min(front, back) < camera.far)
            standing_.push_back({std::max(front, back), Kind::house, i});
    }
    for (std::size_t i = 0; i < things_.size(); ++i) stand(things_[i]->place, Kind::thing, i);
    for (std::size_t i = 0; i < watchers_.size(); ++i) stand(watchers_[i].place, Kind::watcher, i);
    for (std::size_t i = 0; i < now.riders.size(); ++i) stand(now.riders[i].place, Kind::rider, i);
    std::ranges::stable_sort(standing_, std::greater(), &Standing::depth);
}

// People stand along the streets of the city.
void RaceView::find_watchers(int node) {
    const RaceScenery::Bank& bank = scenery_.banks[std::size_t(node)];
    for (const double side : {-1.0, 1.0}) {
        if ((side < 0 ? bank.left : bank.right) != 'c') continue;
        for (int k = 0; k < 3; ++k) {
            if (chance(node, k, 91) > 0.36) continue;
            const Vec2 at = course_.node(node) + course_.right_of(node) * (side * (9 + 2.2 * chance(node, k, 92))) +
                            (course_.node(node + 1) - course_.node(node)) * (0.25 * k);
            watchers_.push_back({at, int(chance(node, k, 93) * 7.99), side < 0, chance(node, k, 94)});
        }
    }
}

void RaceView::draw_standing(ChasePen& pen, const StreetColors& colors, const Moment& now, const Standing& thing) {
    const auto picture = [&](const RaceScenery::Frame* frame, Vec2 place) {
        if (!frame) return;
        const Vec2 at = whole(pen.camera.project(pen.camera.seen(place)) - frame->foot);
        pen.pen.region(scenery_.sprites[std::size_t(hour_)], frame->source,
                       {at.x, at.y, frame->source.width, frame->source.height});
    };
    switch (thing.kind) {
        case Standing::Kind::gate:
            return street_.draw_gate(pen, hour_);
        case Standing::Kind::house:
            return street_.draw_house(pen, scenery_.houses[thing.index], hour_);
        case Standing::Kind::thing: {
            const RaceScenery::Thing& stands = *things_[thing.index];
            return picture(scenery_.thing(stands.asset, prop_zoom * pen.camera.focal / thing.depth), stands.place);
        }
        case Standing::Kind::watcher: {
            const Watcher& watcher = watchers_[thing.index];
            const bool cheers = std::fmod(now.seconds * waves + watcher.beat, 1) < 0.5;
            const int pose = cheers ? watcher.who ^ other_pose : watcher.who;
            return picture(scenery_.figure(watcher_name(pose, watcher.left), eighths(thing.depth)), watcher.place);
        }
        case Standing::Kind::rider:
            return draw_rider(pen, colors, now.riders[thing.index], now.seconds);
    }
}

// ---- Riders

void RaceView::expect(Loadout rider, double seconds) {
    rider.weapon = rider.back = no_item;
    rider.mobility = Mobility::cycle;
    expected_.dress(rider, seconds);
    expected_.present({.facing = Facing::back, .animation = "run", .seconds = seconds});
}

RaceView::Known& RaceView::known(const Rider& rider) {
    const Racer& racer = *rider.racer;
    if (const auto found = known_.find(racer.id); found != known_.end()) return found->second;
    ResolvedLoadout look =
        wardrobe_->resolver().resolve_peer(racer.mask, no_item, racer.kinds, {true, std::string(hover_cycle)});
    std::string name = rider.self ? "YOU" : racer.name + (racer.bot ? " · CPU" : "");
    const double wide = letters_->width(name, name_size);
    return known_.emplace(racer.id, Known{Avatar(wardrobe_), std::move(look.loadout), std::move(name), wide, {}})
        .first->second;
}

// Two lines of light behind the wheels, where they really were.
void RaceView::draw_trail(ChasePen& pen, const Rider& rider) {
    std::vector<Vec2>& been = known(rider).been;
    const double moved = been.empty() ? 100 : (rider.place - been.back()).length();
    if (moved > 3 + std::abs(rider.speed) * slowest_frame) been.clear();  // put back onto the road, not ridden there
    if (moved > trail_step) been.push_back(rider.place);
    if (been.size() > trail_points) been.erase(been.begin());
    for (std::size_t i = 1; i < been.size(); ++i) {
        const Vec2 way = been[i] - been[i - 1], right = Vec2{way.y, -way.x} / std::max(0.01, way.length());
        const auto strength = 0.8f * float(i) / float(been.size());
        for (const double wheel : {-0.24, 0.24}) {
            const Vec2 in = right * (wheel - 0.08), out = right * (wheel + 0.08);
            pen.fill({pen.corner(been[i - 1] + in), pen.corner(been[i] + in), pen.corner(been[i] + out),
                      pen.corner(been[i - 1] + out)},
                     tone(light_of(*rider.racer), 3, strength));
        }
    }
}

void RaceView::draw_rider(ChasePen& pen, const StreetColors& colors, const Rider& rider, double seconds) {
    const ChaseCamera::Seen seen = pen.camera.seen(rider.place);
    const Vec2 foot = whole(pen.camera.project(seen));
    const double size = std::clamp(std::round(drawn_size * 8 / seen.depth), 1.0, 10.0) / 8;  // by eighths
    const auto oval = [&](double radius, Color color) {
        pen.pen.transformed({radius, 0, 0, radius * 0.32, foot.x, foot.y}).circle({}, 1, color, 20);
    };
    for (const double radius : {24.0, 18.0}) oval(radius * size, tone(light_of(*rider.racer), 3, 0.13f));
    oval(15 * size, tone(art::night, 0, 0.5f));

    auto& [figure, look, name, name_width, been] = known(rider);
    figure.dress(look, seconds);
    const double slide = rider.slides ? sliding * rider.lean : 0;  // who drifts looks into the bend
    const double turned = shortest_turn(pen.camera.yaw, rider.yaw + slide) / (engine::pi / 4);
    const auto facing = Facing((int(std::lround(turned)) % 8 + 8 + 4) % 8);  // straight ahead one sees its back
    figure.present({.facing = facing,
                    .animation = rider.speed > 10  ? "run"
                                 : rider.speed > 1 ? "walk"
                                                   : "idle",
                    .seconds = seconds});
    figure.draw(pen.pen, foot, size, colors.people, {.lean = rider.lean * 0.5});
    constexpr std::string_view smoke[] = {"smoke-0", "smoke-1", "smoke-2", "smoke-3"};
    const double away = rider.lean > 0 ? -1 : 1;  // a slide throws it to the outside
    for (int age = 3; rider.slides && age >= 0; --age)
        if (const RaceScenery::Frame* puff = scenery_.figure(smoke[age], eighths(seen.depth))) {
            const Vec2 at = whole(foot + Vec2{away * 8 * size * (0.6 + 1.5 * age), size * 1.6 * age + 1} - puff->foot);
            pen.pen.region(scenery_.sprites[std::size_t(hour_)], puff->source,
                           {at.x, at.y, puff->source.width, puff->source.height});
        }
}

// Where two names would touch, the nearer one stays.
void RaceView::draw_names(ChasePen& pen, const Moment& now) {
    std::array<Rect, RaceState::most_racers> taken;
    std::size_t count = 0;
    for (auto at = standing_.rbegin(); at != standing_.rend() && count < taken.size(); ++at) {
        if (at->kind != Standing::Kind::rider) continue;
        const Rider& rider = now.riders[at->index];
        const Known& racer = known(rider);
        const ChaseCamera::Seen seen = pen.camera.seen(rider.place);
        const Vec2 head =
            whole(pen.camera.project(seen) - Vec2{racer.name_width / 2, 75 * std::min(1.0, drawn_size / seen.depth)});
        const Rect area{head.x - 2, head.y - 8, racer.name_width + 4, 11};
        const auto touches = [&](const Rect& other) { return !area.intersection(other).empty(); };
        if (std::any_of(taken.begin(), taken.begin() + std::ptrdiff_t(count), touches)) continue;
        taken[count++] = area;
        for (const Vec2 by : {Vec2{-1, 0}, {1, 0}, {0, -1}, {0, 1}})
            pen.pen.text(letters_, name_size, racer.name, head + by, tone(art::night, 0));
        pen.pen.text(letters_, name_size, racer.name, head, rider.self ? own_name : other_name);
    }
}

// Speed draws them out.
void RaceView::draw_petals(ChasePen& pen, double seconds, double speed) const {
    for (int i = 0; i < 54; ++i) {
        const double deep = 5 + engine::positive_modulo(36 * chance(i, 81) - seconds * std::max(2.0, speed), 36),
                     up = 0.3 + engine::positive_modulo(8 * chance(i, 82) - seconds * 0.6, 8),
                     aside = (chance(i, 83) - 0.5) * 2.2 * deep;
        const Vec2 a = whole(pen.camera.project({aside, deep}, up)),
                   b = whole(pen.camera.project({aside, deep + speed * 0.017}, up));
        pen.pen.line(a, b + Vec2{1, 0}, tone(art::sakura, i % 3 ? 3 : 4, 0.8f), deep < 13 ? 2 : 1);
    }
}

}  // namespace game
