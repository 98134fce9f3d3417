/*
 * Lets the player try equipment on the figure through three lists. The loadout last accepted is
 * the one truth: a choice builds a wish from it, the wish goes to the figure, and the lists are
 * then set again from whatever is worn. Saved equipment takes the same way once the world has
 * answered. Two epochs tell a late answer whether it is still wanted.
 */
#include "game/items/equipment_lab.h"

#include "engine/ui/ui.h"

namespace game {
namespace {

using State = StateLine::State;

constexpr double width = 452, narrow = 300;  // the latter on phones: beside the figure

struct Choice {
    const char *label, *kind;
};
constexpr Choice armors[] = {
    {"No armor", "none"}, {"Virivar outfit", "verdant_set"}, {"Metal armor · full coverage", "metal_set"}};
constexpr Choice weapons[] = {
    {"Unarmed", "none"}, {"Pump Tamrik", "tamrik"}, {"Lightsaber", "lightsaber"}, {"Pixel Blaster", "pixel_blaster"}};
struct Movement {
    const char *label, *id;
    std::string_view back;
    Mobility mobility;
};
// Thing on the back and mobility together make a choice; the id serves only the message, which is
// why "ground" may stand here twice.
constexpr Movement movements[] = {{"On foot", "ground", no_item, Mobility::ground},
                                  {"White wings · on foot", "ground", wings, Mobility::ground},
                                  {"White wings · flying", "flight", wings, Mobility::flight},
                                  {"Original cycle · riding", "cycle", no_item, Mobility::cycle}};

// Each item's number is its position in the array, because the list's size is read before the item
// is added. The selection can therefore index the same array, and both must keep one order.
template <class Choices>
std::vector<engine::ListItem> labels(const Choices& choices) {
    std::vector<engine::ListItem> items;
    for (const auto& choice : choices) items.push_back({choice.label, static_cast<int>(items.size())});
    return items;
}

}  // namespace

EquipmentLab::EquipmentLab(engine::Ui& ui, const Interface& interface, const LoadoutResolver& resolver,
                           WorldConnection* connection, Wear wear, bool master)
    : resolver_(resolver),
      connection_(connection),
      wear_(std::move(wear)),
      sheet_(ui.add<Sheet>(interface, SheetForm{.title = "Equipment & pose lab",
                                                .icon = "equip",
                                                .width = width,
                                                .phone_width = narrow,
                                                .closer = interface.theme.mobile() ? "Close" : "",
                                                .modal = false,
                                                .master = master,
                                                .corner = {0, 0.5},  // beside the figure that it dresses
                                                .apart = {24, 0}})) {
    auto& body = sheet_->body();
    add_words(body, "Preview poses · saved items stay unchanged", Tone::quiet);
    const auto list = [&](std::vector<engine::ListItem> items, const char* name) {
        // Starts with nothing chosen; sync fills in the selection when the sheet opens.
        auto& choices = body.add<engine::DropDown>(std::move(items), -1, [this](const auto&) { choose(); });
        choices.set_accessible_name(name);
        return &choices;
    };
    armor_ = list(labels(armors), "Armor");
    weapon_ = list(labels(weapons), "Weapon");
    movement_ = list(labels(movements), "Movement");
    auto& saved = body.add<engine::Button>("Use saved equipment", [this] { tasks_.start(wear_saved()); });
    set_picture(saved, "inventory");
    line_ = &body.add<StateLine>(interface);
}

void EquipmentLab::open(const Loadout& worn) {
    worn_ = worn;
    sync();
    line_->say(State::good, "Weapon selects the pose. Mounted weapons are stowed.");
    sheet_->open();
}

// Works backwards from the worn loadout to the entries that describe it. The parts belonging to
// the body are taken out first, so that only the clothes are compared with each armor choice.
void EquipmentLab::sync() {
    std::vector<std::string> clothes = worn_.armor;
    const std::vector<std::string> body = resolver_.body_of(worn_);
    std::erase_if(clothes, [&](const std::string& kind) { return std::ranges::count(body, kind) > 0; });
    int armor = -1, weapon = -1, movement = -1;  // -1: none of them
    for (int i = 0; const Choice& choice : armors) {
        const std::vector<std::string> pieces = resolver_.pieces_of(choice.kind);
        // The order of the pieces does not matter, but their number does: one piece more or less
        // and the set is not recognised.
        if (std::is_permutation(pieces.begin(), pieces.end(), clothes.begin(), clothes.end())) armor = i;
        ++i;
    }
    for (int i = 0; const Choice& choice : weapons) {
        if (worn_.weapon == choice.kind) weapon = i;
        ++i;
    }
    for (int i = 0; const Movement& choice : movements) {
        // The back is compared only on foot, where it tells the two ground entries apart. Someone
        // flying matches the flight entry whatever the back carries.
        if (worn_.mobility == choice.mobility && (worn_.mobility != Mobility::ground || worn_.back == choice.back))
            movement = i;
        ++i;
    }
    armor_->select(armor);
    if (armor < 0) armor_->set_text("Your own clothes");
    weapon_->select(weapon);
    movement_->select(movement);
}

// What no list names stays as it is.
void EquipmentLab::choose() {
    Loadout wish = worn_;
    if (const int armor = armor_->selected(); armor >= 0) {
        // The outfit is replaced as a whole: the body's own parts, then the pieces of the chosen
        // set, so nothing of the previous set remains. Without a recognised choice the worn armor
        // stays untouched.
        wish.armor = resolver_.body_of(worn_);
        for (std::string& kind : resolver_.pieces_of(armors[armor].kind)) wish.armor.push_back(std::move(kind));
        std::ranges::sort(wish.armor);
    }
    if (weapon_->selected() >= 0) wish.weapon = weapons[weapon_->selected()].kind;
    const Movement& movement = movements[std::max(0, movement_->selected())];
    wish.back = movement.back;
    wish.mobility = movement.mobility;
    // Says nothing on failure, since change has already put the reason in the line.
    if (change(wish))
        line_->say(State::good, fmt::format("Pose and layers updated · {} · {}", wish.weapon, movement.id));
}

// The figure is asked first, and only its consent moves the loadout and the epoch. The lists are
// set again in either case, so after a refusal they return to what is still worn.
bool EquipmentLab::change(const Loadout& loadout) {
    const engine::Result<void> done = wear_(loadout);
    if (done) {
        worn_ = loadout;
        changed_.advance();
    } else {
        line_->say(State::failed, done.error());
    }
    sync();
    return bool(done);
}

engine::Task<> EquipmentLab::wear_saved() {
    if (!connection_) co_return line_->say(State::failed, "Sign in to read your saved inventory.");
    // Advancing before the guard is taken makes this question the newest and outdates those still
    // waiting. The second guard notes the preview as it is before the wait.
    asked_.advance();
    const engine::Guard newest(asked_), unchanged(changed_);
    line_->say(State::busy, "Reading saved equipment…");
    engine::Json question = {{"action", "list"}};
    const ApiResult reply = co_await connection_->api("/api/inventory", std::move(question));
    // An answer overtaken by a later question, or arriving at a closed sheet, is dropped silently.
    // This comes first so that it cannot overwrite the newer question's message.
    if (!newest.holds() || !sheet_->visible()) co_return;
    // The player changed the preview during the wait, and that choice wins over the saved
    // equipment.
    if (!unchanged.holds()) co_return line_->say(State::stale, "Preview changed while loading; try again.");
    // A failed reply and an inventory that cannot be read both end as null, and so in the same
    // message.
    const auto saved = reply ? Inventory::read(reply.data) : nullptr;
    if (!saved) co_return line_->say(State::failed, "No authoritative inventory snapshot");
    const ResolvedLoadout resolved = resolver_.resolve_saved(*saved);
    if (!resolved.supported) co_return line_->say(State::failed, resolved.reason);
    if (change(resolved.loadout)) line_->say(State::good, "Saved equipment shown · no inventory changes");
}

}  // namespace game
