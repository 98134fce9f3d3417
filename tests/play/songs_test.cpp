// A game master brings a song, and hears it on the meadow a moment later.
#include <complex>

#include "engine/sound/recording.h"
#include "tests/play/whole_game.h"

namespace {

constexpr double rate = 48000, pitch = 990;

void write_tone(const std::filesystem::path& file) {
    std::vector<float> stereo(2 * 20 * static_cast<std::size_t>(rate));
    for (std::size_t i = 0; i < stereo.size(); ++i)
        stereo[i] = static_cast<float>(0.25 * std::sin(2 * M_PI * pitch * static_cast<double>(i / 2) / rate));
    const auto saved = engine::save_recording(stereo, file);
    EXPECT_TRUE(saved) << saved.error();
}

// How much of what is heard is the tone, 0 to 1.
double share_of_tone(const std::vector<float>& stereo) {
    std::complex<double> found = 0;
    double power = 1e-9;
    const std::size_t frames = stereo.size() / 2;
    for (std::size_t i = 0; i < frames; ++i) {
        const double sample = stereo[2 * i];
        found += sample * std::polar(1.0, -2 * M_PI * pitch * static_cast<double>(i) / rate);
        power += sample * sample;
    }
    return 2 * std::norm(found) / (power * static_cast<double>(frames + 1));
}

class Songs : public test::WholeGame {
protected:
    Songs() {
        play_as_master();
        player().resize(1280, 720);
    }
    double hear(double seconds) {
        std::vector<float> heard;
        running->speaker.record_into(&heard);
        player().wait(seconds);
        running->speaker.record_into(nullptr);
        return share_of_tone(heard);
    }
};

TEST_F(Songs, AreHeardWhereTheyWereBrought) {
    player().click("Continue");
    player().wait_for("Enter world", 60);
    player().click("Enter world");
    player().wait_for_line("ENTRY_CHARACTER_READY", 60);
    EXPECT_LT(hear(1), 0.1);
    write_tone(folder / "One long note.wav");
    running->host->choose_next(folder / "One long note.wav");
    player().tap(engine::Key::escape);
    player().click("GM tools");
    player().click("Playlists");
    player().wait_for("Saved playlists loaded");
    player().click("+ Upload songs");
    player().wait_for("New songs are ready", 60);

    player().click("+ New");
    player().type("Just that");
    player().click("Find a song");
    player().type("LONG");
    player().click("One long note");
    player().click("Add selected song");
    player().click("Save playlist");
    player().wait_for("Playlist saved");
    player().click("Music of Sakura Meadow");
    for (int playlist = 0; playlist < 7; ++playlist) player().tap(engine::Key::down);
    player().tap(engine::Key::enter);
    player().click("Apply to Sakura Meadow");
    player().wait_for("Sakura Meadow default saved");
    player().picture(folder / "playlists.png");
    player().tap(engine::Key::escape);
    double share = 0;
    for (int seconds = 0; seconds < 60 && share < 0.5; ++seconds) share = hear(1);
    EXPECT_GT(share, 0.5);
}

}  // namespace
