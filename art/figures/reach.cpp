// Where fists and feet go in a blow, measured on the poses themselves: the game draws light along these ways.
#include "art/figures/keys.h"
#include "art/figures/packages.h"

namespace art {
namespace {

using engine::Json;

double rounded(double metres) { return whole(metres * 100) / 100.0; }

struct Way {
    Json frames = Json::array();  // one piece every 1/60 s, in metres of the fighter's own frame
    double reach = 0;             // along the ground
};

Way way_of(const Clip& blow, const View& view) {
    const Pose &wound = blow.frames.at(1).pose, &hit = blow.frames.at(2).pose, &through = blow.frames.at(3).pose;
    const Trail limb = hit.sweep > 0 ? hit.trail : through.trail;
    Way out;
    const auto place = [&](Pose pose) {
        pose.stretch = hit.stretch;
        const Skeleton s({}, pose, 0, view);
        const Vec3 tip = limb == Trail::right_foot ? s.foot[0]({0, 0, 4}) : s.hand[limb == Trail::left_hand];
        const Vec3 p = tip * (1 / view.pixels_per_metre);
        out.reach = std::max(out.reach, std::sqrt(p.x * p.x + p.z * p.z));
        return Json{rounded(p.x), rounded(p.y), rounded(p.z)};
    };
    Json from = place(between(wound, hit, 0.5));
    for (const Pose& pose : {between(wound, hit, 0.8), hit, between(hit, through, 0.5), through}) {
        Json to = place(pose);
        out.frames.push_back({{"a", std::move(from)}, {"b", to}});
        from = std::move(to);
    }
    return out;
}

}  // namespace

void write_limb_paths(Tray& tray) {
    constexpr double thickness = 0.12;
    const View view = View::read(tray.json(view_file));
    Json curves = Json::object(), bounds = Json::object();
    for (const Clip& clip : stance("hands").clips) {
        if (!clip.name.starts_with("strike") && clip.name != "kick") continue;
        Way way = way_of(clip, view);
        curves[clip.source] = {{"frames", std::move(way.frames)}, {"radius", thickness}};
        bounds[clip.source] = rounded(way.reach);
    }
    tray.write_json(paths::flow + "body-hitpaths-v3.json", {{"curves", curves}, {"bounds", bounds}});
}

}  // namespace art
