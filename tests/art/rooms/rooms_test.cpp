// Bakes the tower once and walks about on each of its floors.
#include <unistd.h>

#include <deque>
#include <set>

#include "art/jobs.h"
#include "engine/files/files.h"

namespace {

namespace fs = std::filesystem;
using engine::Json;

class Tower : public testing::Test {
protected:
    static void SetUpTestSuite() {
        folder_ = fs::temp_directory_path() / ("tower-" + std::to_string(getpid()));
        art::Bakery files;
        art::add_room_jobs(files);
        const auto outcome =
            files.bake({.from = {"data"}, .to = folder_ / "baked", .code = {{"rooms", "test"}}, .threads = 4});
        EXPECT_THAT(outcome.problems, testing::IsEmpty());
        package_ = std::make_unique<engine::FolderPackage>(std::vector<fs::path>{folder_ / "baked", "data"});
    }
    static void TearDownTestSuite() { fs::remove_all(folder_); }

    static Json json(const std::string& name) {
        auto document = package_->read_json("ports/" + name);
        EXPECT_TRUE(document) << name;
        return document ? *document : Json();
    }

    static inline fs::path folder_;
    static inline std::unique_ptr<engine::FolderPackage> package_;
};

bool covers(const Json& box, double x, double z, double margin) {
    return std::abs(x - box.at("x").get<double>()) < box.at("width").get<double>() / 2 + margin &&
           std::abs(z - box.at("z").get<double>()) < box.at("depth").get<double>() / 2 + margin;
}

TEST_F(Tower, FromTheElevatorOneReachesAllOfAFloorAndNothingElse) {
    constexpr double step = 0.25, body = 0.3;  // metres
    const Json solids = json("solid-world-v1/tamrik-physical-v1.json"), &geometry = solids.at("geometry"),
               &elevator = solids.at("profile").at("elevator");
    ASSERT_EQ(solids.at("profile").at("floors").size(), 5);
    for (const Json& floor : solids.at("profile").at("floors")) {
        SCOPED_TRACE(floor);
        const double height = floor.at("height");
        std::vector<Json> ground, obstacles;
        for (const Json& box : geometry.at("surfaces"))
            if (box.at("top") == height) ground.push_back(box);
        for (const char* group : {"walls", "fixtures"})
            for (const Json& box : geometry.at(group))
                if (box.at("bottom") < height + 1.8 && box.at("top") > height) obstacles.push_back(box);
        const auto any = [](const std::vector<Json>& boxes, double x, double z, double margin) {
            return std::any_of(boxes.begin(), boxes.end(), [&](const Json& box) { return covers(box, x, z, margin); });
        };
        using Spot = std::pair<int, int>;
        std::deque<Spot> ahead{{static_cast<int>(elevator.at("x").get<double>() / step),
                                static_cast<int>(elevator.at("destinationZ").get<double>() / step)}};
        std::set<Spot> reached{ahead.front()};
        bool outside = false;
        for (; !ahead.empty() && !outside; ahead.pop_front()) {
            const auto [i, j] = ahead.front();
            outside = !any(ground, i * step, j * step, 0.001);
            for (const auto& [x, z] : {Spot{i + 1, j}, Spot{i - 1, j}, Spot{i, j + 1}, Spot{i, j - 1}})
                if (!any(obstacles, x * step, z * step, body) && reached.emplace(x, z).second) ahead.emplace_back(x, z);
        }
        EXPECT_FALSE(outside) << "one can walk off at " << ahead.front().first * step << ", "
                              << ahead.front().second * step;
        double free = 0;
        for (const Json& box : ground)
            for (double x = box.at("x").get<double>() - box.at("width").get<double>() / 2;
                 x < box.at("x").get<double>() + box.at("width").get<double>() / 2; x += step)
                for (double z = box.at("z").get<double>() - box.at("depth").get<double>() / 2;
                     z < box.at("z").get<double>() + box.at("depth").get<double>() / 2; z += step)
                    free += !any(obstacles, x, z, body);
        EXPECT_GT(static_cast<double>(reached.size()), free * 0.97);
        EXPECT_TRUE(height > 0 || reached.contains({0, static_cast<int>(38 / step)})) << "the way out";
    }
}

TEST_F(Tower, EveryPieceOfAFloorHasItsPictureAndItsFaces) {
    const Json surfaces = json("tamrik-pixel-instance-v1/surfaces-v1.json").at("prototypes"),
               tower = json("exterior-facade-v1/exterior-runtime-v1.json");
    ASSERT_EQ(tower.at("floorScenes").size(), tower.at("floors").size());
    for (const Json& scene : tower.at("floorScenes")) {
        auto floor = package_->read_json(scene.at("file").get<std::string>());
        ASSERT_TRUE(floor) << scene;
        EXPECT_GT(floor->at("placements").size(), 20);
        for (const Json& placement : floor->at("placements")) {
            const std::string kind = placement.at("prototype");
            EXPECT_TRUE(surfaces.contains(kind)) << kind;
            ASSERT_EQ(floor->at("prototypes").at(kind).at("frames").size(), 4) << kind;
        }
    }
}

}  // namespace
