#pragma once
// The pictures of items, by kind, on one page.
#include <map>

#include "engine/files/files.h"
#include "engine/ui/button.h"

namespace game {

class Thumbnails {
public:
    static engine::Result<Thumbnails> load(const engine::Package& package, const std::string& manifest);
    // As large as fits, with whole pixels of a screen that has so many to one of the room's, unless they were small
    // there.
    std::optional<engine::Icon> icon(std::string_view kind, engine::Vec2 room, double screen = 1) const;
    // In the middle of the area. False: there is no picture of that kind.
    bool draw(engine::Painter painter, std::string_view kind, const engine::Rect& area, double screen = 1) const;

private:
    engine::TextureRef page_;
    std::map<std::string, engine::Rect, std::less<>> places_;
};

}  // namespace game
