#pragma once
// The live map console: who and what is on any map of the shared world, and what a game master does about one of them.
// It fills the screen; a reading that brings nothing new changes nothing.
#include "game/masters/entry_list.h"
#include "game/masters/map_chart.h"
#include "game/masters/map_reader.h"
#include "game/ui/sheet.h"

namespace game {

class MapConsole {
public:
    MapConsole(engine::Ui& ui, const Interface& interface, WorldConnection& connection, const MasterGate& gate,
               MapReader::Policy policy);

    void open();  // for a game master alone
    void close();
    void update(double dt);

private:
    class Board;
    void show();
    void show_details();
    void show_choices();
    void choose_tab(int tab);
    LiveKind kind() const { return static_cast<LiveKind>(tab_); }
    const LiveEntry* chosen() const;  // null: nobody, or not listed now

    const MasterGate& gate_;
    MapReader reader_;
    const LiveSigns signs_;
    engine::Owned<Sheet> sheet_;
    Board& board_;
    int tab_ = 0;
    std::string chosen_;                            // an entry's id; empty: none
    std::vector<MapReader::Choice> shown_choices_;  // as the selector lists them
};

}  // namespace game
