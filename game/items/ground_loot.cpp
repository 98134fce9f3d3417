#include "game/items/ground_loot.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/base/blend.h"
#include "engine/base/digest.h"
#include "engine/base/utf8.h"
#include "game/ui/hud_layer.h"
#include "game/view/draw_order.h"
#include "game/view/writing_scale.h"

namespace game {

using engine::Color;
using engine::Error;
using engine::JsonReader;
using engine::Painter;
using engine::Rect;
using engine::Result;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr char policy_file[] = "ports/sakura-loot-v1/loot-card-policy-v1.json";
constexpr char catalog_file[] = "ports/gear-cards-eight-v1/card-loot-catalog-v1.json";

constexpr Rect body{-14, 0, 28, 39};                 // of a card, in its own units
constexpr double rising = 0.5, upright = 0.8660254;  // sine and cosine of the view's pitch
constexpr double pad = 6, gap = 1, above_card = 5;   // of its label, in the pixels of the glass before the world
constexpr int lanes = 8;
constexpr double found_meters = 2.5;                 // and then it covers no fighter
constexpr double hop_meters = 0.9, smallest = 0.35;  // it springs out of who had it
constexpr double arc = 90, in_the_bag = 0.8;         // of its flight: how high, and its size at the end
constexpr char reserved_mark[] = " · Reserved";

// Every thing turns and bobs in its own time.
double phase_of(std::string_view id) {
    std::uint32_t hash = 2166136261u;
    for (const char letter : id) hash = (hash ^ static_cast<std::uint8_t>(letter)) * 16777619u;
    return (hash % 10000) / 10000.0 * 2 * engine::pi;
}

}  // namespace

Result<LootView> LootView::load(const engine::Package& package, const std::string& view_sha256) {
    engine::Documents documents(package);
    std::string package_file;
    LootView view = documents.read(policy_file, [&](const JsonReader& json) {
        package_file = json["package"].text();
        return LootView{.visible_radius = json["visibleRadiusMeters"].number(),
                        .most_cards = static_cast<std::size_t>(json["maxEntries"].integer()),
                        .most_letters = static_cast<std::size_t>(json["maxLabelCharacters"].integer()),
                        .hover = json["hoverMeters"].number(),
                        .bob = json["bobMeters"].number(),
                        .bob_pace = json["bobRadiansPerSecond"].number(),
                        .sprite_scale = json["spriteScale"].number(),
                        .body_scale = json["cardBodyScale"].number(),
                        .spin_seconds = std::max(0.1, json["worldSpinSeconds"].number()),
                        .ring_segments = static_cast<int>(json["ringSegments"].integer()),
                        .ring_radius = json["groundRingRadiusMeters"].number()};
    });
    documents.read(catalog_file, [&](const JsonReader& json) {
        for (const JsonReader& item : json["items"].members()) view.labels[item.key()] = item["label"].text();
    });
    std::string path, pin;
    documents.read(package_file, [&](const JsonReader& json) {
        const auto recipe = package.read(json["recipe"].text());
        if (!recipe || engine::sha256_hex(*recipe) != json["recipeSha256"].text() ||
            json["viewSha256"].text() != view_sha256)
            json.refuse("Stale loose item package");
        path = json["atlas"]["path"].text();
        pin = json["atlas"]["rgbaSha256"].text();
        for (const JsonReader& item : json["items"].members()) {
            const auto fragment = static_cast<std::size_t>(item[std::size_t{0}]["fragment"].integer());
            view.pictures[item.key()] = json["fragments"][fragment]["rect"].rect();
        }
    });
    if (!documents.sound()) return documents.done(std::move(view));

    const auto file = package.read(path);
    if (!file) return Error{"Missing loot atlas"};
    auto page = engine::decode_image(*file);
    if (!page) return Error{"Invalid loot atlas dimensions"};
    if (engine::sha256_hex(page->pixels) != pin) return Error{"Stale loot pixels"};
    view.page = std::make_shared<const engine::Texture>(std::move(*page));
    return view;
}

GroundLoot::GroundLoot(LootView view, const CardPolicy& policy, const CardPainter& painter, const DesignTheme& theme,
                       const Landscape& landscape)
    : view_(std::move(view)),
      policy_(policy),
      painter_(painter),
      palette_(theme.palette()),
      landscape_(landscape),
      title_{theme.fonts().text, 18},
      details_{theme.fonts().small, 14} {}

double GroundLoot::top() const { return -body.height * upright * view_.body_scale; }

std::string GroundLoot::name_of(const LootRow& row) const {
    const auto label = view_.labels.find(row.kind);
    const std::string_view whole = label != view_.labels.end() ? label->second : row.name.empty() ? row.kind : row.name;
    std::string name(engine::first_characters(whole, view_.most_letters));
    if (!view_.pictures.contains(row.kind)) name += " · unbaked";
    return name;
}

void GroundLoot::choose(const Moment& now) {
    cards_.clear();
    for (const FoundLoot::Thing& thing : found_.things())
        if (now.world_ms >= thing.row.created_at)
            cards_.push_back({&thing.row, 0, thing.named, thing.flight(now.world_ms)});
    for (const LootRow& row : rows_) {
        if (row.id.empty() || row.kind.empty() || now.world_ms >= row.expires_at) continue;
        const double distance = (now.place.local(row.place) - now.self).length();
        if (distance <= view_.visible_radius) cards_.push_back({&row, distance});
    }
    std::sort(cards_.begin(), cards_.end(), [](const Card& a, const Card& b) {
        return a.distance != b.distance ? a.distance < b.distance : a.row->id < b.row->id;
    });
    if (cards_.size() > view_.most_cards) cards_.resize(view_.most_cards);
    for (Card& card : cards_) {
        card.rarity = &policy_.rarity(card.row->rarity, card.row->kind);
        card.name = name_of(*card.row);
        card.reserved = card.row->protected_until > now.world_ms && !card.row->reserved_for_me;
        const double hop = std::clamp((now.world_ms - card.row->created_at) / hop_msec, 0.0, 1.0);
        card.named &= hop == 1 && card.flight == 0;
        const double height = view_.hover +
                              view_.bob * std::sin(now.seconds * view_.bob_pace + phase_of(card.row->id)) +
                              hop_meters * 4 * hop * (1 - hop);
        const Vec2 ground = now.place.local(card.row->place);
        card.foot = now.screen.screen_pixel(ground, card.row->place.y + height);
        card.scale = view_.sprite_scale * now.screen.sprite_scale(ground) / ScreenMapping::art_pixel *
                     (smallest + (1 - smallest) * hop);
    }
}

// Names that would lie over one another are lifted, the smallest id lowest.
void GroundLoot::place_labels(const Moment& now) {
    std::sort(cards_.begin(), cards_.end(), [](const Card& a, const Card& b) { return a.row->id < b.row->id; });
    const double scale = title_.scale, height = title_.line_height() + gap + details_.line_height();
    const Rect self = now.person(now.place.global(now.self));
    for (std::size_t i = 0; i < cards_.size(); ++i) {
        Card& card = cards_[i];
        if (card.scale <= 0 || !card.named) continue;
        card.name_width = title_.width(card.name);
        card.detail_width = details_.width(card.rarity->label) + (card.reserved ? details_.width(reserved_mark) : 0);
        const double width = std::max(card.name_width, card.detail_width) + 2 * pad;
        card.label = {std::round(card.foot.x - width / 2 * scale),
                      std::round(card.foot.y + top() * card.scale - (height + above_card) * scale), width * scale,
                      height * scale};
        // Beside the own head, not behind it.
        if (card.distance < found_meters && !card.label.intersection(self).empty())
            card.label.x = std::round(card.foot.x < self.center().x ? self.x - card.label.width : self.right());
        const auto covers = [&](const Card& other) { return !card.label.intersection(other.label).empty(); };
        for (int lift = 0; lift < lanes && std::any_of(cards_.begin(), cards_.begin() + static_cast<long>(i), covers);
             ++lift) {
            const double lane = card.label.height + 2 * scale;
            card.label.y -= lane;
            card.lifted += lane;
        }
    }
}

void GroundLoot::draw(Painter painter, const Moment& now, Captions& captions) {
    title_.scale = details_.scale = writing_scale(now.screen);
    choose(now);
    place_labels(now);
    const int own_order = now.view().depth_order(now.self);
    for (const Card& card : cards_) {
        if (card.scale <= 0) continue;
        if (card.flight > 0) {
            draw_flight(painter, now, card);
            continue;
        }
        const Rect picture{card.foot.x + body.x * card.scale, card.foot.y + top() * card.scale, body.width * card.scale,
                           -top() * card.scale};
        int order = now.view().depth_order(now.place.local(card.row->place));
        if (now.place.outdoors()) {  // nothing lies unseen behind a bush, but it covers nobody who stands before it
            const int before = landscape_.before_things(picture, order);
            order = order < own_order ? std::min(before, own_order - 1) : before;
        }
        draw_ring(painter.at(order), now, card);
        draw_card(painter.at(order), card,
                  now.seconds * 2 * engine::pi / view_.spin_seconds + phase_of(card.row->id) + now.view().view_angle());
        if (!card.named) continue;
        draw_label(painter.at(card.distance < found_meters ? own_order - 1 : order::loot_names), card);
        captions.stands(std::hash<std::string>()(card.row->id), card.label, true);
    }
}

void GroundLoot::draw_ring(Painter painter, const Moment& now, const Card& card) {
    const Vec2 middle = now.place.local(card.row->place);
    ring_.clear();
    for (int i = 0; i < view_.ring_segments; ++i) {
        const double angle = 2 * engine::pi * i / view_.ring_segments;
        const Vec2 point = middle + Vec2{std::cos(angle), std::sin(angle)} * view_.ring_radius;
        if (now.screen.sprite_scale(point) <= 0) return;  // too near to the camera
        ring_.push_back(now.screen.screen_pixel(point, card.row->place.y));
    }
    painter.polygon(ring_, palette_.edge.faded(0.25f));
    painter.polyline(ring_, card.rarity->color.faded(0.7f), ScreenMapping::art_pixel, true);
}

// It stands upright and turns about that axis; its back looks like its face.
void GroundLoot::draw_card(const Painter& painter, const Card& card, double yaw) const {
    const double size = view_.body_scale, side = std::cos(yaw) < 0 ? -size : size;
    const engine::Transform stands{std::cos(yaw) * side, 0, std::sin(yaw) * rising * side, upright * size, 0, top()};
    Painter pen = painter.transformed(engine::Transform::translation(card.foot) *
                                      engine::Transform::scaling(card.scale) * stands);
    painter_.frame(pen, body, *card.rarity);
    const auto picture = view_.pictures.find(card.row->kind);
    if (picture != view_.pictures.end()) {
        const Vec2 own = picture->second.size();
        pen.region(view_.page, picture->second,
                   {-std::floor(own.x / 2), 6 + std::floor((27 - own.y) / 2), own.x, own.y});
    } else {
        const Vec2 sign[] = {{0, 11}, {7, 21}, {0, 31}, {-7, 21}};
        pen.polyline(sign, card.rarity->color, 1, true);
    }
}

// In an arc over all that lies on the glass, ever faster.
void GroundLoot::draw_flight(const Painter& painter, const Moment& now, const Card& card) const {
    const double scale = writing_scale(now.screen), on = card.flight * card.flight;
    Card flying = card;
    flying.scale = engine::lerp(card.scale, in_the_bag * scale, on);
    const Vec2 goal = bag_ - Vec2{0, top() / 2 * flying.scale};  // its middle comes there
    flying.foot = card.foot + (goal - card.foot) * on - Vec2{0, arc * scale * 4 * card.flight * (1 - card.flight)};
    draw_card(painter.on_layer(layer::hud).at(order::loot_names), flying, 0);
}

void GroundLoot::draw_label(const Painter& painter, const Card& card) const {
    const double scale = title_.scale;
    Painter pen = painter.moved(card.label.position()).transformed(engine::Transform::scaling(scale));
    const double width = card.label.width / scale, height = card.label.height / scale;
    if (card.lifted > 0)
        pen.line({width / 2, height}, {width / 2, height + card.lifted / scale}, card.rarity->color.faded(0.35f), 2);
    const Color ground = palette_.edge.faded(0.66f);
    pen.rect({2, 0, width - 4, height}, ground);
    for (const double side : {0., width - 2}) pen.rect({side, 2, 2, height - 4}, ground);
    const auto write = [&](const engine::Lettering& letters, std::string_view text, Vec2 at, Color ink) {
        letters.draw(pen, text, {std::round(at.x), at.y}, ink);
    };
    const double lower = title_.line_height() + gap, left = (width - card.detail_width) / 2;
    write(title_, card.name, {(width - card.name_width) / 2, 0}, palette_.ink);
    write(details_, card.rarity->label, {left, lower}, card.rarity->color);
    if (card.reserved) write(details_, reserved_mark, {left + details_.width(card.rarity->label), lower}, palette_.ink);
}

}  // namespace game
