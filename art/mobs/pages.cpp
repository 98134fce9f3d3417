// Bakes what the game reads: every picture once on a colour page and a depth page, and which picture shows when.
#include <algorithm>

#include "art/core/atlas.h"
#include "art/core/depth.h"
#include "art/core/files.h"
#include "art/mobs/mobs.h"
#include "engine/base/digest.h"

namespace art::mobs {
namespace {

using engine::Json;

constexpr const char* facing_names[8] = {"front", "front_right", "right", "back_right",
                                         "back",  "back_left",   "left",  "front_left"};
constexpr double foot_distance = 6.4;  // metres from the camera to an enemy's foot, as the light takes it

// Edges of what is drawn, from the foot: so far up, down, and to the farther side.
struct Reach {
    int up = 1, down = 1, aside = 1;
};
Reach reach(const Sprite& s) {
    Reach r;
    for (int y = 0; y < s.height; y++)
        for (int x = 0; x < s.width; x++)
            if (s.at(x, y).solid())
                r = {std::max(r.up, s.foot_y - y), std::max(r.down, y + 1 - s.foot_y),
                     std::max({r.aside, s.foot_x - x, x + 1 - s.foot_x})};
    return r;
}

// The name over an enemy stands on the middle of the upper edge. So both sides are equally wide, and the upper edge
// stays at `height` while it hops.
Sprite trimmed(const Sprite& s, int height) {
    const Reach r = reach(s);
    const int up = std::max(r.up, height);
    Sprite out(r.aside * 2, up + r.down, r.aside, up);
    for (int y = 0; y < out.height; y++)
        for (int x = 0; x < out.width; x++) out.at(x, y) = s.get(x + s.foot_x - r.aside, y + s.foot_y - up);
    return out;
}

// A finished clip keeps its last picture. So a hop goes on with calm breathing, for those who know no "idle".
std::vector<Pose> shown(const Mob& e, const Clip& c) {
    std::vector<Pose> out = c.frames;
    const std::vector<Pose>& calm = clip(e, "idle").frames;
    if (c.name != "hop") return out;
    for (int breath = 0; breath < 8; breath++) out.insert(out.end(), calm.begin(), calm.end());
    out.push_back(calm.front());  // and stays with open eyes
    return out;
}

struct Shot {
    std::string key;  // "profile/facing/clip"
    int ms, crown;    // when it begins; how high the King's crown sits on it
    std::size_t picture;
};

class Film {
public:
    explicit Film(const View& view) : view_(view) {}

    void add(const Mob& e, int facing) {
        int height = 0;
        for (const Pose& p : clip(e, "hop").frames) height = std::max(height, reach(draw(e, p, facing, view_)).up);
        std::vector<std::pair<Pose, std::size_t>> drawn;
        const auto picture = [&](const Pose& p) {
            for (const auto& [pose, where] : drawn)
                if (pose == p) return where;
            Sprite s = trimmed(draw(e, p, facing, view_), height);
            settle(s, 0);
            for (Pixel& pixel : s.cells)  // a shadow doesn't show steps of fifteen centimetres
                if (pixel.solid()) pixel.depth = static_cast<std::int16_t>((pixel.depth + 32768) / 128 * 128 - 32768);
            const auto same = std::find(pictures.begin(), pictures.end(), s);
            const auto where = static_cast<std::size_t>(same - pictures.begin());
            if (same == pictures.end()) pictures.push_back(std::move(s));
            drawn.emplace_back(p, where);
            return where;
        };
        for (const Clip& c : e.clips) {
            const std::string key = e.profile + "/" + facing_names[facing] + "/" + c.name;
            int ms = 0;
            for (const Pose& p : shown(e, c)) {
                shots.push_back(
                    {key, ms, e.build == Build::king ? crown_height(p, facing * 45.0, view_) : 0, picture(p)});
                ms += p.ms;
            }
            clips[key] = {{"duration", ms / 1000.0}, {"loop", c.loop}, {"frames", Json::array()}};
        }
    }

    std::vector<Shot> shots;
    std::vector<Sprite> pictures;
    Json clips = Json::object();

private:
    const View& view_;
};

}  // namespace

void write_pages(Tray& tray, const std::string& path, const std::vector<const Mob*>& mobs) {
    const View view = View::read(tray.json(view_file));
    Film film(view);
    for (const Mob* e : mobs)
        for (int facing = 0; facing < 8; facing++) film.add(*e, facing);

    std::vector<Cell> sizes;
    for (const Sprite& s : film.pictures) sizes.push_back({0, 0, s.width, s.height});
    const Layout layout = pack(sizes);
    Picture colour(layout.width, layout.height), depth(layout.width, layout.height, opaque(0));
    for (std::size_t i = 0; i < film.pictures.size(); i++) {
        stamp(colour, coloured(film.pictures[i]), layout.cells[i].x, layout.cells[i].y);
        stamp(depth, depths(film.pictures[i], foot_distance, view), layout.cells[i].x, layout.cells[i].y);
    }
    for (const Shot& shot : film.shots) {
        const Cell& c = layout.cells[shot.picture];
        const Sprite& s = film.pictures[shot.picture];
        Json frame{{"sampleSeconds", shot.ms / 1000.0},
                   {"rect", {c.x, c.y, c.width, c.height}},
                   {"pivot", {s.foot_x, s.foot_y}}};
        if (shot.crown) frame["crown"] = shot.crown;
        film.clips[shot.key]["frames"].push_back(std::move(frame));
    }
    // Cousins differ in colour alone, so they share what is named after its content.
    const std::string depth_page = png(depth), depth_path = path.substr(0, path.rfind('/') + 1) + "depth-" +
                                                            engine::sha256_hex(depth_page).substr(0, 12) + ".png";
    tray.write(path + ".png", png(colour));
    tray.write(depth_path, depth_page);
    tray.write_json(path + ".json", Json{{"viewSha256", tray.digest(view_file)},
                                         {"texture", path + ".png"},
                                         {"depthTexture", depth_path},
                                         {"decodedRgbaSha256", pixels_digest(colour)},
                                         {"size", {colour.width, colour.height}},
                                         {"clips", film.clips}});
}

}  // namespace art::mobs
