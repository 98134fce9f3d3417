// The radio on a device whose own audio plugin decodes, works the sound of the decks and hears the live station.
#include "tests/game/radio/radio_stage.h"

namespace game {
namespace {

using engine::Json;

// Stands in for the device's plugin: it notes what it is asked to do and gives back a tone of 400
// Hz, whatever file or station was asked for. Tests read its fields, and set decoder_error or
// station to make it fail.
struct ScriptedPlugin final : engine::AudioPlugin {
    std::string capabilities() override {
        return R"({"decoders": [{"mime": "audio/opus"}, {"mime": "audio/mp4a-latm"}, {"mime": "audio/mpeg"}]})";
    }
    void decoder_start(int, const std::string& file, double seconds, int revision) override {
        started.push_back(fmt::format("{} {:.0f}", file, seconds));
        // The revision goes back as the generation in decoder_state(), which marks the answer as
        // belonging to the latest start.
        decodes = revision;
    }
    void decoder_stop(int) override {}
    std::string decoder_state(int) override {
        // The exchange hands an error out once, so the first format fails and the next one works.
        return engine::write_json({{"generation", decodes}, {"error", std::exchange(decoder_error, "")}});
    }
    void decoder_pause(int, bool) override {}
    engine::Bytes decoder_read_pcm(int, int frames) override { return tone(frames); }
    void deck_reset(int) override {}
    void deck_set_controls(int deck, const std::string& controls) override {
        worked[deck] = *engine::parse_json(controls);
    }
    // Halving shows in the level that the sound went through here. The bytes are floats, copied
    // out and in with memcpy, since a byte buffer must not be read as floats directly.
    engine::Bytes deck_process_pcm(int, engine::ByteView pcm) override {  // half as loud
        engine::Bytes done(pcm.begin(), pcm.end());
        for (std::size_t at = 0; at < done.size(); at += sizeof(float)) {
            float sample;
            std::memcpy(&sample, &done[at], sizeof sample);
            sample /= 2;
            std::memcpy(&done[at], &sample, sizeof sample);
        }
        return done;
    }
    void sfu_connect(const std::string& url, const std::string&, const std::string& epoch, int revision) override {
        joined = url + " " + epoch;
        station["generation"] = revision;
    }
    void sfu_disconnect() override { joined.clear(); }
    std::string sfu_state() override { return engine::write_json(station); }
    engine::Bytes sfu_read_pcm(int frames) override {
        drained += frames;
        // At most 800 frames come per call, so a reader that asks for more has to cope with less;
        // drained counts what was asked for.
        return tone(std::min(frames, 800));
    }
    // Two sides of 16-bit samples, low byte first, so 4 bytes a frame. played goes on from call to
    // call, which keeps the wave free of breaks where two pieces meet.
    engine::Bytes tone(int frames) {  // 400 Hz
        engine::Bytes pcm;
        for (; frames > 0; --frames, ++played) {
            const auto sample = static_cast<std::uint16_t>(
                static_cast<std::int16_t>(8000 * std::sin(2 * std::numbers::pi * 400 * played / 48000)));
            for (int side = 0; side < 2; ++side) pcm.push_back(sample & 255), pcm.push_back(sample >> 8);
        }
        return pcm;
    }

    std::vector<std::string> started;
    std::string decoder_error, joined;
    std::map<int, Json> worked;
    Json station = {{"connected", true}, {"identity", "station-publisher"}, {"lastMediaAgeMs", 0}};
    int decodes = 0, drained = 0;
    double played = 0;
};

TEST(AudioPlugin, FormatsAreTriedInOrder) {
    ScriptedPlugin plugin;
    const WorldSongs::Sources all = {{"vorbis", {}}, {"mp3", {}}, {"aac", {}}, {"opus", {}}};
    using testing::ElementsAre;
    // The order in which the sources are listed makes no difference. Without the plugin's help
    // opus and aac drop out, while mp3 and vorbis stay, so the game can play those itself.
    EXPECT_THAT(codec_order(all, formats_of(plugin)), ElementsAre("opus", "aac", "mp3", "vorbis"));
    EXPECT_THAT(codec_order(all, {"opus"}), ElementsAre("opus", "mp3", "vorbis"));
    EXPECT_THAT(codec_order({{"opus", {}}}, {}), ElementsAre());
}

TEST(LiveStation, ReadsWhenATokenExpires) {
    // The expiry is in seconds inside the token and in milliseconds outside: 1'800'000'000 becomes
    // 1.8e12. A token without its third part or with a broken second one gives 0.
    for (const auto& [token, expires] : std::vector<std::pair<const char*, double>>{
             {"eyJhIjoxfQ.eyJleHAiOjE4MDAwMDAwMDB9.c2ln", 1.8e12},  // {"exp":1800000000}
             {"eyJhIjoxfQ.eyJleHAiOjE4MDAwMDAwMDB9", 0},
             {"a.eyJ.c", 0},
             {"", 0}})
        EXPECT_EQ(LiveStation::expiry_of(token), expires) << token;
}

struct PluginTest : RadioStage {
    PluginTest() { tune_in(&plugin); }
    // The plugin is gone before the destructor of RadioStage runs, so the radio that was given its
    // address must be ended here.
    ~PluginTest() override { radio.reset(); }
    ScriptedPlugin plugin;
};

TEST_F(PluginTest, WorksTheSoundOfEachDeck) {
    // Position 11 is one second after the tone of the song begins, so the deck can be heard as
    // soon as it plays.
    say({{"decks", {deck(400, 11, {{"high", 3}, {"trim", 6}})}}});
    pass(3);
    EXPECT_NEAR(level(400), 0.5, 0.1) << "as the plugin leaves it, and nothing beside it";
    EXPECT_EQ(plugin.worked.at(0)["high"], 3);
    EXPECT_EQ(plugin.worked.at(0)["trim"], 6);
    say({{"onAir", false}});
    pass(2.3);
    EXPECT_LT(level(400), 0.001);
}

TEST_F(PluginTest, DecodesWhatTheGameCanNotAndTriesTheNextFormat) {
    Json track = tracks[0];
    Json& codecs = track["codecs"];
    // Both formats start as copies of the vorbis source; aac then gets the address and hash of the
    // other song, so the two files can be told apart. Without vorbis nothing is left that the game
    // decodes itself.
    codecs["opus"] = codecs["aac"] = codecs["vorbis"];
    codecs["aac"]["url"] = path(3000);
    codecs["aac"]["sha256"] = tracks[1]["codecs"]["vorbis"]["sha256"];
    codecs.erase("vorbis");
    tracks = Json::array({track});
    plugin.decoder_error = "no such codec";
    say({{"decks", {deck(400, 11)}}});
    pass(3);
    ASSERT_GE(plugin.started.size(), 3u);
    const auto file = [](const Json& source) {
        return "map-playlist-cache-v1/" + source["sha256"].get<std::string>() + ".audio";
    };
    EXPECT_EQ(plugin.started[0], file(codecs["opus"]) + " 0");
    EXPECT_EQ(plugin.started[1], file(codecs["aac"]) + " 0") << "the other format";
    // The second start of the same file is at ten seconds or more, where the deck has got to
    // meanwhile.
    EXPECT_THAT(plugin.started[2], testing::StartsWith(file(codecs["aac"]) + " 1")) << "at its place";
    EXPECT_GT(level(400), 0.3);
}

struct LiveTest : PluginTest {
    const Json grant = {{"active", true}, {"epoch", "e1"}, {"url", "wss://live"}, {"token", "t"}};
    // A copy of the healthy status, taken before announce() replaces the one in the plugin.
    const Json connected = plugin.station;

    static Json with(Json document, const char* key, const Json& value) {
        document[key] = value;
        return document;
    }
    // Builds a new radio for each case but keeps the plugin, so joined is empty only if an earlier
    // station was left as well. The deck plays 3000 Hz and the station 400, which tells them
    // apart.
    void announce(const Json& granted, const Json& status) {
        tune_in(&plugin);
        plugin.station = status;
        replies["/api/dj/sfu"] = ok(engine::write_json(granted));
        station = {{"active", true}, {"epoch", "e1"}, {"expiresAt", server_now() + 60'000}};
        say({{"decks", {deck(3000, 11)}}});
        pass(4);
    }
};

TEST_F(LiveTest, IsHeardInPlaceOfTheDecks) {
    struct Case {
        Json granted, status;
        bool joins, live;
    };
    // The first five rows end in whether the station is joined: the address must be wss, the epoch
    // must be the announced one, the grant must be active and the plugin not suspended. The last
    // two are joined but not heard, as the sender is somebody else or the sound is 3.6 seconds
    // old, and the decks play on.
    for (const auto& [granted, status, joins, live] :
         std::vector<Case>{{grant, connected, true, true},
                           {with(grant, "url", "ws://live"), connected, false, false},
                           {with(grant, "epoch", "e0"), connected, false, false},
                           {with(grant, "active", false), connected, false, false},
                           {grant, with(connected, "suspended", true), false, false},
                           {grant, with(connected, "identity", "somebody"), true, false},
                           {grant, with(connected, "lastMediaAgeMs", 3600), true, false}}) {
        announce(granted, status);
        EXPECT_EQ(plugin.joined, joins ? "wss://live e1" : "") << granted << status;
        EXPECT_EQ(level(400) > 0.5, live) << granted << status;
        EXPECT_EQ(level(3000) > 0.3, !live) << granted << status;
    }
}

TEST_F(LiveTest, IsLeftWhenItEndsAndDrainedWhenMuted) {
    announce(grant, connected);
    ASSERT_TRUE(preferences.set({.muted = true}));
    plugin.drained = 0;
    pass(0.1);
    EXPECT_LT(level(400), 0.001);
    EXPECT_GT(plugin.drained, 0) << "or it would keep what nobody hears";
    station["expiresAt"] = server_now() - 1;
    // Longer than the two seconds between two questions to the server, so the new expiry is known
    // by then.
    pass(2.2);
    EXPECT_EQ(plugin.joined, "");
}

TEST_F(LiveTest, IsTriedAgainAfterAFailure) {
    // The status has an error and no connection. As sfu_connect() fills joined, an empty one means
    // that the plugin was not left hanging on the line.
    announce(grant, {{"error", "no route"}});
    EXPECT_EQ(plugin.joined, "");
    plugin.station = connected;
    pass(6);
    EXPECT_EQ(plugin.joined, "wss://live e1");
}

}  // namespace
}  // namespace game
