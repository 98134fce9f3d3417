#include "art/figures/wardrobe.h"

#include <map>

#include "engine/base/check.h"

namespace art {

// By file: body, verdant, metal, casual, hair, arms, mounts.
void sew_body(Tailor&), sew_skin(Tailor&);
void sew_verdant_coat(Tailor&), sew_verdant_top(Tailor&), sew_verdant_trousers(Tailor&), sew_verdant_boots(Tailor&);
void sew_metal_helmet(Tailor&), sew_metal_cuirass(Tailor&), sew_metal_gauntlets(Tailor&), sew_metal_greaves(Tailor&);
void sew_hoodie(Tailor&), sew_dress(Tailor&), sew_jacket(Tailor&), sew_jeans(Tailor&), sew_sneakers(Tailor&);
void sew_cap(Tailor&), sew_headphones(Tailor&), sew_scarf(Tailor&), sew_herb_satchel(Tailor&);
void sew_hair_short(Tailor&), sew_hair_bob(Tailor&), sew_hair_ponytail(Tailor&), sew_hair_buns(Tailor&);
void sew_hair_curls(Tailor&), sew_hair_long(Tailor&);
void sew_tamrik(Tailor&), sew_bankai_tamrik(Tailor&), sew_lightsaber(Tailor&), sew_pixel_blaster(Tailor&);
void sew_dual_tamrik(Tailor&), sew_fone(Tailor&), sew_laptop(Tailor&);
void sew_white_levitation_wings(Tailor&), sew_futuristic_cycle(Tailor&);

namespace {

Wearable one(const char* kind, int rank, void (*sew)(Tailor&)) { return {kind, rank, sew, {{kind, {}}}, false}; }

Wearable hair(const std::string& cut, void (*sew)(Tailor&), const std::vector<std::string>& colours) {
    const std::map<std::string, Dye> dyes{{"brown", {hair_ramp, earth}},    {"black", {hair_ramp, night, 0}},
                                          {"blond", {hair_ramp, gold}},     {"red", {hair_ramp, ember}},
                                          {"silver", {hair_ramp, cloth}},   {"teal", {hair_ramp, neon}},
                                          {"pink", {hair_ramp, sakura, 1}}, {"violet", {hair_ramp, violet}}};
    Wearable out{"hair_" + cut, 8, sew, {}};
    for (const std::string& colour : colours) out.colours.push_back({out.cut + "_" + colour, {dyes.at(colour)}});
    return out;
}

}  // namespace

const Wearable& body() {
    static const Wearable it{"body", 0, sew_body, {}, true};
    return it;
}

const std::vector<Wearable>& pieces() {
    static const std::vector<Wearable> all{
        one("verdant_coat", 7, sew_verdant_coat),
        one("verdant_top", 3, sew_verdant_top),
        one("verdant_trousers", 4, sew_verdant_trousers),
        one("verdant_boots", 5, sew_verdant_boots),
        one("metal_helmet", 10, sew_metal_helmet),
        one("metal_cuirass", 9, sew_metal_cuirass),
        one("metal_gauntlets", 8, sew_metal_gauntlets),
        one("metal_greaves", 6, sew_metal_greaves),

        {"skin", 1, sew_skin, {{"skin_tan", {{skin, skin, -1}}}, {"skin_deep", {{skin, skin, -2}}}}, true},
        hair("short", sew_hair_short, {"brown", "black", "blond", "teal"}),
        hair("bob", sew_hair_bob, {"teal", "pink", "black"}),
        hair("ponytail", sew_hair_ponytail, {"red", "silver", "brown"}),
        hair("buns", sew_hair_buns, {"blond", "pink", "black"}),
        hair("curls", sew_hair_curls, {"black", "red", "brown"}),
        hair("long", sew_hair_long, {"violet", "blond", "silver"}),

        {"hoodie",
         6,
         sew_hoodie,
         {{"hoodie_gold", {}}, {"hoodie_teal", {{gold, neon}}}, {"hoodie_violet", {{gold, violet}}}}},
        {"dress",
         6,
         sew_dress,
         {{"dress_pink", {}}, {"dress_blue", {{sakura, night, 1}}}, {"dress_gold", {{sakura, gold}}}}},
        {"jacket",
         6,
         sew_jacket,
         {{"jacket_red", {}}, {"jacket_blue", {{ember, neon, -1}}}, {"jacket_grey", {{ember, stone}}}}},
        {"jeans",
         4,
         sew_jeans,
         {{"jeans_blue", {}}, {"jeans_brown", {{night, earth, -1}}}, {"jeans_white", {{night, cloth}}}}},
        {"sneakers", 5, sew_sneakers, {{"sneakers_white", {}}, {"sneakers_red", {{cloth, ember}, {neon, cloth}}}}},
        {"cap", 10, sew_cap, {{"cap_pink", {}}, {"cap_green", {{sakura, leaf}}}}},
        one("headphones", 11, sew_headphones),
        {"scarf", 9, sew_scarf, {{"scarf_red", {}}, {"scarf_gold", {{ember, gold}}}}},
    };
    return all;
}

const std::vector<Prop>& props() {
    static const std::vector<Prop> all{{one("fone", 12, sew_fone), "unarmed"},
                                       {one("laptop", 12, sew_laptop), "unarmed"},
                                       {one("dual_tamrik", 12, sew_dual_tamrik), "tamrik"}};
    return all;
}

const std::vector<Wearable>& healing_pieces() {
    static const std::vector<Wearable> all{one("herb_satchel", 11, sew_herb_satchel)};
    return all;
}

const Wearable& gear(const std::string& cut) {
    static const std::vector<Wearable> all{
        one("tamrik", 12, sew_tamrik),
        one("bankai_tamrik", 12, sew_bankai_tamrik),
        one("lightsaber", 12, sew_lightsaber),
        one("pixel_blaster", 12, sew_pixel_blaster),
        one("white_levitation_wings", 2, sew_white_levitation_wings),
        one("futuristic_cycle", 2, sew_futuristic_cycle),
    };
    for (const Wearable& it : all)
        if (it.cut == cut) return it;
    engine::check(false, "there is gear of the cut " + cut);
    return all.front();
}

}  // namespace art
