#include "engine/ui/list.h"

#include "engine/ui/scroll_area.h"
#include "engine/ui/ui.h"

namespace engine {

// List

List::List(std::vector<ListItem> items, std::function<void(const ListItem&)> tell)
    : Control(Kind::list), on_pick(std::move(tell)), items_(std::move(items)) {
    set_pointer_use(PointerUse::stop);
    set_focusable(true);
}

void List::set_items(std::vector<ListItem> items) {
    items_ = std::move(items);
    selected_ = pointed_ = -1;
    remeasure();
}

void List::select(int index) {
    selected_ = index < static_cast<int>(items_.size()) ? index : -1;
    redraw();
}

double List::row_height() const {
    double height = lettering().line_height();
    for (const ListItem& item : items_)
        if (item.icon) height = std::max(height, item.icon->size.y);
    return std::max(std::ceil(height) + look(&Look::gap), look(&Look::least_row));
}

Rect List::row(int index) const { return {0, row_height() * index, size().x, row_height()}; }

int List::row_at(Vec2 point) const {
    const int row = static_cast<int>(std::floor(point.y / row_height()));
    const bool there = point.x >= 0 && point.x < size().x && row >= 0 && row < static_cast<int>(items_.size());
    return there && items_[static_cast<std::size_t>(row)].enabled ? row : -1;
}

void List::pick(int index) {
    select(index);
    const ListItem chosen = items_[static_cast<std::size_t>(index)];
    if (const auto tell = on_pick) tell(chosen);
}

bool List::pointer(const PointerEvent& event) {
    const int row = event.phase == Phase::cancel ? -1 : row_at(event.position);
    if (std::exchange(pointed_, row) != row) redraw();
    if (event.phase == Phase::release && row >= 0) pick(row);
    return true;
}

bool List::key(const KeyEvent& event) {
    const int step = event.key == Key::down ? 1 : event.key == Key::up ? -1 : 0;
    if (step != 0) {
        int next = selected_ + step;
        while (next >= 0 && next < static_cast<int>(items_.size()) && !items_[static_cast<std::size_t>(next)].enabled)
            next += step;
        if (next < 0 || next >= static_cast<int>(items_.size())) return false;
        select(next);
        ui()->follow_focus();
        return true;
    }
    if ((event.key != Key::enter && event.key != Key::space) || selected_ < 0) return false;
    pick(selected_);
    return true;
}

void List::state_changed() {
    if (!hovered()) pointed_ = -1;
    redraw();
}

double List::measure_width() const {
    double width = 0;
    for (const ListItem& item : items_)
        width = std::max(width, lettering().width(item.text) + (item.icon ? item.icon->size.x + look(&Look::gap) : 0));
    return std::ceil(width) + 2 * look(&Look::gap);
}

void List::draw(const Painter& painter) const {
    const Lettering letters = lettering();
    const double gap = look(&Look::gap);
    for (int i = 0; i < static_cast<int>(items_.size()); ++i) {
        const ListItem& item = items_[static_cast<std::size_t>(i)];
        const Rect area = row(i);
        if (i == selected_ || i == pointed_) look(&Look::selected).draw(painter, area);
        double left = gap;
        if (item.icon) {
            Painter pen = painter;
            const Vec2 size = item.icon->size;
            pen.region(item.icon->texture, item.icon->source,
                       {left, area.y + std::floor((area.height - size.y) / 2), size.x, size.y}, item.icon->tint);
            left += size.x + gap;
        }
        letters.draw(painter, letters.shorten(item.text, area.width - left - gap),
                     {left, area.y + std::floor((area.height - letters.line_height()) / 2)},
                     look(item.enabled ? &Look::text : &Look::text_disabled));
    }
}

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
    list_ = &panel_->add<ScrollArea>().content().add<List>(std::move(items), std::move(close_and_pick));
}

bool Menu::pointer(const PointerEvent& event) {
    if (event.phase == Phase::press) discard();
    return true;
}

bool Menu::key(const KeyEvent& event) {
    if (event.key == Key::escape) discard();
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
    menu_->list().grab_focus();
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
