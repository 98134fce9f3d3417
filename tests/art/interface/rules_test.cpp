#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "art/interface/interface.h"

namespace art {
namespace {

namespace fs = std::filesystem;

// Bakes with one word of the shipped data replaced, and returns what the baker says about it.
class BrokenData : public testing::Test {
protected:
    std::string bake_with(const std::string& path, const std::string& from, const std::string& to) {
        std::ifstream in("data/" + path);
        std::ostringstream text;
        text << in.rdbuf();
        std::string changed = text.str();
        const std::size_t at = changed.find(from);
        EXPECT_NE(at, std::string::npos) << path << " lacks " << from;
        if (at != std::string::npos) changed.replace(at, from.size(), to);
        fs::create_directories((folder_ / "data" / path).parent_path());
        std::ofstream(folder_ / "data" / path) << changed;

        Bakery bakery;
        bakery.add({"interface/frames", {}, bake_frames});
        bakery.add({"interface/policies", {}, bake_policies});
        bakery.add({"interface/information", {}, bake_information});
        const auto outcome = bakery.bake({{folder_ / "data", "data"}, folder_ / "baked", {{"interface", "test"}}, 1});
        fs::remove_all(folder_);
        return outcome.problems.empty() ? "" : outcome.problems[0];
    }

private:
    fs::path folder_ = fs::path(testing::TempDir()) / "broken-data";
};

TEST_F(BrokenData, IsRefusedAndNamed) {
    struct Case {
        const char *path, *from, *to, *complaint;
    };
    const Case cases[] = {
        {"ports/city-playability-v1/design-tokens-v1.json", "fff8ee", "263356", "is hard to read on"},
        {"ports/pixel-ui-frame-v1/definition-v3.json", "\"mint\": \"1fb0b8\"", "\"mint\": \"1fb0b9\"",
         "is no tone of the palette"},
        {"ports/seamless-session-v1/policy-v1.json", "25000", "40000", "admissionTimeoutMs"},
        {"ports/camera-zoom-v1/definition-v1.json", "\"maximum\": 1.4", "\"maximum\": 1.6",
         "pushes the horizon off the screen"},
        {"ports/atlas-residency-v1/routes-v1.json", "scenes/starting-area", "scenes/elsewhere", "has no route"},
        {"ports/public-information-v1/support-v1.json", "\"label\": \"Support\"", "\"label\": \"Help\"",
         "differs from the list"},
        {"ports/public-information-v1/information.json", "https://", "http://", "the viewer won't open"},
        {"traffic-v13.json", "combat_jab", "combat_jap", "is no animation of the wire"},
    };
    for (const Case& c : cases) EXPECT_THAT(bake_with(c.path, c.from, c.to), testing::HasSubstr(c.complaint)) << c.path;
    EXPECT_EQ(bake_with("traffic-v13.json", "45", "40"), "");
}

}  // namespace
}  // namespace art
