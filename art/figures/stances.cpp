#include "art/figures/motion.h"
#include "engine/base/check.h"

namespace art {
namespace {

constexpr double on_foot = 6.45;

std::vector<Clip> together(std::initializer_list<std::vector<Clip>> lists) {
    std::vector<Clip> out;
    for (const std::vector<Clip>& list : lists) out.insert(out.end(), list.begin(), list.end());
    return out;
}

}  // namespace

const std::vector<Stance>& stances() {
    static const std::vector<Stance> all{
        {"blade", on_foot,
         together({{idle(Hold::blade), walk(Hold::blade), run(Hold::blade)}, sword_fight(), jumps(Hold::blade)})},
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
