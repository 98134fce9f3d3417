/*
 * Shows a character beside its bag, or a notice that says why it can't. A snapshot is resolved
 * into a loadout and put on the figure; if that fails for now, tick() keeps asking and takes the
 * picture once there is one. The picture is kept as a copy of twice the size, which draw() places
 * by the pivot of the figure's current picture, so a changed figure needs take_picture() before it
 * is drawn again.
 */
#include "game/avatar/character_preview.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/base/output.h"
#include "engine/ui/ui.h"
#include "game/avatar/enlarged.h"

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
        // Clothes on their way leave ready_ as it was, so the last look stays up without a notice
        // until patience runs out.
        if (figure_.awaits_clothes())
            patience_ = most_patience;
        else
            fail(figure_.error());
        // Has to come after fail(), which clears it; otherwise tick() would stop asking for the
        // pages.
        awaits_pages_ = true;
        return;
    }
    notice_.set_visible(false);
    ready_ = true;
    take_picture();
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
    // Fires once, as the time runs out: 0.01 left and a dt of 0.02 give -0.01, and the next tick
    // stops at the first test.
    if (patience_ > 0 && (patience_ -= dt) <= 0 && figure_.awaits_clothes()) {
        fail(figure_.error());
        awaits_pages_ = true;
    }
    if ((ready_ || awaits_pages_) && figure_.advance(dt)) {
        if (!ready_) notice_.set_visible(false);
        ready_ = true;
        take_picture();
    }
    return true;
}

void CharacterPreview::take_picture() {
    const FigurePicture* picture = figure_.picture();
    picture_ = picture ? enlarged(picture->texture->image()) : nullptr;
    redraw();
}

void CharacterPreview::draw(const engine::Painter& painter) const {
    constexpr double enlargement = 2;
    const FigurePicture* picture = ready_ ? figure_.picture() : nullptr;
    const Rect& bounds = figure_.bounds();
    if (!picture || !picture_ || bounds.height <= 0) return;
    const bool stands = figure_height_ > 0;
    const double screen_pixels = global_scale() * ui()->view().physical_per_logical;
    const double fitting =
        stands ? figure_height_ / bounds.height
               : std::min((size().x - 8) / std::max(1.0, bounds.width), (size().y - 16) / bounds.height);
    // Half a screen pixel turns the rounding down of whole_scale() into rounding to the nearest. A
    // height of 100 for bounds of 40 is 2.5, halved 1.25; at 2 screen pixels per unit, 1.25 + 0.25
    // covers 3 of them, which makes the scale 3 instead of 2.
    const double nearest = stands ? 0.5 / screen_pixels : 0;  // else it is never larger
    const double scale = enlargement * whole_scale(fitting / enlargement + nearest, screen_pixels);
    Vec2 corner = size() / 2 - (Vec2(figure_.middle(), bounds.center().y) + picture->pivot) * scale;
    // The feet stay 8 pixels of the art above the lower edge, since the light reaches 5 below
    // them.
    if (stands) corner = {size().x / 2 - picture->pivot.x * scale, size().y - (picture->pivot.y + 8) * scale};
    corner = {std::round(corner.x), std::round(corner.y)};
    engine::Painter pen = painter;
    // It stands on a round of light, drawn in the figure's own pixels.
    const Vec2 feet = corner + picture->pivot * scale;
    const double pixel = scale / enlargement;
    // The larger round goes first, so that the smaller one leaves only a rim of it.
    for (const auto& [radius, color] :
         {std::pair(34, engine::Color::rgb(0x12708a)), {31, engine::Color::rgb(0x1b2a4b)}})
        for (int row = -radius / 3; row <= radius / 3; ++row) {
            const double half = std::round(std::sqrt(std::max(0.0, radius * radius - 9.0 * row * row)));
            pen.rect({feet.x - half * pixel, feet.y + (row - 2) * pixel, 2 * half * pixel, pixel}, color);
        }
    pen.picture(picture_, {corner.x, corner.y, picture_->width() * pixel, picture_->height() * pixel});
}

}  // namespace game
