// Writes the figures, their clips, and the rules that hold for exactly these figures:
//     bake_models FOLDER
#include "engine/base/digest.h"
#include "extras/models/bake/output.h"
#include "extras/models/bake/warden.h"
#include "extras/models/bake/wearer.h"

namespace {

using engine::Json;

// How the coat hangs on the wearer. The legs' capsules are measured on the figure.
Json garments(const std::string& model_sha256) {
    // A capsule runs from one bone to the next. The thigh's second radius and the shin's first are
    // both 0.1, so the two meet at the knee without a step.
    const auto leg = [](const char* id, const char* bone, const char* end, double a, double b) {
        return Json{{"id", id}, {"bone", bone}, {"endBone", end}, {"radii", {a, b}}};
    };
    // The rules are filed under the digest of the model, not its name, so another bake of the
    // wearer gets another key. Of the three profiles the coat has the lowest stiffness, 46, and
    // the largest offset, 0.34, and so the most room to swing. The four numbers of coatBody stand
    // in contact_profile() as well; a change here doesn't reach them.
    return {
        {"models",
         {{model_sha256,
           {{"equipmentSourceKey", "wardrobe"},
            {"meshNamesByKind", {{"verdant_coat", {"coat_body", "coat_sleeves"}}}},
            {"bodyCapsules",
             {leg("thigh_l", "thigh_l", "shin_l", 0.12, 0.1), leg("lower_leg_l", "shin_l", "foot_l", 0.1, 0.1),
              leg("thigh_r", "thigh_r", "shin_r", 0.12, 0.1), leg("lower_leg_r", "shin_r", "foot_r", 0.1, 0.1)}}}}}},
        {"profiles",
         {{"verdant_coat", {{"stiffness", 46}, {"damping", 5}, {"maxOffset", 0.34}, {"inertia", 0.9}}},
          {"verdant_top", {{"stiffness", 120}, {"damping", 14}, {"maxOffset", 0.04}, {"inertia", 0.5}}},
          {"verdant_trousers", {{"stiffness", 160}, {"damping", 18}, {"maxOffset", 0.03}, {"inertia", 0.4}}}}},
        {"contact", {{"segments", 4}, {"outwardLayer", 0.012}}},
        {"freedom",
         {{"coatBody", {{"upperY", 1.05}, {"span", 0.7}, {"power", 1.4}, {"gain", 1}}},
          {"top", {{"upperY", 1.2}, {"span", 0.3}, {"power", 2}, {"gain", 0.3}}},
          {"trousers", 0.15}}},
        {"driver",
         {{"gaitSpeed", 3},
          {"walkFrequency", 6.28},
          {"runFrequency", 9.82},
          {"runSpeedExclusive", 2.4},
          {"lateralGain", 2.4},
          {"forwardGain", 1.8},
          {"forwardFrequencyMultiplier", 2}}}};
}

Json contact_profile(const std::string& model_sha256) {
    Json hands = Json::array();
    // Makes four capsules: forearm and hand, left and right. A forearm's spans two bones, from
    // forearm_l to hand_l, and needs no offset. A hand has no bone beyond it, so both ends name
    // the hand itself, and the second is set 0.12 further down, along the hanging arm. Without
    // that offset the capsule would have no length.
    for (const char* side : {"l", "r"})
        for (const bool lower : {false, true})
            hands.push_back({{"id", fmt::format("{}_{}", lower ? "hand" : "forearm", side)},
                             {"bone", fmt::format("{}_{}", lower ? "hand" : "forearm", side)},
                             {"endBone", fmt::format("hand_{}", side)},
                             {"aLocal", {0, 0, 0}},
                             {"bLocal", {0, lower ? -0.12 : 0, 0}},
                             {"radii", {0.06, 0.07}}});
    return {{"modelSha256", model_sha256},
            {"segments", 8},
            {"handCapsules", hands},
            {"freedom",
             {{"coatBody", {{"upperY", 1.05}, {"span", 0.7}, {"power", 1.4}, {"gain", 1}}},
              {"sleeve", {{"upperY", 1.1}, {"span", 0.3}, {"power", 2}, {"gain", 0.25}}}}}};
}

// Where there is brushwork, and how strong. The coat's is finer than that of its sleeves.
Json painted_surfaces(const std::string& model_sha256, const std::string& body_sha256,
                      const std::string& sleeves_sha256) {
    // The name does double duty, as that of the mesh and, with .glb behind it, of the file. It
    // therefore has to match what main() writes into assets: coat_body gives coat_body.glb. The
    // digest must be that of the same file.
    const auto cloth = [](const std::string& name, const std::string& sha256, double grain) {
        return Json{{"sourceSha256", sha256},
                    {"meshNames", {name}},
                    {"authoredTargets", {{{"asset", name + ".glb"}, {"slot", 0}, {"materialName", "coat"}}}},
                    {"objectMetadata", {{"surface", "cloth"}}},
                    {"grainStrength", grain},
                    {"grainCellsPerSourceUnit", 26},
                    {"detailFadeStartMeters", 10},
                    {"detailFadeEndMeters", 26},
                    {"lumaStrength", 0.2},
                    {"textureLumaCenter", 0.3},
                    {"textureLumaScale", 3}};
    };
    // Detail fades out from 14 to 40 metres here, further off than the 10 to 26 of the cloth.
    // Ground and stone differ only in the two strengths.
    const auto surface = [](double broad, double detail) {
        return Json{{"detailFadeStartMeters", 14}, {"detailFadeEndMeters", 40}, {"broadStrength", broad},
                    {"detailStrength", detail},    {"textureLumaCenter", 0.16}, {"textureLumaScale", 10}};
    };
    return {{"character",
             {{"cloth", cloth("coat_sleeves", sleeves_sha256, 0.16)},
              {"verdantCloth", cloth("coat_body", body_sha256, 0.22)},
              {"body", {{"modelSources", {{{"modelKey", "wearer"}, {"sha256", model_sha256}}}}}}}},
            {"world", {{"ground", surface(0.12, 0.16)}, {"stone", surface(0.14, 0.2)}}}};
}

}  // namespace

int main(int count, char** arguments) {
    // Exit code 2 means that no folder was given; 1, from done(), that writing failed.
    if (count < 2) return fmt::print(stderr, "bake_models FOLDER\n"), 2;
    models::Output out(arguments[1]);
    out.write("assets/training-enemy-v10.glb", write_glb(models::warden()));
    out.write_json("enemy-motion-v10.json", models::warden_motion());
    // The bytes are kept, not made anew for each use, because the digest has to be that of exactly
    // what lands in the file. The same holds for the two parts of the coat below. The warden's
    // digest goes nowhere, so its bytes are written at once.
    const engine::Bytes wearer = write_glb(models::wearer());
    const std::string sha256 = engine::sha256_hex(wearer);
    out.write("assets/wearer.glb", wearer);
    const engine::Bytes body = write_glb(models::coat_body()), sleeves = write_glb(models::coat_sleeves());
    out.write("assets/coat_body.glb", body);
    out.write("assets/coat_sleeves.glb", sleeves);
    out.write_json("wearer-motion.json", models::wearer_motion());
    // The wearer's digest goes into four documents: this one, the contact profile, the character
    // and the painted surfaces. They belong to one bake and are of no use with the model of
    // another.
    out.write_json("garment-web144-v1.json", garments(sha256));
    out.write_json("ports/pixel-garment-contact-v1/profile-v1.json", contact_profile(sha256));
    out.write_json("character-dor119.json", {{"models", {{"wearer", {{"sha256", sha256}}}}}});
    out.write_json("painted-surfaces-web122-v1.json",
                   painted_surfaces(sha256, engine::sha256_hex(body), engine::sha256_hex(sleeves)));
    return out.done();
}
