#pragma once
// The club in the game: what one sees and hears there moves together. Its pictures are read when the player comes near;
// each visit begins anew.
#include "game/club/club_hall.h"
#include "game/net/world_link.h"
#include "game/settings/preferences.h"
#include "game/sound/map_playlist.h"

namespace game {

inline constexpr char club_place[] = "android-club-interior-v1";

class Club {
public:
    struct Parts {
        ClubPlan plan;
        Market market;
        static Parts read(engine::Documents& documents) {
            return {documents.load<ClubPlan>(), documents.load<Market>()};
        }
    };
    Club(engine::Services& services, const GameFonts& fonts, WorldLink world, const Preferences& preferences,
         Parts parts);

    void read(const Tables& tables);  // who plays the records
    void update(const Moment& now, MapPlaylist& music);
    void draw(engine::Painter painter, const Moment& now, OwnShape& own);
    // One is there, and its pictures are on their way.
    bool reads(const Place& here) const { return here.is(club_place) && !tasks_.empty(); }

private:
    struct Visit {
        explicit Visit(const Club& club);
        Crowd crowd;
        PriceFeed prices;
        Envelope music;
        double seconds = 0;
    };
    struct Jockey {
        double clip_time = 0, read_at = 0;  // seconds
        bool paused = false;
    };
    engine::Task<> load();

    engine::Services& services_;
    const GameFonts& fonts_;
    const WorldLink world_;
    const Preferences& preferences_;
    const Parts parts_;
    std::unique_ptr<ClubHall> hall_;  // null until it is read
    bool asked_ = false;
    std::optional<Visit> visit_;
    std::optional<Jockey> jockey_;
    engine::Tasks tasks_;
};

}  // namespace game
