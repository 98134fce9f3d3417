#include "art/figures/motion.h"
#include "engine/base/check.h"

namespace art {
namespace {

constexpr double on_foot = 6.45, on_cycle = 6.7;

std::vector<Clip> on_feet(Hold hold, const std::vector<Clip>& fight) {
    std::vector<Clip> out;
    const Pose& ready = fight.front().frames.front().pose;
    for (const std::vector<Clip>& list : {gaits(hold), fight, jumps(hold), feats(hold, ready)})
        out.insert(out.end(), list.begin(), list.end());
    return out;
}

std::vector<Clip> empty_handed() {
    std::vector<Clip> out = on_feet(Hold::free, fist_fight());
    for (const Clip& c : pastimes()) out.push_back(c);
    return out;
}

}  // namespace

const std::vector<Stance>& stances() {
    static const std::vector<Stance> all{
        {"hands", on_foot, empty_handed()},
        {"blade", on_foot, on_feet(Hold::blade, sword_fight())},
        {"gun", on_foot, on_feet(Hold::gun, gun_fight())},
        {"flight", on_foot, flying()},
        {"cycle", on_cycle, riding()},
    };
    return all;
}

const Stance& stance(const std::string& name) {
    for (const Stance& s : stances())
        if (s.name == name) return s;
    engine::check(false, "there is a stance " + name);
    return stances().front();
}

}  // namespace art
