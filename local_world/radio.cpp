#include "local_world/radio.h"

namespace local_world {

using engine::Json;

namespace {

constexpr double runs_up_msec = 6000;  // so long before it is heard a record turns: every game knows of it by then

}  // namespace

engine::Result<Radio::Data> Radio::Data::load(const engine::Package& package) {
    return engine::read_document(package, "local-world/playlists.json", [](const engine::JsonReader& json) {
        const engine::JsonReader radio = json["radio"], dj = radio["dj"];
        const std::vector<double> place = dj["place"].numbers(3);
        Data data{.playlist = radio["playlist"].text(),
                  .beats_per_minute = radio["beatsPerMinute"].number(),
                  .fade_beats = radio["fadeBeats"].number(),
                  .volume = radio["volume"].number()};
        data.dj.actor = dj["id"].text();
        data.dj.name = dj["name"].text();
        data.dj.robot = dj["robot"].text();
        data.dj.clip = "dance_loop";
        data.dj.place = {static_cast<float>(place[0]), static_cast<float>(place[1]), static_cast<float>(place[2])};
        return data;
    });
}

Radio::Radio(World& world, Requests& requests, const Music& music, Data data) : world_(world), data_(std::move(data)) {
    for (const Json& song : music.songs_of(data_.playlist))  // one can only be faded if it is long enough
        if (song["beats"] > data_.fade_beats) songs_.push_back(song);
    requests.on(
        "/api/dj/state",
        [this](const auto&, const Json&) {
            return ApiReply{200, state(world_.now()), {}};
        },
        "GET");
    if (songs_.empty()) return;
    world.transact([this] { dance(); });
    dancing_ = world.beating.connect([this] { dance(); });
}

const Json& Radio::song(std::int64_t number) const { return songs_[static_cast<std::size_t>(number) % songs_.size()]; }

double Radio::length(std::int64_t number) const { return song(number)["beats"].get<double>() - data_.fade_beats; }

Radio::Part Radio::part_at(double beat) const {
    const auto count = static_cast<std::int64_t>(songs_.size());
    double round = 0;
    for (std::int64_t i = 0; i < count; ++i) round += length(i);
    const double rounds = std::floor((beat - data_.fade_beats) / round);
    Part part{static_cast<std::int64_t>(rounds) * count, rounds * round};
    for (Part next = after(part); next.start + data_.fade_beats <= beat; next = after(part)) part = next;
    return part;
}

Radio::Part Radio::after(const Part& part) const { return {part.number + 1, part.start + length(part.number)}; }

Json Radio::deck(const Part& part, std::int64_t now) const {
    const Json& song = this->song(part.number);
    return {{"trackId", song["id"]},
            {"playing", msec(part.start) - static_cast<double>(now) < runs_up_msec},
            {"position", 0},
            {"at", msec(part.start)},
            {"rate", data_.beats_per_minute / song["bpm"].get<double>()},
            {"keyLock", false},  // as a record: so small a change is heard less than what hides it
            {"volume", 1}};
}

Json Radio::state(std::int64_t now) const {
    Json answer = {{"serverTime", now}, {"tracks", songs_}, {"sfu", {{"active", false}}}};
    if (songs_.empty()) {
        answer["state"] = {{"revision", 0}, {"onAir", false}, {"decks", Json::array()}};
        return answer;
    }
    // Both decks are told long before the next one starts: games have it ready by then.
    const Part part = part_at(static_cast<double>(now) * data_.beats_per_minute / 60'000), next = after(part);
    const std::int64_t side = part.number % 2;
    Json decks = {deck(part, now), deck(next, now)};
    if (side == 1) std::swap(decks[0], decks[1]);
    answer["state"] = {{"revision", part.number},
                       {"onAir", true},
                       {"master", data_.volume},
                       {"crossfader", side},
                       {"transition",
                        {{"from", side},
                         {"to", 1 - side},
                         {"start", msec(next.start)},
                         {"end", msec(next.start + data_.fade_beats)},
                         {"out", side}}},
                       {"decks", std::move(decks)}};
    return answer;
}

// One round takes two beats of the music.
void Radio::dance() {
    constexpr double poses = 3;
    const double beat = static_cast<double>(world_.now()) * data_.beats_per_minute / 60'000;
    const auto time = static_cast<float>(std::floor(std::fmod(beat / 2, 1) * poses) / poses);
    const PlayerRow* before = world_.tables.players.find(data_.dj.actor);
    if (before && before->clip_time == time) return;
    PlayerRow row = data_.dj;
    row.clip_time = time;
    row.updated_at = world_.now();
    world_.tables.players.put(std::move(row));
}

}  // namespace local_world
