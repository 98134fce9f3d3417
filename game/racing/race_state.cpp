#include "game/racing/race_state.h"

namespace game {

using engine::as_integer;
using engine::find;
using engine::Json;
using engine::number_or;

namespace {

constexpr double farthest_apart = 60'000;                    // ms between what is told and when it was so
constexpr std::int64_t largest_sequence = 9007199254740991;  // that JSON carries whole

std::optional<std::int64_t> sequence(const Json* value) {
    const std::optional<std::int64_t> number = value ? as_integer(*value) : std::nullopt;
    return number && *number >= 0 && *number <= largest_sequence ? number : std::nullopt;
}

std::string id_of(const Json& object, std::string_view key) {  // numbers are as good as texts
    const Json* id = find(object, key);
    if (!id) return {};
    if (const std::string* text = engine::as_text(*id)) return *text;
    return id->is_number() ? id->dump() : std::string();
}

bool drives(const Json& racer) {
    const Json* vehicle = find(racer, "vehicle");
    return vehicle && vehicle->is_object();
}

Car read_car(const Json& racer) {
    static const Json none = Json::object();
    const Json& vehicle = drives(racer) ? *find(racer, "vehicle") : none;
    const Json* handbrake = find(vehicle, "handbrake");
    return {.place = {number_or(racer, "x", 0), number_or(racer, "z", 0)},
            .yaw = number_or(vehicle, "yaw", 0),
            .forward = number_or(vehicle, "velocityForward", 0),
            .lateral = number_or(vehicle, "velocityLateral", 0),
            .steering = number_or(vehicle, "steering", 0),
            .controls = {.throttle = number_or(vehicle, "throttle", 0),
                         .steer = number_or(vehicle, "steerInput", 0),
                         .brake = number_or(vehicle, "brake", 0),
                         .handbrake =
                             handbrake && (*handbrake == true || number_or(vehicle, "handbrake", 0) != 0) ? 1.0 : 0.0},
            .rpm = number_or(vehicle, "rpm", 850),
            .gear = static_cast<int>(std::clamp<std::int64_t>(engine::integer_or(vehicle, "gear", 1), 1, 3))};
}

std::optional<Racer> read_racer(const Json& json) {
    for (const char* axis : {"x", "z"}) {
        const Json* at = find(json, axis);
        if (!at || !engine::as_number(*at)) return {};
    }
    std::vector<std::string> kinds;
    if (const Json* worn = find(json, "kinds"); worn && worn->is_array())
        for (const Json& kind : *worn)
            if (const std::string* name = engine::as_text(kind)) kinds.push_back(*name);
    return Racer{.id = id_of(json, "id"),
                 .name = engine::text_or(json, "name", "Racer"),
                 .bot = engine::bool_or(json, "bot", false),
                 .finished = engine::text_or(json, "status") == "finished",
                 .mask = static_cast<int>(engine::integer_or(json, "mask", 0)),
                 .kinds = std::move(kinds),
                 .car = read_car(json),
                 .lap = static_cast<int>(engine::integer_or(json, "lap", 0)),
                 .checkpoint = static_cast<int>(engine::integer_or(json, "checkpointIndex", 0)),
                 .place = static_cast<int>(engine::integer_or(json, "place", 0)),
                 .accepted_input = sequence(find(json, "acceptedInputSeq")),
                 .applied_input = sequence(find(json, "inputSeq"))};
}

}  // namespace

std::optional<RaceState> RaceState::read(const Json& json) {
    if (!json.is_object() || engine::text_or(json, "gameId") != "racing") return {};
    const std::string phase = engine::text_or(json, "phase");
    const std::int64_t time = engine::integer_or(json, "serverTime", 0);
    RaceState state{.match = id_of(json, "matchId"),
                    .course_revision = static_cast<int>(engine::integer_or(json, "courseRevision", 0)),
                    .server_time = time,
                    .simulation_time = engine::integer_or(json, "simulationTime", time),
                    .starts_at = engine::integer_or(json, "startsAt", time),
                    .ends_at = engine::integer_or(json, "endsAt", time),
                    .phase = phase == "playing"    ? Phase::playing
                             : phase == "complete" ? Phase::complete
                                                   : Phase::countdown,
                    .message = engine::text_or(json, "message", "Glasswake"),
                    .self_id = id_of(json, "selfId")};
    // Cars are driven on from there, and no step of theirs would lead on from the end of time.
    if (std::abs(double(state.simulation_time) - double(state.server_time)) > farthest_apart) return {};
    const Json* racers = find(json, "players");
    if (!racers || !racers->is_array() || racers->size() > most_racers) return {};
    for (const Json& each : *racers) {
        std::optional<Racer> racer = read_racer(each);
        if (!racer) return {};
        state.racers.push_back(*std::move(racer));
    }
    const auto self = std::ranges::find(state.racers, state.self_id, &Racer::id);
    if (self == state.racers.end() || state.self_id.empty()) return {};
    if (!drives((*racers)[static_cast<std::size_t>(self - state.racers.begin())])) return {};

    const Json* by_player = find(json, "inputSeqByPlayer");
    for (const std::optional<std::int64_t>& known :
         {sequence(find(json, "inputSeq")), sequence(find(json, "selfInputSeq")),
          sequence(by_player ? find(*by_player, state.self_id) : nullptr), self->accepted_input, self->applied_input})
        if (!state.last_input) state.last_input = known;
    return state;
}

int RaceState::place_of(const Racer& racer) const {
    if (racer.place > 0) return racer.place;
    return 1 + static_cast<int>(std::ranges::count_if(racers, [&](const Racer& other) {
               return &other != &racer && (other.finished || other.progress() > racer.progress());
           }));
}

}  // namespace game
