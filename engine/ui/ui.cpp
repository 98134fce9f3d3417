#include "engine/ui/ui.h"

#include <set>

#include "engine/ui/label.h"

namespace engine {
namespace {

// What a control tells about itself beside the mouse, also while that changes.
class Hint final : public Panel {
public:
    Hint(Control& about, Vec2 mouse)
        : Panel(Kind::tooltip), about_(about), mouse_(mouse), text_(add<Label>(about.tooltip())) {
        set_pointer_use(PointerUse::ignore);
    }
    void fit(Vec2 room) {
        const Vec2 size = least_size(), pointer{12, 20};
        place(Rect{std::clamp(mouse_.x + pointer.x, 0.0, std::max(0.0, room.x - size.x)),
                   mouse_.y + pointer.y + size.y <= room.y ? mouse_.y + pointer.y : mouse_.y - size.y - 4, size.x,
                   size.y});
    }

protected:
    bool tick(double) override {
        if (about_ && about_->tooltip() != text_.text()) {
            text_.set_text(about_->tooltip());
            fit(parent()->size());
        }
        return true;
    }

private:
    const Handle<Control> about_;
    const Vec2 mouse_;
    Label& text_;
};

}  // namespace

Ui::Ui(Host& host, ThemeRef theme) : host_(host) {
    root_.ui_ = this;
    root_.theme_ = std::move(theme);
    root_.rect_ = {0, 0, view_.size.x, view_.size.y};
}

Ui::~Ui() {
    root_.clear();
    while (!discarded_.empty()) std::exchange(discarded_, {}).clear();  // some discard others as they go
}

void Ui::set_view(const View& view) {
    if (view == view_) return;
    const bool turned = view.size.x != view_.size.x;
    view_ = view;
    root_.rect_ = {0, 0, view.size.x, view.size.y};
    follow_focus_ = true;
    root_.remeasure();
    if (turned) close_menus();  // what they stand beside is elsewhere now
}

void Ui::close_menus() {
    for (std::size_t i = root_.children().size(); i > 0; --i)
        if (layer(i - 1).order() == Layer::popups) layer(i - 1).discard();
}

Control& Ui::put(std::unique_ptr<Layer> added) {
    std::size_t place = root_.children().size();
    while (place > 0 && layer(place - 1).order() > added->order()) --place;
    return root_.insert(std::move(added), place);
}

void Ui::raise(Layer& raised) {
    auto& layers = root_.children_;
    auto at = std::find_if(layers.begin(), layers.end(), [&](const auto& child) { return child.get() == &raised; });
    for (; at != layers.end() && at + 1 != layers.end(); ++at) {
        if (static_cast<Layer&>(**(at + 1)).order() > raised.order()) break;
        std::swap(*at, *(at + 1));
    }
    root_.redraw();
}

Window* Ui::top_window() const {
    for (std::size_t i = root_.children().size(); i-- > 0;)
        if (auto* window = dynamic_cast<Window*>(&layer(i)); window && window->visible()) return window;
    return nullptr;
}

void Ui::close_windows() {
    std::set<const Window*> asked;  // once each: some answer with a question, in a window of its own
    for (Window* open = top_window(); open && asked.insert(open).second; open = top_window()) open->request_close();
}

Control* Ui::find(std::string_view name) {
    settle();
    Control* found = nullptr;
    for (std::size_t i = root_.children().size(); i-- > 0 && !found;)
        layer(i).each([&](Control& control) {
            if (control.accessible_name() != name || !control.shown()) return;
            if (!found || (found->pointer_use() == PointerUse::ignore && control.pointer_use() != PointerUse::ignore))
                found = &control;
        });
    return found;
}

void Ui::set_dresser(std::function<void(Control&)> dresser) {
    dresser_ = std::move(dresser);
    root_.each([this](Control& control) {
        control.dressed_ = false;
        ask_dressing(control);
    });
}

void Ui::settle() {
    dressing_ = true;
    for (std::size_t i = 0; i < undressed_.size(); ++i) {  // grows by what the dresser adds
        const Handle<Control> control = undressed_[i];
        if (!control || control->dressed_ || control->ui_ != this) continue;
        if (dresser_) dresser_(*control);
        if (control) control->dressed_ = true;
    }
    undressed_.clear();
    dressing_ = false;

    if (root_.stale_) root_.lay_out(), follow_focus_ |= bool(lifted_);
    if (std::exchange(follow_focus_, false)) lift_focus();
}

// Scrolls the focused control into sight. What the on-screen keyboard still covers then moves up with its layer.
void Ui::lift_focus() {
    if (Control* layer = std::exchange(lifted_, {}).get()) Control::give(*layer, root_.placed(*layer));
    Control* focused = focus();
    if (!focused) return;
    focused->reveal(focused->caret_area());

    if (focused->text_kind() == TextKind::none || view_.keyboard_height <= 0) return;
    constexpr double air = 8;
    const Rect caret = focused->caret_area();
    const Vec2 field = focused->to_view(caret.position());
    const double bottom = focused->to_view({caret.x, caret.bottom()}).y,
                 covered = bottom + air - (view_.size.y - view_.keyboard_height);
    Control* top = focused;
    while (top->parent() != &root_) top = top->parent();
    if (const double up = std::min(covered, field.y - air); up > 0) {
        Control::give(*top, top->rect().moved({0, -up}));
        lifted_ = top;
    }
}

bool Ui::has_just_closed(Vec2 point) const {
    const auto covers = [point](const auto& control) {
        const Layer& layer = static_cast<const Layer&>(*control);
        return layer.order() == Layer::windows && layer.visible() && layer.rect().contains(point);
    };
    return std::ranges::none_of(root_.children(), covers) &&
           std::ranges::any_of(closed_, [point](const Closed& window) { return window.place.contains(point); });
}

void Ui::note_closing(Layer& layer, bool shown) {
    if (std::exchange(layer.seen_, shown) && !shown && layer.order() == Layer::windows)
        closed_.push_back({layer.rect()});
}

void Ui::update(double seconds) {
    constexpr double lingers = 0.4;  // seconds
    for (Closed& window : closed_) window.ago += seconds;
    std::erase_if(closed_, [](const Closed& window) { return window.ago >= lingers; });
    for (const auto& control : std::exchange(discarded_, {}))
        if (auto* gone = dynamic_cast<Layer*>(control.get())) note_closing(*gone, false);
    if (focus_ && !focus_->shown()) set_focus(nullptr);
    drop_hidden();

    for (const Handle<Control>& control : std::exchange(moving_, {}))
        if (control && (!control->shown() || control->tick(seconds))) animate(*control);

    constexpr double comes_in = 0.1;  // seconds
    for (std::size_t i = 0; i < root_.children().size(); ++i) {
        Layer& window = layer(i);
        note_closing(window, window.visible());
        window.presence_ = std::clamp(window.presence_ + (window.visible() ? seconds : -seconds) / comes_in, 0.0, 1.0);
    }

    tell_host();
    if (mouse_) hover(under(*mouse_));

    const bool caret = caret_shown();
    blink_ += seconds;
    if (Control* focused = focus(); focused && caret != caret_shown()) focused->redraw();

    since_key_ += seconds;
    const double before = still_;
    still_ += seconds;
    constexpr double patience = 0.5;
    if (before < patience && still_ >= patience && !used_) show_tooltip();
}

void Ui::animate(Control& control) {
    const auto same = [&control](const Handle<Control>& other) { return other.get() == &control; };
    if (std::none_of(moving_.begin(), moving_.end(), same)) moving_.push_back(control);
}

bool Ui::caret_shown() const { return std::fmod(blink_, 1.0) < 0.5; }

void Ui::show_tooltip() {
    Control* about = hovered();
    while (about && about->tooltip().empty()) about = about->parent();
    if (!about || !mouse_) return;
    tooltip_ = add<Layer>(Layer::tooltips);
    auto& hint = tooltip_->add<Hint>(*about, *mouse_);
    hint.fit(view_.size);
    animate(hint);
    settle();
}

void Ui::hide_tooltip() {
    tooltip_.reset();
    still_ = std::numeric_limits<double>::infinity();
}

// Windows rise into their place, and sink as they go. Only their pictures do: they are laid out and used there at once.
void Ui::draw(const Painter& painter) {
    constexpr double rise = 16, pixel = 2;
    settle();
    for (std::size_t i = 0; i < root_.children().size(); ++i) {
        Layer& drawn = layer(i);
        const bool passes = drawn.order() == Layer::windows && drawn.presence_ < 1;
        Painter pen = painter;
        if (passes) {
            const double below = rise * (1 - drawn.presence_);
            pen = painter.moved({0, pixel * std::round(below / pixel)}).faded(static_cast<float>(drawn.presence_));
        }
        if (!drawn.visible()) {
            if (passes && drawn.presence_ > 0) pen.replay(drawn.picture_);
            continue;
        }
        if (!drawn.drawn_) {
            drawn.picture_.clear();
            drawn.apart_.clear();
            drawn_apart_ = &drawn.apart_;
            drawn.draw_all(Painter(drawn.picture_).on_layer(drawn.order()), {0, 0, view_.size.x, view_.size.y});
            drawn_apart_ = nullptr;
        }
        pen.replay(drawn.picture_);
        for (const Control* apart : drawn.apart_) apart->replay_apart(pen);
    }
}

}  // namespace engine
