#include "game/hud/minimap.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace game {

using engine::Color;
using engine::Image;
using engine::JsonReader;
using engine::Lettering;
using engine::Painter;
using engine::Rect;
using engine::Vec2;

namespace {

constexpr char policy_file[] = "ports/compact-minimap-v1/policy-v1.json";
constexpr char meadow_file[] = "ports/king-slime-v1/policy-v1.json";

constexpr double map_pixel = 2;     // logical pixels
constexpr int rim = 6;              // map pixels around the land
constexpr double mark_margin = 4;   // map pixels that a mark keeps from the rim
constexpr double smoothing = 0.05;  // of the frame rate, by each frame
constexpr Color outline = Color::rgb(0x0b1325), ink = Color::rgb(0xfff8ee), soft = Color::rgb(0xc7ccd8);
constexpr Color beyond = Color::rgb(0x263356), worn = Color::rgb(0xb08a64), room = Color::rgb(0x648277),
                dance_floor = Color::rgb(0x4b3484);

// The maps of places that aren't outdoors.
struct IndoorMap {
    PlaceKind place;
    const char* title;
    Rect bounds;
    Color floor;
    Vec2 exit;       // the way out
    MapMark beside;  // and what else is worth a visit
    Vec2 there;
};
constexpr IndoorMap indoor_maps[] = {
    {PlaceKind::dungeon, "SAKURA SLUICE", {-14, -60, 28, 104}, Color::rgb(0x344b42), {0, 39}, MapMark::npc, {0, -39}},
    {PlaceKind::club, "ZIZUVEVOR IVER", {-26, -36, 52, 72}, Color::rgb(0x303446), {3.25, 33}, MapMark::npc, {0, -31}},
    {PlaceKind::tower, "TAMRIK CORP", {-33, -41, 66, 82}, Color::rgb(0x344b49), {0, 38}, MapMark::portal, {-6, -23}}};

const IndoorMap* indoor_map(PlaceKind place) {
    const auto* const map = std::ranges::find(indoor_maps, place, &IndoorMap::place);
    return map == std::end(indoor_maps) ? nullptr : map;
}

Vec2 turned(Vec2 v, double angle) {
    return {std::cos(angle) * v.x - std::sin(angle) * v.y, std::sin(angle) * v.x + std::cos(angle) * v.y};
}

// Puts values in the places of "%.1f" and "%d", and leaves all else alone.
std::string filled(std::string text, std::initializer_list<double> values) {
    std::size_t from = 0;
    for (const double value : values) {
        const std::size_t at = text.find("%.1f", from);
        if (at == std::string::npos) break;
        const std::string written = std::isfinite(value) ? fmt::format("{:.1f}", value) : "--";
        text.replace(at, 4, written);
        from = at + written.size();
    }
    return text;
}

}  // namespace

engine::Result<MinimapPolicy> MinimapPolicy::load(const engine::Package& package) {
    engine::Documents documents(package);
    MinimapPolicy policy = documents.read(policy_file, [](const JsonReader& json) {
        const JsonReader map = json["map"], circle = json["circle"], legend = json["legendDisclosure"];
        MinimapPolicy read{.size = {map["width"].number(), map["height"].number()},
                           .center = circle["center"].vec2(),
                           .right = map["rightInset"].number(),
                           .top = map["top"].number(),
                           .radius = circle["radius"].number(),
                           .meters_high = map["metersHigh"].number(),
                           .title = json["title"]["text"].text(),
                           .coordinates = json["coordinates"]["label"].text(),
                           .button = legend["buttonText"].text(),
                           .tooltip = legend["tooltip"].text(),
                           .heading = legend["heading"].text(),
                           .button_rect = legend["buttonRect"].rect(),
                           .refresh_seconds = json["limits"]["refreshSeconds"].number(),
                           .most_markers = static_cast<std::size_t>(json["limits"]["maxPoiMarkers"].integer()),
                           .most_scenery = static_cast<std::size_t>(json["limits"]["maxSceneryMarkers"].integer()),
                           .ground = json["groundColors"]["ground-0"].color()};
        for (const JsonReader& row : json["legend"].items())
            read.legend.push_back({row["kind"].text(), row["label"].text(), row["color"].color()});
        for (const JsonReader& asset : json["decorationColors"].members())
            read.decorations[asset.key()] = asset.color();
        for (const JsonReader& building : json["buildings"].items())
            read.buildings.push_back({building["rect"].rect(), building["color"].color()});
        for (const JsonReader& door : json["doors"].items()) read.doors.push_back(door.vec2());
        if (read.radius <= 0 || read.meters_high <= 0) circle["radius"].refuse("leaves no map");
        return read;
    });
    policy.bounds = documents.read(meadow_file, [](const JsonReader& json) { return json["mapBoundsLocal"].rect(); });
    return documents.done(std::move(policy));
}

Color MinimapPolicy::color_of(std::string_view kind) const {
    for (const LegendRow& row : legend)
        if (row.kind == kind) return row.color;
    return Color::rgb(0x75dfb2);
}

// The map itself, with what is written around it.
class Minimap::Face : public engine::Control {
public:
    Face(const MinimapPolicy& policy, const GameFonts& fonts, int size)
        : picture(std::make_shared<engine::Texture>(Image(size, size))),
          policy_(policy),
          words_{fonts.text, 14, outline, 2} {}

    std::shared_ptr<engine::Texture> picture;
    std::string title, coordinates, rate;

protected:
    void draw(const Painter& painter) const override {
        Painter pen = painter;
        const double half = picture->width() * map_pixel / 2;
        pen.picture(picture, {policy_.center.x - half, policy_.center.y - half, 2 * half, 2 * half});
        Lettering words = words_;
        words.scale = global_scale();
        const double below = policy_.center.y + half, line = words.line_height();
        const auto write = [&](const std::string& text, double middle, double top, Color color) {
            words.draw(painter, text, {std::round(middle - words.width(text) / 2), top}, color);
        };
        write(title, policy_.center.x, policy_.center.y - half - line, ink);
        write(coordinates, policy_.center.x, below, ink);
        write(rate, policy_.center.x - policy_.radius + 4, below - line, soft);
    }

private:
    const MinimapPolicy& policy_;
    const Lettering words_;
};

Minimap::Minimap(engine::Services& services, const Interface& interface, const Landscape& landscape,
                 MinimapPolicy policy)
    : landscape_(landscape),
      policy_(std::move(policy)),
      layer_(services.ui, HudLayer::WhileEditing::shown),
      canvas_(layer_.canvas().add()),
      face_(canvas_.add<Face>(policy_, interface.theme.fonts(),
                              2 * (static_cast<int>(policy_.radius / map_pixel) + rim) + 1)),
      legend_(canvas_, interface, policy_),
      picture_(face_.picture->width(), face_.picture->height()) {
    face_.title = policy_.title;
    face_.fill();
}

Minimap::~Minimap() = default;

void Minimap::lay_out(const HudSpace& space) {
    layer_.lay_out(space);
    canvas_.place({space.size.x - policy_.size.x - policy_.right - space.safe_area.right,
                   policy_.top + space.safe_area.top, policy_.size.x, policy_.size.y});
    legend_.lay_out(space);
}

void Minimap::update(const Moment& now, Vec2 heading, const Peers& peers, const Mobs& mobs, std::optional<Vec2> king,
                     std::span<const MapMarker> people, std::span<const Rect> rooms) {
    if (now.dt > 0) frame_seconds_ += (now.dt - frame_seconds_) * smoothing;
    since_painted_ += now.dt;
    const bool elsewhere = std::exchange(place_, now.place.kind) != now.place.kind;  // never the wrong map
    if (since_painted_ < policy_.refresh_seconds && !elsewhere) return;
    since_painted_ = 0;
    const IndoorMap* const indoors = indoor_map(now.place.kind);
    rooms_ = rooms;
    face_.title = indoors ? indoors->title : policy_.title;
    paint(now, heading, peers, mobs, king, people);
    face_.picture->paint(0, 0, picture_);
    face_.coordinates = filled(policy_.coordinates, {now.self.x, now.self.y});
    face_.rate = fmt::format("{:.0f}", 1 / frame_seconds_);
    face_.redraw();
}

bool Minimap::in_room(Vec2 ground) const {
    return std::ranges::any_of(rooms_, [&](const Rect& floor) { return floor.contains(ground); });
}

Color Minimap::land_at(PlaceKind place, Vec2 ground) const {
    if (place == PlaceKind::tower && in_room(ground)) return room;
    if (place == PlaceKind::club && in_room(ground)) return dance_floor;
    if (const IndoorMap* const indoors = indoor_map(place))
        return indoors->bounds.contains(ground) ? indoors->floor : beyond;
    for (auto building = policy_.buildings.rbegin(); building != policy_.buildings.rend(); ++building)
        if (building->area.contains(ground)) return building->color;
    if (!policy_.bounds.contains(ground)) return beyond;
    if (landscape_.way_at(ground)) return worn;
    const int x = static_cast<int>(std::floor(ground.x)), z = static_cast<int>(std::floor(ground.y));
    if (MapDocument::holds(x, z))
        return landscape_.catalog().ground_colors[landscape_.map().ground[MapDocument::cell(x, z)]];
    return policy_.ground;
}

void Minimap::paint(const Moment& now, Vec2 heading, const Peers& peers, const Mobs& mobs, std::optional<Vec2> king,
                    std::span<const MapMarker> people) {
    const double angle = now.view().view_angle(), radius = policy_.radius / map_pixel,
                 per_meter = 2 * radius / policy_.meters_high;
    const int middle = picture_.width / 2;
    const auto shown = [&](Vec2 ground) { return turned(ground - now.self, angle) * per_meter; };

    for (int y = 0; y < picture_.height; ++y)
        for (int x = 0; x < picture_.width; ++x) {
            const Vec2 from_middle(x - middle, y - middle);
            const double far = from_middle.length();
            Color color{0, 0, 0, 0};
            if (far < radius + 0.4)
                color = land_at(now.place.kind, now.self + turned(from_middle, -angle) / per_meter);
            else if (far < radius + 4.2)
                color = far < radius + 1.2 || far > radius + 3.2 ? outline
                        : from_middle.y < -radius / 3            ? Color::rgb(0x1fb0b8)
                        : from_middle.y > radius / 3             ? Color::rgb(0xc85f86)
                                                                 : Color::rgb(0x3d4d78);
            put(picture_, x, y, color);
        }

    const auto mark = [&](MapMark kind, Vec2 ground, Color color, int quarters = 0) {
        const Vec2 at = shown(ground);
        if (at.length() < radius - mark_margin)
            draw_mark(picture_, kind, middle + static_cast<int>(std::lround(at.x)),
                      middle + static_cast<int>(std::lround(at.y)), color, quarters);
    };
    if (const IndoorMap* const indoors = indoor_map(now.place.kind)) {
        mark(MapMark::portal, indoors->exit, policy_.color_of("portal"));
        mark(indoors->beside, indoors->there, policy_.color_of(indoors->beside == MapMark::npc ? "npc" : "portal"));
    } else {
        std::size_t left = policy_.most_scenery;
        for (const Prop& prop : landscape_.props()) {
            if (left-- == 0) break;
            if (prop.kind->tree) {
                mark(MapMark::tree, prop.ground, {});
            } else if (const auto color = policy_.decorations.find(prop.kind->id); color != policy_.decorations.end()) {
                const Vec2 at = shown(prop.ground);
                if (at.length() < radius - 1)
                    put(picture_, middle + static_cast<int>(std::lround(at.x)),
                        middle + static_cast<int>(std::lround(at.y)), color->second);
            }
        }
        left = policy_.most_markers;
        for (const std::span<const MapMarker> markers : {std::span(landscape_.map().markers), people})
            for (const MapMarker& marker : markers)
                if (left > 0) --left, mark(map_mark(marker.kind), marker.ground, policy_.color_of(marker.kind));
        for (const Vec2 door : policy_.doors) mark(MapMark::portal, door, policy_.color_of("portal"));
    }
    for (const auto& peer : peers.list())
        mark(MapMark::peer, now.place.local(peer->position), policy_.color_of("peer"));
    for (const auto& [id, mob] : mobs.list())
        if (mob.row().alive()) mark(MapMark::mob, now.place.local(mob.place()), policy_.color_of("mob"));
    if (king && now.place.outdoors())
        mark(MapMark::boss, now.place.local({king->x, 0, king->y}), policy_.color_of("boss"));

    const Vec2 north = turned({0, -1}, angle) * (radius + 2), ahead = turned(heading, angle);
    draw_mark(picture_, MapMark::self, middle, middle, policy_.color_of("self"),
              static_cast<int>(std::lround(std::atan2(ahead.x, -ahead.y) / (engine::pi / 2))));
    constexpr const char* letter[] = {"kkkkk", "kn kn", "knnkn", "knknn", "kn kn", "kkkkk"};
    for (int y = 0; y < 6; ++y)
        for (int x = 0; x < 5; ++x)
            put(picture_, middle + static_cast<int>(std::lround(north.x)) - 2 + x,
                middle + static_cast<int>(std::lround(north.y)) - 3 + y, letter[y][x] == 'n' ? ink : outline);
}

}  // namespace game
