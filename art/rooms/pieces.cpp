/*
 * Gathers everything that can be put in a room into one list. Plants, hangings, furniture and
 * machines come from their own functions, while the robot workers are made here from a table of
 * names.
 */
#include "art/rooms/pieces.h"

#include "art/robots/robots.h"
#include "art/rooms/things.h"

namespace art::rooms {

Thing outdoor(const char* name) {
    // The body is stored as half widths, so both are doubled to give a full size.
    const place::Thing& thing = place::thing(name);
    return {name, thing.build, {2 * thing.body.half_x, thing.body.height, 2 * thing.body.half_z}};
}

namespace {

// "Lost Key" is put as lost-key.
std::vector<Thing> workers() {
    // The names are static because the entries take pointers to their letters, which must outlive
    // this call.
    static const std::vector<std::string> names = [] {
        std::vector<std::string> out;
        for (const char* const known : robots::names) {
            std::string& name = out.emplace_back(known);
            for (char& letter : name) letter = letter == ' ' ? '-' : static_cast<char>(std::tolower(letter));
        }
        return out;
    }();
    std::vector<Thing> out;
    for (int i = 0; i < robots::crowd; i++)
        out.push_back(
            {names[static_cast<std::size_t>(i)].c_str(), nullptr, {0.7, 1.9, 0.7}, 0, 0, Thing::all, 2, 0.9, i});
    return out;
}

}  // namespace

const std::vector<Thing>& things() {
    // Built on the first call and kept, so references to it stay valid.
    static const std::vector<Thing> all = [] {
        std::vector<Thing> out;
        for (const auto& kind : {plants(), hangings(), furniture(), machines(), workers()})
            out.insert(out.end(), kind.begin(), kind.end());
        return out;
    }();
    return all;
}

}  // namespace art::rooms
