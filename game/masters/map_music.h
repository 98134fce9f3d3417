#pragma once
// What each map plays, and how loud. "Apply" makes it so in the world, at once.
#include "engine/ui/containers.h"
#include "game/masters/music_library.h"
#include "game/ui/interface.h"

namespace game {

class MapMusic final : public engine::Column {
public:
    using Map = MusicLibrary::Map;
    MapMusic(const Interface& interface, std::function<void(Map wanted)> on_apply);

    void show(const MusicLibrary& library);
    void fit();  // the device

private:
    class Line;
    struct Row {
        Map map;
        int plays;  // now, of the choices
        engine::Label* name;
        Line* line;
    };
    Map wanted(const Row& row) const;
    static void mark(const Row& row);

    const Interface& interface_;
    const std::function<void(Map)> on_apply_;
    std::vector<std::string> playlists_;  // as they can be chosen; the first is silence
    std::vector<Row> rows_;
};

}  // namespace game
