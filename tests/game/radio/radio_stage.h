/*
 * Plays the server of the radio and measures what comes out of the speaker. State, tracks and
 * station go out in each answer to a poll, so a test changes them with say() or directly, lets
 * time run with pass() and asks level() how loud a pitch is. There is no radio until tune_in()
 * builds one, and pass() and level() need it.
 */
#pragma once
// A radio whose disc jockey is the test, heard in memory.
#include "game/radio/radio.h"
#include "tests/game/sound/shipped_sounds.h"
#include "tests/support/scripted_world.h"

namespace game {

struct RadioStage : ScriptedWorld {
    using Json = engine::Json;

    RadioStage() {
        screen.emplace(static_cast<test::Machine&>(*this));
        enter();
        // The capture takes the former rule before the new one replaces it, so other requests
        // still get their answers.
        http.rule = [this, others = http.rule](const engine::HttpRequest& request) -> std::optional<engine::HttpReply> {
            if (!request.url.ends_with("/api/dj/state")) return others(request);
            polls++;
            return ok(engine::write_json(
                {{"serverTime", server_now()}, {"state", state}, {"tracks", tracks}, {"sfu", station}}));
        };
        for (const double hertz : {400.0, 3000.0}) {
            replies[path(hertz)] = ok(song(hertz));
            tracks.push_back(track(hertz));
        }
    }
    ~RadioStage() override { radio.reset(); }

    void tune_in(engine::AudioPlugin* plugin = nullptr) {
        // The old radio ends before the new one is built, so the two don't play at once.
        radio.reset();
        radio.emplace(screen->services(), *connection, preferences, tuning, plugin);
    }

    // Silent up to a moment, then a tone: that tells the place that is heard.
    static const std::string& song(double hertz) {
        // A song is made once per pitch and kept for later tests. References stay good, as a map
        // doesn't move its entries when it grows.
        static std::map<double, std::string> songs;
        std::string& file = songs[hertz];
        if (!file.empty()) return file;
        file = ShippedSounds::wav(seconds);
        for (std::size_t i = 0; i < std::size_t(seconds * 48000); ++i) {
            const double wave = i < begins * 48000 ? 0 : std::sin(2 * std::numbers::pi * hertz * double(i) / 48000);
            const auto value = static_cast<std::uint16_t>(static_cast<std::int16_t>(8000 * wave));
            // The samples follow a header of 44 bytes, one side only, with 2 bytes each and the
            // low one first.
            file[44 + 2 * i] = static_cast<char>(value & 255);
            file[45 + 2 * i] = static_cast<char>(value >> 8);
        }
        return file;
    }
    static std::string path(double hertz) { return fmt::format("/audio/music/{}.wav", hertz); }
    static Json track(double hertz) {
        const std::string& file = song(hertz);
        const Json source = {{"url", path(hertz)}, {"sha256", engine::sha256_hex(file)}, {"bytes", file.size()}};
        return {{"id", fmt::format("{}", hertz)}, {"codecs", {{"vorbis", source}}}};
    }
    double server_now() const { return double(clock.unix_msec()) + server_ahead; }
    Json deck(double hertz, double position, const Json& more = Json::object()) const {
        Json deck = {{"trackId", fmt::format("{}", hertz)},
                     {"playing", true},
                     {"position", position},
                     {"at", server_now()},
                     {"volume", 1}};
        // What is given in more replaces the values above. The position holds for the moment in
        // at, by the server's clock.
        deck.update(more);
        return deck;
    }
    void say(const Json& changes) {
        state.update(changes);
        // The revision has to rise, because the radio ignores a state that is older than the one
        // it knows.
        state["revision"] = state["revision"].get<int>() + 1;
    }

    // What is heard meanwhile.
    std::vector<float> pass(double time) {
        std::vector<float> samples;
        speaker.record_into(&samples);
        for (const double end = clock.seconds() + time; clock.seconds() < end;) {
            const double before = clock.seconds();
            screen->player.frame();
            connection->update();
            radio->update(clock.seconds() - before);
        }
        // The speaker must let go of samples before this function returns.
        speaker.record_into(nullptr);
        return samples;
    }
    // How loud a pitch is in the last moments: 1 is a song alone at full volume.
    double level(double hertz) {
        std::vector<float> samples = pass(0.1);
        // Keeps the last 4096 frames of two sides; 0.1 seconds give about 4800. So each call also
        // moves the time on by 0.1 seconds.
        samples.erase(samples.begin(), samples.end() - 2 * 4096);
        const auto [left, right] = engine::Spectrum(samples).loudest(hertz * 0.97, hertz * 1.03);
        // The songs peak at 8000 of 32768, and dividing by that makes a song at full volume 1.
        return left / (8000.0 / 32768);
    }

    static constexpr double server_ahead = 5000;  // milliseconds that its clock is before ours
    static constexpr double seconds = 40, begins = 10;
    Json state = {{"revision", 1}, {"onAir", true}, {"master", 1}};
    Json tracks = Json::array(), station = Json::object();
    int polls = 0;
    Preferences preferences{user_files};
    const RadioMeter::Tuning tuning = *RadioMeter::Tuning::load(package);
    std::optional<test::HeadlessScreen> screen;
    std::optional<Radio> radio;
};

}  // namespace game
