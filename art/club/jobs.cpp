/*
 * Turns the club's drawings into files: each bake function paints with the club's draw and paint
 * functions, writes pictures through the tray and most add a JSON manifest that says where things
 * lie in them. add_club_jobs hands these functions to the bakery under their names, and
 * add_club_sheets does so for the sheet. Jobs pass nothing to one another in memory, so a picture
 * and the manifest that names it have to agree on paths, order of frames and pivots. The
 * building's job also reads the city's policy and writes it back with the club's entries changed.
 */
#include "art/jobs.h"

#include <fmt/format.h>

#include "art/club/club.h"
#include "art/club/crowd.h"
#include "art/core/atlas.h"
#include "art/core/files.h"
#include "art/place/area.h"

namespace art {
namespace club {
namespace {

using engine::Json;

// The order matters: later strings are built from folder. Manifests hold these full paths, so
// changing one changes both where a picture is written and where its manifest points.
const std::string folder = "ports/pixel-club-v1/", finish = folder + "finish-v1/", bakes = folder + "bakes-v3/",
                  first_bakes = folder + "bakes-v1/", chart = folder + "chart-art-v2/",
                  city_file = "ports/city-entrances-v1/policy-v1.json", entrances = "ports/city-entrances-v1/bakes-v2/";

Json rect(const Cell& c) { return {c.x, c.y, c.width, c.height}; }
Json vector(Vec3 v) { return {v.x, v.y, v.z}; }
View view_of(Tray& tray) { return View::read(tray.json(view_file)); }

std::string numbered(const std::string& name, int side) { return name + std::to_string(side) + ".png"; }

void bake_finish(Tray& tray) {
    const View view = view_of(tray);
    Json frame;
    for (int side = 0; side < sides; side++) {
        // Pictures turn against the count of sides, here and for props, ball and crowd: side 3 is
        // drawn as -3 but written under 3.
        const Stand beams = draw_beams(-side, view);
        tray.write(numbered(finish + "beams-", side), png(beams.art));
        // Overwritten on each round, so the manifest carries the frame of the last side. That
        // holds for the others just if all sides have the same size and foot.
        frame = {{"rect", {0, 0, beams.art.width, beams.art.height}},
                 {"pivotPixels", {beams.foot_x, beams.foot_y}},
                 {"pixelsPerMeter", beam_density}};
    }
    tray.write(finish + "reflections.png", png(paint_reflections()));
    // The wall above the stage is written here and not with the other walls in bake_props.
    tray.write(finish + "north.png", png(paint_wall(End::stage).art));
    tray.write_json(finish + "manifest-v1.json", Json{{"rotationRadiansPerSecond", 2.4},
                                                      {"reflectionRotationFactor", 0.05},
                                                      {"floor", finish + "reflections.png"},
                                                      {"north", finish + "north.png"},
                                                      {"beamFrame", frame}});
}

void bake_props(Tray& tray) {
    const View view = view_of(tray);
    Json all = Json::object();
    // Makes an entry for each prop before any picture exists. The loop over the sides then fills
    // in frames and adds no new keys beside them, which keeps the reference to the ball's entry
    // good.
    for (const Prop& p : props()) all[p.id] = {{"pivot", vector(p.at)}, {"stateFrames", Json::object()}};
    Json& ball = all["disco"] = {{"pivot", vector(ball_at)}, {"frames", Json::object()}};
    for (int side = 0; side < sides; side++) {
        place::StandPage page, mirrors;
        // Frames are known once the page is written, after all its stands were added. Until then
        // this remembers prop, key and index of each; the key is side and state, such as 3:1.
        std::vector<std::tuple<std::string, std::string, std::size_t>> places;
        for (const Prop& p : props())
            for (int state = 0; state < p.states; state++)
                places.emplace_back(p.id, fmt::format("{}:{}", side, state), page.add(draw(p, state, -side, view)));
        const std::vector<Json> frames = page.write(tray, numbered(bakes + "props-", side));
        for (const auto& [id, key, place] : places) all[id]["stateFrames"][key] = frames[place];
        mirrors.add(draw_ball(-side, view));
        // The ball has a page of its own for each side with a single stand on it, hence the first
        // frame.
        ball["frames"][std::to_string(side)] = mirrors.write(tray, numbered(bakes + "disco-", side)).front();
    }
    Json walls = {{"floor", {{"file", bakes + "floor.png"}}}};
    tray.write(bakes + "floor.png", png(paint_floor().art));
    tray.write(bakes + "plain.png", png(paint_wall(End::plain).art));
    tray.write(bakes + "south.png", png(paint_wall(End::door).art));
    // West and east share one picture, since both long walls are plain.
    for (const char* wall : {"south", "west", "east"})
        walls[wall] = {{"file", bakes + (std::string_view(wall) == "south" ? "south.png" : "plain.png")}};
    tray.write_json(bakes + "manifest-v3.json", Json{{"walls", walls}, {"props", all}});
}

// Frames are the same on all pages, so every figure keeps room for its widest side.
void bake_crowd(Tray& tray) {
    const View view = view_of(tray);
    // One figure more than the crowd, for the dj. Index i stands for figure i / hops in pose i %
    // hops, and the frames in the manifest are keyed by the same number.
    constexpr int count = (crowd_size + 1) * hops;
    std::vector<Stand> stands[sides];
    std::vector<Cell> sizes(count);
    std::vector<std::pair<int, int>> feet(count);
    for (int side = 0; side < sides; side++)
        for (int i = 0; i < count; i++) {
            // The dj has no place in dancers, which ends at crowd_size, so this test also keeps
            // the read within the array.
            const int figure = i / hops, turn = figure == dj ? 0 : dancers[figure].turn;
            const Stand& s = stands[side].emplace_back(
                draw_robot(figure, static_cast<Hop>(i % hops), (turn + sides - side) % sides, view));
            // First pass: the foot furthest from the left and from the top over the eight sides.
            // It has to be finished before sizes can be reckoned, which is why a second loop
            // follows.
            feet[i] = {std::max(feet[i].first, s.foot_x), std::max(feet[i].second, s.foot_y)};
        }
    for (const auto& page : stands)
        for (int i = 0; i < count; i++) {
            // Room left of the foot from one side and right of it from another can add up to more
            // than any single picture. With feet at 10 and 14, a picture 30 wide whose foot is at
            // 10 needs 14 + 30 - 10 = 34.
            sizes[i].width = std::max(sizes[i].width, feet[i].first + page[i].art.width - page[i].foot_x);
            sizes[i].height = std::max(sizes[i].height, feet[i].second + page[i].art.height - page[i].foot_y);
        }
    const Layout layout = pack(sizes, 2048);  // which every phone takes
    Json slots = Json::array(), frames = Json::object();
    for (int side = 0; side < sides; side++) {
        Picture page(layout.width, layout.height);
        for (int i = 0; i < count; i++) {
            const Stand& s = stands[side][i];
            // Shifts each picture so that its foot falls on the shared one; a figure then doesn't
            // jump when the viewer goes round and the page changes.
            stamp(page, s.art, layout.cells[i].x + feet[i].first - s.foot_x,
                  layout.cells[i].y + feet[i].second - s.foot_y);
        }
        tray.write(numbered(first_bakes + "crowd-", side), png(page));
    }
    for (int i = 0; i < count; i++)
        frames[std::to_string(i)] = {{"rect", rect(layout.cells[i])}, {"pivotPixels", {feet[i].first, feet[i].second}}};
    // Without the dj, who gets frames but no slot. Places in dancers count from the hall's middle,
    // so the server's place is added.
    for (int i = 0; i < crowd_size; i++) {
        const Dancer& d = dancers[i];
        slots.push_back({{"slotIndex", i},
                         {"x", server_x + d.x},
                         {"z", server_z + d.z},
                         {"delaySeconds", d.delay},
                         {"durationSeconds", d.lasts},
                         {"name", robots::names[i]}});
    }
    tray.write_json(first_bakes + "crowd-manifest-v1.json", Json{{"slots", slots}, {"frames", frames}});
}

// Quiet frames fill the upper row and loud ones the lower, in the order of the list: loud frame 3
// is entry 11, at x 768 and y 256. The bool serves as row 0 or 1.
void bake_fields(Tray& tray) {
    Picture page(field_frames * field_side, 2 * field_side);
    Json frames = Json::array();
    for (const bool loud : {false, true})
        for (int i = 0; i < field_frames; i++) {
            const Cell cell{i * field_side, loud * field_side, field_side, field_side};
            stamp(page, paint_field(i, loud), cell.x, cell.y);
            frames.push_back({{"rect", rect(cell)}});
        }
    tray.write(first_bakes + "fields.png", png(page));
    tray.write_json(first_bakes + "fields-v1.json", Json{{"file", first_bakes + "fields.png"}, {"frames", frames}});
}

void bake_chart(Tray& tray) {
    const Stamps stamps = paint_stamps();
    Json glyphs = Json::object(), candles = Json::object();
    for (const auto& [letter, cell] : stamps.glyphs) glyphs[std::string(1, letter)] = rect(cell);
    for (const auto& [piece, cell] : stamps.pieces) {
        // Splits the names that paint_stamps makes: green/wick becomes wick under green. A name
        // without a slash would land under itself, so keep the slash in both places.
        const std::size_t slash = piece.find('/');
        candles[piece.substr(0, slash)][piece.substr(slash + 1)] = rect(cell);
    }
    tray.write(chart + "frame.png", png(paint_chart_ground()));
    tray.write(chart + "stamps.png", png(stamps.page));
    tray.write_json(chart + "manifest-v1.json", Json{{"frame", chart + "frame.png"},
                                                     {"stamps", chart + "stamps.png"},
                                                     {"glyphs", glyphs},
                                                     {"glyphAdvance", glyph_advance},
                                                     {"candles", candles}});
}

// Flat: the hall's floor is level everywhere.
void bake_terrain(Tray& tray) {
    constexpr double step = 4;
    // One more than the number of steps, as heights belong to the corners: 52 / 4 + 1 = 14 columns
    // and 72 / 4 + 1 = 19 rows, 266 zeros. The step has to divide both sides of the hall, or the
    // grid would not end at the walls.
    const int columns = whole(hall_width / step) + 1, rows = whole(hall_depth / step) + 1;
    tray.write_json(folder + "terrain-patch-v1.json",
                    Json{{"minX", server_x - hall_width / 2},
                         {"minZ", server_z - hall_depth / 2},
                         {"step", step},
                         {"columns", columns},
                         {"rows", rows},
                         {"values", std::vector<int>(static_cast<std::size_t>(columns) * rows, 0)}});
}

void bake_building(Tray& tray) {
    struct Side {
        Face face;
        const char* id;
        // normal points out of the wall; right is the way u grows in the picture for someone who
        // faces it from outside. On the front that is toward the west, which puts the door at the
        // west end.
        Vec3 normal, right;
    };
    Json facades = Json::array();
    for (const Side& s :
         {Side{Face::front, "front", {0, 0, -1}, {-1, 0, 0}}, Side{Face::west, "west", {-1, 0, 0}, {0, 0, 1}},
          Side{Face::back, "back", {0, 0, 1}, {1, 0, 0}}, Side{Face::east, "east", {1, 0, 0}, {0, 0, -1}}}) {
        const Board board = paint_outside(s.face);
        // Front and back lie half the depth from the middle, west and east half the width.
        const double away = s.normal.z != 0 ? side_width / 2 : front_width / 2;
        const std::string file = entrances + s.id + ".png";
        tray.write(file, png(board.art));
        // Centres of the facades count from the building's own middle on the ground; building_at
        // is added to none of them and stands once in the manifest.
        facades.push_back({{"id", s.id},
                           {"center", vector(s.normal * away + Vec3{0, roof_height / 2, 0})},
                           {"normal", vector(s.normal)},
                           {"right", vector(s.right)},
                           {"width", board.width},
                           {"file", file}});
    }
    tray.write(entrances + "roof.png", png(paint_roof()));
    // Writes the picture and returns its entry, so building the manifest below also writes these
    // two files. The corner is the one with the least x and z. The forecourt starts at -18, 10.4
    // and the wider night light at -20, 9.75; both end at z 14, where the front stands.
    const auto ground = [&](const char* name, const Board& board) -> Json {
        const std::string file = entrances + name;
        tray.write(file, png(board.art));
        return {{"file", file},
                {"corner", vector(building_at - Vec3{board.width / 2, 0, side_width / 2 + board.height})},
                {"width", board.width},
                {"depth", board.height}};
    };
    tray.write_json(entrances + "manifest-v1.json", Json{{"yawRadians", 0},
                                                         {"center", vector(building_at)},
                                                         {"height", roof_height},
                                                         {"width", front_width},
                                                         {"depth", side_width},
                                                         {"roof", entrances + "roof.png"},
                                                         {"ground", ground("forecourt.png", paint_forecourt())},
                                                         {"nightLight", ground("night-light.png", paint_night_light())},
                                                         {"facades", facades}});

    // Nobody walks where it stands, and nothing grows there.
    const Vec3 corner = building_at - Vec3{front_width / 2, 0, side_width / 2};
    // Reads the whole policy, replaces two entries and keeps the rest. Running the job again sets
    // the same values.
    Json city = tray.json(city_file);
    city["clubFrontage"]["floraClearLocal"] = {corner.x, corner.z, front_width, side_width};
    // Unlike the rectangle above, which is a corner with full sizes in the area's own metres, this
    // is a middle with half sizes, and the area's place on the server is added. Both have to
    // describe the same ground.
    city["clubFrontage"]["hull"] = {{"id", "club-frontage"},
                                    {"x", building_at.x + place::server_x},
                                    {"z", building_at.z + place::server_z},
                                    {"yaw", 0},
                                    {"halfWidth", front_width / 2},
                                    {"halfLength", side_width / 2},
                                    {"bottom", 0},
                                    {"top", roof_height}};
    tray.write_json(city_file, city);
}

}  // namespace
}  // namespace club

// A new bake function does nothing until it is added here.
void add_club_jobs(Bakery& files) {
    files.add({"club/finish", {}, club::bake_finish});
    files.add({"club/props", {}, club::bake_props});
    files.add({"club/crowd", {}, club::bake_crowd});
    files.add({"club/fields", {}, club::bake_fields});
    files.add({"club/chart", {}, club::bake_chart});
    files.add({"club/terrain", {}, club::bake_terrain});
    files.add({"club/building", {}, club::bake_building});
}

void add_club_sheets(Bakery& sheets) { sheets.add({"club/sheet", {}, club::draw_sheet}); }

}  // namespace art
