#include "engine/ui/list.h"

#include "engine/ui/scroll_area.h"
#include "engine/ui/ui.h"

namespace engine {

namespace {

// A button without a frame.
class ListRow final : public Button {
public:
    using Button::Button;

private:
    double measure_width() const override {
        const double gap = look(&Look::gap);
        return std::ceil(lettering().width(text())) + 2 * gap + (icon() ? icon()->size.x + gap : 0);
    }
    double measure_height(double) const override {
        const double content = std::max(std::ceil(lettering().line_height()), icon() ? icon()->size.y : 0);
        return std::max(content + look(&Look::gap), look(&Look::least_row));
    }
    void draw(const Painter& painter) const override {
        if (enabled() && (on() || held() || hovered())) look(&Look::selected).draw(painter, {0, 0, size().x, size().y});
        const double gap = look(&Look::gap);
        double left = gap;
        if (icon()) {
            const Vec2 edges = icon()->size;
            Painter pen = painter;
            pen.region(icon()->texture, icon()->source, {left, std::floor((size().y - edges.y) / 2), edges.x, edges.y},
                       icon()->tint);
            left += edges.x + gap;
        }
        const Lettering letters = lettering();
        letters.draw(painter, letters.shorten(text(), size().x - left - gap),
                     {left, std::floor((size().y - letters.line_height()) / 2)}, ink());
    }
};

}  // namespace

// List

List::List(std::vector<ListItem> items, std::function<void(const ListItem&)> tell, Kind row_kind)
    : Column(0), on_pick(std::move(tell)), row_kind_(row_kind) {
    set_focusable(true);
    set_items(std::move(items));
}

void List::set_items(std::vector<ListItem> items) {
    items_ = std::move(items);
    selected_ = -1;
    clear();
    for (int i = 0; i < count(); ++i) {
        const ListItem& item = items_[static_cast<std::size_t>(i)];
        const auto press = [this, i] { pick(i); };
        auto& row = add<ListRow>(item.text, press, row_kind_);
        row.set_icon(item.icon);
        row.set_enabled(item.enabled);
        row.set_focusable(false);  // the list has it for all
    }
}

void List::select(int index) {
    if (selected_ >= 0) row(selected_).set_on(false);
    selected_ = index < count() ? index : -1;
    if (selected_ >= 0) row(selected_).set_on(true);
}

void List::pick(int index) {
    select(index);
    if (focusable()) grab_focus();
    const ListItem chosen = items_[static_cast<std::size_t>(index)];
    if (const auto tell = on_pick) tell(chosen);
}

bool List::key(const KeyEvent& event) {
    if (event.key == Key::down || event.key == Key::up) {
        const int step = event.key == Key::down ? 1 : -1;
        int next = selected_ + step;
        while (next >= 0 && next < count() && !row(next).enabled()) next += step;
        if (next < 0 || next >= count()) return false;
        select(next);
        reveal(row(next).rect());
        return true;
    }
    if ((event.key != Key::enter && event.key != Key::space) || selected_ < 0) return false;
    pick(selected_);
    return true;
}

Rect List::caret_area() const { return selected_ < 0 ? Rect{} : row(selected_).rect(); }

// Menu

Menu::Menu(std::vector<ListItem> items, const Rect& at, std::function<void(const ListItem&)> on_pick)
    : Layer(popups), at_(at) {
    set_pointer_use(PointerUse::stop);
    panel_ = &add<Panel>(Kind::menu);
    auto close_and_pick = [this, tell = std::move(on_pick)](const ListItem& item) {
        const auto call = tell;
        const ListItem chosen = item;
        discard();
        if (call) call(chosen);
    };
    list_ = &panel_->add<ScrollArea>().content().add<List>(std::move(items), std::move(close_and_pick), Kind::menu);
    list_->set_focusable(false);  // whoever had the focus has it again when the menu goes
}

bool Menu::pointer(const PointerEvent& event) {
    if (event.phase == Phase::press) discard();
    return true;
}

bool Menu::key(const KeyEvent& event) {
    if (event.key == Key::escape)
        discard();
    else
        list_->key(event);
    return true;
}

void Menu::arrange() {
    const Insets& around = panel_->look(&Look::panel).margins;
    const double width = std::min(size().x, std::max(at_.width, list_->least_width() + around.left + around.right));
    const double wish = list_->least_height(width) + around.top + around.bottom;
    const double below = size().y - at_.bottom(), above = at_.y;
    const bool opens_below = wish <= below || below >= above;
    const double height = std::min(wish, opens_below ? below : above);
    give(*panel_,
         {std::clamp(at_.x, 0.0, size().x - width), opens_below ? at_.bottom() : at_.y - height, width, height});
}

// DropDown

DropDown::DropDown(std::vector<ListItem> items, int selected, std::function<void(const ListItem&)> tell)
    : Button(
          {}, [this] { open(); }, Kind::drop_down),
      on_pick(std::move(tell)) {
    set_text_align(Align::start);
    set_items(std::move(items), selected);
}

void DropDown::set_items(std::vector<ListItem> items, int selected) {
    items_ = std::move(items);
    menu_.reset();
    select(selected);
}

void DropDown::select(int index) {
    selected_ = index >= 0 && index < static_cast<int>(items_.size()) ? index : -1;
    set_text(selected_ < 0 ? std::string() : items_[static_cast<std::size_t>(selected_)].text);
}

void DropDown::open() {
    menu_ = ui()->add<Menu>(items_, global_rect(), [this](const ListItem& item) {
        const auto at = std::find_if(items_.begin(), items_.end(), [&](const ListItem& i) { return i.id == item.id; });
        select(static_cast<int>(at - items_.begin()));
        if (const auto tell = on_pick) tell(item);
    });
    menu_->list().select(selected_);
}

double DropDown::mark_width() const { return std::ceil(lettering().line_height()); }

double DropDown::measure_width() const {
    double widest = 0;
    for (const ListItem& item : items_) widest = std::max(widest, lettering().width(item.text));
    return Button::measure_width() + std::ceil(widest - lettering().width(text()));
}

void DropDown::draw(const Painter& painter) const {
    Button::draw(painter);
    const double half = std::floor(lettering().line_height() / 4);
    const Vec2 tip{size().x - look(&Look::normal).margins.right - half, std::floor(size().y / 2) + half / 2};
    const Vec2 arrow[] = {tip + Vec2{-half, -half}, tip + Vec2{half, -half}, tip};
    Painter(painter).polygon(arrow, ink());
}

}  // namespace engine
