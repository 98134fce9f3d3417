#include "game/items/bag_dialog.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/base/unguessable.h"
#include "engine/ui/ui.h"
#include "game/net/world_connection.h"
#include "game/ui/labels.h"
#include "game/ui/well.h"

namespace game {

using engine::Align;
using engine::Button;
using engine::Control;
using engine::Json;
using engine::Label;

namespace {

constexpr double widest = 1100;  // points

// A window with room for a large figure.
bool high(const Interface& interface) { return interface.display.size().y >= interface.theme.points(700); }

Purpose purpose_of(const ItemAction& action) {
    return action.id == "consume"   ? Purpose::use
           : action.id == "equip"   ? Purpose::equip
           : action.id == "unequip" ? Purpose::unequip
                                    : Purpose::plain;
}

// So that a bag with little in it looks like one.
class FreePlace final : public Control {
public:
    FreePlace(const DesignTheme& theme, double points) : ground_(theme.glass(theme.palette().edge, 0.45f)) {
        ground_.stroke = theme.palette().raised;
        set_minimum_size({theme.points(points), theme.points(points)});
    }

protected:
    void draw(const engine::Painter& painter) const override {
        ground_.draw(painter, engine::Rect{0, 0, size().x, size().y}.grown(-3));
    }

private:
    PixelFrame ground_;
};

// The first child stands between the two others, and behind them: wings reach farther than there is room.
class Flanked final : public engine::Row {
protected:
    void arrange() override {
        Row::arrange();
        Control &middle = *children()[0], &left = *children()[1];
        const engine::Rect first = middle.rect(), second = left.rect();
        give(left, {first.x, second.y, second.width, second.height});
        give(middle, {second.right() - first.width, first.y, first.width, first.height});
    }
};

}  // namespace

BagDialog::BagDialog(engine::Services& services, const Interface& interface, WorldConnection& connection,
                     const ItemParts& items, std::shared_ptr<Wardrobe> wardrobe)
    : interface_(interface),
      connection_(connection),
      items_(items),
      cards_(items.catalog, items.cards),
      sheet_(services.ui.add<Sheet>(interface, SheetForm{.title = "INVENTORY",
                                                         .icon = "inventory",
                                                         .width = widest,
                                                         .closer = "OK",
                                                         .closer_for = Purpose::confirm})),
      details_(services.ui.add<Sheet>(
          interface, SheetForm{.width = 420, .phone_width = 620, .closer = "OK", .closer_for = Purpose::confirm})),
      question_(services.ui.add<Sheet>(interface, SheetForm{.title = "Destroy", .width = 380, .closer = "Cancel"})),
      halves_(sheet_->body().add<engine::Row>(24)),
      character_(halves_.add<Well>(interface.theme, *sheet_, 12)),
      bag_(halves_.add<engine::Column>()),
      inquiry_(connection, *sheet_, sheet_->line()),
      detail_inquiry_(connection, *details_, details_->line()) {
    sections_ = &sheet_->aside().add<engine::Tabs>();
    for (const char* section : {"Character", "Bag"}) sections_->add_tab(section).set_mark("awake", "yes");
    sections_->on_pick = [this](int) { fit(); };
    add_character(std::move(wardrobe));
    bag_.expand({1, 0});
    add_bag();
    sheet_->on_fit = [this] { sheet_->visible() ? populate() : fit(); };
    details_->on_fit = [this] {
        if (details_->visible()) fill_details();
    };
    sheet_->on_close_request = [this] { close(); };
    words_ = &add_words(question_->body(), "");
    auto& destroy = question_->add_button("Destroy 1", [this] {
        question_->hide();
        tasks_.start(dispose("destroy"));
    });
    set_purpose(destroy, Purpose::destroy);
}

// What is worn, in two columns around the figure.
void BagDialog::add_character(std::shared_ptr<Wardrobe> wardrobe) {
    auto& column = character_.add<engine::Column>();
    equipped_ = &add_words(column, "EQUIPPED", Tone::heading);
    auto& row = column.add<Flanked>();
    preview_ = &row.add<CharacterPreview>(std::move(wardrobe));
    preview_->expand({1, 0});
    const std::size_t half = (items_.slots.size() + 1) / 2;
    const auto add_slots = [&](std::size_t from, std::size_t to) {
        auto& side = row.add<engine::Column>();
        for (std::size_t i = from; i < to; ++i) {
            const EquipmentSlot& slot = items_.slots[i];
            slots_.push_back(&side.add<SlotButton>(interface_, items_.thumbnails, slot.id, slot.label,
                                                   [this, id = slot.id] { press_slot(id); }));
        }
    };
    add_slots(0, half);
    add_slots(half, items_.slots.size());
    others_ = &column.add<engine::Flow>();
}

void BagDialog::add_bag() {
    tiles_ = &bag_.add<engine::Flow>();
    pager_ = &bag_.add<engine::FoldingGrid>(4);
    const auto add_button = [this](const char* text, Purpose purpose, std::function<void()> press) {
        auto& button = pager_->add<Button>(text, std::move(press));
        set_purpose(button, purpose);
        button.set_accessible_name(text);
        button.expand({1, 0});
        return &button;
    };
    previous_ = add_button("Previous", Purpose::previous, [this] { turn_page(-1); });
    next_ = add_button("Next", Purpose::next, [this] { turn_page(1); });
    auto* newest = add_button("Newest", Purpose::next, [this] {
        newest_first_ = true;
        populate();
    });
    for (Button* turns : {previous_, next_, newest}) turns->set_mark("awake", "yes");
    refresh_ = add_button("Refresh", Purpose::refresh, [this] { tasks_.start(request({{"action", "list"}})); });
    all_ = &bag_.add<Button>("Show all bag items", [this] {
        slot_filter_.clear();
        newest_first_ = true;
        populate();
    });
    set_picture(*all_, "inventory");
}

void BagDialog::open(Contents contents) {
    contents_ = contents;
    slot_filter_.clear();
    newest_first_ = true;
    sections_->select(0);
    if (name_) name_->discard();
    const bool whole = contents == Contents::everything;
    sheet_->set_title(whole ? "INVENTORY" : "POTIONS");
    sheet_->set_width(whole ? widest : 720);
    if (whole) name_ = sheet_->aside().add<NameRow>(connection_, items_.naming);
    if (connection_.inventory()) (void)cards_.receive(connection_.inventory());  // what is known shows at once
    populate();
    sheet_->open();
    tasks_.start(request({{"action", "list"}}));
}

void BagDialog::close() {
    inquiry_.forget();
    detail_inquiry_.forget();
    question_->hide();
    details_->hide();
    sheet_->hide();
}

// Side by side where there is room, else one at a time.
void BagDialog::fit() {
    const double across = interface_.display.size().x / interface_.theme.points(1);
    const bool roomy = sheet_->shape() == Sheet::Shape::desktop, whole = contents_ == Contents::everything,
               both = whole && across >= 1000;
    const bool writes = interface_.display.keyboard_height() > 0 && !roomy;
    sections_->set_visible(whole && !both && !writes);
    character_.set_visible(both || (whole && sections_->selected() == 0));
    character_.expand({both ? 0.0 : 1.0, 0});
    bag_.set_visible(both || !character_.visible());
    const double words = across * std::min(1.0, interface_.theme.points(16) / interface_.theme.body_font());
    if (name_) {
        name_->set_visible(character_.visible());
        name_->fit(sheet_->shape() == Sheet::Shape::sideways ? NameRow::Room::little
                   : words < 370                             ? NameRow::Room::narrow
                   : words < 1000                            ? NameRow::Room::usual
                                                             : NameRow::Room::wide);
    }
    // Where there is room it is what one looks at first: its head between the slots, its arms below them. Without the
    // bag beside it, all of it stands between them.
    const double stretch = sheet_->stretch();  // the figure has whole pixels, as the letters do
    const bool large = roomy && high(interface_) && stretch < 1.3;
    const double height = !large ? 220 : both ? 366 : 250, width = large ? 124 : across < 340 ? 56 : 80;
    preview_->set_minimum_size(engine::Vec2{interface_.theme.points(width), interface_.theme.points(height)} *
                               (large ? stretch : 1));
    preview_->set_figure_height(large ? interface_.theme.points(230) : 0);
    const double slot = sheet_->shape() == Sheet::Shape::upright ? std::clamp((across - 166) / 2, 86.0, 140.0)
                        : roomy                                  ? 140
                                                                 : 96;
    for (SlotButton* button : slots_) button->set_minimum_size({interface_.theme.points(slot), 0});
    for (Button* button : {previous_, next_, refresh_}) {  // signs alone where there is no room for the words
        button->set_text(roomy ? std::string(button->accessible_name()) : "");
        button->expand({roomy ? 1.0 : 0.0, 0});
    }
    pager_->set_visible(roomy || slot_filter_.empty());
}

std::vector<CardStack> BagDialog::shown() const {
    std::vector<CardStack> stacks = cards_.bag();
    if (contents_ == Contents::potions)
        std::erase_if(stacks, [&](const CardStack& stack) { return !cards_.info(*stack.item).potion; });
    if (!slot_filter_.empty())
        std::erase_if(stacks, [&](const CardStack& stack) { return cards_.info(*stack.item).worn_in != slot_filter_; });
    return stacks;
}

void BagDialog::populate() {
    const std::vector<CardStack> stacks = shown();
    const std::size_t pages = std::max<std::size_t>(1, (stacks.size() + page_size - 1) / page_size);
    if (newest_first_ && !stacks.empty()) {
        std::size_t newest = 0;
        for (std::size_t i = 0; i < stacks.size(); ++i)
            if (stacks[i].newest >= stacks[newest].newest) newest = i;
        page_ = newest / page_size;
        newest_first_ = false;
    }
    page_ = std::min(page_, pages - 1);

    tiles_->clear();
    std::int64_t count = 0;
    for (const CardStack& stack : stacks) count += stack.count;
    const double across = interface_.display.size().x / interface_.theme.points(1);
    const double tile = sheet_->shape() == Sheet::Shape::upright ? std::floor((across - 85) / 4)  // four in a row
                                                                 : 72 * sheet_->stretch();
    for (std::size_t i = page_ * page_size; i < std::min(stacks.size(), (page_ + 1) * page_size); ++i)
        tiles_->add<CardTile>(
            items_, interface_.theme, cards_, stacks[i], [this, id = stacks[i].item->id] { show_details(id); }, tile);
    // As many as fit without scrolling. Upright the bag is as high as the character, or the tabs would jump.
    const std::size_t places = sheet_->shape() == Sheet::Shape::desktop    ? (high(interface_) ? 32 : 24)
                               : sheet_->shape() == Sheet::Shape::sideways ? 10
                               : contents_ == Contents::everything         ? 16
                                                                           : 12;
    while (tiles_->children().size() < places) tiles_->add<FreePlace>(interface_.theme, tile);
    previous_->set_enabled(page_ > 0);
    next_->set_enabled(page_ + 1 < pages);
    all_->set_visible(!slot_filter_.empty());
    fit();

    std::string status = fmt::format("{} · {} · {}/{} — {} a card for details", counted(std::ssize(stacks), "slot"),
                                     counted(count, "card"), page_ + 1, pages, tap(*sheet_->ui()));
    if (stacks.empty())
        status =
            contents_ == Contents::potions ? "No potions yet. Find them in slime drops." : "Your inventory is empty.";
    if (!slot_filter_.empty()) status = fmt::format("Choose {} · {}", slot_filter_, status);
    sheet_->say(std::move(status), Tone::quiet);
    fill_slots();
    if (!details_->visible()) return;
    if (cards_.find(selected_))
        fill_details();
    else
        details_->hide();
}

void BagDialog::fill_slots() {
    std::size_t seen = 0;
    for (SlotButton* slot : slots_) {
        const std::vector<const OwnedItem*> items = cards_.worn_in(slot->id);
        if (items.empty()) {
            slot->show({}, "Empty — choose from bag");
            continue;
        }
        ++seen;
        std::string told;
        for (const OwnedItem* item : items) told += (told.empty() ? "" : "\n") + cards_.info(*item).name;
        const OwnedItem& first = *items.front();
        slot->show(SlotButton::Worn{first.kind, cards_.info(first).name, cards_.rarity(first).color}, told);
    }
    others_->clear();
    std::vector<Button*> others;
    for (const OwnedItem& item : cards_.inventory().items) {
        const ItemInfo& info = cards_.info(item);
        const bool known = std::ranges::count(slots_, info.worn_in, [](auto* slot) { return slot->id; }) > 0;
        if (!item.equipped || known || info.category == "looks") continue;
        others.push_back(&others_->add<Button>(info.name, [this, id = item.id] { show_details(id); }));
        others.back()->set_accessible_name("Other equipped · " + info.name);
    }
    // Several have to fit side by side, or the figure would scroll away.
    if (others.size() == 1) others.front()->set_text(std::string(others.front()->accessible_name()));
    equipped_->set_text(fmt::format("EQUIPPED · {}", seen + others_->children().size()));
    preview_->update_snapshot(&cards_.inventory());
}

void BagDialog::press_slot(const std::string& slot) {
    if (inquiry_.busy()) return;
    if (const auto worn = cards_.worn_in(slot); !worn.empty()) return show_details(worn.front()->id);
    slot_filter_ = slot;
    newest_first_ = true;
    sections_->select(1);
    fit();
    populate();
}

void BagDialog::turn_page(int by) {
    page_ = static_cast<std::size_t>(std::max<std::int64_t>(0, static_cast<std::int64_t>(page_) + by));
    populate();
}

engine::Task<> BagDialog::request(Json body) {
    if (inquiry_.busy()) co_return;
    const auto answer = co_await inquiry_.ask("/api/inventory", std::move(body), "Updating cards…");
    if (!answer) co_return;
    const auto taken = cards_.receive(Inventory::read(*answer));
    populate();
    if (!taken) sheet_->say(taken.error(), Tone::warning);
}

void BagDialog::show_details(std::string id) {
    if (inquiry_.busy() || detail_inquiry_.busy()) return;
    selected_ = std::move(id);
    details_->say("");
    details_->open();  // first: it knows then how it is held
    fill_details();
}

void BagDialog::fill_details() {
    engine::Column& body = details_->body();
    body.clear();
    const OwnedItem* item = cards_.find(selected_);
    if (!item) return;
    const ItemInfo& info = cards_.info(*item);
    const Rarity& rarity = cards_.rarity(*item);
    details_->set_title(info.name, rarity.color);

    // What it is, and what can be done with it: side by side on a phone held sideways.
    auto& halves = body.add<engine::Box>(details_->shape() == Sheet::Shape::sideways ? engine::Box::Axis::across
                                                                                     : engine::Box::Axis::along);
    auto& head = halves.add<engine::Row>(16);
    head.expand({1, 0});
    auto& uses = halves.add<engine::Column>();
    uses.expand({1, 0});
    auto& picture = head.add<CardTile>(
        items_, interface_.theme, cards_, CardStack{item, 1}, [] {}, 124);
    picture.set_pointer_use(engine::PointerUse::ignore);
    picture.align(engine::Align::start, engine::Align::start);
    auto& words = head.add<engine::Column>();
    words.expand({1, 0});
    set_ink(add_words(words, rarity.label + (item->equipped ? " · Equipped" : "")), rarity.color);
    add_words(words, info.description);
    add_words(words, cards_.stats_text(*item), Tone::quiet);
    add_words(words, cards_.upgrade_text(*item), Tone::news);

    const auto add_button = [](Control& row, std::string text, std::function<void()> press) -> Button& {
        auto& button = row.add<Button>(std::move(text), std::move(press));
        button.expand({1, 0});
        return button;
    };
    auto& actions = uses.add<engine::FoldingGrid>(2);
    for (const ItemAction& action : items_.catalog.actions(*item, cards_.inventory().mount))
        if (action.id != "drop")
            details_->lead_with(set_purpose(add_button(actions, action.label, [this, id = action.id] { act(id); }),
                                            purpose_of(action)));
    const double apart = interface_.theme.points(12);  // nobody destroys by mistake
    auto& partings = uses.add<engine::FoldingGrid>(2, engine::Vec2{apart, apart});
    const bool disposable = cards_.disposable(*item);
    auto& drop = add_button(partings, "Drop 1", [this] { tasks_.start(dispose("drop")); });
    auto& destroy = add_button(partings, "Destroy 1", [this] { confirm_destroy(); });
    set_purpose(drop, Purpose::drop).set_enabled(disposable);
    set_purpose(destroy, Purpose::destroy).set_enabled(disposable);
    add_words(uses, cards_.parting_text(*item), Tone::quiet);
    if (!quick_slots || !info.potion) return;
    auto& quick = uses.add<engine::FoldingGrid>(2);
    for (const std::size_t slot : {0u, 1u})
        set_picture(add_button(quick, fmt::format("Quick slot {}", slot + 1),
                               [this, slot, kind = item->kind] {
                                   if (auto news = quick_slots(slot, kind)) details_->say(*std::move(news));
                               }),
                    "inventory");
}

void BagDialog::act(const std::string& action) {
    if (inquiry_.busy()) return;
    auto body = cards_.request(selected_, action, connection_.actor_id());
    details_->hide();
    if (!body) return sheet_->say("This card or action changed. Refresh your inventory.", Tone::warning);
    if (!std::exchange(slot_filter_, {}).empty()) {  // it was chosen for a free slot, and shows there
        sections_->select(0);
        populate();
    }
    tasks_.start(request(std::move(*body)));
}

void BagDialog::confirm_destroy() {
    const OwnedItem* item = cards_.find(selected_);
    if (!item || detail_inquiry_.busy()) return;
    words_->set_text(fmt::format("Permanently destroy one {}?\nThis cannot be undone.", cards_.info(*item).name));
    question_->open();
}

engine::Task<> BagDialog::dispose(std::string action) {
    const OwnedItem* item = cards_.find(selected_);
    if (!item || !cards_.disposable(*item) || detail_inquiry_.busy()) co_return;
    const std::string id = selected_, name = cards_.info(*item).name;
    const std::int64_t before = cards_.amount(id);
    const bool drops = action == "drop";
    Json wish = {{"action", std::move(action)},
                 {"itemId", id},
                 {"actorId", connection_.actor_id()},
                 {"commandId", engine::unguessable_hex(16)}};  // a repeated message does nothing twice
    const auto done = co_await detail_inquiry_.ask("/api/item-disposition", std::move(wish),
                                                   drops ? "Dropping card…" : "Destroying card…");
    if (!sheet_->visible()) co_return;  // the player has left
    if (done) details_->hide();
    // Without an answer nobody knows whether it happened: the list does.
    const std::string problem(details_->line().text());
    Json list = {{"action", "list"}};
    co_await request(std::move(list));
    if (done) co_return;
    if (cards_.amount(id) == before) co_return details_->say(problem, Tone::warning);
    details_->hide();
    sheet_->say(fmt::format("{} is {} all the same.", name, drops ? "dropped" : "destroyed"));
}

}  // namespace game
