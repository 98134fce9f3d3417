/*
 * Turns the plan of a floor into pieces and their places, then writes them out. The constructor
 * makes ground, night paving, walls and furniture and hands each piece to `place`, which notes
 * where it stands and keeps one prototype per id. `write` puts the prototypes' pictures on a
 * `Page`, saves that as one image and adds frames and placements to the document. A `Page` needs
 * its calls in order: all `add`, then `lay_out`, then `source` and `picture`.
 */
#include "art/rooms/floor.h"

#include "art/core/atlas.h"
#include "art/core/files.h"
#include "art/rooms/ground.h"

namespace art::rooms {
namespace {

using engine::Json;

constexpr double longest_ground = 18;  // metres; what is longer leaves gaps on the page

Json numbers(Vec3 v) { return {v.x, v.y, v.z}; }

// All pictures side by side, equal ones once. The rim of each is repeated around it: what is looked up on its very edge
// still belongs to it, also far away, where one pixel of the screen covers many.
class Page {
public:
    std::size_t add(const Picture& picture, int rim) {
        // An equal picture keeps the rim it was first added with; the rim passed later is ignored.
        const auto same = std::find(pictures_.begin(), pictures_.end(), picture);
        if (same != pictures_.end()) return static_cast<std::size_t>(same - pictures_.begin());
        sizes_.push_back({0, 0, picture.width + 2 * rim, picture.height + 2 * rim});
        rims_.push_back(rim);
        return pictures_.push_back(picture), pictures_.size() - 1;
    }
    void lay_out() { layout_ = pack_by_height(sizes_, 2048); }
    // The rim is left out: a picture of 10 by 6 with rim 4 in a cell at (100, 50) gives 104, 54,
    // 10, 6.
    Json source(std::size_t i) const {
        const Cell& cell = layout_.cells[i];
        const int rim = rims_[i];
        return {cell.x + rim, cell.y + rim, cell.width - 2 * rim, cell.height - 2 * rim};
    }
    Picture picture() const {
        Picture out(layout_.width, layout_.height);
        for (std::size_t i = 0; i < pictures_.size(); i++) {
            const Picture& from = pictures_[i];
            const Cell& cell = layout_.cells[i];
            const int rim = rims_[i];
            // With width 10 and rim 4, x from 0 to 3 is clamped to column 0 and x from 14 to 17 to
            // column 9, which repeats the border.
            for (int y = 0; y < cell.height; y++)
                for (int x = 0; x < cell.width; x++)
                    out.at(cell.x + x, cell.y + y) =
                        from.at(std::clamp(x - rim, 0, from.width - 1), std::clamp(y - rim, 0, from.height - 1));
        }
        return out;
    }

private:
    // One index counts through the pictures, rims, sizes and the cells of the layout, so these
    // must stay in step.
    std::vector<Picture> pictures_;
    std::vector<int> rims_;
    std::vector<Cell> sizes_;
    Layout layout_;
};

}  // namespace

Floor::Floor(std::string id, double height, const Plan& plan, const View& view) : height_(height) {
    for (const Area& area : plan.floors) {
        // A depth of 40 gives ceil(40 / 18) = 3 parts of 13.33 metres each; rounding up keeps a
        // part from being longer than the limit.
        const int parts = static_cast<int>(std::ceil(area.depth / longest_ground));
        for (int i = 0; i < parts; i++) {
            const double depth = area.depth / parts;
            const Area part = Area{area.x, area.z + i * depth, area.width, depth}.grown(sill);
            place(
                ground_piece("ground-" + id + "-" + std::to_string(++count_["ground"]), part, paint_ground(plan, part)),
                {part.x, 0, part.z}, 0);
        }
    }
    // `paint_ground` leaves these tiles out, so they lie here as pieces of their own, one for day
    // and one for night.
    for (const Plan::Paving& paving : plan.paving)
        if (paving.tile->paint_by_night)
            for (const bool night : {false, true})
                place(tile_piece(*paving.tile, night), {paving.area.x, 0, paving.area.z}, 0,
                      night ? Hours::night : Hours::day);
    // One panel that changes by night is enough to make the whole wall twice; empty panels are
    // null and must be skipped.
    for (const Plan::Wall& wall : plan.walls) {
        const bool changes =
            std::any_of(wall.panels.begin(), wall.panels.end(), [](const Panel* p) { return p && p->paint_by_night; });
        place(wall_piece(wall, false), wall.left, wall.turn, changes ? Hours::day : Hours::all, !wall.solid);
        if (changes) place(wall_piece(wall, true), wall.left, wall.turn, Hours::night, !wall.solid);
    }
    for (const Plan::Put& put : plan.furniture) furnish(put, view);
}

// The id is copied before the piece is moved away. A second piece of the same id gets its own
// placement, numbered -2, but `emplace` keeps the first prototype and drops the new one.
void Floor::place(Prototype piece, Vec3 at, int turn, Hours hours, bool far) {
    const std::string id = piece.id;
    placements_.push_back({id + "-" + std::to_string(++count_[id]), id, at + Vec3{0, height_, 0}, turn, hours, far});
    prototypes_.emplace(id, std::move(piece));
}

// A name already among the prototypes is placed again without drawing it anew. Otherwise
// `put.thing` must be set, as it is dereferenced.
void Floor::furnish(const Plan::Put& put, const View& view) {
    if (put.block)
        for (Prototype& piece : block_pieces(*put.block)) place(std::move(piece), put.at, put.turn);
    else if (const auto known = prototypes_.find(put.name); known != prototypes_.end())
        place(known->second, put.at, put.turn);
    else
        place(thing_piece(*put.thing, view), put.at, put.turn);
}

void Floor::write(Tray& tray, const std::string& page_file, Json& document) const {
    Page page;
    std::map<std::string, std::array<std::vector<std::size_t>, 4>> shown;
    for (const auto& [id, piece] : prototypes_) {
        const int rim = piece.faces.empty() ? 1 : 4;
        for (std::size_t frame = 0; frame < 4; frame++) {
            const Shot& shot = piece.frames[frame];
            std::vector<std::size_t>& pictures = shown[id][frame];
            // A frame without a picture borrows those of frame 0, which therefore comes first and
            // must have one: `pictures[0]` is read below.
            if (shot.picture.cells.empty())
                pictures = shown[id][0];
            else
                pictures = {page.add(shot.picture, rim)};
            for (const Picture& picture : shot.next) pictures.push_back(page.add(picture, rim));
        }
    }
    page.lay_out();
    tray.write(page_file, png(page.picture()));

    Json& prototypes = document["prototypes"] = Json::object();
    for (const auto& [id, piece] : prototypes_) {
        Json frames = Json::array();
        for (std::size_t frame = 0; frame < 4; frame++) {
            const Shot& own = piece.frames[frame];
            const Shot& shot = own.picture.cells.empty() ? piece.frames[0] : own;
            // This is the cosine of 30 degrees. Dividing by it undoes the foreshortening of
            // heights: a `shot.y` of -1.732 becomes a target of 2.
            constexpr double cos_pitch = 0.8660254037844386;
            const std::vector<std::size_t>& pictures = shown[id][frame];
            Json about = {{"target", {shot.x, -shot.y / cos_pitch, 0}},
                          {"size", {shot.width * shot.pixels_per_metre, shot.height * shot.pixels_per_metre}},
                          {"pixelsPerMeter", shot.pixels_per_metre},
                          {"file", page_file},
                          {"source", page.source(pictures[0])}};
            // Later pictures give only their corner; width and height stand in `source` alone.
            for (std::size_t i = 1; i < pictures.size(); i++) {
                const Json source = page.source(pictures[i]);
                about["next"].push_back({source[0], source[1]});
            }
            if (pictures.size() > 1) about["seconds"] = piece.seconds;
            frames.push_back(about);
        }
        prototypes[id] = {{"bounds", {{"position", numbers(piece.low)}, {"size", numbers(piece.high - piece.low)}}},
                          {"frames", frames}};
    }
    Json& placements = document["placements"] = Json::array();
    for (const Placement& p : placements_) {
        // Adding 3 steps one quarter back without going below zero: turn 0 takes way 3. The
        // transform lists the x axis, up, the z axis and the position, four numbers each.
        const Vec3 x = ways[p.turn], z = ways[(p.turn + 3) % 4];
        placements.push_back(
            {{"id", p.id},
             {"prototype", p.prototype},
             {"transform", {x.x, x.y, x.z, 0, 0, 1, 0, 0, z.x, z.y, z.z, 0, p.at.x, p.at.y, p.at.z, 1}},
             {"visible", true}});
        if (p.hours != Hours::all) placements.back()["hours"] = p.hours == Hours::day ? "day" : "night";
        if (p.far) placements.back()["upright"] = true;
    }
}

}  // namespace art::rooms
