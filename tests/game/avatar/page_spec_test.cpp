#include "game/avatar/page_spec.h"

#include <gtest/gtest.h>

#include "engine/base/digest.h"
#include "tests/support/webp.h"

namespace game {
namespace {

using engine::Json;

struct PageSpecTest : testing::Test {
    engine::MemoryPackage package;
    engine::Image picture{3, 2};

    PageSpecTest() {
        for (std::size_t i = 0; i < picture.pixels.size(); ++i) picture.pixels[i] = static_cast<std::uint8_t>(i + 1);
        package.files["page.png"] = engine::encode_png(picture);
        package.files["page.webp"] = engine::encode_webp(picture);
    }
    Json spec(const std::string& codec) const {
        const engine::Bytes& file = package.files.find("page." + codec)->second;
        return {
            {"path", "page." + codec}, {"sha256", engine::sha256_hex(file)}, {"imageCodec", codec}, {"role", "color"},
            {"size", {3, 2}},          {"encodedBytes", file.size()},        {"rgba8Bytes", 24}};
    }
    engine::Result<engine::Image> load(const Json& json, PageSpec::Role role = PageSpec::Role::color) const {
        const engine::JsonReader reader(json, "page");
        const auto spec = reader.done(PageSpec::read(reader, role));
        return spec ? spec->load(package) : engine::Result<engine::Image>(engine::Error{spec.error()});
    }
};

TEST_F(PageSpecTest, GivesWhatTheFileHolds) {
    for (const char* codec : {"png", "webp"}) {
        Json page = spec(codec);
        const auto colors = load(page);
        ASSERT_TRUE(colors) << colors.error();
        EXPECT_EQ(colors->pixels, picture.pixels) << codec;
        page["role"] = "depth";
        const auto depths = load(page, PageSpec::Role::depth);
        ASSERT_TRUE(depths) << depths.error();
        EXPECT_EQ(depths->pixels, (engine::Bytes{1, 2, 5, 6, 9, 10, 13, 14, 17, 18, 21, 22})) << codec;
    }
    Json old = spec("png");
    old["pngBytes"] = old["encodedBytes"];
    old.erase("encodedBytes");
    old.erase("imageCodec");
    EXPECT_TRUE(load(old));
}

TEST_F(PageSpecTest, RefusesWhatIsNotExactlyAsTold) {
    const Json sound = spec("png");
    std::string loud = sound["sha256"];
    for (char& digit : loud) digit = static_cast<char>(std::toupper(digit));
    const std::int64_t bytes = sound["encodedBytes"];
    const std::pair<const char*, Json> changes[] = {
        {"sha256", nullptr},        {"sha256", ""},         {"sha256", loud},
        {"encodedBytes", nullptr},  {"encodedBytes", 0},    {"encodedBytes", bytes + 1},
        {"encodedBytes", 67108865}, {"size", {3, 3}},       {"size", {4097, 1}},
        {"size", {0, 2}},           {"role", nullptr},      {"role", "depth"},
        {"imageCodec", "webp"},     {"imageCodec", "jpeg"}, {"path", "gone.png"},
    };
    for (const auto& [key, value] : changes) {
        Json page = sound;
        page[key] = value;
        if (value.is_null()) page.erase(key);
        EXPECT_FALSE(load(page)) << key << ": " << value;
    }
}

}  // namespace
}  // namespace game
