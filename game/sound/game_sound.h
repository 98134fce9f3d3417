#pragma once
// The short sounds of the game, asked for by the name of their cue, and up to two beds that loop under a place. It
// decides whether a cue is heard now, on which voice, and which of its variants: whoever asks just tells what happened.
//     sound.play_action("blade-hit", 4);
// All go through the bus "BrackenEffects", at the volume that the player chose.
#include <deque>

#include "engine/app/services.h"
#include "game/settings/preferences.h"
#include "game/sound/soundscape.h"

namespace game {

class GameSound {
public:
    // Without a sound catalog the game is silent, and one line tells why.
    GameSound(engine::Services& services, Preferences& preferences);
    ~GameSound();

    enum class By : std::uint8_t { player, others };  // however many others there are, some voices stay free
    // Metres from the listener; a higher pitch is also quicker. True: it is heard.
    bool play_action(std::string_view cue, double distance = 0, double pitch = 1, By by = By::player);
    void ambience(std::string_view primary, std::string_view secondary = {});  // empty: silence. May be told each frame
    void set_ambience_speed(double speed);                                     // of the first, which its pitch follows
    void reset_session();                                                      // nothing of the last world goes on

    struct Event {
        std::string_view cue;
        std::int64_t at;  // milliseconds since the program's start
    };
    const std::deque<Event>& event_log() const { return event_log_; }  // the last 64 that were heard

private:
    struct Ready {  // a cue with all its sounds in memory
        const std::string* name;
        std::vector<engine::ClipRef> variants;
    };
    struct Slot {
        std::unique_ptr<engine::Voice> voice;
        std::int64_t started = 0;
        int priority = -1;
    };
    struct Bed {
        std::unique_ptr<engine::Voice> voice;
        std::string cue;
    };
    struct History {
        std::array<std::int64_t, 2> last = {};  // start, by whom
        std::size_t next = 0;                   // variant
        bool damaged = false;
    };

    void apply_preferences(const Preferences::Values& values);
    engine::Task<> load_common_cues();
    const Ready* load_cue(std::string_view cue);
    Slot* free_voice(int priority, By by);
    void set_bed(Bed& bed, std::string_view cue);
    void stop_all();

    engine::Services& services_;
    Soundscape scape_;
    engine::Bus& bus_;
    const int limiter_;  // its effect on the bus
    std::vector<Slot> voices_;
    std::array<Bed, 2> beds_;
    std::deque<Ready> ready_;  // first loaded, first dropped
    std::map<std::string, History, std::less<>> history_;
    std::deque<Event> event_log_;
    bool muted_ = false;
    engine::Connection following_;
    engine::Tasks tasks_;
};

}  // namespace game
