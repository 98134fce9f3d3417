#include "art/preview/starting_area.h"

#include "art/core/depth.h"
#include "art/figures/drawing.h"
#include "art/figures/motion.h"
#include "art/place/area.h"
#include "art/place/ground.h"
#include "art/place/marks.h"
#include "art/place/ways.h"
#include "art/preview/scene.h"
#include "engine/canvas/image.h"

namespace art::preview {
namespace {

using engine::Json;
using place::Mark, place::mark_of, place::map_width, place::map_depth, place::meadow_left, place::meadow_far,
    place::axis_x, place::wall_z;

constexpr int screen_w = 1280, screen_h = 720;

Picture read_page(Tray& tray, const std::string& path) {
    const auto image = engine::decode_image(engine::as_bytes(tray.read(path)));
    if (!image) {
        tray.fail(path + ": " + image.error());
        return {};
    }
    Picture out(image->width, image->height);
    for (std::size_t i = 0; i < out.cells.size(); i++) {
        const std::uint8_t* p = &image->pixels[i * 4];
        out.cells[i] = static_cast<std::uint32_t>(p[3]) << 24 | static_cast<std::uint32_t>(p[0]) << 16 |
                       static_cast<std::uint32_t>(p[1]) << 8 | p[2];
    }
    return out;
}

struct Region {
    int x = 0, y = 0, width = 0, height = 0, pivot_x = 0, pivot_y = 0;
};
Region frame(const Json& f) {
    const Json &r = f.at("rect"), &p = f.at("pivot");
    return {r.at(0), r.at(1), r.at(2), r.at(3), p.at(0), p.at(1)};
}

struct Prop {
    std::string asset;
    double x, z;  // of its foot
    int turn;
    bool tree() const { return asset.starts_with("sakura-"); }
};

struct Person {
    double x, z;
    Sprite sprite;
};

class Preview {
public:
    Preview(Tray& tray, const Moment& moment)
        : tray_(tray),
          camera_(tray, moment.x, moment.z, moment.quarter),
          light_(tray, moment.night),
          walls_(moment.walls),
          marks_(moment.marks),
          out_(screen_w, screen_h) {
        atlas_ = tray.json("ports/compact-scenery-base-v1/world-atlas-v1.json");
        world_ = read_page(tray, atlas_.at("texture")), depth_ = read_page(tray, atlas_.at("depthTexture"));
        trees_ = tray.json("ports/sakura-environment-v1/tree-atlas-v1.json").at("frames");
        tree_page_ = read_page(tray, "ports/sakura-environment-v1/assets/trees-atlas-v1.png.bin");
        ways_ = read_page(tray, "ports/pixel-landscape-v1/ways-v1.png");
        gather();
        for (const Guest& g : moment.guests) people_.push_back({g.x, g.z, g.sprite});
        invite(moment.x, moment.z, (4 + 2 * moment.quarter) % 8,
               {"hair_curls_brown", "jacket_red", "jeans_blue", "sneakers_white"});
        invite(14.1, 5.7, 1, {"hair_ponytail_red", "hoodie_gold", "jeans_blue", "sneakers_white"});
        invite(14.9, 5.9, 7, {"hair_short_black", "hoodie_violet", "jeans_blue", "sneakers_red"});
    }

    Picture draw() {
        sky();
        ground();
        petals();
        shadows();
        standing();
        air();
        return std::move(out_);
    }

private:
    void gather() {
        const Json map = tray_.json("ports/pixel-landscape-v1/starting-map-v3.json");
        for (const auto& d : map.at("decorations").items()) add(d.value(), d.value().at("x"), d.value().at("z"));
        for (const Json& tile : map.at("ground"))
            tiles_.push_back(frame(atlas_.at("frames").at(tile.get<std::string>() + "/0")));
        const Json chunk = tray_.json("ports/pixel-landscape-v1/heightfield-start-v1/meadow.json");
        for (const Json& p : chunk.at("props"))
            add(p, p.at("cell").at(0).get<int>() + meadow_left, p.at("cell").at(1).get<int>() + meadow_far);
        for (const Json& p : tray_.json("ports/king-slime-v1/policy-v1.json").at("props")) add(p, p.at("x"), p.at("z"));
    }
    void invite(double x, double z, int facing, const std::vector<std::string>& kinds) {
        const Pose& pose = stance("hands").clips.front().frames.front().pose;
        const int shown = (facing + 8 - 2 * camera_.quarter) % 8;
        std::vector<Sprite> layers{art::draw(body(), pose, shown, camera_.view)};
        for (const Wearable& w : pieces())
            for (const Colourway& colour : w.colours)
                if (std::find(kinds.begin(), kinds.end(), colour.kind) != kinds.end()) {
                    layers.push_back(art::draw(w, pose, shown, camera_.view));
                    dye(layers.back(), colour.dyes);
                }
        people_.push_back({x, z, dressed(layers)});
    }
    std::string turned(const Prop& p) const {
        return p.asset + "/" + std::to_string((p.turn - camera_.quarter + 4) % 4);
    }
    void add(const Json& p, int x, int z) { props_.push_back({p.at("asset"), x + 0.5, z + 0.5, p.at("turn")}); }

    // ---- behind everything

    void sky() {
        const Picture atlas = read_page(tray_, "ports/subtle-sky-v1/atlas-v1.png");
        const Picture city = read_page(tray_, "ports/cyber-city-sky-v1/city-atlas-v1.png");
        constexpr int bayer[4][4] = {{0, 8, 2, 10}, {12, 4, 14, 6}, {3, 11, 1, 9}, {15, 7, 13, 5}};
        const int horizon = static_cast<int>(camera_.horizon), shift = (4 - camera_.quarter) * 512;
        out_.fill(0, 0, screen_w, screen_h, opaque(camera_.fog[light_.night]));
        for (int y = 0; y < horizon; y++)
            for (int x = 0; x < screen_w; x++) {
                const int tx = (x - 640 + 4096) / 2 + shift, up = (horizon - 1 - y) / 2 - 18;
                const double t = 5.6 * y / horizon, seam = (t - std::floor(t) - 0.6) * 2.5;
                const int band = std::min(5, static_cast<int>(t) + (seam > (bayer[y / 2 & 3][x / 2 & 3] + 0.5) / 16));
                std::uint32_t c = atlas.at(128 + band, light_.night);
                if (up >= 36 && up < 84)
                    if (const std::uint32_t cloud = atlas.at(tx & 511, 127 - (up - 36)); cloud >> 24)
                        c = light_.night ? hex(rgb(cloud) * Rgb{0.263, 0.295, 0.59}) : cloud;
                out_.at(x, y) = c;
            }
        if (light_.night) stars(atlas);
        for (int y = std::max(0, horizon - 256); y < horizon; y++)
            for (int x = 0; x < screen_w; x++) {
                const int up = (horizon - 1 - y) / 2;
                const std::uint32_t house =
                    city.at(((x - 640 + 4096) / 2 + shift) & 2047, (light_.night ? 255 : 127) - up);
                if (house >> 24) out_.at(x, y) = house;
            }
    }
    void stars(const Picture& atlas) {
        const double focal = 2 * camera_.view.pixels_per_metre * camera_.focal, yaw = camera_.quarter * engine::pi / 2;
        auto sprite = [&](double azimuth, double elevation, int cx, int cy, int size) {
            double a = azimuth + yaw;
            a -= 2 * engine::pi * std::floor(a / (2 * engine::pi) + 0.5);
            if (std::fabs(a) > 1.3) return;
            const int x = static_cast<int>(640 + a * focal) / 2 * 2,
                      y = static_cast<int>(camera_.horizon - elevation * focal) / 2 * 2;
            for (int j = 0; j < size; j++)
                for (int i = 0; i < size; i++)
                    if (const std::uint32_t c = atlas.at(cx + i, cy + j); c >> 24)
                        out_.set(x + i - size / 2, y + j - size / 2, c);
        };
        for (int i = 0; i < 128; i++) {
            const double turn = i * 0.61803398875 + 0.034, phase = (i * 73 + 19) % 127 / 127.0;
            sprite(2 * engine::pi * (turn - std::floor(turn)), 0.035 + (i * 53 + 11) % 131 / 131.0 * 0.72,
                   static_cast<int>(phase * 3.99) * 16, 64, 16);
        }
        sprite(-0.36, 0.24, 0, 0, 64);  // above the skyline
    }

    // ---- the ground

    Rgb fogged(Rgb c, double distance) const {
        const double t = smooth_step(camera_.fog_start, camera_.fog_end, distance);
        return mix(c, rgb(camera_.fog[light_.night]), std::ceil(t * 8) / 8);
    }

    void ground() {
        const Json& levels = atlas_.at("groundLevels");
        for (int y = static_cast<int>(camera_.horizon) + 1; y < screen_h; y++)
            for (int x = 0; x < screen_w; x++) {
                const Vec3 p = camera_.ground(x + 0.5, y + 0.5);
                const int cx = static_cast<int>(std::floor(p.x)), cz = static_cast<int>(std::floor(p.z));
                const bool drawn = cx >= std::max(-20.0, std::floor(camera_.focus_x - 20)) &&
                                   cx < std::min(44.0, std::ceil(camera_.focus_x + 20)) &&
                                   cz >= std::max(-32.0, std::floor(camera_.focus_z - 20)) &&
                                   cz < std::min(32.0, std::ceil(camera_.focus_z + 20));
                const double distance = camera_.distance(p.x, p.z), scale = camera_.focal / distance;
                if (!drawn || distance < camera_.near) continue;
                const bool inside = cx >= 0 && cz >= 0 && cx < map_width && cz < map_depth;
                const Region tile = inside ? tiles_[static_cast<std::size_t>(cz * map_width + cx)]
                                           : frame(atlas_.at("frames").at("ground-0/0"));
                const int level = scale > 0.62 ? 0 : scale > 0.36 ? 1 : 2;
                const Json& block = levels.at(static_cast<std::size_t>(level));
                const double u = tile.x + 0.5 + (p.x - cx) * 47, v = tile.y + 0.5 + (p.z - cz) * 47;
                const std::uint32_t texel = world_.at(block.at(0).get<int>() + (static_cast<int>(u) >> level),
                                                      block.at(1).get<int>() + (static_cast<int>(v) >> level));
                Rgb c = rgb(texel);
                const int tone = ways_.get(static_cast<int>((p.x - meadow_left) * place::way_texels),
                                           static_cast<int>((p.z - meadow_far) * place::way_texels)) &
                                 255;
                if (tone)
                    c = rgb(hex_of(place::way_tones[tone]));
                else if (mark_of(texel) == Mark::meadow)
                    c = meadow_tone(c, p);
                if (const std::uint32_t lies = marks_ ? marks_(p.x, p.z) : 0) c = rgb(lies);
                if (mark_of(texel) != Mark::glow) c = c * (light_.ground(cx + 0.5, cz + 0.5) + light_.pool(p));
                out_.at(x, y) = hex(fogged(c, distance));
            }
    }
    // Wide patches one tone lighter, and here and there a short blade of the other tone.
    static Rgb meadow_tone(Rgb c, Vec3 p) {
        const Rgb lighter = c * Rgb{1.489, 1.243, 1.176};
        const double patch = noise(p.x * 0.27, p.z * 0.27, 3) + 0.12 * noise(p.x * 1.9, p.z * 1.9, 4);
        const int i = static_cast<int>(std::floor(p.x * 4)), j = static_cast<int>(std::floor(p.z * 4));
        bool light = patch > 0.61;
        if (chance(i, j, 5) > 0.9) {
            const double u = (p.x * 4 - i - 0.2 - 0.5 * chance(i, j, 6)) * 12, v = (p.z * 4 - j - 0.3) * 6;
            if (v > 0 && v < 2 && std::fabs(std::fabs(u) - (2 - v)) < 0.6) light = !light;
        }
        return light ? lighter : c;
    }

    void petals() {
        const Picture page = read_page(tray_, "ports/sakura-environment-v1/assets/petals-atlas-v1.png.bin");
        int i = 0;
        for (const Prop& prop : props_) {
            if (!prop.tree() || std::hypot(prop.x - camera_.focus_x, prop.z - camera_.focus_z) > 18) continue;
            for (int y = 0; y < 128; y++)
                for (int x = 0; x < 128; x++) {
                    const std::uint32_t c = page.at(i % 2 * 128 + x, i / 2 % 2 * 128 + y);
                    const double gx = prop.x + ((x + 0.5) / 128 - 0.5) * 2.4,
                                 gz = prop.z + ((y + 0.5) / 128 - 0.5) * 2.4;
                    const Spot s = camera_.project(gx, 0, gz);
                    if (!(c >> 24) || s.scale <= 0) continue;
                    const int size = std::max(1, whole(1.8 * s.scale));
                    out_.fill(static_cast<int>(s.x), static_cast<int>(s.y), size, std::max(1, size / 2),
                              hex(rgb(c) * light_.ground(camera_.focus_x, camera_.focus_z)));
                }
            i++;
        }
    }

    // ---- shadows: at half the size, cleaned by a box of 3 × 3

    void shadows() {
        Grid<std::uint8_t> dark(screen_w / 2, screen_h / 2);
        auto drop = [&](double x, double z) {
            const Spot s = camera_.project(x, 0, z);
            const int size = s.scale > 0.9 ? 2 : 1;
            if (s.scale > 0)
                dark.fill(static_cast<int>(std::floor(s.x / 2)), static_cast<int>(std::floor(s.y / 2)), size, size, 1);
        };
        const Json masks = tray_.json("ports/baked-tree-shadows-v1/manifest-v1.json").at("frames");
        for (const Prop& p : props_) {
            if (std::hypot(p.x - camera_.focus_x, p.z - camera_.focus_z) > 24) continue;
            if (p.tree())
                mask(masks, p, drop);
            else
                caster(p, drop);
        }
        for (const Person& p : people_) caster(p, drop);
        for (int y = 0; y < screen_h; y++)
            for (int x = 0; x < screen_w; x++) {
                int near = 0;
                for (int j = -1; j <= 1; j++)
                    for (int i = -1; i <= 1; i++) near += dark.get(x / 2 + i, y / 2 + j);
                if (near >= 4) out_.at(x, y) = hex(mix(rgb(out_.at(x, y)), rgb(0x16224f), light_.shade));
            }
    }
    template <class Drop>
    void mask(const Json& masks, const Prop& p, Drop&& drop) {
        for (const Json& m : masks) {
            if (m.at("id") != p.asset || m.at("turn") != p.turn) continue;
            const Picture page = read_page(tray_, "ports/baked-tree-shadows-v1/" + m.at("image").get<std::string>());
            const Json& r = m.at("worldXZRect");
            const double w = r.at(2), d = r.at(3);
            for (int y = 0; y < page.height * 2; y++)
                for (int x = 0; x < page.width * 2; x++)
                    if (page.at(x / 2, y / 2) & 255)
                        drop(p.x + r.at(0).get<double>() + (x + 0.5) / page.width / 2 * w,
                             p.z + r.at(1).get<double>() + (y + 0.5) / page.height / 2 * d);
        }
    }
    // Thanks to its depth, every pixel of a sprite stands at a known place and throws its own spot of shadow.
    template <class Drop>
    void throw_spot(double x, double z, Vec3 pixel, Drop&& drop) {
        const Vec3 p = camera_.view.unseen(pixel) * (1 / camera_.view.pixels_per_metre);
        const double c = cosine(90 * camera_.quarter), s = sine(90 * camera_.quarter);
        if (p.y < 0) return;
        const double along = p.y / -light_.ray.y;
        drop(x + c * p.x + s * p.z + light_.ray.x * along, z - s * p.x + c * p.z + light_.ray.z * along);
    }
    template <class Drop>
    void caster(const Prop& p, Drop&& drop) {
        const Region f = frame(atlas_.at("frames").at(turned(p)));
        const int foot = depth_code(0, 6.9, camera_.view);
        for (int y = 0; y < f.height; y++)
            for (int x = 0; x < f.width; x++)
                if (const int code = static_cast<int>(depth_.at(f.x + x, f.y + y) >> 8 & 0xffff))
                    throw_spot(p.x, p.z, {x + 0.5 - f.pivot_x, f.pivot_y - y - 0.5, (foot - code) / 128.0}, drop);
    }
    template <class Drop>
    void caster(const Person& p, Drop&& drop) {
        for (int y = 0; y < p.sprite.height; y++)
            for (int x = 0; x < p.sprite.width; x++)
                if (const Pixel q = p.sprite.at(x, y); q.solid())
                    throw_spot(p.x, p.z, {x + 0.5 - p.sprite.foot_x, p.sprite.foot_y - y - 0.5, q.depth / 16.0}, drop);
    }

    // ---- what stands on the ground, from far to near

    struct Standing {
        int order;
        std::function<void()> draw;
    };
    void standing() {
        std::vector<Standing> all;
        for (const Prop& p : props_) all.push_back({camera_.order(p.x, p.z), [&] { prop(p); }});
        for (const Lamp& l : light_.lamps) all.push_back({camera_.order(l.at.x, l.at.z), [&] { lamp(l); }});
        for (const Person& p : people_) all.push_back({camera_.order(p.x, p.z), [&] { person(p); }});
        const Json facades = tray_.json("ports/exterior-architecture-v1/elevations-v2/facades-v1.json").at("frames");
        all.push_back({std::max(101, camera_.order(axis_x, wall_z)), [&] { facade(facades.at(0)); }});
        for (const Wall& w : walls_) {
            const double half = w.art.width / 48.0;
            all.push_back({camera_.order(w.x + w.way_x * half, w.z + w.way_z * half), [&] { wall(w); }});
        }
        tufts(all);
        std::stable_sort(all.begin(), all.end(),
                         [](const Standing& a, const Standing& b) { return a.order < b.order; });
        for (const Standing& s : all) s.draw();
    }

    void sprite(const Picture& page, const Region& f, double x, double z, Rgb lit) {
        const Spot s = camera_.project(x, 0, z);
        const double k = 2 * s.scale;
        if (k <= 0) return;
        const int left = whole(s.x - f.pivot_x * k), top = whole(s.y - f.pivot_y * k);
        for (int j = 0; j < f.height * k; j++)
            for (int i = 0; i < f.width * k; i++) {
                const int tx = static_cast<int>((i + 0.5) / k), ty = static_cast<int>((j + 0.5) / k);
                if (tx >= f.width || ty >= f.height) continue;
                const std::uint32_t c = page.at(f.x + tx, f.y + ty);
                if (c >> 24) out_.set(left + i, top + j, mark_of(c) == Mark::glow ? opaque(c) : hex(rgb(c) * lit));
            }
    }
    void prop(const Prop& p) {
        const Rgb lit = light_.ground(p.x, p.z) + light_.pool({p.x, 0, p.z}) * 0.5;
        if (p.tree()) return sprite(tree_page_, frame(trees_.at(p.asset + "/0")), p.x, p.z, lit);
        sprite(world_, frame(atlas_.at("frames").at(turned(p))), p.x, p.z, lit);
    }

    void person(const Person& p) {
        const Picture page = coloured(p.sprite);
        const Rgb lit = light_.ground(p.x, p.z);  // figures never get darker than this
        sprite(page, {0, 0, page.width, page.height, p.sprite.foot_x, p.sprite.foot_y}, p.x, p.z,
               {std::max(lit.r, 0.74), std::max(lit.g, 0.72), std::max(lit.b, 0.9)});
    }

    void lamp(const Lamp& l) {
        const Spot s = camera_.project(l.at.x, l.at.y, l.at.z);
        if (s.scale <= 0) return;
        for (const auto& [radius, alpha] : {std::pair{10.0, 0.09}, std::pair{6.0, 0.18}})
            for (int y = static_cast<int>(s.y - radius); y <= s.y + radius; y++)
                for (int x = static_cast<int>(s.x - radius); x <= s.x + radius; x++)
                    if (std::hypot(x + 0.5 - s.x, y + 0.5 - s.y) < radius && out_.holds(x, y))
                        out_.at(x, y) = hex(mix(rgb(out_.at(x, y)), l.colour * 2.2, alpha));
    }

    // Upright: every point of a vertical edge has the same depth.
    void facade(const Json& f) {
        if (camera_.quarter != 0) return;
        const Picture page = read_page(tray_, f.at("file"));
        const double left = f.at("uMin"), width = f.at("uMax").get<double>() - left, height = f.at("top");
        const Spot foot = camera_.project(axis_x, 0, wall_z);
        if (foot.scale <= 0) return;
        const double k = 2 * camera_.view.pixels_per_metre * foot.scale, up = k * camera_.view.cos_pitch;
        const Rgb lit = light_.ground(axis_x, wall_z + 4);
        for (int y = 0; y < std::min<double>(screen_h, foot.y); y++)
            for (int x = 0; x < screen_w; x++) {
                const double u = ((x + 0.5 - foot.x) / k - left) / width, v = 1 - (foot.y - y - 0.5) / up / height;
                if (u < 0 || u >= 1 || v < 0 || v >= 1) continue;
                const std::uint32_t c = page.at(static_cast<int>(u * page.width), static_cast<int>(v * page.height));
                if (c >> 24) out_.at(x, y) = mark_of(c) == Mark::glow ? opaque(c) : hex(rgb(c) * lit);
            }
    }

    // Its upright edges stay upright on the screen; seen from behind it isn't there.
    void wall(const Wall& w) {
        const double length = w.art.width / 24.0, high = w.art.height / 24.0;
        const auto away = [&](double u) { return camera_.distance(w.x + w.way_x * u, w.z + w.way_z * u); };
        double u0 = 0, u1 = length;  // the part before the near plane
        const double near = camera_.near + 0.01, a0 = away(0), a1 = away(length);
        if (a0 < near && a1 < near) return;
        if (a0 < near) u0 = length * (near - a0) / (a1 - a0);
        if (a1 < near) u1 = length * (near - a0) / (a1 - a0);
        const Spot a = camera_.project(w.x + w.way_x * u0, 0, w.z + w.way_z * u0),
                   b = camera_.project(w.x + w.way_x * u1, 0, w.z + w.way_z * u1);
        if (b.x <= a.x) return;
        const Rgb lit = light_.ground(camera_.focus_x, camera_.focus_z);
        for (int x = std::max(0, whole(a.x)); x < std::min<double>(screen_w, b.x); x++) {
            const double t = std::clamp((x + 0.5 - a.x) / (b.x - a.x), 0.0, 1.0), scale = art::mix(a.scale, b.scale, t);
            const double u = art::mix(u0 * a.scale, u1 * b.scale, t) / scale, foot = art::mix(a.y, b.y, t);
            const double up = 2 * camera_.view.pixels_per_metre * scale * camera_.view.cos_pitch;
            const int column = std::clamp(static_cast<int>(u * 24), 0, w.art.width - 1);
            for (int y = std::max(0, whole(foot - high * up)); y < std::min<double>(screen_h, foot); y++) {
                const int row = w.art.height - 1 - static_cast<int>((foot - y - 0.5) / up * 24);
                const std::uint32_t c = w.art.get(column, std::max(0, row));
                if (c >> 24) out_.at(x, y) = c >> 24 == 0xfe ? opaque(c) : hex(rgb(c) * lit);
            }
        }
    }

    void tufts(std::vector<Standing>& all) {
        const Picture page = read_page(tray_, "ports/sakura-environment-v1/assets/grass-atlas-v1.png.bin");
        const Rgb lit = light_.ground(camera_.focus_x, camera_.focus_z);
        const int ox = static_cast<int>(std::floor(camera_.focus_x / 1.7)),
                  oz = static_cast<int>(std::floor(camera_.focus_z / 1.7));
        for (int iz = -11; iz <= 11; iz++)
            for (int ix = -11; ix <= 11; ix++) {
                const long gx = ox + ix, gz = oz + iz;
                const long seed = (((gx * 73856093) ^ (gz * 19349663)) % 104729 + 104729) % 104729;
                const double x = (static_cast<double>(gx) + 0.22 + static_cast<double>(seed % 61) / 100) * 1.7;
                const double z = (static_cast<double>(gz) + 0.22 + static_cast<double>(seed / 61 % 61) / 100) * 1.7;
                const bool near_prop = std::any_of(props_.begin(), props_.end(), [&](const Prop& p) {
                    return std::fabs(p.x - x) < 1.5 && std::fabs(p.z - z) < 1.5 && p.x > 0 && p.z > 0 &&
                           p.x < map_width && p.z < map_depth;
                });
                if (near_prop || place::away_from_ways(x, z) < 1.1 || !plain(x, z) ||
                    std::hypot(x - camera_.focus_x, z - camera_.focus_z) > 16 || (z < -19 && std::fabs(x - 12) < 3.5))
                    continue;
                const int kind = static_cast<int>(seed % 4), phase = static_cast<int>(seed / 4 % 4);
                all.push_back({camera_.order(x, z), [=, this] {
                                   sprite(page, {kind * 32, phase * 32, 32, 32, 16, 32}, x, z, lit);
                               }});
            }
    }
    bool plain(double x, double z) const {
        for (const auto& [dx, dz] : {std::pair{0.0, 0.0}, std::pair{0.4, 0.0}, std::pair{-0.4, 0.0},
                                     std::pair{0.0, 0.4}, std::pair{0.0, -0.4}}) {
            const int cx = static_cast<int>(std::floor(x + dx)), cz = static_cast<int>(std::floor(z + dz));
            if (cx < 0 || cz < 0 || cx >= map_width || cz >= map_depth) continue;
            if (const Region& t = tiles_[static_cast<std::size_t>(cz * map_width + cx)]; t.x || t.y) return false;
        }
        return true;
    }

    void air() {
        for (int i = 0; i < 48; i++) {
            const Spot s = camera_.project(camera_.focus_x + 14 * chance(i, 1, 95) - 7, 0.3 + 3 * chance(i, 2, 95),
                                           camera_.focus_z + 9 * chance(i, 3, 95) - 9);
            if (s.scale > 0)
                out_.fill(static_cast<int>(s.x) / 2 * 2, static_cast<int>(s.y) / 2 * 2, 4, 2,
                          hex(rgb(hex_of(paint(sakura, 4))) * light_.ground(camera_.focus_x, camera_.focus_z)));
        }
    }

    Tray& tray_;
    Camera camera_;
    Light light_;
    std::vector<Wall> walls_;
    std::function<std::uint32_t(double, double)> marks_;
    Picture out_;
    Json atlas_, trees_;
    Picture world_, depth_, tree_page_, ways_;
    std::vector<Region> tiles_;
    std::vector<Prop> props_;
    std::vector<Person> people_;
};

}  // namespace

Picture starting_area(Tray& tray, const Moment& moment) { return Preview(tray, moment).draw(); }

}  // namespace art::preview
