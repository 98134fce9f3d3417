#pragma once
// All that only game masters can do. The world's scene has this one member for it; each tool is a member here and a
// line in each phase that it takes part in, as features are in the scene (docs/features.md).
#include "game/items/equipment_lab.h"
#include "game/live/own_character.h"
#include "game/masters/animation_browser.h"
#include "game/masters/item_lookup.h"
#include "game/masters/map_console.h"
#include "game/masters/playlist_editor.h"
#include "game/render/landscape.h"
#include "game/ui/hud_space.h"
#include "game/ui/menu_entries.h"
#include "game/view/moment.h"

namespace game {

class MasterTools {
public:
    struct Parts {
        MapReader::Policy maps;
        AnimationBrowser::Policy animations;

        static engine::Result<Parts> load(const engine::Package& package);
    };

    // `wear` shows the own character in other gear, or tells why not.
    MasterTools(engine::Services& services, const Interface& interface, WorldConnection& connection,
                Landscape& landscape, const OwnCharacter& own, const Thumbnails& thumbnails,
                const LoadoutResolver& resolver, EquipmentLab::Wear wear, Parts parts);

    const MasterGate& gate() const { return gate_; }
    bool dresses() const { return lab_.is_open(); }  // the own character: it doesn't wear what it owns
    void fill(MenuEntries& entries);
    void lay_out(const HudSpace& space);
    void update(const Moment& now);
    void draw(engine::Painter painter, const Moment& now);
    void pose(Avatar& own) const;                                    // as it is looked at; else it stays as it was
    bool occupied() const { return animations_.player().active(); }  // something of theirs has the player's attention

private:
    MasterGate gate_;
    Landscape& landscape_;
    const OwnCharacter& own_;
    Facing facing_ = Facing::front;  // of the own character, as the screen shows it
    PlaylistEditor playlists_;
    MapConsole maps_;
    AnimationBrowser animations_;
    ItemLookup items_;
    EquipmentLab lab_;
    engine::Connection closed_;
};

}  // namespace game
