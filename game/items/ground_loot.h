#pragma once
// What lies in the grass: each thing a small card that hovers over its place, turns and bobs, with its name above it.
#include "engine/ui/lettering.h"
#include "game/items/card_painter.h"
#include "game/items/loot_row.h"
#include "game/render/landscape.h"
#include "game/ui/design_theme.h"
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
    GroundLoot(LootView view, const CardPolicy& policy, const CardPainter& painter, const GameFonts& fonts)
        : view_(std::move(view)), policy_(policy), painter_(painter), letters_{fonts.small, 12} {}

    void read(const Tables& tables) { rows_.read(tables); }
    void lose_world() { rows_.clear(), gifts_.clear(); }
    void draw(engine::Painter painter, const Moment& now);
    // What came into the bag at once springs out of whoever had it all the same, toward the player, at that moment of
    // the world.
    void spring(engine::Vec3 from, engine::Vec3 player, const OwnedItem& item, double at);
    const Mirror<LootRow>& rows() const { return rows_; }

private:
    struct Card {
        const LootRow* row;
        double distance;
        bool named = true;  // who has it already isn't told
        const Rarity* rarity = nullptr;
        std::string name;
        engine::Vec2 foot;  // where it hovers, on the screen
        double scale = 0, shift = 0;
        bool in_the_air = false;  // it has just been dropped
        bool reserved = false;    // for somebody else
        double name_width = 0, detail_width = 0;
        engine::Rect label;
    };
    void choose(const Moment& now);
    void move_gifts(double world_ms);
    void place_labels();
    void draw_ring(engine::Painter painter, const Moment& now, const Card& card);
    void draw_card(engine::Painter painter, const Moment& now, const Card& card) const;
    void draw_label(engine::Painter painter, const Card& card) const;
    std::string name_of(const LootRow& row) const;
    double top() const;  // of a card, in its own units

    const LootView view_;
    const CardPolicy& policy_;
    const CardPainter& painter_;
    const engine::Lettering letters_;
    Mirror<LootRow> rows_{"world_ground_loot_v1"};
    struct Gift {
        LootRow row;  // which nobody can take
        engine::Vec3 from, to;
    };
    std::vector<Gift> gifts_;
    std::vector<Card> cards_;         // of this frame
    std::vector<engine::Vec2> ring_;  // around the one that is drawn
};

}  // namespace game
