/*
 * Turns the lines that describe a floor into a Plan. Each line goes to a Reader, which acts on its
 * first word, appends to the lists of the plan it refers to, and answers with what is wrong or
 * with nothing. Complaints reach the tray together with the floor and the line. Furniture is held
 * against the walls after the last line has been read, so a wall may be listed later than what
 * stands before it.
 */
#include "art/rooms/plan.h"

#include <sstream>

namespace art::rooms {
namespace {

constexpr double clear_of_walls = 0.89;  // nearer than that a wall may be drawn over the middle of a thing

class Reader {
public:
    explicit Reader(Plan& plan) : plan_(plan) {}

    // An empty answer is a line that could be read.
    std::string line(const std::string& words) {
        std::istringstream in(words);
        std::string verb;
        in >> verb;
        if (verb == "above") return in >> plan_.above, "";
        if (verb == "beyond") {
            for (std::string colour; in >> colour;) plan_.beyond.push_back(colour);
            return plan_.beyond.empty() ? "which colour?" : "";
        }
        if (verb == "floor" || verb == "tile") return pave(in, verb == "floor");
        if (verb == "wall" || verb == "far") return wall(in, verb == "wall");
        if (verb == "put" || verb == "row") return put(in, verb == "row");
        return "no such word: " + verb;
    }

private:
    std::string pave(std::istream& in, bool floor) {
        std::string name;
        Area area;
        if (!(in >> name >> area.x >> area.z >> area.width >> area.depth)) return "a tile needs x z width depth";
        const Tile* const tile = find(tiles(), name);
        if (!tile) return "no such tile: " + name;
        if (floor) plan_.floors.push_back(area);
        plan_.paving.push_back({tile, area});
        return {};
    }

    std::string wall(std::istream& in, bool solid) {
        Vec3 left;
        int turn = 0;
        if (!(in >> left.x >> left.z >> turn)) return "a wall needs x z turn";
        // Whole turns drop out, negative ones too: 5 becomes 1 and -1 becomes 3, so it can index
        // ways.
        turn &= 3;
        Plan::Wall piece{left, turn, {}, solid};
        // The next piece begins where this one ends: after two panels from x 0 at turn 0 it starts
        // at x 6. The length must be taken before the panels are cleared. A "|" with no panel
        // before it adds nothing.
        const auto end = [&] {
            if (piece.panels.empty()) return;
            plan_.walls.push_back(piece);
            piece.left = piece.left + ways[turn] * piece.length();
            piece.panels.clear();
        };
        for (std::string name; in >> name;) {
            const Panel* const panel = find(panels(), name);
            if (name == "|")
                end();
            else if (panel || name == "-")
                piece.panels.push_back(panel);
            else
                return "no such panel: " + name;
        }
        end();
        return {};
    }

    std::string put(std::istream& in, bool row) {
        std::string name;
        int count = 1, turn = 0;
        Vec3 step, at;
        in >> name;
        if (row) in >> count >> step.x >> step.z;
        if (!(in >> at.x >> at.z)) return "a place needs x z";
        in >> turn >> at.y;
        const Tile* const tile = find(tiles(), name);
        const Block* const block = find(blocks(), name);
        const Thing* const thing = find(things(), name);
        if (!tile && !block && !thing) return "no such thing: " + name;
        // A row of 3 from x 1 with a step of 2 lands at x 1, 3 and 5.
        for (int i = 0; i < count; i++, at = at + step)
            if (tile)
                plan_.paving.push_back({tile, {at.x, at.z, tile->width, tile->depth}});
            else
                plan_.furniture.push_back({name, block, thing, at, turn & 3});
        return {};
    }

    Plan& plan_;
};

// How far a body stands before the inner face of a wall; far away when it isn't before it.
double before(const Plan::Wall& wall, const Plan::Put& put) {
    // Inward is one quarter back from along: a wall at turn 0 runs along +x and faces +z, so a
    // thing at z 0.5 before a wall at z 0 gives 0.5.
    const Vec3 along = ways[wall.turn], inward = ways[(wall.turn + 3) % 4], from_left = put.at - wall.left;
    const double across = dot(from_left, along), distance = dot(from_left, inward);
    return across < 0 || across > wall.length() || distance < 0 ? 1e9 : distance;
}

}  // namespace

Vec3 Plan::Put::size() const {
    Vec3 out = block ? block->size : thing->size;
    if (turn % 2) std::swap(out.x, out.z);
    return out;
}

Plan Plan::read(Tray& tray, const std::string& floor, const engine::Json& lines) {
    Plan plan;
    Reader reader(plan);
    for (const engine::Json& line : lines)
        if (const std::string wrong = reader.line(line); !wrong.empty())
            tray.fail("floor " + floor + ", \"" + line.get<std::string>() + "\": " + wrong);
    // Distance counts from the middle of a thing. What has no width may touch a wall, and far
    // walls don't count.
    for (const Put& put : plan.furniture)
        for (const Wall& wall : plan.walls)
            if (put.size().x > 0 && wall.solid && before(wall, put) < clear_of_walls)
                tray.fail("floor " + floor + ": " + put.name + " stands too near to a wall");
    return plan;
}

}  // namespace art::rooms
