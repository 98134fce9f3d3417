#include "game/hud/victory_band.h"

#include <cmath>

#include "game/items/card_tile.h"

namespace game {

using engine::Color;
using engine::Rect;
using engine::Vec2;

namespace {

constexpr double first_line = 2, next_line = 1;  // seconds that it takes to read
constexpr double opens = 0.15, closes = 0.15;    // seconds; it is whole in between
constexpr double first_letter = 0.08, next_letter = 0.025, falls = 0.1, first_card = 0.45, next_card = 0.07;
constexpr double fresh = 3;      // seconds: what has come in before belongs to it
constexpr double patience = 10;  // seconds that it waits for a fight to end
constexpr std::size_t most_cards = 5;

constexpr double width = 680, height = 122, cards_gap = 10;  // the height without what is written below the title
constexpr double widest_line = 490;                          // the light ends in rags
constexpr double below_news = 48, around_news = 24;          // with its one line
constexpr Color rim = Color::rgb(0x4a1526), light = Color::rgb(0xfff3c4), gold = Color::rgb(0xf7d271);
constexpr Color shade = Color::rgb(0xdfa13c);  // the lower half of the letters

double on_art(double length) { return 2 * std::round(length / 2); }

}  // namespace

class VictoryBand::Poster final : public engine::Control {
public:
    explicit Poster(const GameFonts& fonts) : fonts_(fonts) {}

    void show(const Victory& victory) {
        victory_ = victory;
        told_ = victory.title + "\n" + victory.line;
        if (!victory.level.empty()) told_ += "\n" + victory.level;
        redraw();
    }
    void set_letters(double size) { letters_ = size, redraw(); }
    double lines_height() const {
        return double(std::max<std::size_t>(1, lines().size())) * line_letters().line_height();
    }
    double lasts() const {  // seconds
        const auto more = static_cast<double>(std::max<std::size_t>(1, lines().size()) - 1);
        return first_card + first_line + more * next_line + closes;
    }
    void set_time(double seconds) {
        seconds_ = seconds;
        redraw();
    }
    std::string_view text() const override { return told_; }

protected:
    void draw(const engine::Painter& painter) const override {
        if (seconds_ <= 0) return;
        const double leaves = std::clamp((lasts() - seconds_) / closes, 0.0, 1.0), middle = size().x / 2;
        draw_light(painter, leaves);
        const engine::Painter lit = painter.clipped({middle * (1 - leaves), -40, 2 * middle * leaves, size().y + 40});
        draw_title(lit);
        if (seconds_ < first_card) return;
        const engine::Lettering letters = line_letters();
        double y = 104;
        for (const std::string& line : lines()) {
            letters.draw(lit, line, {std::round((size().x - letters.width(line)) / 2), y}, rim);
            y += letters.line_height();
        }
    }

private:
    engine::Lettering line_letters() const { return {.font = fonts_.text, .size = letters_, .scale = global_scale()}; }
    std::vector<std::string> lines() const {
        std::vector<std::string> all;
        for (const std::string& words : {victory_.line, victory_.level})
            if (!words.empty()) std::ranges::move(line_letters().wrap(words, widest_line), std::back_inserter(all));
        return all;
    }

    // Light that shoots out to both sides, in rows of different length.
    void draw_light(engine::Painter pen, double leaves) const {
        constexpr double row = 8, tip = 16;
        const int lowest = static_cast<int>(size().y / row) - 1;
        const double middle = size().x / 2;
        for (int i = 0; i <= lowest; ++i) {
            const double off = std::abs(2.0 * i / lowest - 1), chance = std::fmod(i * 0.618, 1);
            const double grown = std::min(1.0, seconds_ / opens * (0.7 + 0.6 * chance)) * leaves;
            const double far = on_art(middle * (0.94 - 0.22 * off * off - 0.2 * chance) * grown);
            pen.rect({middle - far - tip, i * row, 2 * (far + tip), row}, gold);
            if (i > 0 && i < lowest) pen.rect({middle - far, i * row, 2 * far, row}, light);
            for (const double way : {-1, 1})
                pen.rect({middle + way * (far + on_art(28 + 30 * chance)) - 4, i * row + 2, 8, 4}, gold);
        }
    }
    // A letter after the other falls into its place. Titles are plain ASCII.
    void draw_title(const engine::Painter& painter) const {
        engine::Lettering letters = lettering();
        letters.font = fonts_.title;
        letters.size = 64;
        letters.outline_width = 0;
        const double left = std::round((size().x - letters.width(victory_.title)) / 2);
        for (std::size_t i = 0; i < victory_.title.size(); ++i) {
            const double age = (seconds_ - first_letter - i * next_letter) / falls;
            if (age <= 0) break;
            const double drop = age < 1 ? on_art(-28 * (1 - age * age)) : age < 1.5 ? 4 : 0;
            const Vec2 at{left + letters.width(std::string_view(victory_.title).substr(0, i)), 14 + drop};
            const std::string_view letter = std::string_view(victory_.title).substr(i, 1);
            for (int dy = -1; dy <= 2; ++dy)
                for (int dx = -1; dx <= 1; ++dx) letters.draw(painter, letter, at + Vec2{dx * 4., dy * 4.}, rim);
            letters.draw(painter, letter, at, gold);
            const double half = letters.line_height() * 0.56;
            letters.draw(painter.clipped({at.x, at.y + half, letters.size, half}), letter, at, shade);
        }
    }

    const GameFonts& fonts_;
    Victory victory_;
    std::string told_;
    double seconds_ = 0, letters_ = 18;
};

VictoryBand::VictoryBand(engine::Ui& ui, const DesignTheme& theme, const ItemParts& items)
    : theme_(theme),
      items_(items),
      cards_(items.catalog, items.cards),
      layer_(ui),
      poster_(layer_.canvas().add<Poster>(theme.fonts())),
      row_(layer_.canvas().add<engine::Row>(8)) {
    row_.set_packing(engine::Align::center);
    poster_.set_visible(false);
}

void VictoryBand::take(const Inventory& inventory) {
    std::map<std::string, std::int64_t, std::less<>> owned;
    for (const OwnedItem& item : inventory.items) {
        owned[item.id] += item.quantity();
        if (!owned_) continue;
        const auto had = owned_->find(item.id);
        const std::int64_t more = item.quantity() - (had == owned_->end() ? 0 : had->second);
        if (more > 0) gains_.push_back({item, more});
    }
    owned_ = std::move(owned);
    if (since_ && brings()) show_cards();
}

void VictoryBand::tell(const Victory& victory) {
    const auto partner =
        std::ranges::find_if(waiting_, [&](const Victory& other) { return other.brings != victory.brings; });
    if (partner == waiting_.end()) return waiting_.push_back(victory);
    const Victory level = victory.brings ? *partner : victory;
    if (victory.brings) *partner = victory;
    partner->level = level.title + " · " + level.line;
    if (!since_ || partner != waiting_.begin()) return;
    poster_.show(*partner);
    arrange();
    if (victory.brings) show_cards();
    since_ = std::min(*since_, first_card);  // so that there is time to read it
}

void VictoryBand::update(const Moment& now, bool threatened) {
    threatened_for_ = threatened && !waiting_.empty() && !since_ ? threatened_for_ + now.dt : 0;
    const bool waits = threatened_for_ > 0 && threatened_for_ < patience;
    const bool seen = !now.occupied && !waits && !waiting_.empty();
    poster_.set_visible(seen);
    row_.set_visible(seen);
    if (!brings()) {
        for (Gain& gain : gains_) gain.age += now.dt;
        std::erase_if(gains_, [](const Gain& gain) { return gain.age > fresh; });
    }
    if (!seen) return;
    if (!since_) begin();
    *since_ += now.dt;
    poster_.set_time(std::max(0.0, *since_));
    for (std::size_t i = 0; i < row_.children().size(); ++i)
        row_.children()[i]->set_opacity(*since_ > first_card + i * next_card && *since_ < poster_.lasts() - closes ? 1
                                                                                                                   : 0);
    if (*since_ < poster_.lasts()) return;
    if (brings()) gains_.clear();
    row_.clear();
    waiting_.pop_front();
    since_.reset();
}

void VictoryBand::begin() {
    since_ = -waiting_.front().after;
    poster_.show(waiting_.front());
    arrange();
    poster_.set_time(0);
    if (brings()) show_cards();
}

void VictoryBand::show_cards() {
    std::stable_sort(gains_.begin(), gains_.end(), [this](const Gain& a, const Gain& b) {
        return cards_.rarity(a.item).tier > cards_.rarity(b.item).tier;
    });
    row_.clear();
    for (const Gain& gain : std::span(gains_).first(std::min(gains_.size(), most_cards)))
        row_.add<CardTile>(items_, theme_, cards_, CardStack{&gain.item, gain.count}, nullptr, card_points())
            .set_pointer_use(engine::PointerUse::ignore);
}

void VictoryBand::lay_out(const HudSpace& space) {
    layer_.lay_out(space);
    space_ = space;
    poster_.set_letters(space.letters);
    arrange();
}

// As high as what it says needs.
void VictoryBand::arrange() {
    const HudSpace& space = space_;
    const double line = engine::Lettering{theme_.fonts().text, space.letters}.line_height(),
                 top = std::round(space.news_top() + std::max(below_news, around_news + line)),
                 x = std::round((space.size.x - width) / 2), high = std::ceil(height + poster_.lines_height());
    poster_.place({x, top, width, high});
    row_.place({x, top + high + cards_gap, width, theme_.points(card_points())});
}

// The glass has a scale of its own, which cards don't know.
double VictoryBand::card_points() const { return space_.touch ? 56 / space_.scale : 72; }

}  // namespace game
