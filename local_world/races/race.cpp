#include "local_world/races/race.h"

namespace local_world {

using engine::Json;
using engine::Vec2;
using game::Car;
using game::CarControls;
using game::yaw_along;

namespace {

constexpr double step_msec = Car::longest_step * 1000;
constexpr double row_gap = 6, aside = 2.6;  // metres, at the start
constexpr double lost_at = 22;              // metres from the road: there no checkpoint counts

// The world's own drivers keep company with the first of the people: the best a little ahead, each other one a little
// farther behind. In the last bends everybody drives as well as they can. Nodes of the course.
constexpr double ahead_of_people = 2, between_drivers = 2, company = 8, last_bends = 90;
constexpr double patience = 0.35;  // of the throttle

}  // namespace

Race::Race(const Rules& rules, std::string id, const std::vector<Person>& people, engine::Random random,
           std::int64_t now)
    : rules_(rules),
      id_(std::move(id)),
      starts_at_(now + rules.countdown_msec),
      ends_at_(starts_at_ + rules.race_msec),
      now_(now) {
    for (const Person& person : people)
        racers_.push_back({.name = person.name, .mask = person.mask, .kinds = person.kinds});
    for (std::size_t i = 0; racers_.size() < rules.grid; ++i) {
        const Driver& driver = rules.drivers[i];
        racers_.push_back({.name = driver.name, .mask = driver.mask, .kinds = driver.kinds, .driver = &driver});
    }
    // The good ones stand in front, and people behind them: there is somebody to catch.
    std::vector<std::size_t> places(racers_.size());
    for (std::size_t i = 0; i < places.size(); ++i) places[i] = (i + racers_.size() - people.size()) % racers_.size();
    for (std::size_t i = people.size(); i > 1; --i)
        std::swap(places[i - 1], places[static_cast<std::size_t>(random.integer(0, std::int64_t(i) - 1))]);
    for (std::size_t i = 0; i < racers_.size(); ++i) line_up(racers_[i], places[i]);
}

void Race::line_up(Racer& racer, std::size_t place) {
    const game::Course& course = rules_.course;
    int node = course.start;
    double back = row_gap * (1 + double(place) / 2);
    for (double part; (part = (course.node(node) - course.node(node - 1)).length()) < back; --node) back -= part;
    const Vec2 from = course.node(node), way = course.node(node - 1) - from;
    racer.node = (node - 1 + course.count()) % course.count();
    racer.car.place = from + way * (back / way.length()) + course.right_of(racer.node) * (place % 2 ? aside : -aside);
    racer.car.yaw = yaw_along(way * -1);
}

void Race::advance(std::int64_t now) {
    now_ = now;
    complete_ |= now >= ends_at_;
    // Where the machine slept, or its clock was put right, nobody drives for all that time.
    driven_ = std::max(driven_, double(now - starts_at_ - rules_.race_msec));
    for (; starts_at_ + driven_ + step_msec <= double(now); driven_ += step_msec)
        for (Racer& racer : racers_) {  // also behind the finish: nobody stops dead
            if (racer.left || racer.finished_at || now >= ends_at_)
                racer.car.controls = roll_out(racer);
            else if (racer.driver)
                racer.car.controls = drive(racer);
            racer.car.step(rules_.course, Car::longest_step);
            follow_road(racer);
        }
    complete_ |= std::ranges::all_of(
        racers_, [](const Racer& racer) { return racer.driver || racer.left || racer.finished_at; });
}

// Checkpoints count in their order, and only for who drives there.
void Race::follow_road(Racer& racer) {
    const game::Course& course = rules_.course;
    const auto away = [&](int node) { return (course.node(node) - racer.car.place).length(); };
    while (away(racer.node + 1) < away(racer.node)) racer.node = (racer.node + 1) % course.count();
    while (away(racer.node - 1) < away(racer.node)) racer.node = (racer.node - 1 + course.count()) % course.count();
    if (racer.finished_at || now_ >= ends_at_ || away(racer.node) > lost_at) return;

    const int count = static_cast<int>(course.checkpoints.size()), next = (racer.checkpoint + 1) % count;
    const int past = (racer.node - course.checkpoints[std::size_t(next)] + course.count()) % course.count();
    if (past >= course.count() / count) return;
    racer.checkpoint = next;
    if (next != 0 || ++racer.lap < rules_.laps) return;
    racer.finished_at = starts_at_ + std::int64_t(driven_);
}

double Race::throttle(const Racer& racer) const {
    const double pace = racer.driver->pace;
    const int all = rules_.laps * rules_.course.count(), own = nodes_passed(racer);
    int first = -all;
    for (const Racer& other : racers_)
        if (!other.driver && !other.left && !other.finished_at) first = std::max(first, nodes_passed(other));
    if (first == -all || own > all - last_bends) return pace;
    const double wish = ahead_of_people - between_drivers * double(racer.driver - rules_.drivers.data());
    const double early = std::clamp((own - first - wish) / company, -1.0, 1.0);
    return early > 0 ? pace - patience * early : std::lerp(pace, 1.0, -early);
}

double Race::turn_ahead(const Racer& racer, double line) const {
    const game::Course& course = rules_.course;
    const Vec2 nose = racer.car.ahead();
    int far = racer.node;
    for (double left = 8 + racer.car.forward * 0.35; left > 0; ++far)
        left -= (course.node(far + 1) - course.node(far)).length();
    const Vec2 goal = course.node(far) + course.right_of(far) * line - racer.car.place;
    return dot(goal, {nose.y, -nose.x}) / std::max(1.0, goal.length());
}

CarControls Race::drive(const Racer& racer) const {
    const Car& car = racer.car;
    const Driver& driver = *racer.driver;
    const Vec2 nose = car.ahead(), right{nose.y, -nose.x};
    double line = driver.line;
    for (const Racer& other : racers_) {  // past who is in the way
        const Vec2 to = other.car.place - car.place;
        const double before = dot(to, nose), beside = dot(to, right);
        if (&other != &racer && before > 0.5 && before < 9 && std::abs(beside) < 1.8 && other.car.forward < car.forward)
            line = std::clamp(line + (beside > 0 ? -2.8 : 2.8), -4.4, 4.4);
    }
    const double turn = turn_ahead(racer, line), bend = std::min(1.0, std::abs(turn) * 2.5);
    return {.throttle = car.forward > 18 ? throttle(racer) * (1 - driver.lift * bend) : 1,
            .steer = std::clamp(turn * 2.2, -1.0, 1.0),
            .brake = std::abs(turn) > 0.6 && car.forward > 20 ? 1.0 : 0.0};
}

CarControls Race::roll_out(const Racer& racer) const {
    return {.steer = std::clamp(turn_ahead(racer, 0) * 2.2, -1.0, 1.0), .brake = 0.2};
}

void Race::steer(std::size_t person, const CarControls& controls, std::int64_t sequence) {
    Racer& racer = racers_[person];
    if (sequence <= racer.sequence) return;
    racer.sequence = sequence;
    racer.car.controls = {.throttle = std::clamp(controls.throttle, 0.0, 1.0),
                          .steer = std::clamp(controls.steer, -1.0, 1.0),
                          .brake = std::clamp(controls.brake, 0.0, 1.0),
                          .handbrake = std::clamp(controls.handbrake, 0.0, 1.0)};
}

void Race::let_go(std::size_t person) { racers_[person].car.controls = {}; }

void Race::recover(std::size_t person) {
    Racer& racer = racers_[person];
    if (now_ < starts_at_ || complete_ || racer.finished_at) return;
    const game::Course& course = rules_.course;
    racer.car = {.place = course.node(racer.node),
                 .yaw = yaw_along(course.node(racer.node + 1) - course.node(racer.node)),
                 .controls = racer.car.controls};
}

void Race::give_up(std::size_t person) { racers_[person].left = true; }

bool Race::ahead(const Racer& a, const Racer& b) const {
    if (a.finished_at || b.finished_at) return a.finished_at && (!b.finished_at || a.finished_at < b.finished_at);
    return nodes_passed(a) > nodes_passed(b);
}

int Race::nodes_passed(const Racer& racer) const {
    const game::Course& course = rules_.course;
    const int checkpoint = course.checkpoints[std::size_t(racer.checkpoint)];
    int since = (racer.node - checkpoint + course.count()) % course.count();
    if (since > course.count() / 2) since -= course.count();  // it has turned back, or hasn't started
    return racer.lap * course.count() + (checkpoint - course.start + course.count()) % course.count() + since;
}

int Race::place(std::size_t person) const {
    return 1 + static_cast<int>(
                   std::ranges::count_if(racers_, [&](const Racer& other) { return ahead(other, racers_[person]); }));
}

Json Race::told_to(std::size_t person) const {
    const auto id = [](std::size_t i) { return "racer-" + std::to_string(i + 1); };
    const bool counts_down = now_ < starts_at_;
    Json players = Json::array();
    for (std::size_t i = 0; i < racers_.size(); ++i) {
        const Racer& racer = racers_[i];
        const Car& car = racer.car;
        players.push_back({{"id", id(i)},
                           {"name", racer.name},
                           {"bot", racer.driver != nullptr},
                           {"mask", racer.mask},
                           {"kinds", racer.kinds},
                           {"x", car.place.x},
                           {"z", car.place.y},
                           {"lap", racer.lap},
                           {"checkpointIndex", racer.checkpoint},
                           {"place", place(i)},
                           {"status", racer.finished_at ? "finished" : "active"},
                           {"inputSeq", racer.sequence},
                           {"acceptedInputSeq", racer.sequence},
                           {"vehicle",
                            {{"yaw", car.yaw},
                             {"velocityForward", car.forward},
                             {"velocityLateral", car.lateral},
                             {"steering", car.steering},
                             {"steerInput", car.controls.steer},
                             {"throttle", car.controls.throttle},
                             {"brake", car.controls.brake},
                             {"handbrake", car.controls.handbrake},
                             {"rpm", car.rpm},
                             {"gear", car.gear}}}});
    }
    const Racer& self = racers_[person];
    const bool goes_back = rules_.course.is_back(self.node, self.car.yaw);  // as after a crash at full steer
    const std::string message = self.finished_at              ? rules_.arrivals[std::size_t(place(person) - 1)]
                                : complete_                   ? "Time's up. Roll home."
                                : counts_down                 ? "Be kind in the first bend."
                                : goes_back                   ? "Wrong way. Press Recover."
                                : self.lap == rules_.laps - 1 ? "Last lap."
                                                              : "Glasswake";
    return {{"matchId", id_},
            {"gameId", "racing"},
            {"courseRevision", rules_.course_revision},
            {"serverTime", now_},
            {"simulationTime", counts_down ? now_ : starts_at_ + std::int64_t(driven_)},
            {"selfId", id(person)},
            {"phase", complete_     ? "complete"
                      : counts_down ? "countdown"
                                    : "playing"},
            {"startsAt", starts_at_},
            {"endsAt", ends_at_},
            {"message", message},
            {"players", players}};
}

}  // namespace local_world
