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
constexpr char rate_file[] = "ports/minimap-fps-v1/policy-v1.json",
               readability_file[] = "ports/hud-readability-v1/policy-v1.json";

constexpr double map_pixel = 2;     // logical pixels
constexpr int rim = 6;              // map pixels around the land
constexpr double mark_margin = 4;   // map pixels that a mark keeps from the rim
constexpr double smoothing = 0.05;  // of the frame rate, by each frame
constexpr double full_width = 960;  // logical pixels of a window: on less the map is smaller
constexpr Color outline = Color::rgb(0x0b1325), ink = Color::rgb(0xfff8ee);
constexpr Color beyond = Color::rgb(0x263356), worn = Color::rgb(0xb08a64);

Vec2 turned(Vec2 v, double angle) {
    return {std::cos(angle) * v.x - std::sin(angle) * v.y, std::sin(angle) * v.x + std::cos(angle) * v.y};
}

// Puts words in the places of a mark such as "%d", and leaves all else alone.
std::string filled(std::string text, std::string_view mark, std::initializer_list<std::string> words) {
    std::size_t from = 0;
    for (const std::string& word : words) {
        const std::size_t at = text.find(mark, from);
        if (at == std::string::npos) break;
        text.replace(at, mark.size(), word);
        from = at + word.size();
    }
    return text;
}

std::string coordinate(double value) { return std::isfinite(value) ? fmt::format("{:.1f}", value) : "--"; }

}  // namespace

engine::Result<MinimapPolicy> MinimapPolicy::load(const engine::Package& package) {
    engine::Documents documents(package);
    MinimapPolicy policy = documents.read(policy_file, [](const JsonReader& json) {
        const JsonReader map = json["map"], circle = json["circle"], legend = json["legendDisclosure"],
                         rim_colors = circle["colors"], title = json["title"], coordinates = json["coordinates"];
        MinimapPolicy read{.size = {map["width"].number(), map["height"].number()},
                           .center = circle["center"].vec2(),
                           .right = map["rightInset"].number(),
                           .top = map["top"].number(),
                           .below = json["menuTop"].number(),
                           .radius = circle["radius"].number(),
                           .meters_high = map["metersHigh"].number(),
                           .rim_width = circle["rimWidth"].number(),
                           .rim = {rim_colors[0].color(), rim_colors[1].color(), rim_colors[2].color()},
                           .title = title["text"].text(),
                           .coordinates = coordinates["label"].text(),
                           .button = legend["buttonText"].text(),
                           .tooltip = legend["tooltip"].text(),
                           .heading = legend["heading"].text(),
                           .title_size = title["fontSize"].number(),
                           .title_baseline = title["baseline"].number(),
                           .coordinates_baseline = coordinates["baseline"].number(),
                           .button_rect = legend["buttonRect"].rect(),
                           .refresh_seconds = json["limits"]["refreshSeconds"].number(),
                           .most_markers = static_cast<std::size_t>(json["limits"]["maxPoiMarkers"].integer()),
                           .most_scenery = static_cast<std::size_t>(json["limits"]["maxSceneryMarkers"].integer()),
                           .ground = json["groundColors"]["ground-0"].color()};
        for (const JsonReader& row : json["legend"].items()) {
            const std::string kind = row["kind"].text();
            const JsonReader color = row.has("color") ? row["color"] : json["actorColors"][kind];
            read.legend.push_back({kind, row["label"].text(), color.color()});
        }
        for (const JsonReader& asset : json["decorationColors"].members())
            read.decorations[asset.key()] = asset.color();
        for (const JsonReader& house : json["houseColors"].members()) read.houses[house.key()] = house.color();
        if (read.radius <= 0 || read.meters_high <= 0) circle["radius"].refuse("leaves no map");
        return read;
    });
    policy.scale =
        documents.read(readability_file, [](const JsonReader& json) { return json["minimapScale"].number(); });
    policy.rate = documents.read(rate_file, [](const JsonReader& json) {
        const Vec2 corner = json["position"].vec2(), size = json["size"].vec2();
        return Rate{.area = {corner.x, corner.y, size.x, size.y},
                    .font_size = json["fontSize"].number(),
                    .color = json["color"].color(),
                    .words = json["labelFormat"].text(),
                    .sample_seconds = json["sampleSeconds"].number()};
    });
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
    Face(const GameFonts& fonts, double size) : words_{fonts.text, size, outline, 2} {}

    std::shared_ptr<engine::Texture> picture;
    Vec2 center;  // of it, in the control
    std::string title, coordinates;
    double title_baseline = 0, coordinates_baseline = 0;

protected:
    void draw(const Painter& painter) const override {
        Painter pen = painter;
        const double half = picture->width() * map_pixel / 2;
        pen.picture(picture, {center.x - half, center.y - half, 2 * half, 2 * half});
        Lettering words = words_;
        words.scale = global_scale();
        const auto write = [&](const std::string& text, double baseline) {
            words.draw(painter, text, {std::round(center.x - words.width(text) / 2), baseline - words.ascent()}, ink);
        };
        write(title, title_baseline);
        write(coordinates, coordinates_baseline);
    }

private:
    const Lettering words_;
};

class Minimap::Rate final : public engine::Control {
public:
    Rate(const MinimapPolicy::Rate& rules, const GameFonts& fonts)
        : rules_(rules), words_{fonts.text, rules.font_size, outline, 2} {
        set_accessible_name("Frames per second");
    }
    void show(double frames) {
        text_ = filled(rules_.words, "%d", {fmt::format("{:.0f}", frames)});
        redraw();
    }
    std::string_view text() const override { return text_; }

protected:
    void draw(const Painter& painter) const override {
        Lettering words = words_;
        words.scale = global_scale();
        words.draw(painter, text_, {size().x - words.width(text_), 0}, rules_.color);
    }

private:
    const MinimapPolicy::Rate& rules_;
    const Lettering words_;
    std::string text_;
};

Minimap::Minimap(engine::Services& services, const Interface& interface, const Landscape& landscape,
                 MinimapPolicy policy)
    : landscape_(landscape),
      policy_(std::move(policy)),
      layer_(services.ui, HudLayer::WhileEditing::shown),
      canvas_(layer_.canvas().add()),
      face_(canvas_.add<Face>(interface.theme.fonts(), policy_.title_size)),
      rate_(canvas_.add<Rate>(policy_.rate, interface.theme.fonts())),
      legend_(layer_, canvas_, interface, policy_) {
    face_.title = policy_.title;
    face_.title_baseline = policy_.title_baseline;
    face_.fill();
}

Minimap::~Minimap() = default;

// Only the land shrinks, by whole pixels of the map; the words around it have to be read.
void Minimap::lay_out(const HudSpace& space) {
    layer_.lay_out(space);
    const double narrow = space.touch ? 1 : std::min(1.0, space.size.x / full_width);
    const int radius = static_cast<int>(std::lround(policy_.radius * policy_.scale * narrow / map_pixel));
    const double lost = policy_.radius - radius * map_pixel;
    const Vec2 size = policy_.size - Vec2(lost, lost) * 2;
    area_ = {space.size.x - size.x - policy_.right - space.safe_area.right, policy_.top + space.safe_area.top, size.x,
             policy_.below - policy_.top - 2 * lost};
    canvas_.place({area_.x, area_.y, size.x, size.y});
    face_.center = policy_.center - Vec2(lost, lost);
    face_.coordinates_baseline = policy_.coordinates_baseline - 2 * lost;
    const Rect& rate = policy_.rate.area;
    rate_.place({rate.x - lost, rate.y - 2 * lost, rate.width, rate.height});
    legend_.lay_out(
        space, face_.center + (policy_.button_rect.center() - policy_.center) * (radius * map_pixel / policy_.radius));

    const int edge = 2 * (radius + rim) + 1;
    if (edge == picture_.width) return;
    picture_ = Image(edge, edge);
    face_.picture = std::make_shared<engine::Texture>(picture_);
    since_painted_ = policy_.refresh_seconds;
}

// The land around the character as it lies in the picture, turned with the view.
struct Minimap::Chart {
    Chart(Image& on, const MinimapPolicy& rules, const Moment& now)
        : picture(on),
          policy(rules),
          center(now.self),
          angle(now.view().view_angle()),
          middle(on.width / 2),
          radius(middle - rim),
          per_meter(2 * radius / rules.meters_high) {}

    Vec2 from_middle(Vec2 ground) const { return turned(ground - center, angle) * per_meter; }
    Vec2 ground(Vec2 from_middle) const { return center + turned(from_middle, -angle) / per_meter; }

    void dot(Vec2 place, Color color) const {
        if (const Vec2 at = from_middle(place); at.length() < radius - 1)
            put(picture, middle + whole(at.x), middle + whole(at.y), color);
    }
    void mark(std::string_view kind, Vec2 place) const { mark(map_mark(kind), place, policy.color_of(kind)); }
    // At the rim where it is too far away.
    void mark_way(std::string_view kind, Vec2 place) const {
        const Vec2 at = from_middle(place);
        const double reach = radius - mark_margin - 1;
        mark(kind, at.length() > reach ? ground(at * (reach / at.length())) : place);
    }
    void mark(MapMark mark, Vec2 place, Color color) const {
        if (const Vec2 at = from_middle(place); at.length() < radius - mark_margin)
            draw_mark(picture, mark, middle + whole(at.x), middle + whole(at.y), color);
    }

    static int whole(double value) { return static_cast<int>(std::lround(value)); }

    Image& picture;
    const MinimapPolicy& policy;
    const Vec2 center;
    const double angle;
    const int middle;
    const double radius, per_meter;  // in pixels of the map, as the middle is
};

void Minimap::update(const Moment& now, const Sights& sights) {
    if (now.dt > 0) frame_seconds_ += (now.dt - frame_seconds_) * smoothing;
    since_painted_ += now.dt;
    since_rated_ += now.dt;
    if (since_rated_ >= policy_.rate.sample_seconds) rate_.show(1 / frame_seconds_), since_rated_ = 0;
    const bool elsewhere = std::exchange(place_, &now.place) != &now.place;  // never the wrong map
    if (since_painted_ < policy_.refresh_seconds && !elsewhere) return;
    since_painted_ = 0;

    const Chart chart(picture_, policy_, now);
    paint_land(chart, now, sights.rooms);
    const std::optional<PlaceMap>& indoors = now.place.map;
    if (!indoors) mark_land(chart);
    for (const std::span<const MapMarker> marks : {sights.marks, std::span(now.place.marks)})
        for (const MapMarker& marker : marks) chart.mark(marker.kind, marker.ground);
    mark_figures(chart, now, sights);
    paint_north(chart);

    face_.picture->paint(0, 0, picture_);
    face_.title = indoors ? indoors->title : policy_.title;
    face_.coordinates = filled(policy_.coordinates, "%.1f", {coordinate(now.self.x), coordinate(now.self.y)});
    face_.redraw();
}

// Inside a rim of three colours, between two thin lines.
void Minimap::paint_land(const Chart& chart, const Moment& now, std::span<const Rect> rooms) {
    const double radius = chart.radius, rim_from = radius + 1.2, rim_to = rim_from + policy_.rim_width / map_pixel;
    for (int y = 0; y < picture_.height; ++y)
        for (int x = 0; x < picture_.width; ++x) {
            const Vec2 from_middle(x - chart.middle, y - chart.middle);
            const double far = from_middle.length();
            Color color{0, 0, 0, 0};
            if (far < radius + 0.4)
                color = land_at(now.place, chart.ground(from_middle), rooms);
            else if (far < rim_to + 1)
                color = far < rim_from || far > rim_to ? outline
                        : from_middle.y < -radius / 3  ? policy_.rim[0]
                        : from_middle.y > radius / 3   ? policy_.rim[2]
                                                       : policy_.rim[1];
            put(picture_, x, y, color);
        }
}

Color Minimap::land_at(const Place& place, Vec2 ground, std::span<const Rect> rooms) const {
    if (place.map) {
        const auto holds = [&](const Rect& room) { return room.contains(ground); };
        if (std::ranges::any_of(rooms, holds) || std::ranges::any_of(place.map->rooms, holds)) return place.map->room;
        return place.map->bounds.contains(ground) ? place.map->ground : beyond;
    }
    for (const House& house : place.houses)
        if (const auto color = policy_.houses.find(house.id); color != policy_.houses.end())
            if (house.ground.contains(ground)) return color->second;
    if (!place.on_map(place.bounds).contains(ground)) return beyond;
    if (landscape_.way_at(ground)) return worn;
    const int x = static_cast<int>(std::floor(ground.x)), z = static_cast<int>(std::floor(ground.y));
    if (MapDocument::holds(x, z))
        return landscape_.catalog().ground_colors[landscape_.map().ground[MapDocument::cell(x, z)]];
    return policy_.ground;
}

// What stands outdoors.
void Minimap::mark_land(const Chart& chart) const {
    const std::vector<Prop>& props = landscape_.props();
    for (const Prop& prop : std::span(props).first(std::min(props.size(), policy_.most_scenery))) {
        if (prop.kind->tree)
            chart.mark(MapMark::tree, prop.ground, {});
        else if (const auto color = policy_.decorations.find(prop.kind->id); color != policy_.decorations.end())
            chart.dot(prop.ground, color->second);
    }
    const std::vector<MapMarker>& markers = landscape_.map().markers;
    for (const MapMarker& marker : std::span(markers).first(std::min(markers.size(), policy_.most_markers)))
        chart.mark(marker.kind, marker.ground);
}

void Minimap::mark_figures(const Chart& chart, const Moment& now, const Sights& sights) const {
    for (const auto& peer : sights.peers.list()) chart.mark("peer", now.place.local(peer->position));
    for (const auto& [id, mob] : sights.mobs.list())
        if (mob.row().alive()) chart.mark(sights.mobs.kind(mob).boss ? "boss" : "mob", now.place.local(mob.place()));
    if (sights.king && now.place.outdoors())
        chart.mark_way("boss", now.place.local({sights.king->x, 0, sights.king->y}));
    const Vec2 ahead = turned(sights.heading, chart.angle);
    const int quarters = Chart::whole(std::atan2(ahead.x, -ahead.y) / (engine::pi / 2));
    draw_mark(chart.picture, MapMark::self, chart.middle, chart.middle, policy_.color_of("self"), quarters);
}

// A letter on the rim.
void Minimap::paint_north(const Chart& chart) {
    constexpr const char* letter[] = {"kkkkkk", "knkknk", "knnknk", "knknnk", "knkknk", "kkkkkk"};
    const Vec2 north = turned({0, -1}, chart.angle) * (chart.radius + 2);
    const int left = chart.middle + Chart::whole(north.x) - 2, top = chart.middle + Chart::whole(north.y) - 3;
    for (int y = 0; y < 6; ++y)
        for (int x = 0; x < 6; ++x) put(picture_, left + x, top + y, letter[y][x] == 'n' ? ink : outline);
}

}  // namespace game
