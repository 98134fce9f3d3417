#include "art/figures/families.h"

#include "engine/base/check.h"

namespace art {

const std::vector<Family>& families() {
    static const std::string wings = "white_levitation_wings", cycle = "futuristic_cycle";
    static const std::vector<Family> all{
        {"unarmed", "hands", "", wings, ""},
        {"tamrik", "blade", "tamrik", wings, ""},
        {"lightsaber", "blade", "lightsaber", wings, ""},
        {"pixel_blaster", "gun", "pixel_blaster", wings, ""},
        {"bankai", "blade", "bankai_tamrik", wings, ""},
        {"flight", "flight", "", wings, ""},
        {"cycle", "cycle", "", "", cycle},
    };
    return all;
}

const Family& family(const std::string& name) {
    for (const Family& f : families())
        if (f.name == name) return f;
    engine::check(false, "there is a family " + name);
    return families().front();
}

}  // namespace art
