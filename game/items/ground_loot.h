#pragma once
// What lies in the grass: each thing a small card that hovers over its place, turns and bobs, with its name above it.
// What the player takes lies there for a moment yet, and flies into the bag.
#include "engine/ui/lettering.h"
#include "game/items/card_painter.h"
#include "game/items/found_loot.h"
#include "game/render/landscape.h"
#include "game/ui/design_theme.h"
#include "game/ui/hud_space.h"
#include "game/view/captions.h"
#include "game/view/moment.h"

namespace game {

struct LootView {
    double visible_radius = 0;  // metres
    std::size_t most_cards = 0, most_letters = 0;
    double hover = 0, bob = 0, bob_pace = 0;  // metres, radians a second
    double sprite_scale = 1, body_scale = 1, spin_seconds = 1;
    int ring_segments = 0;
    double ring_radius = 0;                                  // metres
    std::map<std::string, std::string, std::less<>> labels;  // by kind
    std::map<std::string, engine::Rect, std::less<>> pictures;
    engine::TextureRef page;

    // The pictures have to be baked for the view that the land is.
    static engine::Result<LootView> load(const engine::Package& package, const std::string& view_sha256);
};

class GroundLoot {
public:
    GroundLoot(LootView view, const CardPolicy& policy, const CardPainter& painter, const DesignTheme& theme,
               const Landscape& landscape);

    void read(const Tables& tables) { rows_.read(tables); }
    void lose_world() { rows_.clear(), found_.clear(); }
    FoundLoot::News update(const Moment& now) { return found_.update(now.world_ms); }
    void draw(engine::Painter painter, const Moment& now, Captions& captions);
    void lay_out(const HudSpace& space) { bag_ = space.quick().bag.center() * space.scale; }
    FoundLoot& found() { return found_; }
    const Mirror<LootRow>& rows() const { return rows_; }

private:
    struct Card {
        const LootRow* row;
        double distance;
        bool named = true;
        double flight = 0;  // on its way into the bag, 0 to 1
        const Rarity* rarity = nullptr;
        std::string name;
        engine::Vec2 foot;  // where it hovers, on the screen
        double scale = 0;
        bool reserved = false;  // for somebody else
        double name_width = 0, detail_width = 0;
        engine::Rect label;  // on the screen; empty: none
        double lifted = 0;   // by so much, so that it covers no other
    };
    void choose(const Moment& now);
    void place_labels(const Moment& now);
    void draw_ring(engine::Painter painter, const Moment& now, const Card& card);
    void draw_card(const engine::Painter& painter, const Card& card, double yaw) const;
    void draw_flight(const engine::Painter& painter, const Moment& now, const Card& card) const;
    void draw_label(const engine::Painter& painter, const Card& card) const;
    std::string name_of(const LootRow& row) const;
    double top() const;  // of a card, in its own units

    const LootView view_;
    const CardPolicy& policy_;
    const CardPainter& painter_;
    const Palette& palette_;
    const Landscape& landscape_;
    engine::Lettering title_, details_;  // as large as what is written on the glass before the world
    Mirror<LootRow> rows_{"world_ground_loot_v1"};
    FoundLoot found_;
    engine::Vec2 bag_;                // its button, in screen pixels
    std::vector<Card> cards_;         // of this frame
    std::vector<engine::Vec2> ring_;  // around the one that is drawn
};

}  // namespace game
