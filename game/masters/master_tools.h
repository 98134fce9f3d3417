#pragma once
// All that only game masters can do. The world's scene has this one member for it; each tool is a member here and a
// line in each phase that it takes part in, as features are in the scene (docs/features.md).
#include "game/items/equipment_lab.h"
#include "game/masters/animation_browser.h"
#include "game/masters/item_lookup.h"
#include "game/masters/landscape_studio.h"
#include "game/masters/map_console.h"
#include "game/masters/playlist_editor.h"
#include "game/ui/foreground.h"
#include "game/ui/menu_entries.h"

namespace game {

class MasterTools {
public:
    struct Parts {
        MapReader::Policy maps;
        AnimationBrowser::Policy animations;

        static engine::Result<Parts> load(const engine::Package& package);
    };

    // `wear` shows the own character in other gear, or tells why not.
    MasterTools(const Foreground& front, WorldConnection& connection, LandscapeStudio::World world,
                const Thumbnails& thumbnails, EquipmentLab::Wear wear, Parts parts);

    const MasterGate& gate() const { return gate_; }
    bool dresses() const { return tools_ && tools_->lab.is_open(); }  // the own character: not in what it owns
    void fill(MenuEntries& entries);
    void lay_out(const HudSpace& space);
    void update(const Moment& now);
    void draw(engine::Painter painter, const Moment& now);
    void pose(Avatar& own) const;  // as it is looked at; else it stays as it was
    // Something of theirs has the player's attention.
    bool occupied() const { return editing() || (tools_ && tools_->animations.player().active()); }

    // While one paints the land the camera is the studio's, and so is what no control took.
    bool editing() const { return studio_.editing(); }
    bool input(const engine::InputEvent& event, const ScreenMapping& screen) { return studio_.input(event, screen); }
    const Sheet* panel() const;  // beside which one looks at the land or the own character; null: none is open

private:
    struct Tools {
        PlaylistEditor playlists;
        MapConsole maps;
        AnimationBrowser animations;
        ItemLookup items;
        EquipmentLab lab;
        engine::Connection closed;
    };
    Tools& tools();

    MasterGate gate_;
    Landscape& landscape_;
    const OwnCharacter& own_;
    Facing facing_ = Facing::front;  // of the own character, as the screen shows it
    LandscapeStudio studio_;
    std::function<std::unique_ptr<Tools>()> make_tools_;
    std::unique_ptr<Tools> tools_;  // made when one is first opened: most players never see them
};

}  // namespace game
