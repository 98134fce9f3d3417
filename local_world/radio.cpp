/*
 * Works out from the world's clock which song is heard and which comes next, and tells games both
 * decks. Parts start at beats counted from the clock's zero; beat_at() and msec() turn times into
 * beats and back. mixer_ holds the two parts, and while there are songs state() and mix() call
 * go_on() first to bring them up to the present. A game master's change is tried on a copy, handed
 * to keep_ and only then taken over. dance() moves the DJ to the same beat.
 */
#include "local_world/radio.h"

namespace local_world {

using engine::Json;

namespace {

constexpr double runs_up_msec = 6000;  // so long before it is heard a record turns: every game knows of it by then
constexpr double day_minutes = 24 * 60, bar = 4;  // the second: beats

}  // namespace

engine::Result<Radio::Data> Radio::Data::load(const engine::Package& package) {
    return engine::read_document(package, "local-world/playlists.json", [](const engine::JsonReader& json) {
        const engine::JsonReader radio = json["radio"], dj = radio["dj"];
        Data data{.playlist = radio["playlist"].text(),
                  .beats_per_minute = radio["beatsPerMinute"].number(),
                  .fade_beats = radio["fadeBeats"].number(),
                  .volume = radio["volume"].number()};
        data.dj.actor = dj["id"].text();
        data.dj.name = dj["name"].text();
        data.dj.robot = dj["robot"].text();
        data.dj.clip = "dance_loop";
        data.dj.place = Point::at(dj["place"].vec3());
        return data;
    });
}

Radio::Radio(World& world, Requests& requests, const Music& music, Data data, Music::Keep keep)
    : world_(world), music_(music), data_(std::move(data)), keep_(std::move(keep)) {
    // A kept mixer replaces everything, this volume too. Without songs the requests are still
    // answered, but no DJ is put into the world.
    mixer_.volume = data_.volume;
    if (!data_.mixed.is_null()) mixer_ = read(data_.mixed);
    requests.on(
        "/api/dj/state",
        [this](const auto&, const Json&) {
            return ApiReply{200, state(world_.now()), {}};
        },
        "GET");
    requests.for_masters("/api/dj/mix", [this](const auto&, const Json& body) { return mix(body); });
    if (program().empty()) return;
    world.transact([this] { dance(); });
    dancing_ = world.beating.connect([this] { dance(); });
}

std::vector<Json> Radio::program() const {
    std::vector<Json> songs;
    // go_on() relies on this: it divides by the length of a round and steps from start to start,
    // so each length has to be above zero.
    for (const Json& song : music_.songs_of(data_.playlist))
        if (length(song) > 0) songs.push_back(song);
    return songs;
}

// Of a song that somebody has sent nobody knows the beat: it plays as it is.
double Radio::length(const Json& song) const {
    // The fade is taken off because the next song begins with it. At 120 beats per minute 100.3
    // seconds are 200.6 beats, rounded down to 200; with a fade of 16 the next starts 184 beats
    // in. A song's own "beats" go before this estimate.
    const double beats = engine::number_or(song, "duration", 0) * data_.beats_per_minute / 60;
    return engine::number_or(song, "beats", std::floor(beats)) - data_.fade_beats;
}

Radio::Part Radio::after(const Part& part) const {
    const std::vector<Json> songs = program();
    // After the last song, or one that isn't in the playlist, the first comes again, so the
    // program must not be empty. A playing song that the music no longer has takes no time: the
    // next begins where it began.
    const auto known = std::ranges::find_if(songs, [&](const Json& song) { return song["id"] == part.song; });
    const auto next = known == songs.end() || known + 1 == songs.end() ? songs.begin() : known + 1;
    const Json* playing = music_.song(part.song);
    return {part.number + 1, (*next)["id"], part.start + (playing ? length(*playing) : 0)};
}

// The program repeats itself: whole rounds of a long silence are passed over at once.
void Radio::go_on(double beat) {
    // At first there is no song and next is number 0 at beat 0, so the program is laid out from
    // the clock's zero. With three songs, a round of 600 beats and a fade of 16, beat 1300 gives
    // floor(1284 / 600) = 2 rounds: number 6 started at beat 1200. After more than a day of
    // silence the first song is taken too, whatever was chosen as next.
    Part &playing = mixer_.playing, &next = mixer_.next;
    if (playing.song.empty() || beat > next.start + day_minutes * data_.beats_per_minute) {
        const std::vector<Json> songs = program();
        double round = 0;
        for (const Json& song : songs) round += length(song);
        const double rounds = std::max(0.0, std::floor((beat - data_.fade_beats - next.start) / round));
        playing = {next.number + static_cast<std::int64_t>(rounds) * static_cast<std::int64_t>(songs.size()),
                   songs.front()["id"], next.start + rounds * round};
        next = after(playing);
    }
    // A song counts as playing only when its fade-in is over. With a start at 184 and a fade of
    // 16, both are heard until beat 200, and there the parts move up.
    while (next.start + data_.fade_beats <= beat) {
        playing = next;
        next = after(playing);
    }
}

Json Radio::deck(const Part& part, std::int64_t now) const {
    const Json* song = music_.song(part.song);
    // The tone belongs to the side, not to the song: even numbers take deck 0, odd ones deck 1,
    // and a new song finds the knobs as they were left there.
    const Deck& set = mixer_.decks[static_cast<std::size_t>(part.number % 2)];
    return {{"trackId", part.song},
            {"playing", msec(part.start) - static_cast<double>(now) < runs_up_msec},
            {"position", 0},
            {"at", msec(part.start)},
            {"rate", song && song->contains("bpm") ? data_.beats_per_minute / (*song)["bpm"].get<double>() : 1.0},
            {"keyLock", false},  // as a record: so small a change is heard less than what hides it
            {"volume", 1},
            {"low", set.low},
            {"mid", set.mid},
            {"high", set.high},
            {"filter", set.filter},
            {"echo", set.echo}};
}

Json Radio::state(std::int64_t now) {
    std::vector<Json> songs = program();
    Json answer = {{"serverTime", now}, {"tracks", Json::array()}, {"sfu", {{"active", false}}}};
    if (songs.empty()) {
        answer["state"] = {{"revision", mixer_.playing.number}, {"onAir", false}, {"decks", Json::array()}};
        return answer;
    }
    go_on(beat_at(now));
    const Part &part = mixer_.playing, &next = mixer_.next;
    for (const std::string& id : {part.song, next.song})  // a game master may have chosen any
        if (const Json* song = music_.song(id); song && std::ranges::find(songs, *song) == songs.end())
            songs.push_back(*song);
    answer["tracks"] = songs;

    // Both decks are told long before the next one starts: games have it ready by then.
    const std::int64_t side = part.number % 2;
    Json decks = {deck(part, now), deck(next, now)};
    // The decks are listed by side. Number 7 plays on side 1, so it has to move to decks[1], and
    // number 8 goes to decks[0].
    if (side == 1) std::swap(decks[0], decks[1]);
    answer["state"] = {{"revision", part.number},
                       {"onAir", mixer_.on_air},
                       {"master", mixer_.volume},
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

ApiReply Radio::mix(const Json& body) {
    if (program().empty()) return refusal(409, "The radio has no songs. Give its playlist some.");
    go_on(beat_at(world_.now()));
    // Work on a copy means that a refused change, or one that can't be kept, leaves the radio as
    // it was.
    Mixer mixer = mixer_;
    if (const auto turned = turn(body, mixer); !turned) return refusal(409, turned.error());
    if (const auto kept = keep_ ? keep_(written(mixer)) : engine::Result<void>(); !kept) return broken(kept.error());
    mixer_ = std::move(mixer);
    return {200, state(world_.now()), {}};
}

engine::Result<void> Radio::turn(const Json& body, Mixer& mixer) const {
    const std::string action = engine::text_or(body, "action");
    const auto set = [&body](std::string_view knob, double low, double high, double& value) {
        value = std::clamp(engine::number_or(body, knob, value), low, high);
    };
    // Games have to hear of a song before it begins.
    const double soonest = std::ceil(beat_at(world_.now() + static_cast<std::int64_t>(runs_up_msec)) / bar) * bar;
    // soonest is the first whole bar after the run-up: at 120 beats per minute and beat 1001 the
    // run-up ends at 1013, which gives 1016.
    if (action == "air") {
        mixer.on_air = engine::bool_or(body, "on", mixer.on_air);
    } else if (action == "master") {
        set("volume", 0, 1, mixer.volume);
    } else if (action == "tone") {
        Deck& deck = mixer.decks[engine::integer_or(body, "deck", 0) == 1 ? 1 : 0];
        set("low", -24, 12, deck.low);
        set("mid", -24, 12, deck.mid);
        set("high", -24, 12, deck.high);
        set("filter", -1, 1, deck.filter);
        set("echo", 0, 1, deck.echo);
    } else if (action == "next" || action == "fade") {
        // Because of this check a fade can only bring the next start forward, never put it off.
        if (mixer.next.start < soonest) return Error{"The next song has begun already."};
        if (action == "fade") {
            mixer.next.start = soonest;
            return {};
        }
        // The song needn't be in the playlist, but go_on() needs a length above zero here too. An
        // unknown one gets the same refusal.
        const Json* song = music_.song(engine::text_or(body, "trackId"));
        if (!song || length(*song) <= 0) return Error{"This song is too short for the radio."};
        mixer.next.song = (*song)["id"];
    } else {
        return Error{"Unknown action"};
    }
    return {};
}

// The keys have to match those in read(), and the decks stand in the order of their sides.
Json Radio::written(const Mixer& mixer) {
    const auto part = [](const Part& each) {
        return Json{{"number", each.number}, {"song", each.song}, {"start", each.start}};
    };
    Json decks = Json::array();
    for (const Deck& each : mixer.decks)
        decks.push_back(
            {{"low", each.low}, {"mid", each.mid}, {"high", each.high}, {"filter", each.filter}, {"echo", each.echo}});
    return {{"playing", part(mixer.playing)},
            {"next", part(mixer.next)},
            {"onAir", mixer.on_air},
            {"volume", mixer.volume},
            {"decks", std::move(decks)}};
}

Radio::Mixer Radio::read(const Json& json) {
    const engine::JsonReader read(json, "the radio's mixer");
    const auto part = [](const engine::JsonReader& each) {
        return Part{each["number"].integer(), each["song"].text(), each["start"].number()};
    };
    // The parts come back with their numbers and starts, so go_on() continues from them instead of
    // from the clock's zero.
    Mixer mixer{.playing = part(read["playing"]),
                .next = part(read["next"]),
                .on_air = read["onAir"].boolean(),
                .volume = read["volume"].number(),
                .decks = {}};
    for (std::size_t side = 0; side < mixer.decks.size(); ++side) {
        const engine::JsonReader deck = read["decks"][side];
        mixer.decks[side] = {deck["low"].number(), deck["mid"].number(), deck["high"].number(), deck["filter"].number(),
                             deck["echo"].number()};
    }
    return mixer;
}

// One round takes two beats of the music.
void Radio::dance() {
    constexpr double poses = 3;
    const double beat = beat_at(world_.now());
    // The poses are thirds of the clip: beat 1001.5 is 500.75 rounds, and 0.75 * 3 rounds down to
    // 2, so the time is 2/3.
    const auto time = static_cast<float>(std::floor(std::fmod(beat / 2, 1) * poses) / poses);
    const PlayerRow* before = world_.tables.players.find(data_.dj.actor);
    // The same pose gives the very same float, so == is enough, and the row is written only when
    // the pose changes or the DJ is missing.
    if (before && before->clip_time == time) return;
    PlayerRow row = data_.dj;
    row.clip_time = time;
    row.updated_at = world_.now();
    world_.tables.players.put(std::move(row));
}

}  // namespace local_world
