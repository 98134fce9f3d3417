#include "game/hud/map_legend.h"

#include "engine/ui/containers.h"
#include "game/hud/map_marks.h"
#include "game/hud/minimap.h"
#include "game/ui/glass_button.h"
#include "game/ui/purpose.h"

namespace game {

using engine::Rect;

namespace {

constexpr double shown_edge = 26;  // of the opener; around it a finger has more room

class Opener final : public GlassButton {
public:
    using GlassButton::GlassButton;

protected:
    void draw(const engine::Painter& painter) const override {
        const engine::Vec2 corner = (size() - engine::Vec2(shown_edge, shown_edge)) / 2;
        draw_glass(painter, {std::round(corner.x), std::round(corner.y), shown_edge, shown_edge});
        engine::Lettering letters = lettering();
        letters.size = 18;  // a sign, no words: it stays in its box where others grow
        const engine::Vec2 free = size() - engine::Vec2(letters.width(text()), letters.line_height());
        letters.draw(painter, text(), {std::round(free.x / 2), std::round(free.y / 2)}, ink());
    }
};

// As on the map, or twice as large beside large words.
class Sign final : public engine::Control {
public:
    Sign(std::string_view kind, engine::Color color) {
        engine::Image picture(edge, edge);
        draw_mark(picture, map_mark(kind), edge / 2, edge / 2, color);
        picture_ = std::make_shared<engine::Texture>(std::move(picture));
        align(engine::Align::center, engine::Align::center);
    }

protected:
    double measure_width() const override { return look(&engine::Look::font_size) < 20 ? 2 * edge : 4 * edge; }
    double measure_height(double width) const override { return width; }
    void draw(const engine::Painter& painter) const override {
        engine::Painter(painter).picture(picture_, {0, 0, size().x, size().x});
    }

private:
    static constexpr int edge = 7;
    engine::TextureRef picture_;
};

}  // namespace

MapLegend::MapLegend(HudLayer& layer, engine::Control& map, const Interface& interface, const MinimapPolicy& policy)
    : layer_(layer),
      opener_(map.add<Opener>(interface.theme, policy.button, nullptr)),
      panel_(map.add<engine::Panel>()) {
    opener_.set_toggling(true);
    opener_.set_tooltip(policy.tooltip);
    opener_.set_accessible_name("Map legend");
    opener_.on_toggle = [this](bool open) { set_open(open); };

    panel_.set_pointer_use(engine::PointerUse::stop);
    panel_.set_visible(false);
    auto& column = panel_.add<engine::Column>(8);
    auto& head = column.add<engine::Row>(8);
    auto& title = head.add<engine::Label>(policy.heading);
    set_tone(title, Tone::heading);
    title.expand({1, 0});
    title_ = &title;
    set_purpose(head.add<engine::Button>("", [this] { set_open(false); }), Purpose::close);
    rows_ = &column.add<engine::Grid>(2, engine::Vec2{10, 5});
    for (const MinimapPolicy::LegendRow& row : policy.legend) {
        rows_->add<Sign>(row.kind, row.color);
        rows_->add<engine::Label>(row.label);
    }
}

// Beside the map, or below it where there is more room.
void MapLegend::lay_out(const HudSpace& space, engine::Vec2 opener) {
    const double edge = std::max(shown_edge, space.touch ? space.finger : 0);
    opener_.place(Rect{opener.x - edge / 2, opener.y - edge / 2, edge, edge});
    const bool below = space.upright();
    constexpr double apart = 12;
    panel_.place(below ? engine::Placement{{1, 1}, {1, 1}, {1, 0}, {0, apart, 0, -apart}}
                       : engine::Placement{{0, 0}, {0, 0}, {1, 0}, {-apart, 0, apart, 0}});
    rows_->set_columns(space.touch ? 4 : 2);
    title_->restyle().font_size = space.letters;
    for (const auto& cell : rows_->children()) cell->restyle().font_size = space.letters;
}

void MapLegend::set_open(bool open) {
    opener_.set_on(open);
    panel_.set_visible(open);
    if (open) layer_.raise();  // how a fight goes is told there, too
}

bool MapLegend::input(const engine::InputEvent& event) {
    if (!panel_.visible()) return false;
    if (const auto* key = std::get_if<engine::KeyEvent>(&event)) {
        if (!key->pressed || key->key != engine::Key::escape) return false;
        set_open(false);
        return true;
    }
    std::optional<engine::Vec2> pressed;
    if (const auto* pointer = std::get_if<engine::PointerEvent>(&event); pointer && pointer->button == 1)
        if (pointer->phase == engine::Phase::press) pressed = pointer->position;
    if (const auto* touch = std::get_if<engine::TouchEvent>(&event); touch && touch->phase == engine::Phase::press)
        pressed = touch->position;
    if (pressed && !panel_.global_rect().contains(*pressed) && !opener_.global_rect().contains(*pressed))
        set_open(false);
    return false;
}

}  // namespace game
