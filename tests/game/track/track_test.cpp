// What a car does on a circuit: on the real one, and on a plain one with a wall.
#include <gtest/gtest.h>

#include "game/track/car.h"

namespace {

using engine::Vec2;
using game::Car;
using game::CarControls;
using game::Course;

Course square() {  // a road round a square of 200 m, and a wall across its first side, 100 m ahead of the start
    Course course;
    course.nodes = {{0, 0}, {0, 200}, {200, 200}, {200, 0}};
    course.width = 12;
    course.checkpoints = {0};
    course.bounds = {-50, -50, 300, 300};
    course.boxes = {{{0, 100}, {20, 1}}};
    course.index();
    return course;
}

void drive(Car& car, const Course& course, double seconds, CarControls controls) {
    car.controls = controls;
    for (; seconds > 0; seconds -= Car::longest_step) car.step(course, Car::longest_step);
}

TEST(Car, SpeedsUpBrakesAndRestsWithoutTurningBack) {
    Course course = square();
    course.boxes.clear();
    course.index();
    Car car;
    drive(car, course, 3, {.throttle = 1});
    EXPECT_GT(car.forward, 25);
    EXPECT_EQ(car.gear, 2);
    const double far = car.place.y;
    drive(car, course, 3, {.brake = 1});
    EXPECT_EQ(car.forward, 0);
    EXPECT_LT(car.place.y, far + 20);
    drive(car, course, 1, {.steer = 1});
    EXPECT_EQ(car.yaw, 0) << "who stands doesn't turn";
}

TEST(Car, IsSlowInTheGrassAndSlidesByTheHandbrake) {
    const Course course = square();
    Car grass{.place = {40, 10}, .forward = 39};
    drive(grass, course, 1.5, {.throttle = 1});
    EXPECT_NEAR(grass.forward, 17, 0.5);

    Car firm{.forward = 20, .lateral = 10}, sliding = firm;
    drive(firm, course, 0.3, {});
    drive(sliding, course, 0.3, {.handbrake = 1});
    EXPECT_GT(sliding.lateral, firm.lateral * 3);
}

TEST(Car, GetsThroughNoWallAndGoesOnAlongIt) {
    const Course course = square();
    for (const double yaw : {0.0, 0.3, 0.7, 1.0, 1.4}) {
        Car car{.place = {-10, 95}, .yaw = yaw, .forward = 25};
        for (int i = 0; i < 90; ++i) {
            drive(car, course, Car::longest_step, {.throttle = 1});
            ASSERT_LT(car.place.y, 99 - Car::radius + 0.001) << yaw;
        }
        EXPECT_GT(car.place.x, -5) << yaw;
        EXPECT_GT(car.forward, yaw < 1 ? 5 : 16) << yaw << ": who grazes it stays fast";
    }
    Car leaving{.place = {-45, 0}, .yaw = -1.57, .forward = 30};
    drive(leaving, course, 2, {.throttle = 1});
    EXPECT_GE(leaving.place.x, -50 + Car::radius);
}

TEST(Car, IsHeldByNothingThatStandsBesideTheRoad) {
    Course course = square();
    const Course::Box post{{0, 100}, {0.25, 0.25}}, beside{{2, 100.8}, {0.8, 0.8}};  // with no way between them
    struct {
        const char* what;
        std::vector<Course::Box> boxes;
        double x, steer;
    } cases[] = {
        {"a post, in its middle", {post}, 0, 0},       {"a post, at its edge", {post}, 1.2, 0},
        {"a post, steering left", {post}, 0.2, -1},    {"a post, steering right", {post}, -0.2, 1},
        {"two things, left", {post, beside}, 0.9, -1}, {"two things, right", {post, beside}, 0.9, 1},
    };
    for (const auto& [what, boxes, x, steer] : cases) {
        course.boxes = boxes;
        course.index();
        Car car{.place = {x, 92}, .forward = 17};
        drive(car, course, 0.6, {.throttle = 1});
        EXPECT_LT(car.place.y, 101) << what << ": it was hit";
        drive(car, course, 2, {.throttle = 1, .steer = steer});
        EXPECT_GT((car.place - Vec2{x, 98.7}).length(), 4) << what;
    }
    Car inside{.place = {0, 100 - 0.25 - Car::radius + 1e-9}, .yaw = 3};  // by a rounding
    drive(inside, course, 1, {.throttle = 1});
    EXPECT_LT(inside.place.y, 96) << "it may leave";
}

TEST(Course, KnowsItsRoadEverywhere) {  // although it looks at few of its parts
    const engine::FolderPackage data({BAKED_DATA});
    const auto course = Course::load(data, "ports/pixel-racing-v1/course-v1.json");
    ASSERT_TRUE(course) << course.error();
    int roads = 0;
    for (double x = course->bounds.x; x < course->bounds.right(); x += 3.7)
        for (double z = course->bounds.y; z < course->bounds.bottom(); z += 3.7) {
            bool near = false;
            for (int i = 0; i < course->count(); ++i)
                near |= (Vec2{x, z} - game::nearest_on(course->node(i), course->node(i + 1), {x, z})).length() <=
                        course->width / 2 + 0.35 * Car::radius;
            ASSERT_EQ(course->on_road({x, z}, Car::radius), near) << x << ", " << z;
            roads += near;
        }
    EXPECT_GT(roads, 1000);
}

TEST(Course, RefusesWhatCantBeDriven) {
    const auto problem = [](std::string_view text) {
        engine::MemoryPackage package;
        package.files["course.json"] = engine::Bytes(text.begin(), text.end());
        const auto course = Course::load(package, "course.json");
        return course ? "" : course.error();
    };
    const std::string bounds = R"("bounds": {"minX": 0, "maxX": 9, "minZ": 0, "maxZ": 9}, "obstacles": [])";
    const std::string nodes = R"([{"x": 0, "z": 0}, {"x": 9, "z": 0}, {"x": 0, "z": 9}])";
    EXPECT_EQ(problem(R"({"track": {"width": 4, "startNode": 0, "nodes": )" + nodes + R"(}, "checkpoints": [2], )" +
                      bounds + "}"),
              "");
    EXPECT_NE(problem(R"({"track": {"width": 4, "startNode": 3, "nodes": )" + nodes + R"(}, "checkpoints": [2], )" +
                      bounds + "}"),
              "");
    EXPECT_NE(problem(R"({"track": {"width": 4, "startNode": 0, "nodes": )" + nodes + R"(}, "checkpoints": [], )" +
                      bounds + "}"),
              "");
    EXPECT_NE(problem(R"({"track": {"width": 4, "startNode": 0, "nodes": []}, "checkpoints": [0], )" + bounds + "}"),
              "");
}

}  // namespace
