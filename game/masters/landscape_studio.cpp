/*
 * Lets a game master change the landscape in a draft, with a panel of tools and strokes drawn on
 * the land. The panel is built at the first toggle(); its tools and palette set hand_.brush or
 * pan_, which decide what a pointer does. input() passes touches and the mouse to point(), which
 * paints through hand_ into draft_ or moves the view. During a stroke only show_map() runs; when
 * it ends, step_is_done() also renews the solid things. Tools, options and actions first call
 * finish_stroke(), so none of them changes the brush or the draft in the middle of a stroke.
 */
#include "game/masters/landscape_studio.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/canvas/shipped_pictures.h"
#include "engine/ui/ui.h"
#include "game/ui/button_margins.h"
#include "game/view/draw_order.h"

namespace game {

using engine::Button;
using engine::Phase;
using engine::Vec2;
using Layer = Brush::Layer;

namespace {

constexpr char things_file[] = "ports/pixel-landscape-v1/palette-v1.png";
constexpr char draft_only[] = "Draft only · Save retains this device’s version.";
constexpr double button_gap = 8, below_news = 26;  // logical pixels between this one's and the menu's

// The names are more than labels: select_tool() and update_hint() compare them, so a new name has
// to be changed there too.
constexpr struct {
    const char *name, *icon;
} tool_kinds[] = {
    {"Ground", "ground"}, {"Scenery", "scenery"}, {"Erase", "erase"}, {"Pan", "pan"}, {"Corner", "corner"}};

// Null if the picture can't be read; the palette is then made with a null texture.
engine::TextureRef read_things(const engine::Package& package) {
    const auto read = engine::read_texture(package, things_file);
    return read ? *read : nullptr;
}

// If the presets can't be read the list is empty, and the panel offers only its heading.
std::vector<MapPreset> read_presets(const engine::Package& package, const MapCatalog& catalog) {
    auto presets = load_map_presets(package, catalog);
    return presets ? *std::move(presets) : std::vector<MapPreset>();
}

}  // namespace

// The draft is made from world_, since the parameter has been moved from by then. It gets the gate
// as a function, so it can ask for the state of the moment.
LandscapeStudio::LandscapeStudio(engine::Services& services, const Interface& interface, const MasterGate& gate,
                                 World world)
    : services_(services),
      interface_(interface),
      gate_(gate),
      world_(std::move(world)),
      draft_(
          world_.landscape.catalog(), world_.landscape.map(), [&gate] { return gate.open(); }, services.user_files,
          services.clock),
      hand_(draft_),
      grid_(interface.master_theme.palette()),
      layer_(services.ui, HudLayer::WhileEditing::shown),
      edit_button_(layer_.canvas().add<GlassButton>(interface.master_theme, "Landscape", [this] { toggle(); })) {
    edit_button_.set_icon(interface.icons.texture("ground"));
    grid_.show(draft_.document(), nullptr);
}

// ---- The panel

void LandscapeStudio::build() {
    // The order below counts: add_options() lists presets_, select_tool() needs the palette and
    // the words, and show_map() needs the Undo and Redo buttons.
    presets_ = read_presets(services_.package, draft_.catalog());
    sheet_ = services_.ui.add<Sheet>(interface_, SheetForm{.title = "LANDSCAPE",
                                                           .below = "GM  /  LANDSCAPE STUDIO",
                                                           .width = 300,
                                                           .phone_width = 380,
                                                           .closer = "",
                                                           .modal = false,
                                                           .master = true,
                                                           .share = 0.58,
                                                           .corner = {0, 0},
                                                           .apart = {22, 103}});
    // Closing goes through toggle() and not just hide(), so that an open stroke is finished and
    // the button on the screen is switched off.
    sheet_->on_close_request = [this] { toggle(); };
    json_dialog_.emplace(services_, interface_, draft_, [this] {
        step_is_done();
        update_hint("Map imported · Save keeps a version.");
    });
    add_tools();
    palette_ = &sheet_->body().add<AssetPalette>(interface_, world_.landscape, read_things(services_.package));
    palette_->on_pick = [this](const std::string& asset) {
        finish_stroke();
        // The layer follows the palette, and picking a thing also leaves Erase and Pan: whoever
        // picks wants to paint.
        hand_.brush.layer = palette_->layer();
        hand_.brush.asset = asset;
        hand_.brush.erases = pan_ = false;
        update_hint();
    };
    add_options();
    add_actions();
    sheet_->on_fit = [this] { fit(); };
    select_tool("Ground");
    show_map();
}

void LandscapeStudio::add_tools() {
    tool_grid_ = &sheet_->aside().add<engine::Grid>(3, Vec2{4, 4});
    for (const auto& [name, icon] : tool_kinds) {
        auto& button = tool_grid_->add<Button>(name, [this, tool = name] { select_tool(tool); });
        set_picture(button, icon);
        button.set_icon_above(true);
        button.set_focusable(false);
        button.restyle().font = interface_.theme.fonts().small;
        button.expand({1, 0});
        tools_.emplace_back(name, &button);
    }
    // The sixth cell beside five tools, so the grid is full with 3, 6 or 2 columns, the numbers
    // fit() chooses from.
    held_ = &tool_grid_->add<engine::Picture>();
    words_ = &sheet_->body().add<engine::Column>(4);
    hint_ = &words_->add<engine::Label>();
    hint_->set_wrap(true);
    state_ = &words_->add<StateLine>(interface_, false);
}

void LandscapeStudio::add_options() {
    auto& row = sheet_->body().add<engine::FoldingGrid>(3, Vec2{4, 4});
    // The id goes to the brush, not the width: "5 × 5" is size 3, as the width is twice the size
    // less one.
    auto& sizes = row.add<engine::DropDown>(
        std::vector<engine::ListItem>{{"1 tile", 1}, {"3 × 3", 2}, {"5 × 5", 3}}, 0,
        [this](const engine::ListItem& size) { finish_stroke(), hand_.brush.size = size.id; });
    sizes.set_accessible_name("Brush");
    const auto add_turn = [&](const char* text, const char* name, std::function<void()> press) {
        auto& button = row.add<Button>(text, std::move(press));
        set_picture(button, "rotate");
        button.set_accessible_name(name);
        button.restyle().font = interface_.theme.fonts().small;
        button.expand({1, 0});
        options_.push_back(&button);
    };
    add_turn("View", "View ↻", [this] { turn_view(); });
    add_turn("Rotate", "Rotate ↻", [this] {
        finish_stroke();
        // Turns run from 0 to 3, and after 3 comes 0 again.
        hand_.brush.turn = (hand_.brush.turn + 1) % 4;
        update_hint();
    });

    // The heading has id 0. Each preset gets the length of the list so far, so the first has id 1
    // and stands at index 0 of presets_.
    std::vector<engine::ListItem> presets{{"Presets…"}};
    for (const MapPreset& preset : presets_) {
        const engine::TextureRef picture = picture_of(preset.map, draft_.catalog());
        const engine::Rect all{0, 0, double(picture->width()), double(picture->height())};
        presets.push_back(
            {preset.name, static_cast<int>(presets.size()), true, engine::Icon{picture, all, all.size() * 2}});
    }
    preset_list_ = &sheet_->body().add<engine::DropDown>(std::move(presets), 0, [this](const engine::ListItem& preset) {
        // Back to the heading, since a pick applies a map once and isn't a lasting choice. The
        // heading itself does nothing.
        preset_list_->select(0);
        if (preset.id > 0) apply_preset(static_cast<std::size_t>(preset.id - 1));
    });
    preset_list_->set_accessible_name("Presets");
    auto& text = sheet_->body().add<Button>("Map JSON / import / export", [this] {
        finish_stroke();
        json_dialog_->open();
    });
    for (Button* quiet : std::initializer_list<Button*>{&sizes, preset_list_, &text}) {
        quiet->restyle().font = interface_.theme.fonts().text;
        options_.push_back(quiet);
    }
}

void LandscapeStudio::add_actions() {
    // Ties a button to a method of the draft. The name goes along for the message, because Undo
    // and Redo lose their text below.
    const auto add = [this](const char* name, engine::Result<void> (MapDraft::*change)()) {
        Button& button = sheet_->add_button(name, [this, name, change] { action(name, change); });
        return &button;
    };
    undo_ = add("Undo", &MapDraft::undo), redo_ = add("Redo", &MapDraft::redo);
    for (Button* sign : {undo_, redo_}) {
        // A copy, taken before the text is removed; it lives on as accessible name and tooltip.
        const std::string name(sign->text());
        set_picture(*sign, sign == undo_ ? "undo" : "redo");
        sign->set_accessible_name(name);
        sign->set_tooltip(name);
        sign->set_text({});
    }
    save_ = add("Save", &MapDraft::save);
    set_leading(*save_);
    load_ = add("Load", &MapDraft::load_latest);
}

// On a desktop all stands in one column. Phones have the words beside the tools, where they never scroll away, and one
// row of things that a finger pushes sideways.
void LandscapeStudio::fit() {
    const bool desktop = sheet_->shape() == Sheet::Shape::desktop, upright = sheet_->shape() == Sheet::Shape::upright;
    // With five tools and the held picture this makes two rows on a desktop, one on an upright
    // phone and three on one held sideways.
    tool_grid_->set_columns(desktop ? 3 : upright ? 6 : 2);
    palette_->lay_out(!desktop);
    sheet_->body().set_gap(desktop ? 6 : interface_.theme.points(6));
    const auto shape = [&](Button& button, double height) {
        const double left = dynamic_cast<engine::DropDown*>(&button) ? 8 : 3;  // their words begin there
        set_margins(button, {left, 4, 3, 4});
        button.restyle().gap = 2;
        // On a mobile device the height that a finger needs replaces the one given here.
        button.restyle().least_height = interface_.theme.mobile() ? interface_.theme.target_height() : height;
    };
    for (const auto& [name, button] : tools_) shape(*button, 54);
    for (Button* button : options_) {
        shape(*button, 40);
        button->set_minimum_size({interface_.theme.mobile() ? interface_.theme.points(64) : 0, 0});
    }
    if (desktop)
        for (Button* button : {undo_, redo_, save_, load_}) set_margins(*button, {6, 4, 6, 4});
    engine::Control& place = desktop ? sheet_->body() : sheet_->aside();
    // The words are moved only when they aren't yet the last child of their place, so fitting
    // again without a change of shape leaves them alone.
    if (!words_->within(place) || place.children().back().get() != words_) place.insert(words_->take());
}

// Takes one of the names in tool_kinds and sets brush and pan_ to match.
void LandscapeStudio::select_tool(std::string_view name) {
    finish_stroke();
    Brush& brush = hand_.brush;
    // Erase keeps the layer of the brush: after Scenery it erases decoration, after Ground it
    // erases ground.
    brush.erases = name == "Erase";
    pan_ = name == "Pan";
    if (name == "Corner") {
        brush.layer = Layer::corner;
        // A corner starts out for the view one quarter further on: from quarter 1 it is 2, from
        // quarter 3 it is 0.
        brush.turn = (world_.view.quarter + 1) % 4;
    } else if (!brush.erases && !pan_) {
        brush.layer = name == "Ground" ? Layer::ground : Layer::decoration;
        const MapCatalog& catalog = draft_.catalog();
        // Starts with the first thing of the layer, so the catalog must have at least one of each.
        brush.asset = (name == "Ground" ? catalog.ground : catalog.decoration).front();
        palette_->show(brush.layer);
    }
    update_hint();
}

void LandscapeStudio::update_hint(std::string message, StateLine::State state) {
    // Both are indexed by the number of the layer, so they must keep the order of Brush::Layer.
    constexpr const char *layers[] = {"ground", "decoration", "corner"},
                         *layer_tools[] = {"Ground", "Scenery", "Corner"};
    const Brush& brush = hand_.brush;
    const auto layer = static_cast<std::size_t>(brush.layer);
    const bool corner = brush.layer == Layer::corner;
    // Pan goes before Erase and Erase before the layer, here and in the choices below, so that the
    // lit button, the held picture and the hint agree.
    const std::string_view tool = pan_ ? "Pan" : brush.erases ? "Erase" : layer_tools[layer];
    for (const auto& [name, button] : tools_) button->set_on(name == tool);
    // Pan, Erase and Corner use no thing from the palette, so none is marked.
    palette_->choose(pan_ || brush.erases || corner ? "" : brush.asset);
    held_->set_icon(pan_           ? interface_.icon("pan")
                    : brush.erases ? interface_.icon("erase")
                    : corner       ? interface_.icon("corner")
                                   : palette_->picture(brush.asset));

    // A message takes the place of the hint until the next call without one.
    if (!message.empty()) {
        hint_->set_text({});
        return state_->say(state, std::move(message));
    }
    // A turn is a quarter of a circle: turn 3 reads as 270°.
    hint_->set_text(pan_           ? "Drag to pan the map."
                    : brush.erases ? fmt::format("Erase {}", layers[layer])
                    : corner       ? fmt::format("Corner → view {}°", brush.turn * 90)
                                   : fmt::format("{} · rotation {}°", palette_->label(brush.asset), brush.turn * 90));
    state_->say(draft_.saved() ? StateLine::State::good : StateLine::State::unsaved, draft_only);
}

// ---- What one does there

void LandscapeStudio::toggle() {
    // A closed gate forbids opening, but not closing: update() relies on that when the role is
    // lost while editing.
    if (!gate_.open() && !editing()) return;
    if (!sheet_) build();
    finish_stroke();
    if (editing()) {
        json_dialog_->close();
        sheet_->hide();
    } else {
        sheet_->open();
    }
    edit_button_.set_on(editing());
    // Removes the brush's mark from the land until a pointer moves there again.
    grid_.set_brush({});
    update_hint();
    world_.toggled();
}

void LandscapeStudio::finish_stroke() {
    panning_.reset();
    // Without a finished stroke the map hasn't changed, and nothing needs to be renewed.
    if (!hand_.finish_stroke()) return;
    step_is_done();
    update_hint();
}

void LandscapeStudio::step_is_done() {
    show_map();
    // The list is made anew from the whole draft and replaces the former one, so things that were
    // erased or undone stop being solid.
    std::vector<Hull> solids;
    for (const Decoration& thing : draft_.document().decorations) {
        const auto body = draft_.catalog().bodies.find(thing.asset);
        // A thing without a body in the catalog isn't solid.
        if (body == draft_.catalog().bodies.end()) continue;
        const engine::Vec3 middle = place_.global(thing.ground()), &half = body->second;
        // Equal halves count as round, with the half as the radius of the corner. An odd turn
        // swaps the sides: halves of 1 by 0.25 become 0.25 by 1 at turn 1 or 3 and stay as they
        // are at 0 or 2.
        const bool round = half.x == half.z, across = thing.turn % 2;
        solids.push_back({.id = thing.key(),
                          .x = middle.x,
                          .z = middle.z,
                          .half_width = across ? half.z : half.x,
                          .half_length = across ? half.x : half.z,
                          .corner = round ? half.x : 0,
                          .top = half.y,
                          .support = true});
    }
    world_.places.set_map_things(std::move(solids));
}

void LandscapeStudio::show_map() {
    world_.landscape.set_map(draft_.document());
    // The draft from before the last step goes along with the present one; it is null when there
    // is nothing to undo, which also disables the button.
    grid_.show(draft_.document(), draft_.before_last_step());
    undo_->set_enabled(draft_.before_last_step() != nullptr);
    redo_->set_enabled(draft_.can_redo());
}

void LandscapeStudio::action(const char* name, engine::Result<void> (MapDraft::*change)()) {
    // A stroke still in progress is closed first, so the change applies to the map as it is on
    // display.
    finish_stroke();
    const auto done = (draft_.*change)();
    // Runs after a failure too, so that the screen shows whatever the draft holds now. The result
    // is kept aside for the message.
    step_is_done();
    if (done)
        update_hint(fmt::format("{} complete", name));
    else
        update_hint(done.error(), StateLine::State::failed);
}

// The index must lie within presets_. If the draft refuses the map, view and figure stay where
// they are.
void LandscapeStudio::apply_preset(std::size_t index) {
    finish_stroke();
    const MapPreset& preset = presets_[index];
    if (!draft_.replace(preset.map)) return;
    step_is_done();
    if (preset.start) {
        world_.view.reset();
        world_.view.focus = *preset.start;
        // A preset with a start also moves the game master's own figure there; the start is a
        // point on the map, so it is turned into one of the world. The figure keeps its rotation.
        world_.live.own().stand(place_.global(*preset.start), world_.live.own().rotation());
    }
    update_hint("Preset applied · Undo restores your map.");
}

void LandscapeStudio::turn_view() {
    finish_stroke();
    // Quarters run from 0 to 3 and begin again. The brush keeps its own turn.
    world_.view.quarter = (world_.view.quarter + 1) % 4;
}

// ---- On the land

bool LandscapeStudio::input(const engine::InputEvent& event, const ScreenMapping& screen) {
    // The result tells whether the event was used here.
    if (!editing() || !gate_.open()) return false;
    if (const auto* touch = std::get_if<engine::TouchEvent>(&event))
        return point(touch->phase, touch->index, touch->position, screen);
    const auto* mouse = std::get_if<engine::PointerEvent>(&event);
    // Mouse events that stem from a touch are left out, or one finger would count twice.
    return mouse && !mouse->from_touch && mouse->button <= 1 &&
           point(mouse->phase, BrushHand::mouse, mouse->position, screen);
}

bool LandscapeStudio::point(Phase phase, int finger, Vec2 position, const ScreenMapping& screen) {
    const Vec2 ground = screen.ground_at(position);
    // A finger holds if it began the present stroke or pan.
    const bool on_land = position.y > screen.horizon_y(), holds = hand_.holds(finger) || panning_ == finger;
    // While one finger is at work, another doesn't move the mark of the brush. Rounding down also
    // works left of the origin: -0.2 belongs to tile -1, where a bare cast would give 0.
    if (holds || !hand_.busy())
        grid_.set_brush(on_land && !pan_ ? hand_.brush.area(static_cast<int>(std::floor(ground.x)),
                                                            static_cast<int>(std::floor(ground.y)))
                                         : engine::Rect());
    // Leaving the land ends a stroke just as lifting the finger does. A pointer that held nothing
    // gets false, so the event is free for others.
    if (!on_land || (holds && phase != Phase::press && phase != Phase::move)) {
        if (holds) finish_stroke();
        return holds;
    }
    if (phase == Phase::press) {
        // The second finger does nothing, but its press is used up.
        if (panning_) return true;  // by another finger
        if (pan_)
            panning_ = finger, last_pointer_ = position;
        else if (hand_.press(finger, ground))
            show_map();
        // Used up even where the hand refuses the press; the map is then not drawn anew.
        return true;
    }
    // A mouse that moves without a press has only shifted the mark of the brush.
    if (!holds) return false;
    if (panning_) {
        // Yields the way since the last event and keeps the new position for the next one.
        pan(position - std::exchange(last_pointer_, position), screen);
    } else {
        hand_.move(ground);
        show_map();
    }
    return true;
}

void LandscapeStudio::pan(Vec2 by, const ScreenMapping& screen) {
    const double pixels = screen.canvas_scale() * screen.zoom() * ScreenMapping::art_pixel *
                          screen.navigation().camera().bake.pixels_per_meter;  // to a metre
    // The focus goes against the pointer, so the land follows it. At 50 pixels to a metre, 100 to
    // the right move the focus 2 metres; 100 downwards move it 4, because height on the screen
    // counts double for depth.
    const Vec2 focus = world_.view.focus - world_.view.world_axis({by.x, by.y * 2}) / pixels;
    // The focus can't leave the map, however far one drags.
    world_.view.focus = {std::clamp(focus.x, 0.0, double(MapDocument::width)),
                         std::clamp(focus.y, 0.0, double(MapDocument::depth))};
}

// ---- On the screen

void LandscapeStudio::lay_out(const HudSpace& space) {
    layer_.lay_out(space);
    const engine::Rect menu = space.menu_button();
    const bool below = space.friends_in_way();  // news lies beside it
    const Vec2 corner = below ? Vec2{menu.right(), menu.bottom() + below_news} : Vec2{menu.x - button_gap, menu.y};
    // Measured from the right edge of the screen: with a width of 1000, a menu at 900 and the gap
    // of 8, the offset is 892 - 1000 = -108.
    edit_button_.attach({1, 0}, {corner.x - space.size.x, corner.y}, menu.size());  // wide letters grow left
    edit_button_.restyle().font_size = space.letters;
}

void LandscapeStudio::update(const Moment& now) {
    const bool possible = gate_.open() && now.place.outdoors();
    edit_button_.set_visible(possible);
    // Kept at the last place outdoors. If the toggle() below finishes a stroke after one has gone
    // inside, its solid things are still placed by the land and not by the room.
    if (possible) place_ = now.place;
    if (editing() && !possible) toggle();
}

void LandscapeStudio::draw(const engine::Painter& painter, const Moment& now) const {
    // The grid is drawn outside of editing too, and is told which of the two it is.
    if (now.place.outdoors()) grid_.draw(painter.at(order::on_ground), now.screen, editing());
}

}  // namespace game
