// The race: a step of a car, a beat of a whole match in the world with all that it tells, and a frame of the view.
#include <benchmark/benchmark.h>

#include "bench/data.h"
#include "engine/app/application.h"
#include "engine/host/headless_host.h"
#include "engine/net/scripted.h"
#include "game/racing/racing_scene.h"
#include "local_world/races/races.h"

namespace {

using namespace game;
using bench::package;
using bench::sound;

// Measures a race at three levels, all on the course and rules loaded here once. BM_Step moves a
// single car, BM_Beat advances a full race and writes as JSON what each person is told, and
// BM_Frame draws the view in an application without a window. For the last, the race's news are
// read back into a RaceState, turned into a Moment by seen() and given to the scene before each
// frame.
const local_world::Races::Data& rules() {
    static const local_world::Races::Data loaded = sound(local_world::Races::Data::load(package()));
    return loaded;
}

void BM_Step(benchmark::State& state) {
    const Course& course = rules().race.course;
    Car car{.place = course.node(course.start), .forward = 30};
    car.controls.throttle = 1;
    int node = course.start;
    for (auto _ : state) {
        car.step(course, Car::longest_step);
        // Counts passes, not the way driven: after 40 steps the car is put 40 nodes further on.
        // Only its place is set, so speed and direction carry over.
        if (++node % 40 == 0) car.place = course.node(node);  // all along the road
    }
}
BENCHMARK(BM_Step);

// Four people and four of the world's own drivers; a core has twenty beats a second.
void BM_Beat(benchmark::State& state) {
    const std::vector<local_world::Race::Person> people(4, {"Ada"});
    std::int64_t now = 0;
    std::optional<local_world::Race> race;
    for (auto _ : state) {
        // Starts the first race, and another whenever one is over, at the present time, so that
        // the loop can run for as long as it likes.
        if (!race || race->complete()) race.emplace(rules().race, "race", people, engine::Random(1), now);
        race->advance(now += 50);
        for (std::size_t i = 0; i < people.size(); ++i) benchmark::DoNotOptimize(engine::write_json(race->told_to(i)));
    }
}
BENCHMARK(BM_Beat)->Unit(benchmark::kMicrosecond);

// As the news tell it, which it needs as long as it lives.
RaceView::Moment seen(const RaceState& state) {
    const Racer& self = state.self();
    RaceView::Moment moment{
        .place = self.car.place, .yaw = self.car.yaw, .speed = self.car.forward, .hour = RaceView::hour_of(self)};
    for (const Racer& racer : state.racers)
        moment.riders.push_back(RaceView::Rider::of(racer, racer.car, &racer == &self));
    return moment;
}

void BM_Frame(benchmark::State& state) {
    engine::SystemClock clock;
    engine::Random random{1};
    engine::Scheduler scheduler{clock};
    engine::MemoryUserFiles user_files;
    engine::ScriptedHttp http{scheduler};
    engine::ScriptedWebSockets sockets;
    engine::SilentSpeaker speaker;
    const auto host = *engine::HeadlessHost::create({.width = 1280, .height = 720});
    // Holds references to the parts above, which therefore have to be declared first and outlive
    // it.
    engine::Application application{
        engine::Machine{clock, random, scheduler, package(), user_files, http, sockets, *host, speaker}};
    const auto interface = sound(Interface::open(application.services()));

    std::shared_ptr<const RacingParts> parts;
    engine::Tasks tasks;
    // The lambda has a name because the coroutine uses its captures until the loop below has
    // emptied the tasks.
    const auto load = [&]() -> engine::Task<> { parts = sound(co_await RacingParts::load(application.services())); };
    tasks.start(load());
    while (!tasks.empty()) scheduler.run();

    struct Drive final : engine::Scene {
        explicit Drive(const RacingParts& parts, engine::FontRef letters)
            : view(parts.course, parts.camera, parts.scenery, parts.wardrobe, std::move(letters)) {}
        void draw(engine::Painter& painter) override { view.draw(painter, {1280, 720}, now); }
        RaceView view;
        RaceView::Moment now;
    };
    auto scene = std::make_unique<Drive>(*parts, interface->theme.fonts().small);
    // Taken before the stage becomes the owner; it is good for as long as the stage keeps the
    // scene.
    Drive& drive = *scene;
    application.services().stage.show(std::move(scene));

    local_world::Race race(rules().race, "race", {{"Ada"}}, engine::Random(1), 0);
    std::int64_t now = 0;
    // Outside the loop because the scene's Moment needs it while the frame is drawn. It is
    // replaced only just before a new Moment is made.
    std::optional<RaceState> told;
    for (auto _ : state) {
        // Leaves the race and the reading of its news out of the time, so that only the frame
        // counts.
        state.PauseTiming();
        // About a sixtieth of a second: 600 passes make 10.2 seconds of race.
        race.advance(now += 17);
        told = RaceState::read(race.told_to(0));
        // Person 0 gets no controls here, so the view follows another racer. It has to be set
        // before seen(), which asks the state for its own racer, and needs at least six racers.
        told->self_id = told->racers[5].id;  // somebody who drives
        drive.now = seen(*told);
        // seen() leaves the time unset, so it is added here, in seconds.
        drive.now.seconds = double(now) / 1000;
        state.ResumeTiming();
        application.frame();
    }
}
BENCHMARK(BM_Frame)->Unit(benchmark::kMillisecond)->Iterations(600);

}  // namespace
