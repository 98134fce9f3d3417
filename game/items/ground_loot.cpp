#include "game/items/ground_loot.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/base/digest.h"
#include "engine/base/utf8.h"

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
constexpr double label_height = 26, lane = 28;
constexpr int lanes = 8;
constexpr int label_order = 2900;                                        // above trees and people: it is to be found
constexpr double found_meters = 2.5;                                     // and then it covers no fighter
constexpr double hop_msec = 450, hop_meters = 0.9, smallest = 0.35;      // it springs out of who had it
constexpr double gift_msec = 3200, gift_meters = 2.5, gift_angle = 0.6;  // they land to both sides of the player
constexpr char reserved_mark[] = " · Reserved";
constexpr Color label_ground = Color::rgb(0x081220, 0.8f), quiet = Color::rgb(0xc7d4d8);

// Every thing turns and bobs in its own time.
double phase_of(std::string_view id) {
    std::uint32_t hash = 2166136261u;
    for (const char letter : id) hash = (hash ^ static_cast<std::uint8_t>(letter)) * 16777619u;
    return (hash % 10000) / 10000.0 * 2 * engine::pi;
}

// Letters have whole pixels on the screen, however near the thing is.
engine::Lettering at_scale(engine::Lettering letters, double scale) {
    letters.scale = scale;
    return letters;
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

double GroundLoot::top() const { return -body.height * upright * view_.body_scale; }

std::string GroundLoot::name_of(const LootRow& row) const {
    const auto label = view_.labels.find(row.kind);
    const std::string_view whole = label != view_.labels.end() ? label->second : row.name.empty() ? row.kind : row.name;
    std::string name(engine::first_characters(whole, view_.most_letters));
    if (!view_.pictures.contains(row.kind)) name += " · unbaked";
    return name;
}

void GroundLoot::spring(Vec3 from, Vec3 player, const OwnedItem& item, double at) {
    const auto number = static_cast<int>(gifts_.size());
    const double angle =
        std::atan2(player.x - from.x, player.z - from.z) + gift_angle * (number / 2 + 1) * (number % 2 ? 1 : -1);
    Gift& gift = gifts_.emplace_back();
    gift.row.id = fmt::format("gift:{}", number);
    gift.row.kind = item.kind;
    gift.row.rarity = engine::text_or(item.record, "rarity");
    gift.row.created_at = at;
    gift.row.expires_at = at + gift_msec;
    gift.from = from;
    gift.to = from + Vec3{std::sin(angle), 0, std::cos(angle)} * gift_meters;
}

void GroundLoot::move_gifts(double world_ms) {
    std::erase_if(gifts_, [&](const Gift& gift) { return world_ms >= gift.row.expires_at; });
    for (Gift& gift : gifts_)
        gift.row.place =
            gift.from + (gift.to - gift.from) * std::clamp((world_ms - gift.row.created_at) / hop_msec, 0.0, 1.0);
}

void GroundLoot::choose(const Moment& now) {
    cards_.clear();
    move_gifts(now.world_ms);
    for (const Gift& gift : gifts_)
        if (now.world_ms >= gift.row.created_at) cards_.push_back({&gift.row, 0, false});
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
        card.in_the_air = hop < 1;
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
void GroundLoot::place_labels() {
    std::sort(cards_.begin(), cards_.end(), [](const Card& a, const Card& b) { return a.row->id < b.row->id; });
    for (std::size_t i = 0; i < cards_.size(); ++i) {
        Card& card = cards_[i];
        if (card.scale <= 0 || card.in_the_air || !card.named) continue;
        const engine::Lettering letters = at_scale(letters_, card.scale);
        card.name_width = letters.width(card.name);
        card.detail_width = letters.width(card.rarity->label) + (card.reserved ? letters.width(reserved_mark) : 0);
        const double width = std::max(card.name_width, card.detail_width) + 8;
        card.label = {card.foot.x - width / 2 * card.scale, card.foot.y + (top() - label_height - 4) * card.scale,
                      width * card.scale, label_height * card.scale};
        const auto covers = [&](const Card& other) { return !card.label.intersection(other.label).empty(); };
        for (int lift = 0; lift < lanes && std::any_of(cards_.begin(), cards_.begin() + static_cast<long>(i), covers);
             ++lift) {
            card.shift += lane;
            card.label.y -= lane * card.scale;
        }
    }
}

void GroundLoot::draw(Painter painter, const Moment& now) {
    choose(now);
    place_labels();
    const int own_order = now.view().depth_order(now.self);
    for (const Card& card : cards_) {
        if (card.scale <= 0) continue;
        const Vec2 ground = now.place.local(card.row->place);
        const int order = now.view().depth_order(ground);
        draw_ring(painter.at(order), now, card);
        draw_card(painter.at(order), now, card);
        if (!card.in_the_air && card.named)
            draw_label(painter.at(card.distance < found_meters ? own_order - 1 : label_order), card);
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
    painter.polyline(ring_, card.rarity->color.faded(0.35f), ScreenMapping::art_pixel, true);
}

// It stands upright and turns about that axis; its back shows for half of each turn.
void GroundLoot::draw_card(Painter painter, const Moment& now, const Card& card) const {
    const double yaw = now.seconds * 2 * engine::pi / view_.spin_seconds + phase_of(card.row->id) +
                       now.view().view_angle(),
                 size = view_.body_scale;
    const engine::Transform stands{std::cos(yaw) * size, 0, std::sin(yaw) * rising * size, upright * size, 0, top()};
    Painter pen = painter.transformed(engine::Transform::translation(card.foot) *
                                      engine::Transform::scaling(card.scale) * stands);
    painter_.frame(pen, body, *card.rarity);
    const auto picture = view_.pictures.find(card.row->kind);
    if (picture != view_.pictures.end() && std::cos(yaw) >= 0) {
        const Vec2 own = picture->second.size();
        pen.region(view_.page, picture->second,
                   {-std::floor(own.x / 2), 6 + std::floor((27 - own.y) / 2), own.x, own.y});
    } else {
        const Vec2 sign[] = {{0, 11}, {7, 21}, {0, 31}, {-7, 21}};
        pen.polyline(sign, card.rarity->color, 1, true);
    }
}

void GroundLoot::draw_label(Painter painter, const Card& card) const {
    const engine::Lettering letters = at_scale(letters_, card.scale);
    const double width = card.label.width / card.scale, upper = top() - label_height - 4 - card.shift,
                 lower = upper + label_height / 2;
    Painter pen =
        painter.transformed(engine::Transform::translation(card.foot) * engine::Transform::scaling(card.scale));
    if (card.shift > 0) pen.line({0, top() - 2}, {0, upper + label_height}, card.rarity->color.faded(0.35f));
    pen.rect({-width / 2, upper, width, label_height}, label_ground);
    letters.draw(pen, card.name, {-card.name_width / 2, upper + 1}, card.rarity->color);
    letters.draw(pen, card.rarity->label, {-card.detail_width / 2, lower}, quiet);
    if (card.reserved)
        letters.draw(pen, reserved_mark, {card.detail_width / 2 - letters.width(reserved_mark), lower}, quiet);
}

}  // namespace game
