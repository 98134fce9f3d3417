#include "game/render/chunks.h"

#include <algorithm>

#include "engine/base/digest.h"

namespace game {

using engine::Error;
using engine::JsonReader;
using engine::Rect;
using engine::Result;
using engine::Vec2;

namespace {

constexpr char folder[] = "ports/pixel-landscape-v1/heightfield-start-v1/", manifest_name[] = "manifest-v1.json";
constexpr Vec2 map_to_chunks{-20012, 0};        // metres
constexpr int cells_left = 20, cells_far = 32;  // of the map's first cell in the chunks' grid
constexpr double reach = 12;                    // metres around the focus

}  // namespace

Result<Chunks> Chunks::load(const engine::Package& package) {
    const std::string path = std::string(folder) + manifest_name;
    const auto manifest = package.read_json(path);
    if (!manifest) return Error{manifest.error()};
    const JsonReader read(*manifest, path);
    if (read["schema"].text() != "brackenfold.heightfield-world.v1") read["schema"].refuse("is another");

    constexpr std::string_view client = "client/";
    std::string view_path = read["view"].text();
    if (view_path.starts_with(client)) view_path.erase(0, client.size());
    const auto view = package.read(view_path);
    if (!view) return Error{view.error()};
    if (engine::sha256_hex(*view) != read["viewSha256"].text()) read["viewSha256"].refuse("the view is another");

    const std::int64_t most = read["runtime"]["maxResidentChunks"].integer();
    if (most < 1 || most > 64) read["runtime"]["maxResidentChunks"].refuse("has to lie between 1 and 64");
    Chunks chunks(package);
    chunks.most_ = static_cast<std::size_t>(std::max<std::int64_t>(1, most));
    for (const JsonReader& row : read["chunks"].items()) {
        const std::vector<double> b = row["bounds"].numbers(6);
        chunks.rows_.push_back(
            {row["id"].text(), row["file"].text(), row["sha256"].text(), {b[0], b[2], b[3] - b[0], b[5] - b[2]}});
    }
    return read.done(std::move(chunks));
}

std::vector<const Chunks::Row*> Chunks::wanted(Vec2 focus) const {
    const Rect seen = Rect{focus.x, focus.y, 0, 0}.grown(reach);
    std::vector<const Row*> near;
    for (const Row& row : rows_)
        if (!row.area.intersection(seen).empty()) near.push_back(&row);
    std::sort(near.begin(), near.end(), [&](const Row* a, const Row* b) {
        return (a->area.center() - focus).length() < (b->area.center() - focus).length();
    });
    if (near.size() > most_) near.resize(most_);
    return near;
}

Result<Chunk> Chunks::read(const Row& row) const {
    const std::string path = folder + row.file;
    const auto bytes = package_->read(path);
    if (!bytes) return Error{bytes.error()};
    if (engine::sha256_hex(*bytes) != row.sha256) return Error{path + ": differs from its pin"};
    const auto document = engine::parse_json(engine::text_view(*bytes));
    if (!document) return Error{path + ": " + document.error()};
    const JsonReader chunk(*document, path);
    Chunk read{.area = row.area,
               .cell = chunk["cellMeters"].number(),
               .columns = static_cast<int>(chunk["cells"][0].integer())};
    if (read.cell <= 0) chunk["cellMeters"].refuse("has to be above 0");
    for (const std::string& surface : chunk["surfaces"].texts()) read.grass.push_back(surface == "ground-0");
    for (const JsonReader& prop : chunk["props"].items()) {
        const std::vector<double> cell = prop["cell"].numbers(2);
        read.props.push_back({prop["id"].text(), prop["asset"].text(), static_cast<int>(cell[0]) - cells_left,
                              static_cast<int>(cell[1]) - cells_far, static_cast<int>(prop["turn"].integer() & 3)});
    }
    return chunk.done(std::move(read));
}

bool Chunks::grass_at(Vec2 ground) const {
    const Vec2 place = ground + map_to_chunks;
    for (const auto& [id, chunk] : held_) {
        if (!chunk.area.contains(place)) continue;
        const int column = static_cast<int>((place.x - chunk.area.x) / chunk.cell),
                  row = static_cast<int>((place.y - chunk.area.y) / chunk.cell);
        const auto cell = static_cast<std::size_t>(row * chunk.columns + column);
        if (cell < chunk.grass.size()) return chunk.grass[cell];
    }
    return true;
}

Result<void> Chunks::update(Vec2 focus) {
    if (focus == updated_at_) return {};
    updated_at_ = focus;
    const std::vector<const Row*> rows = wanted(focus + map_to_chunks);
    Result<void> result;
    for (const Row* row : rows) {
        if (held_.contains(row->id)) continue;
        auto chunk = read(*row);
        if (!chunk) result = Error{chunk.error()};
        held_.emplace(row->id, chunk ? std::move(*chunk) : Chunk());
        ++revision_;
    }
    const std::size_t dropped = std::erase_if(held_, [&](const auto& held) {
        return std::none_of(rows.begin(), rows.end(), [&](const Row* row) { return row->id == held.first; });
    });
    if (dropped > 0) ++revision_;
    return result;
}

}  // namespace game
