#pragma once
// Everything outdoors that the world room draws around its figures: sky, lit ground with shadows, trees and things in
// depth order, grass, petals and the tower. Each frame, once the navigation has its focus:
//     landscape.draw(painter, screen, character, seconds);
//     for (figure) {
//         figure.avatar.draw(painter.at(navigation.depth_order(p)), screen.screen_pixel(p), screen.sprite_scale(p),
//                            landscape.lighting().figure_light(p));
//         landscape.shadows().cast(figure.id, *figure.avatar.picture(), p);
//     }
#include <memory>

#include "engine/base/task.h"
#include "engine/canvas/painter.h"
#include "game/render/lighting.h"
#include "game/render/map_document.h"
#include "game/render/props.h"
#include "game/render/shadows.h"
#include "game/view/screen_mapping.h"

namespace game {

class Landscape {
public:
    // In slices between frames; an error names the file. The package has to outlive the land, the place the reading.
    static engine::Task<engine::Result<std::unique_ptr<Landscape>>> load(const engine::Package& package,
                                                                         engine::Scheduler& scheduler,
                                                                         const Place& outdoors);
    ~Landscape();

    const MapDocument& map() const;
    const Scenery& scenery() const;
    const MapCatalog& catalog() const;
    const std::vector<Prop>& props() const;  // near the focus
    Lighting& lighting();
    Shadows& shadows();
    bool grass_at(engine::Vec2 ground) const;  // or something harder; metres on the map
    bool way_at(engine::Vec2 ground) const;    // that feet have worn
    const std::string& view_sha256() const;    // of the view that its art is baked for; figures must have the same

    void set_map(const MapDocument& map);     // shows at once; only what differs is made anew
    void set_indoor(bool indoor);             // nothing of it is drawn inside a building
    void exchange_lighting(Lighting& other);  // another place has its own
    void set_grass(bool grows);
    void set_plain_sky(bool plain);  // only its colours
    void set_bare(bool bare);        // for a while neither grass nor petals hide the ground

    // `character`: where the own one stands; what would hide it turns transparent.
    void draw(engine::Painter painter, const ScreenMapping& screen, engine::Vec2 character, double seconds);
    // The order for a picture there so that no thing hides it, once the land is drawn.
    int before_things(const engine::Rect& picture, int order) const;
    // Over the closed one in the front of a house, above that place: both leaves slide aside. `size`: of the doorway,
    // metres; `opened`: 0 to 1.
    void draw_open_door(const engine::Painter& painter, const ScreenMapping& screen, engine::Vec2 middle,
                        engine::Vec2 size, double opened);
    // Only the sky, for a place that is open above.
    void draw_sky(engine::Painter painter, const ScreenMapping& screen, bool night, double seconds);
    // A thing of its art that lies flat there for a while only; or only what of it covers the feet in it.
    void draw_flat(const engine::Painter& painter, const ScreenMapping& screen, std::string_view asset,
                   engine::Vec2 ground, float opacity, bool over_feet = false) const;

private:
    struct Parts;
    explicit Landscape(std::unique_ptr<Parts> parts);
    std::unique_ptr<Parts> parts_;
};

}  // namespace game
