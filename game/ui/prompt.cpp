/*
 * Shows one offer per frame as a button over the world and carries it out on a press or the key.
 * Offers are gathered in next_ through the frame; update() moves the winner to shown_, picks the
 * words and calls place(), so it has to run after all who offer. place() lets the button float
 * over its target if floating() finds room, else puts it near the hands. Both work in the space
 * that lay_out() last kept. Two clocks run down in update(): one for news, one for the time in
 * which the key takes nothing.
 */
#include "game/ui/prompt.h"

#include <algorithm>

namespace game {

using engine::Vec2;

namespace {

constexpr double news_seconds = 4;
constexpr double after_blow = 0.6, after_door = 1;  // seconds in which the key takes nothing
constexpr double above_edge = 62;                   // logical pixels: that is where the chat's button ends
constexpr double beside_words = 14, edge = 16;
constexpr std::string_view by_key = " [E]";

// Something else that is read or pressed lies there.
bool is_taken(const engine::Rect& place, const engine::Control& control, const engine::Control& asking) {
    // With a control that isn't seen, all its children are passed over too. One that is seen but
    // has neither words nor use for the pointer takes no place itself, though its children may.
    if (&control == &asking || !control.visible() || control.opacity() <= 0) return false;
    const bool used = control.pointer_use() != engine::PointerUse::ignore || !control.text().empty();
    return (used && !control.global_rect().intersection(place).empty()) ||
           std::ranges::any_of(control.children(), [&](const auto& part) { return is_taken(place, *part, asking); });
}

}  // namespace

// It points at what is meant if that is seen. The key is drawn as one, whether the words name it or not.
class Prompt::Bubble final : public GlassButton {
public:
    Bubble(const DesignTheme& theme, std::function<void()> press)
        : GlassButton(theme, "", std::move(press)), theme_(theme) {}

    void say(std::string_view words, Purpose purpose) {
        if (words == words_) return;
        // The words are kept whole, key included, for text(); only what is drawn loses the " [E]",
        // since the key has a picture of its own.
        words_ = words;
        set_purpose(*this, purpose);
        if (words.ends_with(by_key)) words.remove_suffix(by_key.size());
        set_text(std::string(words));
    }
    std::string_view text() const override { return words_; }
    void set_pointing(bool points, bool shows_key) {
        set_key(shows_key ? "E" : "");
        if (points == points_ && shows_key == shows_key_) return;
        points_ = points, shows_key_ = shows_key;
        // The class's own edge of 14 counts here, not the 16 above. The styles are empty because
        // draw() paints everything: they only keep the margins around the words.
        const engine::Insets around{edge, 4, shows_key ? 4. : edge, 4};
        engine::Look& own = restyle();
        own.normal = own.hover = own.pressed = own.disabled = std::make_shared<engine::EmptyStyle>(around);
    }

protected:
    void draw(const engine::Painter& painter) const override {
        if (points_)
            draw_frame(painter);
        else
            draw_glass(painter, {0, 0, size().x, size().y});
        draw_face(painter);
    }

private:
    void draw_frame(const engine::Painter& painter) const {
        const Palette& colors = theme_.palette();
        const engine::Color fill = held() ? colors.pressed : hovered() ? colors.hover : colors.paper;
        const std::shared_ptr<PixelFrame> frame = theme_.box(fill, colors.green);
        frame->inner_width = 0;
        frame->draw(painter, {0, 0, size().x, size().y});
        engine::Painter pen = painter;
        const double middle = std::round(size().x / 2);
        // The tip is built of rows two pixels high, from 24 wide down to 4, and reaches 10 pixels
        // below the button. The first row lies on the frame's lower stroke and opens it to the
        // fill; the last is green alone.
        for (double row = 0; row < tip; row += 2) {
            const double half = tip - row;
            pen.rect({middle - half, size().y - 2 + row, 2 * half, 2}, colors.green);
            if (half > 2) pen.rect({middle - half + 2, size().y - 2 + row, 2 * half - 4, 2}, fill);
        }
    }

    static constexpr double edge = 14, tip = 12;

    const DesignTheme& theme_;
    std::string words_;
    bool points_ = false, shows_key_ = false;
};

Prompt::Prompt(engine::Ui& ui, const DesignTheme& theme)
    : layer_(ui), button_(layer_.canvas().add<Bubble>(theme, [this] { take(); })) {
    button_.set_visible(false);
}

bool Prompt::visible() const { return button_.visible(); }

void Prompt::offer(Offer offer) {
    // The first offer stays, unless it gives nothing and the new one does. Between two that give,
    // the first stays as well.
    if (!next_ || (offer.gives && !next_->gives)) next_ = std::move(offer);
}

void Prompt::say(std::string news) {
    news_ = std::move(news);
    news_left_ = news_.empty() ? 0 : news_seconds;
}

void Prompt::update(const Moment& now) {
    news_left_ -= now.dt;
    rests_ -= now.dt;
    const bool offers = next_.has_value();
    // next_ is emptied, so an offer that isn't made again is gone in the next frame. Its text is
    // only a view and has to live until this update is done.
    if (offers) shown_ = *std::exchange(next_, std::nullopt);
    button_.set_visible(offers && !now.occupied);
    if (!button_.visible()) return;
    std::string_view text = news_left_ > 0 ? news_ : shown_.text;
    if (!has_key() && text.ends_with(by_key)) text.remove_suffix(by_key.size());
    button_.say(text, news_left_ > 0 ? Purpose::plain : shown_.purpose);
    place();
}

bool Prompt::take() {
    if (!button_.visible()) return false;
    // A copy, so that the function outlives its own call even if shown_ changes meanwhile.
    const std::function<void()> take = shown_.take;
    take();
    return true;
}

bool Prompt::press_key() {
    const bool offered = button_.visible() && shown_.by_key;
    // Only a press without an offer starts the rest. After a blow at 0 s, an offer that appears at
    // 0.3 s isn't taken by a press at 0.4 s, but by one at 0.7 s. A press on the button itself
    // doesn't wait.
    if (!offered) rests_ = after_blow;
    return offered && rests_ <= 0 && take();
}

void Prompt::arrive() { rests_ = after_door; }

void Prompt::lay_out(const HudSpace& space) {
    space_ = space;
    layer_.lay_out(space);
    button_.restyle().font_size = space.letters;
}

std::optional<engine::Rect> Prompt::floating(Vec2 size) const {
    if (!shown_.over) return {};
    const double margin = shown_.margin;
    const auto within = [&](double at, double length, double room) {
        // The inner max keeps the upper bound from falling below the lower one, which std::clamp
        // doesn't allow, when the button is longer than the room.
        return std::clamp(at, margin, std::max(margin, room - margin - length));
    };
    // From pixels of the screen to logical ones: at scale 2, (1000, 500) becomes (500, 250), and a
    // button of 200 by 40 lies at (400, 210). The search for other controls below needs screen
    // pixels again.
    const Vec2 over = *shown_.over / space_.scale;
    const engine::Rect spot{within(over.x - size.x / 2, size.x, space_.size.x),
                            within(over.y - size.y, size.y, space_.size.y), size.x, size.y};
    const engine::Control* all = &button_;
    while (all->parent()) all = all->parent();
    const double scale = space_.scale;
    const engine::Rect seen{spot.x * scale, spot.y * scale, spot.width * scale, spot.height * scale};
    return is_taken(seen, *all, button_) ? std::nullopt : std::optional(spot);
}

void Prompt::place() {
    // The key changes the margins and so the least width, which is read next. Whether it points is
    // only known after floating(), hence the second call.
    button_.set_pointing(floats_, has_key());
    const double width = std::min(std::max(shown_.least_size.x, button_.least_width() + 2 * beside_words),
                                  space_.size.x - 2 * edge),
                 height = std::max(shown_.least_size.y, space_.touch ? space_.finger : 0);
    const std::optional<engine::Rect> free = floating({width, height});
    floats_ = free.has_value();
    button_.set_pointing(floats_, has_key());
    if (free) return button_.place(*free);
    if (space_.touch && !space_.upright()) {  // for the right thumb, and below oneself
        // Between the stick and the buttons at the right, against the right end of that gap and no
        // wider than it.
        const double left = space_.stick_center().x + space_.stick_radius() + HudSpace::gap,
                     right = space_.cell(-1, 1).x - HudSpace::gap, across = std::min(width, right - left);
        return button_.place({right - across, space_.cell(0, 1).bottom() - height, across, height});
    }
    const double bottom = space_.upright() ? space_.hands_top() - HudSpace::gap
                                           : space_.size.y - space_.safe_area.bottom - above_edge,
                 low = std::max(height, space_.finger);
    button_.place({(space_.size.x - width) / 2, bottom - low, width, low});
}

}  // namespace game
