/*
 * Brings people from a queue into a race and back to the city with their reward. Requests put an
 * account into queue_ or take it out; the world's beat makes a Match of the queue, advances the
 * races, pays who has finished, tells the state to open lines and gives up who stays away too
 * long. A line that comes to meet() becomes a Seat, which passes what its game sends on to the
 * race. An account is queued or in a match it hasn't left, not both, and a match goes once
 * everybody has left it.
 */
#include "local_world/races/races.h"

#include "local_world/outfits.h"
#include "local_world/report.h"
#include "local_world/secrets.h"

namespace local_world {

using engine::Json;
using engine::number_or;

// The race knows its drivers only by index; people ties this index to an account and a line. The
// constructor leaves people empty, and start() fills it in the order of the drivers.
struct Races::Match {
    struct Person {
        std::int64_t account = 0;
        Seat* seat = nullptr;      // null: no line to its game
        std::int64_t lost_at = 0;  // the line, or the start of the match
        bool left = false, paid = false;
    };
    Match(const Race::Rules& rules, const std::vector<Race::Person>& drivers, engine::Random random, std::int64_t now)
        : race(rules, random_uuid(), drivers, random, now) {}

    Race race;
    std::vector<Person> people;  // as in the race

    std::size_t index_of(std::int64_t account) const {
        // An account that isn't here gives people.size(), so a caller who can't be sure has to
        // compare before using the index.
        return static_cast<std::size_t>(std::ranges::find(people, account, &Person::account) - people.begin());
    }
};

// One person's place in a match, as long as its line holds.
struct Races::Seat final : Listener {
    Seat(Races& owner, Match& played, std::size_t person, Line& to_game)
        : races(owner), match(&played), index(person), line(to_game) {
        // The older seat leaves first. Its release() clears the person's seat, so had the new one
        // been entered before, the person would look cut off while the new line is open.
        Match::Person& sitting = played.people[index];
        if (sitting.seat) sitting.seat->leave(Goodbye::taken_over, "Open in another client");
        sitting.seat = this;
    }
    ~Seat() override { release(); }

    // Can be called more than once: the first call clears match, and later ones, the destructor's
    // too, do nothing. The time noted here starts the wait for a comeback anew.
    void release() {
        if (!match) return;
        match->race.let_go(index);
        match->people[index].seat = nullptr;
        match->people[index].lost_at = races.world_.now();
        match = nullptr;
    }
    void leave(Goodbye why, std::string_view reason) {
        release();
        line.hang_up(why, reason);
    }
    void say(const Json& message) {
        const std::string text = engine::write_json(message);
        line.send(std::make_shared<const Bytes>(text.begin(), text.end()));
    }
    std::function<void()> receive(ByteView message) override {
        // Reading the message touches neither the seat nor the match; only the returned function
        // does. The seat may be released in between, so each function looks at match again when it
        // runs. What isn't a JSON object gets an empty type and ends in a function that does
        // nothing.
        const auto json = engine::parse_json(engine::text_view(message));
        const std::string type = json && json->is_object() ? engine::text_or(*json, "type") : "";
        if (type == "ping")
            return [this, sent_at = number_or(*json, "sentAt", 0)] {
                if (match) say({{"type", "pong"}, {"sentAt", sent_at}});
            };
        if (type == "recover")
            return [this] {
                if (match) match->race.recover(index);
            };
        if (type != "input") return [] {};
        // A control that isn't in the message counts as 0, not as unchanged.
        const game::CarControls controls{.throttle = number_or(*json, "throttle", 0),
                                         .steer = number_or(*json, "steer", 0),
                                         .brake = number_or(*json, "brake", 0),
                                         .handbrake = number_or(*json, "handbrake", 0)};
        return [this, controls, sequence = engine::integer_or(*json, "seq", 0)] {
            if (match) match->race.steer(index, controls, sequence);
        };
    }

    Races& races;
    Match* match;
    const std::size_t index;
    Line& line;
};

engine::Result<Races::Data> Races::Data::load(const engine::Package& package) {
    engine::Documents documents(package);
    Data data;
    std::string course;
    documents.read("ports/pixel-racing-v1/definition-v1.json", [&](const engine::JsonReader& read) {
        course = read["course"]["path"].text();
        data.race.course_revision = static_cast<int>(read["rules"]["courseRevision"].integer());
    });
    documents.read("local-world/racing.json", [&](const engine::JsonReader& read) {
        data.queue_msec = read["queueMsec"].integer();
        data.comeback_msec = read["comebackMsec"].integer();
        for (const engine::JsonReader& worth : read["experience"].items())
            data.experience.push_back(static_cast<int>(worth.integer()));
        data.race.grid = static_cast<std::size_t>(read["grid"].integer());
        data.race.laps = static_cast<int>(read["laps"].integer());
        data.race.countdown_msec = read["countdownMsec"].integer();
        data.race.race_msec = read["raceMsec"].integer();
        for (const engine::JsonReader& driver : read["drivers"].items())
            data.race.drivers.push_back({.name = driver["name"].text(),
                                         .mask = static_cast<std::uint32_t>(driver["mask"].integer()),
                                         .kinds = driver["kinds"].texts(),
                                         .pace = driver["pace"].number(),
                                         .lift = driver["lift"].number(),
                                         .line = driver["line"].number()});
        data.race.arrivals = read["arrivals"].texts();
        // At least one place goes to a person, so a grid of 8 needs 7 other drivers, while the
        // arrivals have to cover all 8.
        if (data.race.drivers.size() + 1 < data.race.grid) read["drivers"].refuse("can't fill the grid");
        if (data.race.arrivals.size() < data.race.grid) read["arrivals"].refuse("don't cover every place");
    });
    if (!documents.sound()) return documents.done(std::move(data));
    auto loaded = game::Course::load(package, course);
    if (!loaded) return Error{loaded.error()};
    data.race.course = *std::move(loaded);
    return data;
}

Races::Races(const Realm& realm, Store& store, Requests& requests, const Wearables& catalog, const Data& data,
             engine::Random random)
    : world_(realm.world),
      store_(store),
      fighters_(realm.fighters),
      catalog_(catalog),
      data_(data),
      random_(random),
      patience_(data.queue_msec) {
    const auto on = [&](const char* path, auto answer) { requests.on(path, answer); };
    on("/api/minigames/status", [this](const Account& account, const Json&) { return status(account); });
    on("/api/minigames/join", [this](const Account& account, const Json& body) { return join(account, body); });
    on("/api/minigames/cancel", [this](const Account& account, const Json&) { return cancel(account); });
    for (const char* path : {"/api/minigames/return", "/api/minigames/leave"})
        on(path, [this](const Account& account, const Json& body) { return come_back(account, body); });
    connections_.push_back(world_.beating.connect([this] { beat(); }));
}

// Stands here because the header only declares Match, and destroying matches_ needs it whole.
Races::~Races() = default;

// ---- The way there and back

Races::Match* Races::match_of(std::int64_t account, std::string_view id) const {
    // Passes over matches the person has left, so one can queue again while the others still
    // drive. An empty id takes whichever match comes first.
    for (const auto& match : matches_) {
        const std::size_t index = match->index_of(account);
        if (index < match->people.size() && !match->people[index].left && (id.empty() || match->race.id() == id))
            return match.get();
    }
    return nullptr;
}

ApiReply Races::status(const Account& account) const {
    Json trip;
    if (const Match* match = match_of(account.id)) {
        const bool over = match->race.complete() || match->race.finished(match->index_of(account.id));
        trip = {{"phase", over ? "complete" : "away"}, {"matchId", match->race.id()}, {"gameId", "racing"}};
    } else if (std::ranges::count(queue_, account.id)) {
        trip = {{"phase", "queued"}, {"gameId", "racing"}};
    }
    return {200, {{"trip", trip}, {"serverTime", world_.now()}}, {}};
}

ApiReply Races::join(const Account& account, const Json& body) {
    if (engine::text_or(body, "gameId") != "racing") return refusal(404, "There is no such game here");
    // Asking twice changes nothing. This also keeps an account from being queued twice or driving
    // in two matches.
    if (match_of(account.id) || std::ranges::count(queue_, account.id)) return status(account);
    // Only the first in the queue sets the time; later ones don't put it off. With a patience of
    // 20000, one who joins at 1000 sets 21000, and one who joins at 15000 waits at most 6000 more.
    if (queue_.empty()) starts_at_ = world_.now() + patience_;
    queue_.push_back(account.id);
    return status(account);
}

ApiReply Races::cancel(const Account& account) {
    stop_waiting(account.id);
    return status(account);
}

void Races::stop_waiting(std::int64_t account) { std::erase(queue_, account); }

ApiReply Races::come_back(const Account& account, const Json& body) {
    if (Match* match = match_of(account.id, engine::text_or(body, "matchId")))
        world_.transact([&] { settle(*match, match->index_of(account.id)); });
    return status(account);
}

void Races::settle(Match& match, std::size_t person) {
    Match::Person& leaving = match.people[person];
    // The mark makes a second call do nothing, and beat() relies on this: it calls again for
    // whoever is gone. The match itself stays in matches_, because beat() may be walking over it.
    if (std::exchange(leaving.left, true)) return;
    if (leaving.seat) leaving.seat->leave(Goodbye::taken_over, "Left by another client");
    match.race.give_up(person);
}

// As soon as one is told so: the world may end before anybody returns.
void Races::pay(Match& match, std::size_t person) {
    // The order of the condition matters: paid is set only once the race says finished. Places
    // count from 1, so the winner gets experience[0]; a place beyond the list earns nothing but
    // counts as paid.
    Match::Person& racer = match.people[person];
    if (racer.left || !match.race.finished(person) || std::exchange(racer.paid, true)) return;
    const auto place = static_cast<std::size_t>(match.race.place(person));
    if (place <= data_.experience.size()) fighters_.reward(racer.account, data_.experience[place - 1]);
}

void Races::beat() {
    const std::int64_t now = world_.now();
    // A full grid needn't wait for the time. At most one match starts in a beat, and whoever
    // didn't fit stays in the queue for a later one.
    if (!queue_.empty() && (now >= starts_at_ || queue_.size() >= data_.race.grid)) start();
    for (const auto& match : matches_) {
        match->race.advance(now);
        for (std::size_t i = 0; i < match->people.size(); ++i) {
            const Match::Person& person = match->people[i];
            // Comes before settle(), after which pay() gives nothing: who finishes and is given up
            // in the same beat still gets the reward.
            pay(*match, i);
            if (person.seat)
                person.seat->say({{"type", "state"}, {"state", match->race.told_to(i)}});
            else if (now - person.lost_at > data_.comeback_msec)
                settle(*match, i);
        }
    }
    std::erase_if(matches_, [](const auto& match) {
        return std::ranges::all_of(match->people, [](const Match::Person& person) { return person.left; });
    });
}

// Whoever waits has a line to the world. Without it the game was closed, or starts again just now.
void Races::start() {
    std::erase_if(queue_, [this](std::int64_t account) { return !world_.visitor_of(account); });
    // starts_at_ may stay in the past here: the next to join finds the queue empty and sets it
    // anew.
    if (queue_.empty()) return;
    std::vector<std::int64_t> accounts(queue_.begin(),
                                       queue_.begin() + std::ptrdiff_t(std::min(queue_.size(), data_.race.grid)));
    queue_.erase(queue_.begin(), queue_.begin() + std::ptrdiff_t(accounts.size()));
    starts_at_ = world_.now() + patience_;
    std::vector<Race::Person> drivers;
    for (const std::int64_t account : accounts) {
        // A failed read doesn't stop the match: without a character the name is "Racer", and
        // without items nothing is worn.
        const Result<Character> character = store_.character(account);
        const Result<std::vector<Item>> items = store_.items(account);
        std::vector<std::string> worn;
        if (items)
            for (const Item& item : *items)
                if (item.equipped) worn.push_back(item.kind);
        const Outfit outfit = outfit_of(catalog_, worn);
        drivers.push_back({character ? character->name : "Racer", outfit.armor, outfit.formal_wear});
    }
    auto match = std::make_unique<Match>(data_.race, drivers, engine::Random(random_.next()), world_.now());
    for (const std::int64_t account : accounts) match->people.push_back({.account = account, .lost_at = world_.now()});
    matches_.push_back(std::move(match));
}

// ---- Lines

bool Races::invited(std::int64_t account, std::string_view match) const {
    // match_of() takes an empty id for any match, so it has to be refused here.
    return account && !match.empty() && match_of(account, match);
}

std::unique_ptr<Listener> Races::meet(std::int64_t account, const std::string& id, Line& line) {
    Match* match = match_of(account, id);
    // The caller gets a listener in this case too, not null: the line is hung up, and whatever
    // still comes in is dropped.
    if (!match) {
        line.hang_up(Goodbye::refused, "This match is over");
        struct Nobody final : Listener {
            std::function<void()> receive(ByteView) override {
                return [] {};
            }
        };
        return std::make_unique<Nobody>();
    }
    return std::make_unique<Seat>(*this, *match, match->index_of(account), line);
}

}  // namespace local_world
