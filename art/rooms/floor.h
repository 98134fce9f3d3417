#pragma once
// One floor of the tower as the game reads it: what stands where, and every picture of it on one page.
#include <map>

#include "art/rooms/prototype.h"

namespace art::rooms {

class Floor {
public:
    Floor(std::string id, double height, const Plan& plan, const View& view);

    const std::map<std::string, Prototype>& prototypes() const { return prototypes_; }
    // Writes the page, and adds what the floor's document says of its pieces.
    void write(Tray& tray, const std::string& page_file, engine::Json& document) const;

private:
    enum class Hours { all, day, night };
    struct Placement {
        std::string id, prototype;
        Vec3 at;
        int turn;
        Hours hours;
        bool far;  // seen from afar alone: what stands there stays upright
    };
    void place(Prototype piece, Vec3 at, int turn, Hours hours = Hours::all, bool far = false);
    void furnish(const Plan::Put& put, const View& view);

    double height_;
    std::map<std::string, Prototype> prototypes_;
    std::vector<Placement> placements_;
    std::map<std::string, int> count_;
};

Picture paint_lift_view(std::string_view floor);  // by its id; clear for one that has none

}  // namespace art::rooms
