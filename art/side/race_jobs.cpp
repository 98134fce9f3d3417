// The documents and pages of the race.
#include <fmt/format.h>

#include <set>

#include "art/core/atlas.h"
#include "art/core/files.h"
#include "art/side/course.h"
#include "art/side/jobs.h"
#include "art/side/street.h"

namespace art::beside {
namespace {

using engine::Json;

const std::string racing = "ports/pixel-racing-v1/";

// Keeps two digits after the point, which is a centimetre here: 12.341 becomes 12.34. It keeps the
// scene's document short.
double hundredth(double v) { return whole(v * 100) / 100.0; }
Json place(Point p) { return {hundredth(p.x), hundredth(p.z)}; }

// Whoever keeps to the road runs into nothing.
void check_road(Tray& tray, const Course& course) {
    for (const Block& b : obstacles(course))
        for (int i = 0; i < course.count(); i++) {
            const Point a = course.node(i), way = course.node(i + 1) - a, to = Point{b.x, b.z} - a;
            // t is the place on the piece nearest to the block, held between its two ends. For a
            // piece 10 m along x and a block at (12, 3), 1.2 becomes 1; from the end it is 3.6 m,
            // and a block 1.6 wide leaves 2.8 free. Neighbouring nodes must lie apart, as the
            // piece's length divides.
            const double t = std::clamp(dot(to, way) / dot(way, way), 0.0, 1.0),
                         free = (to - way * t).length() - b.w / 2;
            if (free < Course::width / 2) tray.fail(fmt::format("something stands on the road at {}, {}", b.x, b.z));
        }
}

// One letter for each node, so the place in the string is the node's number. A new kind of bank
// would come out as a garden until it gets its own letter.
std::string banks(const Course& course, bool right) {
    std::string out;
    for (int i = 0; i < course.count(); i++) {
        const Bank b = bank(course, i, right);
        out += b == Bank::quay ? 'q' : b == Bank::city ? 'c' : 'g';
    }
    return out;
}

// Pictures that stand upright in space, and where each lies on its page.
class Walls {
public:
    // The number is the board's place in the order of adding, and write() lists the rectangles in
    // that same order. bake_street relies on this and counts the boards itself.
    Json add(Board board) {
        boards_.push_back(std::move(board));
        return boards_.size() - 1;
    }
    // `all`: a document with the numbers that add() gave, which become places on the page.
    Json write(Tray& tray, const std::string& file) const {
        std::vector<Cell> sizes;
        for (const Board& b : boards_) sizes.push_back({0, 0, b.art.width, b.art.height});
        // The cells are read back by the index of their board, so the layout must keep the order
        // of the sizes, wherever on the page it puts them.
        const Layout layout = pack(sizes, 2048);
        Picture page(layout.width, layout.height);
        Json rects = Json::array();
        for (std::size_t i = 0; i < boards_.size(); i++) {
            const Cell& c = layout.cells[i];
            stamp(page, boards_[i].art, c.x, c.y);
            rects.push_back({c.x, c.y, c.width, c.height});
        }
        tray.write(file, png(page));
        return rects;
    }

private:
    std::vector<Board> boards_;
};

}  // namespace

void bake_course(Tray& tray) {
    const Course course = glasswake();
    // The check sees the blocks as obstacles() rounds them, the same values that are written
    // below.
    check_road(tray, course);
    Json nodes = Json::array(), blocks = Json::array();
    for (const Point p : course.nodes) nodes.push_back({{"x", p.x}, {"z", p.z}});
    for (const Block& b : obstacles(course)) blocks.push_back({{"x", b.x}, {"z", b.z}, {"w", b.w}, {"d", b.d}});
    tray.write_json(
        racing + "course-v1.json",
        Json{{"track", {{"width", Course::width}, {"startNode", course.start}, {"nodes", nodes}}},
             {"checkpoints", course.checkpoints},
             {"bounds",
              {{"minX", course.low.x}, {"maxX", course.high.x}, {"minZ", course.low.z}, {"maxZ", course.high.z}}},
             {"obstacles", blocks}});
}

void bake_street(Tray& tray) {
    const Course course = glasswake();
    Json things = Json::array(), rows = Json::array(), files = Json::object();
    // The size of a thing's body is not written here; it reaches the game through the obstacles of
    // the course.
    for (int i = 0; i < course.count(); i++)
        for (const Fixture& f : fixtures(course, i))
            things.push_back({{"asset", f.asset}, {"node", i}, {"at", place(f.at)}});
    for (const House& h : houses(course))
        rows.push_back({{"corner", place(h.corner)},
                        {"along", place(h.along)},
                        {"away", place(h.away)},
                        {"height", h.height},
                        {"kind", h.kind},
                        {"sign", h.sign}});
    // Holds the rectangles of the last hour when the loop ends, and they serve for both. That
    // works because the hour changes colours alone: the same boards are added in the same order
    // and sizes. A board for one hour only would break it.
    Json walls;
    for (const Hour hour : {Hour::dusk, Hour::night}) {
        const std::string name = hour == Hour::dusk ? "dusk" : "night";
        Walls page;
        // This order is what the lists below count on: front and side of each kind in turn, then
        // the signs, and the gate last.
        for (int kind = 0; kind < house_kinds; kind++)
            for (const bool front : {true, false}) page.add(paint_house(kind, front, hour));
        for (int kind = 0; kind < sign_kinds; kind++) page.add(paint_sign(kind));
        page.add(paint_gate());
        walls = page.write(tray, racing + "walls-" + name + ".png");
        tray.write(racing + "shore-" + name + ".png", png(paint_shore(hour)));
        files[name] = {{"walls", racing + "walls-" + name + ".png"}, {"shore", racing + "shore-" + name + ".png"}};
    }
    Json fronts = Json::array(), ends = Json::array(), signs = Json::array();
    // Kind 3 has its front at 6 and its side at 7; the signs begin after two boards for each kind
    // of house. Whatever is added to the page in between shifts these numbers.
    for (int kind = 0; kind < house_kinds; kind++)
        fronts.push_back(walls[2 * kind]), ends.push_back(walls[2 * kind + 1]);
    for (int kind = 0; kind < sign_kinds; kind++) signs.push_back(walls[2 * house_kinds + kind]);
    tray.write_json(racing + "scene-v1.json",
                    Json{{"banks", {{"left", banks(course, false)}, {"right", banks(course, true)}}},
                         {"quay", quay_edge},
                         {"things", things},
                         {"houses", rows},
                         {"hours", files},
                         {"walls", {{"fronts", fronts}, {"sides", ends}, {"signs", signs}, {"gate", walls.back()}}}});
}

void bake_definition(Tray& tray) {
    const std::string path = racing + "definition-v1.json";
    // The document is both read and written: two parts are replaced, and the rest goes back as it
    // came. Both parts must already be there with a path, as at() does not accept a missing key.
    Json definition = tray.json(path);
    for (const char* part : {"course", "scene"}) definition[part] = tray.pin(definition.at(part).at("path"));
    tray.write_json(path, definition);
}

// Tints one rectangle, given as left, top, width and height, in place. A second call on the same
// rectangle would tint it again, which bake_sprites has to prevent.
void light(Picture& page, const Json& rect, const std::array<int, 3>& percent) {
    const int left = rect.at(0), top = rect.at(1), width = rect.at(2), height = rect.at(3);
    for (int y = top; y < top + height; y++)
        for (int x = left; x < left + width; x++) page.at(x, y) = place::dipped(page.at(x, y), percent);
}

// "NAME/0" is the largest, as in the atlas of the world; each further number is a smaller one.
void bake_sprites(Tray& tray) {
    const View view = View::read(tray.json(view_file));
    place::StandPage page;
    std::vector<std::pair<std::string, std::size_t>> keys;
    // The table of sizes is read from its end, so that number 0 gets the last entry. Watchers and
    // smoke are drawn once at full size and reduced from 8 down to 1 instead.
    const std::size_t sizes = std::size(prop_sizes);
    for (const std::string& name : prop_names())
        for (std::size_t i = 0; i < sizes; i++)
            keys.emplace_back(fmt::format("{}/{}", name, i),
                              page.add(draw_prop(name, prop_sizes[sizes - 1 - i], view)));
    for (int who = 0; who < watchers; who++)
        for (const bool left : {true, false}) {
            const Stand full = draw_watcher(who, left, view);
            for (int i = 0; i < 8; i++)
                keys.emplace_back(fmt::format("watcher-{}-{}/{}", who, left ? "left" : "right", i),
                                  page.add(reduced(full, 8 - i)));
        }
    for (int age = 0; age < smoke_ages; age++)
        for (int i = 0; i < 8; i++)
            keys.emplace_back(fmt::format("smoke-{}/{}", age, i), page.add(reduced(draw_smoke(age), 8 - i)));
    Picture plain;
    // Lays out the page without writing it. The untinted picture is kept, and each hour starts
    // from a copy of it; tinting one after the other would mix the hours.
    const std::vector<Json> placed = page.lay(plain);
    Json frames = Json::object(), densities = Json::array(), textures = Json::object();
    struct Hue {
        const char* hour;
        std::array<int, 3> things, people;  // percent of red, green and blue
    };
    for (const Hue& hue : {Hue{"dusk", {90, 74, 84}, {100, 95, 95}}, Hue{"night", {62, 50, 82}, {92, 90, 100}}}) {
        Picture lit = plain;
        std::set<std::size_t> done;
        for (const auto& [key, number] : keys) {
            const bool moves = key.starts_with("watcher") || key.starts_with("smoke");
            // Different keys may hold the same number, and then they share one place on the page.
            // The set lets that place be tinted once. The first key to come decides whether it
            // gets the light of things or of people.
            if (done.insert(number).second) light(lit, placed[number].at("rect"), moves ? hue.people : hue.things);
        }
        textures[hue.hour] = fmt::format("{}things-{}.png", racing, hue.hour);
        tray.write(textures[hue.hour], png(lit));
    }
    // Tinting moves nothing, so one list of frames serves the textures of both hours.
    for (const auto& [key, number] : keys)
        frames[key] = {{"rect", placed[number].at("rect")}, {"pivot", placed[number].at("pivotPixels")}};
    // Same backward order as the props' keys above, so entry i is the density of "NAME/i". If one
    // loop changes, the other must too.
    for (std::size_t i = 0; i < sizes; i++) densities.push_back(prop_sizes[sizes - 1 - i]);
    tray.write_json(racing + "atlas-v1.json",
                    Json{{"textures", textures}, {"pixelsPerMeter", densities}, {"frames", frames}});
}

}  // namespace art::beside
