#include "art/jobs.h"

#include <set>

#include "art/figures/families.h"
#include "art/figures/packages.h"
#include "art/figures/policies.h"

namespace art {
namespace {

std::vector<Wearable> set_of(const std::string& start) {
    std::vector<Wearable> out;
    for (const Wearable& piece : pieces())
        if (piece.cut.starts_with(start)) out.push_back(piece);
    return out;
}

}  // namespace

void add_figure_jobs(Bakery& files) {
    files.add({"figures/wearer", {}, write_wearer});
    auto layer = [&](const std::string& name, const std::vector<Wearable>& things, const Stance& s) {
        files.add({"figures/layer-" + name + "-" + s.name, {"figures/wearer"}, [name, things, &s](Tray& tray) {
                       write_layer(tray, name, things, s);
                   }});
    };
    auto piece = [&](const Wearable& cut, const Stance& s) {
        files.add({"figures/piece-" + cut.cut + "-" + s.name, {"figures/wearer"}, [&](Tray& tray) {
                       write_pieces(tray, cut, s);
                   }});
    };
    std::set<std::pair<std::string, std::string>> gears;
    for (const Family& f : families())
        for (const std::string& cut : {f.weapon, f.back, f.mount})
            if (!cut.empty()) gears.emplace(cut, f.stance);
    for (const auto& [cut, s] : gears) layer(cut, {gear(cut)}, stance(s));
    for (const Stance& s : stances()) {
        layer("body", {body()}, s);
        layer("verdant", set_of("verdant_"), s);
        layer("metal", set_of("metal_"), s);
        for (const Wearable& cut : pieces()) piece(cut, s);
        for (const Wearable& cut : healing_pieces()) piece(cut, s);
    }
    for (const Prop& prop : props()) piece(prop.thing, stance(family(prop.family).stance));
    files.add({"figures/limb-paths", {}, write_limb_paths});
    files.add({"figures/slash-waves", {}, write_slash_waves});
    files.add({"figures/policies", {"figures/wearer", "figures/layer-*", "figures/piece-*"}, write_policies});
}

}  // namespace art
