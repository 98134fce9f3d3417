// Writes the figures, their clips, and the rules that hold for exactly these figures:
//     bake_models FOLDER
#include <fmt/core.h>

#include <filesystem>
#include <fstream>

#include "engine/base/digest.h"
#include "models/bake/warden.h"
#include "models/bake/wearer.h"

namespace {

using engine::Json;

// How the coat hangs on the wearer. The legs' capsules are measured on the figure.
Json garments(const std::string& model_sha256) {
    const auto leg = [](const char* id, const char* bone, const char* end, double a, double b) {
        return Json{{"id", id}, {"bone", bone}, {"endBone", end}, {"radii", {a, b}}};
    };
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

// Small people on their way, in two rows of four steps.
engine::Image walkers() {
    constexpr std::string_view body = "..##......##.....####....####.....##....",
                               legs[4] = {"..##.....#..#...#....#..", "..##......###.....#.#...",
                                          "..##......##......##....", "..##.....###.....#.#...."};
    constexpr int wide = 8, high = 8;
    engine::Image atlas(4 * wide, 2 * high);
    for (int row = 0; row < 2; ++row)
        for (int step = 0; step < 4; ++step)
            for (std::size_t i = 0; i < std::size_t(wide * high); ++i) {
                std::uint8_t* pixel = atlas.at(step * wide + int(i) % wide, row * high + int(i) / wide);
                const bool there = (i < body.size() ? body[i] : legs[step][i - body.size()]) == '#',
                           head = int(i) / wide < 2;
                const std::uint8_t shade = head ? 236 : row ? 150 : 110;
                pixel[0] = shade, pixel[1] = std::uint8_t(shade * 0.86), pixel[2] = 190, pixel[3] = there ? 255 : 0;
            }
    return atlas;
}

Json ambience() {
    return {{"assets",
             {{"intro", "ports/slice-of-life-art-v1/carnival-v1.png.bin"},
              {"login", "ports/slice-of-life-art-v1/breakfast-v1.png.bin"},
              {"walkAtlas", "assets/walkers.png"}}},
            {"petalLayers",
             {{{"count", 26}, {"speed", 0.05}, {"size", 5}, {"opacity", 0.6}},
              {{"count", 14}, {"speed", 0.09}, {"size", 9}, {"opacity", 0.85}}}},
            {"stars", {{"count", 60}, {"maxOpacity", 0.8}}},
            {"walkers",
             {{"columns", 4},
              {"rows", 2},
              {"count", 5},
              {"sizes", {32, 40}},
              {"periodSeconds", 40},
              {"fps", 6},
              {"introPathY", 0.95},
              {"loginPathY", 0.86}}},
            {"glow", {{"opacity", 0.3}, {"periodSeconds", 9}}},
            {"maxFrameDeltaSeconds", 0.1},
            {"parallaxPixels", 6},
            {"palette", {{"petal", "f7b6cc"}}}};
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 2) return fmt::print(stderr, "bake_models FOLDER\n"), 2;
    const std::filesystem::path folder = arguments[1];
    bool written = true;
    const auto write = [&](const std::filesystem::path& name, engine::ByteView content) {
        std::filesystem::create_directories((folder / name).parent_path());
        std::ofstream file(folder / name, std::ios::binary);
        file.write(reinterpret_cast<const char*>(content.data()), std::streamsize(content.size()));
        written = written && file.good();
    };
    const auto write_json = [&](const char* name, const Json& document) {
        write(name, engine::as_bytes(document.dump()));
    };

    write("assets/training-enemy-v10.glb", write_glb(models::warden()));
    write_json("enemy-motion-v10.json", models::warden_motion());
    const engine::Bytes wearer = write_glb(models::wearer());
    write("assets/wearer.glb", wearer);
    write("assets/coat_body.glb", write_glb(models::coat_body()));
    write("assets/coat_sleeves.glb", write_glb(models::coat_sleeves()));
    write_json("wearer-motion.json", models::wearer_motion());
    write_json("garment-web144-v1.json", garments(engine::sha256_hex(wearer)));
    write_json("ports/pixel-garment-contact-v1/profile-v1.json", contact_profile(engine::sha256_hex(wearer)));
    write("assets/walkers.png", engine::encode_png(walkers()));
    write_json("startup-ambience.json", ambience());
    if (!written) fmt::print(stderr, "nothing can be written to {}\n", folder.string());
    return written ? 0 : 1;
}
