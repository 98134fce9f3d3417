#include "engine/ui/list.h"

#include "engine/ui/ui.h"

namespace engine {

// A button without a frame, for whichever row it is lent to.
class List::Item final : public Button {
public:
    Item(List& list, Kind kind)
        : Button(
              {}, [this] { list_.pick(index_); }, kind),
          list_(list) {
        set_focusable(false);  // the list has it for all
    }

    void stand_for(int index) {
        const ListItem& item = list_.item(index);
        set_on(index == list_.selected_);
        if (index == std::exchange(index_, index) && revision_ == list_.revision_) return;
        revision_ = list_.revision_;
        set_text(item.text);
        set_enabled(item.enabled);
        set_icon(item.icon);
        redraw();
    }

private:
    double measure_width() const override { return 0; }
    double measure_height(double) const override { return 0; }
    void draw(const Painter& painter) const override {
        if (enabled() && (on() || held() || hovered())) look(&Look::selected).draw(painter, {0, 0, size().x, size().y});
        const double gap = look(&Look::gap);
        double left = gap;
        if (icon()) {
            icon()->draw(painter, {left, std::floor((size().y - icon()->size.y) / 2)});
            left += icon()->size.x + gap;
        }
        const Lettering letters = lettering();
        const double right = list_.draw_row(painter, index_, size());
        letters.draw(painter, letters.shorten(text(), size().x - left - std::max(gap, right)),
                     {left, std::floor((size().y - letters.line_height()) / 2)}, ink());
    }

    List& list_;
    int index_ = -1, revision_ = 0;
};

// List

List::List(std::vector<ListItem> items, std::function<void(const ListItem&)> tell, Kind row_kind)
    : Control(row_kind), on_pick(std::move(tell)) {
    set_focusable(true);
    set_items(std::move(items));
}

void List::set_items(std::vector<ListItem> items) {
    items_ = std::move(items);
    selected_ = -1;
    ++revision_;
    remeasure();
}

void List::select(int index) {
    selected_ = index < count() ? index : -1;
    show_rows();
}

void List::pick(int index) {
    select(index);
    if (focusable()) grab_focus();
    const ListItem chosen = item(index);
    if (const auto tell = on_pick) tell(chosen);
}

double List::row_height() const {
    double icon = 0;
    for (int i = 0; i < std::min(count(), measured); ++i)
        if (item(i).icon) icon = std::max(icon, item(i).icon->size.y);
    return std::max(std::max(std::ceil(lettering().line_height()), icon) + look(&Look::gap), look(&Look::least_row));
}

double List::measure_width() const {
    const Lettering letters = lettering();
    const double gap = look(&Look::gap);
    double width = 0;
    for (int i = 0; i < std::min(count(), measured); ++i)
        width = std::max(width, letters.width(item(i).text) + (item(i).icon ? item(i).icon->size.x + gap : 0));
    return std::ceil(width) + 2 * gap;
}

void List::arrange() {
    ScrollArea* const around = ScrollArea::around(*this);
    if (around != area_.get()) {
        area_ = around;
        scrolled_ = around ? around->scrolled.connect([this] { show_rows(); }) : Connection();
        if (around && selected_ >= 0) reveal(caret_area());
    }
    show_rows();
}

// One more than fits, as the first and last may be cut off. Each keeps its item while that is in sight.
void List::show_rows() {
    const double height = row_height();
    const Rect seen = area_ ? area_->seen_of(*this) : Rect{0, 0, size().x, size().y};
    const int rows = height > 0 ? std::min(count(), static_cast<int>(std::ceil(seen.height / height)) + 1) : 0;
    while (static_cast<int>(children().size()) > rows) children().back()->discard();
    while (static_cast<int>(children().size()) < rows) add<Item>(*this, kind());
    const int first = std::clamp(static_cast<int>(seen.y / std::max(1.0, height)), 0, count() - rows);
    for (int i = first; i < first + rows; ++i) {
        auto& row = static_cast<Item&>(*children()[static_cast<std::size_t>(i % rows)]);
        row.stand_for(i);
        give(row, {0, i * height, size().x, height});
    }
}

bool List::key(const KeyEvent& event) {
    if (event.key == Key::down || event.key == Key::up) {
        const int step = event.key == Key::down ? 1 : -1;
        int next = selected_ + step;
        while (next >= 0 && next < count() && !item(next).enabled) next += step;
        if (next < 0 || next >= count()) return false;
        select(next);
        reveal(row_area(next));
        return true;
    }
    if ((event.key != Key::enter && event.key != Key::space) || selected_ < 0) return false;
    if (!event.repeated) pick(selected_);  // the key that opened it may still be down
    return true;
}

Rect List::caret_area() const { return selected_ < 0 ? Rect{} : row_area(selected_); }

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
        const auto at = std::find_if(items_.begin(), items_.end(),
                                     [&](const ListItem& i) { return i.id == item.id && i.text == item.text; });
        select(static_cast<int>(at - items_.begin()));
        if (const auto tell = on_pick) tell(item);
    });
    menu_->set_theme(theme_in_force());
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
