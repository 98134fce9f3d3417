#pragma once
// The open ground around the designed area is cut into chunks, each with what stands in it. Only those near the focus
// are held, the nearest first, and each is checked against its pin before it is read.
#include <map>
#include <string>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/files/files.h"

namespace game {

struct ChunkProp {
    std::string id, asset;
    int x = 0, z = 0, turn = 0;  // its cell on the map
};

struct Chunk {
    std::vector<ChunkProp> props;
    engine::Rect area;  // x and z
    double cell = 1;    // metres
    int columns = 0;
    std::vector<bool> grass;  // or something harder, cell after cell
};

class Chunks {
public:
    static engine::Result<Chunks> load(const engine::Package& package);

    // `focus` in metres on the map. A damaged chunk is empty until one comes back to it, and said once.
    engine::Result<void> update(engine::Vec2 focus);

    const std::map<std::string, Chunk>& held() const { return held_; }
    bool grass_at(engine::Vec2 ground) const;   // metres on the map; where nothing is known, it grows
    int revision() const { return revision_; }  // changes with what is held

private:
    struct Row {
        std::string id, file, sha256;
        engine::Rect area;
    };
    explicit Chunks(const engine::Package& package) : package_(&package) {}
    std::vector<const Row*> wanted(engine::Vec2 focus) const;
    engine::Result<Chunk> read(const Row& row) const;

    const engine::Package* package_;
    std::vector<Row> rows_;
    std::size_t most_ = 9;
    std::map<std::string, Chunk> held_;
    engine::Vec2 updated_at_{1e9, 1e9};
    int revision_ = 0;
};

}  // namespace game
