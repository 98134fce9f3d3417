#pragma once
// Paints the land around the start: ground, things and the places where the view turns. All of it stays on this device,
// where the world shows it at once; drafts can be kept, and the map taken along as text.
#include "engine/ui/list.h"
#include "game/live/live_controller.h"
#include "game/masters/asset_palette.h"
#include "game/masters/brush_hand.h"
#include "game/masters/editing_grid.h"
#include "game/masters/gate.h"
#include "game/masters/map_presets.h"
#include "game/masters/map_text_dialog.h"
#include "game/places/places.h"
#include "game/ui/glass_button.h"
#include "game/ui/hud_layer.h"
#include "game/ui/state_line.h"
#include "game/view/moment.h"

namespace game {

class LandscapeStudio {
public:
    // What follows it: the land that is seen, the view that moves over it, and who walks there among what is solid.
    struct World {
        Landscape& landscape;
        Navigation& view;
        LiveController& live;
        Places& places;
        std::function<void()> toggled;  // the studio is open now, or closed
    };
    LandscapeStudio(engine::Services& services, const Interface& interface, const MasterGate& gate, World world);

    bool editing() const { return sheet_ && sheet_->visible(); }
    void toggle();
    void finish_stroke();

    void lay_out(const HudSpace& space);
    void update(const Moment& now);
    void draw(const engine::Painter& painter, const Moment& now) const;
    bool input(const engine::InputEvent& event, const ScreenMapping& screen);  // what no control took
    const Sheet& panel() const { return *sheet_; }                             // once it was open

private:
    void build();  // when it is first wanted: most players never see it
    void add_tools();
    void add_options();
    void add_actions();
    void fit();
    void select_tool(std::string_view name);
    void update_hint(std::string message = {}, StateLine::State state = StateLine::State::good);
    void show_map();      // after each change
    void step_is_done();  // what is solid follows then

    void action(const char* name, engine::Result<void> (MapDraft::*change)());
    void apply_preset(std::size_t index);
    void turn_view();

    bool point(engine::Phase phase, int finger, engine::Vec2 position, const ScreenMapping& screen);
    void pan(engine::Vec2 by, const ScreenMapping& screen);

    engine::Services& services_;
    const Interface& interface_;
    const MasterGate& gate_;
    const World world_;
    MapDraft draft_;
    BrushHand hand_;
    EditingGrid grid_;
    std::vector<MapPreset> presets_;

    HudLayer layer_;
    GlassButton& edit_button_;
    engine::Owned<Sheet> sheet_;
    std::optional<MapTextDialog> json_dialog_;
    engine::Grid* tool_grid_ = nullptr;
    std::vector<std::pair<std::string, engine::Button*>> tools_;
    std::vector<engine::Button*> options_;
    engine::Picture* held_ = nullptr;  // by the brush
    AssetPalette* palette_ = nullptr;
    engine::DropDown* preset_list_ = nullptr;
    engine::Button *undo_ = nullptr, *redo_ = nullptr, *save_ = nullptr, *load_ = nullptr;
    engine::Column* words_ = nullptr;
    engine::Label* hint_ = nullptr;
    StateLine* state_ = nullptr;

    bool pan_ = false;
    std::optional<int> panning_;  // the finger that moves the land
    engine::Vec2 last_pointer_;
    Place place_;  // outdoors, once one has been there
};

}  // namespace game
