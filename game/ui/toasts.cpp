/*
 * Shows one message at a time in a glass pane. show() replaces what is there, add() lets its text
 * wait in next_, and remind() gives way to other news. update() has to run steadily: it counts the
 * time down, fetches what waits and hides the pane. While left_ is above 0 a message is current,
 * even if something covers it.
 */
#include "game/ui/toasts.h"

#include "game/ui/glass_pane.h"

namespace game {
namespace {

constexpr double seconds = 4;
constexpr double quiet_seconds = 30;
// This one runs on while the news is covered, the 4 seconds do not. After 7 seconds under a
// window, 3 are left to read it.
constexpr double fresh_seconds = 10;
constexpr engine::Insets around{14, 8, 14, 8};

// As wide as what it says, and no wider than there is room: long news goes on in the next line.
class Words final : public engine::Label {
public:
    void set_room(double room) {
        if (std::exchange(room_, room) != room) remeasure();
    }

protected:
    double measure_width() const override { return std::min(room_, std::ceil(lettering().width(text()))); }

private:
    double room_ = 0;
};

}  // namespace

Toasts::Toasts(engine::Ui& ui, const DesignTheme& theme)
    : ui_(ui),
      layer_(ui, HudLayer::WhileEditing::shown),
      pane_(layer_.canvas().add<GlassPane>(theme, around)),
      text_(pane_.add<Words>()) {
    text_.set_wrap(true);
    text_.set_text_align(engine::Align::center);
    text_.restyle().text = theme.palette().ink;
    pane_.set_visible(false);
}

void Toasts::show(std::string text) {
    text_.set_text(std::move(text));
    pane_.set_visible(true);
    left_ = seconds;
    fresh_ = fresh_seconds;
}

// One place to wait: a further text replaces the one that waits.
void Toasts::add(std::string text) {
    if (left_ > 0)
        next_ = std::move(text);
    else
        show(std::move(text));
}

void Toasts::take_back(std::string_view text) {
    if (next_ == text) next_.clear();
    if (left_ <= 0 || text_.text() != text) return;
    left_ = 0;
    pane_.set_visible(false);
}

void Toasts::remind(std::string text) {
    if (left_ > 0 && text_.text() != reminder_) return;
    // Each call that gets here renews the silence, even one that shows nothing. Pressed at 0, 20
    // and 45 seconds, a key is explained at 0 alone: the second press moves the end from 30 to 50.
    if (std::exchange(quiet_until_[text], seconds_ + quiet_seconds) > seconds_) return;
    reminder_ = text;
    show(std::move(text));
}

void Toasts::update(double dt, bool covered) {
    seconds_ += dt;
    if (left_ <= 0 && !next_.empty()) show(std::exchange(next_, {}));
    if (left_ <= 0) return;
    fresh_ -= dt;
    covered |= lies_under_window();
    if (!covered) left_ -= dt;
    if (fresh_ <= 0) left_ = 0;
    pane_.set_visible(left_ > 0 && !covered);
}

bool Toasts::lies_under_window() const {
    // The pane's place counts even while it is hidden, so covered news can come back once the
    // window is gone.
    const engine::Rect own = pane_.global_rect();
    return std::ranges::any_of(ui_.root().children(), [&](const auto& layer) {  // the uppermost may be small
        const auto* window = dynamic_cast<const engine::Window*>(layer.get());
        return window && window->visible() && !window->global_rect().intersection(own).empty();
    });
}

void Toasts::lay_out(const HudSpace& space) {
    layer_.lay_out(space);
    text_.restyle().font_size = space.letters;
    const engine::Rect free = space.middle();
    // The pane is centred on the screen, so the nearer edge of the free part decides. With 1000
    // points, free from 200 to 900, half is 300, and the words get 600 - 28 = 572.
    const double middle = space.size.x / 2, half = std::min(middle - free.x, free.right() - middle);
    static_cast<Words&>(text_).set_room(2 * half - around.left - around.right);
    pane_.attach({0.5, 0}, {0, space.news_top()});
}

}  // namespace game
