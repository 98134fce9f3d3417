#pragma once
// Hears a world by what differs between two of its pictures, without anybody telling what happened.
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/base/geometry.h"

namespace reserve {

class SnapshotSounds {
public:
    struct Player {
        engine::Vec2 place;  // metres on the ground
        std::string clip;
        double clip_seconds = 0;
        bool armed = false;
    };
    struct Mob {
        engine::Vec2 place;
        double health = 0;
        double hit_at = 0, hopped_at = 0;  // rise with each
        int life = 0;
    };
    struct Blow {
        std::string id, actor, target, skill;
        std::optional<engine::Vec2> place;
        double damage = 0;  // 0: it missed
    };
    struct Snapshot {
        std::map<std::string, Player, std::less<>> players;
        std::map<std::string, Mob, std::less<>> mobs;
        std::vector<Blow> blows;
    };
    struct Heard {
        std::string cue;
        double distance;  // from the listener
        friend bool operator==(const Heard&, const Heard&) = default;
    };

    // Nothing at the first: all that was so before. Nor without the listener, who makes no sound of this kind.
    std::vector<Heard> hear(Snapshot now, std::string_view listener);

    // Of the own character, as its jump goes on.
    static std::string_view cue_of_jump(std::string_view before, std::string_view now);

private:
    std::optional<Snapshot> before_;
    std::set<std::string> known_blows_;
};

}  // namespace reserve
