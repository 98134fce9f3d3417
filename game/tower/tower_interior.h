#pragma once
// The company tower from inside: the floor that one is on, and the elevator to the others. A floor is read when the
// character comes near it, so that it is there on arrival; until then there is only the dark, never another floor.
#include "game/city/passage.h"
#include "game/tower/elevator_dialog.h"
#include "game/tower/tower_floor.h"
#include "game/ui/foreground.h"

namespace game {

inline constexpr char tower_place[] = "android-tamrik-interior-v1";

class TowerInterior {
public:
    struct Files {
        std::map<std::string, std::string> by_floor;  // the document of each, by its id
        static engine::Result<Files> load(const engine::Package& package);
    };
    TowerInterior(const Foreground& front, std::vector<Floor> floors, Files files, Passage& passage);

    void update(const Moment& now);
    void draw(const engine::Painter& painter, const Moment& now, bool night);
    TowerFloor::Surroundings surroundings(const Moment& now) const;  // elsewhere those of a house
    std::span<const engine::Rect> rooms(const Place& here) const;    // of the floor that is shown; elsewhere none
    // One is there, and the floor is on its way.
    bool reads(const Place& here) const { return here.is(tower_place) && !tasks_.empty(); }
    void lose_world() {
        if (elevator_) elevator_->close();
    }

private:
    struct Shown {
        std::string floor;                 // its id; empty: none yet
        std::unique_ptr<TowerFloor> room;  // null: not read yet
        bool missing = false;              // and never will be
    };
    void prepare(const std::string& floor);
    engine::Task<> read(std::string floor);
    void open_elevator();

    const Foreground front_;
    const std::vector<Floor> floors_;  // from the ground up
    const Files files_;
    Passage& passage_;
    std::optional<ElevatorDialog> elevator_;  // once it was opened
    Shown here_, next_;
    engine::Tasks tasks_;
};

}  // namespace game
