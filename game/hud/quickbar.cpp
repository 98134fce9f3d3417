#include "game/hud/quickbar.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/base/utf8.h"
#include "game/ui/glass_button.h"
#include "game/ui/labels.h"

namespace game {

using engine::Color;
using engine::Json;

namespace {

constexpr char policy_file[] = "ports/consumable-hud-v1/policy-v1.json";

constexpr double badly_hurt = 0.4;           // of one's health; a potion gives back somewhat more
constexpr std::size_t longest_reason = 100;  // characters

}  // namespace

engine::Result<QuickbarPolicy> QuickbarPolicy::load(const engine::Package& package) {
    engine::Documents documents(package);
    auto policy = documents.read(policy_file, [](const engine::JsonReader& json) {
        const engine::JsonReader usual = json["defaults"];
        return QuickbarPolicy{.usual = {usual[0].text(), usual[1].text()},
                              .storage = json["storage"].text(),
                              .endpoint = json["endpoint"].text(),
                              .hold_seconds = json["holdSeconds"].number(),
                              .potions = {}};
    });
    policy.potions = documents.load<Potions>();
    return documents.done(std::move(policy));
}

// A picture in the middle, what it is for in one corner, and how many there are in another.
class Quickbar::Cell final : public GlassButton {
public:
    using GlassButton::GlassButton;

    void show(std::optional<engine::Icon> icon, std::string_view caption = {}, Color color = {}, int count = -1) {
        icon_ = std::move(icon);
        caption_ = caption;
        color_ = color;
        count_ = count < 0 ? "" : fmt::format("×{}", count);
        faint_ = count == 0;
        redraw();
    }

protected:
    void draw(const engine::Painter& painter) const override {
        GlassButton::draw(painter);
        const double edge = size().x;
        if (icon_) {
            const bool alone = caption_.empty() && count_.empty();
            const engine::Vec2 corner = engine::Vec2{edge * (alone ? 0.5 : 0.62), edge / 2} - icon_->size / 2;
            painter.faded(faint_ ? 0.45f : 1)
                .region(icon_->texture, icon_->source,
                        {std::round(corner.x), std::round(corner.y), icon_->size.x, icon_->size.y});
        }
        const engine::Lettering letters = lettering();
        letters.draw(painter, caption_, {6, 4}, color_);
        letters.draw(painter, count_, {6, edge - 4 - letters.line_height()}, ink());
    }

private:
    std::optional<engine::Icon> icon_;
    std::string caption_, count_;
    Color color_;
    bool faint_ = false;
};

Quickbar::Quickbar(const Foreground& front, QuickbarPolicy policy, const ItemParts& items, KeyBindings& keys,
                   WorldLink world, CombatController& combat, Uses uses)
    : front_(front),
      policy_(std::move(policy)),
      catalog_(items.catalog),
      keys_(keys),
      world_(world),
      combat_(combat),
      uses_(std::move(uses)),
      kinds_(policy_.usual),
      cards_(items.catalog, items.cards),
      layer_(front.services.ui),
      bag_(layer_.canvas().add<Cell>(front.interface.theme, "", [this] { tap(Action::inventory); })),
      mount_(layer_.canvas().add<Cell>(front.interface.theme, "", [this] { tap(Action::mount); })),
      rebound_(keys.changed.connect([this] { sync(); })) {
    for (std::size_t place = 0; place < potions_.size(); ++place) {
        Cell& cell = layer_.canvas().add<Cell>(front.interface.theme, "", [this, place] { use(place); });
        cell.on_hold = [this, place] { choose(place); };
        cell.set_hold_time(policy_.hold_seconds);
        potions_[place] = &cell;
    }
    bag_.set_accessible_name("Inventory");
    mount_.set_accessible_name("Mount / dismount");
    bag_.set_visible(uses_.open_bag != nullptr);
    load();
    if (world.inventory()) take(world.inventory());
}

// ---- What lies there

void Quickbar::load() {
    const auto saved = front_.services.user_files.read_json(policy_.storage);
    const Json* kinds = saved ? engine::find(*saved, "kinds") : nullptr;
    if (!kinds || !kinds->is_array() || kinds->size() != kinds_.size()) return;
    QuickbarPolicy::Kinds known;
    for (std::size_t i = 0; i < known.size(); ++i) {
        const std::string* kind = engine::as_text((*kinds)[i]);
        if (!kind || (!kind->empty() && !catalog_.info(*kind).potion)) return;
        known[i] = *kind;
    }
    kinds_ = std::move(known);
}

std::optional<std::string> Quickbar::assign(std::size_t place, std::string_view kind) {
    if (busy_ || place >= kinds_.size() || (!kind.empty() && !catalog_.info(kind).potion)) return {};
    kinds_[place] = kind;
    const bool saved = static_cast<bool>(front_.services.user_files.write_json(policy_.storage, {{"kinds", kinds_}}));
    sync();
    return fmt::format("Slot {} updated{}", place + 1, saved ? "" : ", but only until you leave: saving failed");
}

void Quickbar::take(const std::shared_ptr<const Inventory>& inventory) {
    if (!cards_.receive(inventory)) return;
    known_ = true;
    sync();
}

std::int64_t Quickbar::count(std::string_view kind) const {
    std::int64_t count = 0;
    for (const OwnedItem& item : cards_.inventory().items)
        if (item.kind == kind) count += item.quantity();
    return count;
}

void Quickbar::lay_out(const HudSpace& space) {
    layer_.lay_out(space);
    const HudSpace::Quick places = space.quick();
    for (std::size_t i = 0; i < potions_.size(); ++i) potions_[i]->place(places.potions[i]);
    bag_.place(places.bag);
    mount_.place(places.mount);
    for (Cell* cell : {potions_[0], potions_[1], &bag_, &mount_}) {
        cell->restyle().font = front_.interface.theme.fonts().small;
        cell->restyle().font_size = space.small_letters();
    }
    sync();
}

void Quickbar::sync() {
    for (Cell* cell : {potions_[0], potions_[1], &bag_, &mount_}) cell->set_enabled(!busy_);
    const auto icon = [&](std::string_view role, int rows = 24) {
        return front_.interface.icons.texture(role, rows, 2, front_.interface.display.scale());
    };
    const auto explain = [this](Cell& cell, Action action) {
        cell.set_tooltip(with_key(cell.accessible_name(), front_.interface.theme.key_label(keys_.key_name(action))));
    };
    bag_.show(icon("inventory"));
    explain(bag_, Action::inventory);
    mount_.show(icon("mount"));
    explain(mount_, Action::mount);
    const auto& mount = cards_.inventory().mount;
    mount_.set_on(mount && mount->active);
    for (std::size_t place = 0; place < kinds_.size(); ++place) {
        const std::string& kind = kinds_[place];
        Cell& cell = *potions_[place];
        if (kind.empty()) {
            cell.show(icon("add"));
            cell.set_accessible_name(fmt::format("Potion {}", place + 1));
            cell.set_tooltip("Choose a consumable");
            continue;
        }
        const std::int64_t there = count(kind);
        const std::string& name = catalog_.info(kind).name;
        const Potion* potion = policy_.potions.find(kind);
        cell.show(icon(kind), potion ? potion->caption : "", potion ? potion->ink : Color(), static_cast<int>(there));
        cell.set_accessible_name(name);
        cell.set_tooltip(fmt::format("{} ×{} · Click to use · Hold to change", name, there));
    }
}

void Quickbar::update() {
    const bool needed = can_heal();
    for (std::size_t place = 0; place < kinds_.size(); ++place) potions_[place]->set_on(needed && heals(kinds_[place]));
}

bool Quickbar::heals(std::string_view kind) const {
    const Potion* potion = policy_.potions.find(kind);
    return potion && potion->health > 0 && count(kind) > 0;
}

bool Quickbar::can_heal() const {
    const CombatState& own = combat_.own();
    return own.alive() && own.health && *own.health < badly_hurt * own.max_health &&
           std::ranges::any_of(kinds_, [this](const std::string& kind) { return heals(kind); });
}

// ---- What they do

void Quickbar::tap(Action action) {
    if (uses_.put_away) uses_.put_away();
    if (!resting()) press(action);
}

bool Quickbar::press(Action action) {
    if (action == Action::inventory && uses_.open_bag) return uses_.open_bag(), true;
    if (action != Action::mount) return false;
    const auto& mount = cards_.inventory().mount;
    if (uses_.indoors && uses_.indoors() && !(mount && mount->active))
        front_.toasts.show("Mounts cannot be used indoors");
    else if (const OwnedItem* packed = packed_mount())
        front_.toasts.show(fmt::format("Equip the {} in your bag first", catalog_.info(packed->kind).name));
    else if (!busy_)
        tasks_.start(ride());
    return true;
}

const OwnedItem* Quickbar::packed_mount() const {
    constexpr std::string_view slot = "mount";
    if (!cards_.worn_in(slot).empty()) return nullptr;
    const auto& items = cards_.inventory().items;
    const auto mount =
        std::ranges::find(items, slot, [&](const OwnedItem& i) { return catalog_.info(i.kind).worn_in; });
    return mount == items.end() ? nullptr : &*mount;
}

void Quickbar::use(std::size_t place) {
    if (resting()) return;
    if (!known_)
        return front_.toasts.show(fmt::format("Inventory unavailable. {} Inventory to retry.",
                                              front_.services.ui.by_finger() ? "Tap" : "Click"));
    const std::string& kind = kinds_[place];
    const auto& items = cards_.inventory().items;
    const auto item = std::find_if(items.begin(), items.end(), [&](const OwnedItem& i) { return i.kind == kind; });
    if (kind.empty() || item == items.end()) {
        choose(place);
        if (uses_.offered) uses_.offered(*chooser_);
        return;
    }
    auto question = cards_.request(item->id, "consume", world_.actor_id());
    if (!question) return front_.toasts.show("Out of stock");
    (*question)["quick"] = true;
    tasks_.start(drink(*std::move(question), item->id, kind));
}

void Quickbar::refuse(const ApiResult& reply) {
    if (reply.stale) return;  // the line broke: the next list tells whether it was done
    front_.toasts.show(std::string(engine::first_characters(reply.error, longest_reason)));
}

engine::Task<> Quickbar::drink(Json question, std::string item, std::string kind) {
    busy_ = true;
    sync();
    const ApiResult reply = co_await world_.api(policy_.endpoint, std::move(question));
    busy_ = false;
    if (!reply) {
        refuse(reply);
    } else if (engine::text_or(reply.data, "consumedItemId") != item) {
        front_.toasts.show("Used item. Open Inventory to refresh.");
    } else {
        take_out(item);
        if (const Json* resources = engine::find(reply.data, "resources")) combat_.take_resources(*resources);
        front_.toasts.show(fmt::format("Used {}", catalog_.info(kind).name));
        if (const Potion* potion = policy_.potions.find(kind)) drunk.emit(*potion);
    }
    sync();
}

// One of them is gone, until the next list says so too.
void Quickbar::take_out(const std::string& id) {
    auto left = std::make_shared<Inventory>(cards_.inventory());
    const auto item = std::find_if(left->items.begin(), left->items.end(), [&](const auto& i) { return i.id == id; });
    if (item == left->items.end()) return;
    if (item->quantity() > 1)
        item->record["quantity"] = item->quantity() - 1;
    else
        left->items.erase(item);
    (void)cards_.receive(std::move(left));
}

engine::Task<> Quickbar::ride() {
    busy_ = true;
    sync();
    Json question = {{"action", "toggle_mount"}};
    const ApiResult reply = co_await world_.api(policy_.endpoint, std::move(question));
    busy_ = false;
    if (!reply)
        refuse(reply);
    else if (!cards_.receive(Inventory::read(reply.data)))
        front_.toasts.show("Open Inventory to check your mount.");
    sync();
}

void Quickbar::choose(std::size_t place) {
    if (resting()) return;
    chooser_ = front_.services.ui.add<Sheet>(
        front_.interface,
        SheetForm{
            .title = fmt::format("CONSUMABLE SLOT {}", place + 1), .icon = "hp_potion", .width = 400, .modal = false});
    chooser_->on_fit = [this] { chooser_->leave_hands_free(); };
    chooser_->on_press_outside = [this](engine::Vec2 at) {
        chooser_->hide();
        return std::ranges::any_of(potions_, [at](const Cell* cell) { return cell->global_rect().contains(at); });
    };
    const auto add = [&](std::string text, std::string kind) {
        return &chooser_->body().add<engine::Button>(std::move(text), [this, place, kind = std::move(kind)] {
            const auto news = assign(place, kind);
            if (!news) return;
            chooser_->hide();
            front_.toasts.show(*news);
        });
    };
    bool any = false;
    for (const std::string& kind : catalog_.potions())
        if (const std::int64_t there = count(kind); there > 0) {
            add(fmt::format("{} ×{}", catalog_.info(kind).name, there), kind)->set_icon(front_.interface.icon(kind));
            any = true;
        }
    if (!any) chooser_->body().add<engine::Label>("No consumables yet. Find potions in slime drops.").set_wrap(true);
    set_purpose(*add("Clear slot", ""), Purpose::clear);
    chooser_->open();
}

}  // namespace game
