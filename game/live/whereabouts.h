#pragma once
// Which place of the world the own character is in. Its row decides.
#include "game/movement/dungeon_template.h"
#include "game/net/tables.h"
#include "game/view/place.h"

namespace game {

class Whereabouts {
public:
    explicit Whereabouts(std::vector<Place> places, DungeonTemplate dungeon = {});
    static std::vector<Place> read(engine::Documents& documents);  // the first is outdoors

    bool read(const Tables& tables, std::string_view self);  // true: it went elsewhere
    const Place& place() const { return places_[current_]; }

private:
    std::size_t find(engine::Vec2 stands) const;

    const DungeonTemplate dungeon_;
    std::vector<Place> places_;  // those of the dungeon are the last
    std::size_t current_ = 0;
};

}  // namespace game
