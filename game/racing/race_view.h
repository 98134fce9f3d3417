#pragma once
// The race as one sees it: sky, lake and city around the road, and everybody on it. It is drawn in the large pixels of
// the art and enlarged to fill the screen.
#include <map>

#include "game/avatar/avatar.h"
#include "game/racing/race_scenery.h"
#include "game/racing/race_state.h"
#include "game/racing/street.h"

namespace game {

class RaceView {
public:
    struct Rider {
        const Racer* racer = nullptr;
        engine::Vec2 place;
        double yaw = 0, speed = 0, lean = 0;
        bool slides = false, self = false;

        static Rider of(const Racer& racer, const Car& shown, bool self);  // the car as it is shown now
    };
    struct Moment {
        engine::Vec2 place;  // that is looked at, from behind
        double yaw = 0, speed = 0;
        Hour hour = Hour::dusk;
        double seconds = 0;
        std::vector<Rider> riders;
    };
    static Hour hour_of(const Racer& self) { return self.lap > 0 ? Hour::night : Hour::dusk; }

    RaceView(const Course& course, const ChaseCamera& camera, const RaceScenery& scenery,
             std::shared_ptr<Wardrobe> wardrobe, engine::FontRef letters);

    // Browsers fetch riders once one is asked for: so before the race, while nobody waits for them.
    void expect(Loadout rider, double seconds);
    // Draws into a picture of its own, and that onto the screen.
    void draw(engine::Painter painter, engine::Vec2 screen, const Moment& now);

private:
    struct Standing {  // whatever is drawn from far to near
        double depth;
        enum class Kind : std::uint8_t { gate, house, thing, watcher, rider } kind;
        std::size_t index;
    };

    void draw_sky(ChasePen& pen, const StreetColors& colors) const;
    void draw_lake(ChasePen& pen, const StreetColors& colors) const;
    void draw_street(ChasePen& pen, const StreetColors& colors, const Moment& now);
    void draw_rider(ChasePen& pen, const StreetColors& colors, const Rider& rider, double seconds);
    struct Known {  // of a racer, from frame to frame
        Avatar figure;
        Loadout look;
        std::string name;  // over its head
        double name_width = 0;
        std::vector<engine::Vec2> been;  // where its wheels were, oldest first
    };
    Known& known(const Rider& rider);
    void draw_trail(ChasePen& pen, const Rider& rider);
    void draw_standing(ChasePen& pen, const StreetColors& colors, const Moment& now, const Standing& thing);
    void find_watchers(int node);
    void draw_names(ChasePen& pen, const Moment& now);
    void draw_petals(ChasePen& pen, double seconds, double speed) const;
    double column(const ChasePen& pen, double at) const;  // of the page that goes all around, on the picture

    const Course& course_;
    ChaseCamera camera_;
    const RaceScenery& scenery_;
    const Street street_;
    const std::shared_ptr<Wardrobe> wardrobe_;
    const engine::FontRef letters_;
    std::shared_ptr<engine::Target> target_;
    Hour hour_ = Hour::dusk;

    std::map<std::string, Known, std::less<>> known_;  // by racer
    Avatar expected_;                                  // never drawn
    // Of the frame that is drawn; kept for their memory.
    std::vector<int> nodes_;  // in sight, from far to near
    std::vector<const RaceScenery::Thing*> things_;
    struct Watcher {
        engine::Vec2 place;
        int who;
        bool left;
        double beat;  // in which it waves, 0 to 1
    };
    std::vector<Watcher> watchers_;
    std::vector<Standing> standing_;
};

}  // namespace game
