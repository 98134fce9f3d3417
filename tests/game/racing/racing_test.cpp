// The own car ahead of its news, and the line to a match whose other end is the test.
#include "game/racing/race_match.h"
#include "tests/support/headless_game.h"
#include "tests/support/scripted_world.h"

namespace game {
namespace {

using engine::Vec2;
using engine::WebSocket;

// The first leg runs 1000 along z, so a car at 20 a second stays far from a corner in these tests.
// index() comes last, after the fields are set.
Course straight() {  // along z
    Course course;
    course.nodes = {{0, 0}, {0, 1000}, {100, 1000}, {100, 0}};
    course.width = 12;
    course.checkpoints = {0};
    course.bounds = {-100, -100, 400, 1300};
    course.index();
    return course;
}

// The game draws land as far as the quay goes, and water behind it.
TEST(Glasswake, NobodyDrivesIntoTheLake) {
    const engine::FolderPackage package({BAKED_DATA, "data"});
    const Course course = *Course::load(package, "ports/pixel-racing-v1/course-v1.json");
    const double quay = *engine::as_number((*package.read_json("ports/pixel-racing-v1/scene-v1.json"))["quay"]);
    // From each node the car sets off in three headings, the middle one and 0.8 radians (about 46
    // degrees) to either side, and nobody lifts the throttle or steers.
    for (int i = 0; i < course.count(); ++i)
        for (const double turned : {-0.8, 0.0, 0.8}) {
            Car car{
                .place = course.node(i), .yaw = yaw_along(course.right_of(i)) + turned, .controls = {.throttle = 1}};
            for (int step = 0; step < 240; ++step) car.step(course, Car::longest_step);
            double away = 1e9;
            // The smallest distance to any leg counts, as the car may end up beside another one
            // than it left from. The last leg asks for node(count()), which has to lead back to
            // the start.
            for (int node = 0; node < course.count(); ++node)
                away = std::min(away,
                                (nearest_on(course.node(node), course.node(node + 1), car.place) - car.place).length());
            EXPECT_LT(away, quay) << "from node " << i;
        }
}

// Times are milliseconds: the server's clock reads 10'000 when the local one reads 1000, and
// samples are asked for by the local one. Before the first news there is nothing to sample.
TEST(Prediction, AnswersAtOnceAndGlidesToWhatTheServiceSays) {
    const Course course = straight();
    RacePrediction prediction(course);
    EXPECT_FALSE(prediction.sample(0));
    const auto now_at = [](double time, double z, double speed) {
        return RacePrediction::News{
            .car = {.place = {0, z}, .forward = speed}, .server_time = time, .simulation_time = time, .drives = true};
    };
    prediction.receive(now_at(10'000, 0, 20), 1000);
    prediction.set_input({.throttle = 1}, 1050);
    // 100 ms after the news at 20 a second make 2. The z of the course is the y of a Vec2.
    EXPECT_NEAR(prediction.sample(1100)->place.y, 2, 0.1);
    EXPECT_GT(prediction.sample(1100)->forward, prediction.sample(1050)->forward);
    // Without further news the car is carried on for 250 ms and then stands still, so a sample at
    // 5000 gives the same place as one at 1250.
    EXPECT_NEAR(prediction.sample(1250)->place.y, prediction.sample(5000)->place.y, 0.01)
        << "a quarter of a second ahead";

    const double before = prediction.sample(1100)->place.y;
    prediction.receive(now_at(10'100, before - 2, 20), 1100);  // it is two metres behind
    EXPECT_NEAR(prediction.sample(1100)->place.y, before, 0.05) << "nothing jumps";
    // In 100 ms the car drives 2 on from the corrected place, and of the old error of 2 there is
    // left 2 * exp(-100 / 110), about 0.8. So it is seen about 0.8 ahead of where the news puts
    // it.
    EXPECT_NEAR(prediction.sample(1200)->place.y, before - 2 + 2 + 2 * std::exp(-100.0 / 110), 0.2);
    // The news puts the car almost 500 further on, and the shown place follows in the same moment.
    prediction.receive(now_at(10'200, 500, 20), 1200);
    EXPECT_NEAR(prediction.sample(1200)->place.y, 500, 0.5) << "but what lies far away is not glided over";
}

// Plays the server for one RaceMatch. A test enters a match, calls open(), feeds news through
// tell(), lets time go by with pass() and reads with sent() what the match has said since the last
// look.
struct MatchTest : ScriptedWorld {
    // The smallest news that is accepted: the own player with a place and a car, and the course
    // revision 3 that the match was built with. Tests change single fields of it.
    Json state(int time, const char* phase = "playing") {
        const Json vehicle = {{"yaw", 0}, {"velocityForward", 10}};
        const Json self = {{"id", "a"}, {"name", "Ada"}, {"x", 0}, {"z", 0}, {"vehicle", vehicle}};
        return {{"matchId", "m 1"}, {"gameId", "racing"}, {"courseRevision", 3},           {"serverTime", time},
                {"selfId", "a"},    {"phase", phase},     {"players", Json::array({self})}};
    }
    void tell(const Json& news) {
        const std::string text = engine::write_json({{"type", "state"}, {"state", news}});
        line().deliver(engine::as_bytes(text), true);
        // The update makes the match take in what was delivered, so a test can look at the result
        // right after tell().
        match.update();
    }
    std::vector<std::string> sent() {  // the kinds of messages, and the numbers of inputs
        std::vector<std::string> kinds;
        for (const auto& message : line().from_client) {
            const Json json = *engine::parse_json(engine::text_view(message.content));
            kinds.push_back(json["type"] == "input" ? fmt::format("input {}", json["seq"].get<int>())
                                                    : json["type"].get<std::string>());
        }
        // Emptied, so that the next call tells only of later messages.
        line().from_client.clear();
        return kinds;
    }
    void pass(double seconds) {
        // The clock moves before each update, in steps of 25 ms; a remainder counts as a whole
        // step.
        for (double left = seconds; left > 0; left -= 0.025) clock.advance(0.025), match.update();
    }
    void open() {
        line().state = WebSocket::State::open;
        match.update();
    }

    test::HeadlessScreen screen{*this};
    const Course course = straight();
    // Members are built in the order they are declared, so match has to stay below screen and
    // course, which it is given.
    RaceMatch match{screen.services(), *connection, course, 3};
};

TEST_F(MatchTest, SteersWhileTheRaceGoesOn) {
    match.enter("m 1");
    EXPECT_EQ(line().options.url, "wss://game.test/api/minigames/match/m%201/socket");
    open();
    EXPECT_THAT(sent(), testing::ElementsAre("ready", "ping"));
    tell(state(1000, "countdown"));
    pass(0.2);
    EXPECT_THAT(sent(), testing::IsEmpty());

    Json news = state(2000);
    // The server has already seen input 40 of this player, so the match must count on from there
    // and start with 41.
    news["inputSeqByPlayer"] = {{"a", 40}};
    tell(news);
    match.set_controls({.throttle = 1});
    pass(0.05);
    EXPECT_THAT(sent(), testing::Contains("input 41"));
    match.set_controls({});  // let go: said at once, or it would drive on
    // No update lies between, so set_controls() itself sends the message. Just the first digit is
    // compared, as the number depends on how many inputs went out before.
    EXPECT_THAT(sent(), testing::ElementsAre(testing::StartsWith("input 4")));
}

TEST_F(MatchTest, TakesNoNewsThatMakeNoSense) {
    match.enter("m 1");
    open();
    tell(state(1000));
    const auto refuses = [&](const char* what, const std::function<void(Json&)>& spoil) {
        // The time of 2000 is newer than the accepted 1000, so news is refused for what spoil did
        // to it and not for its age. The case of old news sets the time back itself: an equal time
        // is not new.
        Json news = state(2000);
        spoil(news);
        tell(news);
        EXPECT_EQ(match.state()->server_time, 1000) << what;
    };
    refuses("another match", [](Json& news) { news["matchId"] = "m 2"; });
    refuses("old news", [](Json& news) { news["serverTime"] = 1000; });
    refuses("nobody there", [](Json& news) { news["players"].clear(); });
    refuses("from before all time", [](Json& news) { news["simulationTime"] = -300'000'000'000'000'000; });
    refuses("no place", [](Json& news) { news["players"][0].erase("x"); });
    refuses("no car", [](Json& news) { news["players"][0].erase("vehicle"); });
    refuses("too many", [](Json& news) {
        for (int i = 0; i < 8; ++i) news["players"].push_back(news["players"][0]);
    });
    // Good news after the bad is taken again, so a refusal leaves the match in working order.
    tell(state(3000));
    EXPECT_EQ(match.state()->server_time, 3000);

    Json other_course = state(4000);
    other_course["courseRevision"] = 4;
    tell(other_course);
    EXPECT_EQ(match.status(), "Course changed · leave and update the game");
    EXPECT_FALSE(match.course_valid());
}

TEST_F(MatchTest, ComesBackForAMinuteAfterALoss) {
    match.enter("m 1");
    open();
    tell(state(1000));
    // The time allowed for coming back must count from the loss and not from entering the match.
    pass(100);  // long after the start
    line().state = WebSocket::State::closed;
    pass(0.1);
    EXPECT_EQ(match.status(), "Match offline · reconnecting…");
    pass(0.3);
    // A second line is opened within 0.4 seconds of the loss, and the match says that it is ready
    // once more on it.
    ASSERT_EQ(sockets.lines.size(), 2u);
    open();
    EXPECT_THAT(sent(), testing::Contains("ready"));

    line().state = WebSocket::State::closed;
    // Each new line is closed again, so 70 seconds go by without a connection, more than the
    // minute allowed.
    for (int i = 0; i < 70; ++i) {
        pass(1);
        line().state = WebSocket::State::closed;
    }
    EXPECT_EQ(match.status(), "Reconnect window ended · return to the city");
    const std::size_t tries = sockets.lines.size();
    pass(30);
    EXPECT_EQ(sockets.lines.size(), tries);
}

TEST_F(MatchTest, GivesWayToAnotherClientOfTheSamePlayer) {
    match.enter("m 1");
    open();
    // The code is set before the state, so it is there when the match notices the closed line. Ten
    // seconds would be plenty for a new try, as an ordinary loss is answered within 0.4.
    line().close_code = 4001;
    line().state = WebSocket::State::closed;
    pass(10);
    EXPECT_EQ(match.status(), "This match is open in another client");
    EXPECT_EQ(sockets.lines.size(), 1u);
}

}  // namespace
}  // namespace game
