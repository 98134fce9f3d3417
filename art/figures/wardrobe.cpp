#include "art/figures/wardrobe.h"

#include "engine/base/check.h"

namespace art {
namespace {

Wearable one(const char* kind, int rank, void (*sew)(Tailor&)) { return {kind, rank, sew, {{kind, {}}}}; }

}  // namespace

const Wearable& body() {
    static const Wearable it{"body", 0, sew_body, {}};
    return it;
}

const std::vector<Wearable>& pieces() {
    static const std::vector<Wearable> all{
        one("verdant_coat", 7, sew_verdant_coat),
        one("verdant_top", 3, sew_verdant_top),
        one("verdant_trousers", 4, sew_verdant_trousers),
        one("verdant_boots", 5, sew_verdant_boots),
    };
    return all;
}

const Wearable& gear(const std::string& cut) {
    static const std::vector<Wearable> all{
        {"tamrik", 12, sew_tamrik, {}},
    };
    for (const Wearable& it : all)
        if (it.cut == cut) return it;
    engine::check(false, "there is gear of the cut " + cut);
    return all.front();
}

}  // namespace art
