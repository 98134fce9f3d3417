#pragma once
// Which place of the world the own character is in. Its row decides.
#include "game/net/tables.h"
#include "game/view/place.h"

namespace game {

class Whereabouts {
public:
    explicit Whereabouts(std::vector<Place> places) : places_(std::move(places)) {}
    static std::vector<Place> read(engine::Documents& documents);  // the first is outdoors

    bool read(const Tables& tables, std::string_view self);  // true: it went elsewhere
    const Place& place() const { return places_[current_]; }

private:
    std::vector<Place> places_;
    std::size_t current_ = 0;
};

}  // namespace game
