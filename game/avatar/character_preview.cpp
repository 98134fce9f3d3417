#include "game/avatar/character_preview.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/base/output.h"
#include "engine/ui/ui.h"

namespace game {

using engine::Rect;
using engine::Vec2;

namespace {

constexpr double most_patience = 8;  // seconds

}  // namespace

CharacterPreview::CharacterPreview(std::shared_ptr<Wardrobe> wardrobe)
    : wardrobe_(std::move(wardrobe)), figure_(wardrobe_), notice_(add<engine::Label>()) {
    notice_.set_wrap(true);
    notice_.restyle().font_size = 12;
    notice_.place({.to = {1, 0}, .offset = {4, 40, 4, -200}});
    notice_.set_visible(false);
}

void CharacterPreview::update_snapshot(const Inventory* inventory) {
    animate();
    if (!inventory) return fail("No authoritative inventory snapshot");
    const ResolvedLoadout worn = wardrobe_->resolver().resolve_saved(*inventory);
    if (!worn.supported) return fail(worn.reason);
    if (!figure_.wear(worn.loadout)) {
        if (figure_.awaits_clothes())
            patience_ = most_patience;
        else
            fail(figure_.error());
        awaits_pages_ = true;
        return;
    }
    notice_.set_visible(false);
    ready_ = true;
    redraw();
    const Rect& bounds = figure_.bounds();
    const engine::Json told = {
        {"pieces", worn.loadout.armor}, {"bounds", {bounds.width, bounds.height}}, {"size", {size().x, size().y}}};
    engine::print_line("INVENTORY_PREVIEW_READY " + engine::write_json(told));
}

void CharacterPreview::fail(const std::string& reason) {
    ready_ = awaits_pages_ = false;
    notice_.set_text("Character preview unavailable\n" + reason);
    notice_.set_visible(true);
    redraw();
    engine::print_line("INVENTORY_PREVIEW_UNAVAILABLE " + reason);
}

bool CharacterPreview::tick(double dt) {
    if (patience_ > 0 && (patience_ -= dt) <= 0 && figure_.awaits_clothes()) {
        fail(figure_.error());
        awaits_pages_ = true;
    }
    if ((ready_ || awaits_pages_) && figure_.advance(dt)) {
        if (!ready_) notice_.set_visible(false);
        ready_ = true;
        redraw();
    }
    return true;
}

void CharacterPreview::draw(const engine::Painter& painter) const {
    const FigurePicture* picture = ready_ ? figure_.picture() : nullptr;
    const Rect& bounds = figure_.bounds();
    if (!picture || bounds.height <= 0) return;
    const double fitting = std::min((size().x - 8) / std::max(1.0, bounds.width), (size().y - 16) / bounds.height);
    const double scale = whole_scale(fitting, global_scale() * ui()->view().physical_per_logical);
    const Vec2 corner = size() / 2 - (Vec2(figure_.middle(), bounds.center().y) + picture->pivot) * scale;
    engine::Painter pen = painter;
    // It stands on a round of light, drawn in the figure's own pixels.
    const Vec2 feet = corner + picture->pivot * scale;
    for (const auto& [radius, color] :
         {std::pair(17, engine::Color::rgb(0x12708a)), {15, engine::Color::rgb(0x1b2a4b)}})
        for (int row = -radius / 3; row <= radius / 3; ++row) {
            const double half = std::round(std::sqrt(std::max(0.0, radius * radius - 9.0 * row * row)));
            pen.rect({feet.x - half * scale, feet.y + (row - 1) * scale, 2 * half * scale, scale}, color);
        }
    pen.picture(picture->texture,
                {corner.x, corner.y, picture->texture->width() * scale, picture->texture->height() * scale});
}

}  // namespace game
