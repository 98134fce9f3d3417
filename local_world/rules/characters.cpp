#include "local_world/rules/characters.h"

#include "engine/base/json.h"
#include "local_world/report.h"

namespace local_world {
namespace {

constexpr int beats_between_saves = 100;  // five seconds

}  // namespace

Characters::Characters(const Realm& realm, Store& store, Tickets& tickets, const Wearables& catalog,
                       const Movement& movement)
    : world_(realm.world),
      store_(store),
      tickets_(tickets),
      catalog_(catalog),
      movement_(movement),
      fighters_(realm.fighters),
      bag_(realm.bag) {
    world_.on_call_before_joining("join_android_room_v1",
                                  [this](Visitor& visitor, std::string ticket) { return join(visitor, ticket); });
    world_.on_call("heartbeat", [](Visitor&) -> Result<void> { return {}; });
    connections_.push_back(world_.left.connect([this](Visitor& visitor) { leave(visitor); }));
    connections_.push_back(world_.beating.connect([this] {
        // To write all of it in one beat would hold up everyone.
        if (++beats_since_save_ == beats_between_saves / 2) fighters_.save();
        if (beats_since_save_ >= beats_between_saves) save_places();
    }));
}

Result<void> Characters::join(Visitor& visitor, const std::string& ticket) {
    const std::int64_t account = tickets_.redeem(ticket, visitor.identity, world_.now());
    if (!account) return Error{"That took too long. Try again"};
    if (const auto found = here_.find(account); found != here_.end()) {
        Visitor& last = *found->second;  // perhaps a connection that was cut and never closed: nobody can tell
        // It is gone, also where this call is refused.
        world_.transact([&] { leave(last); });
        last.account = 0;
        world_.hang_up(last, Goodbye::taken_over, "Connected again");
    }
    const Result<Character> character = store_.character(account);
    if (!character) return Error{character.error()};
    const Result<std::optional<Condition>> condition = store_.condition(account);
    if (!condition) return Error{condition.error()};  // the next save would write over what can't be read now
    PlayerRow row;
    row.actor = visitor.actor;
    row.name = character->name;
    row.place = movement_.free_place(visitor.actor, character->place);
    row.rotation = character->rotation;
    row.updated_at = world_.now();
    world_.tables.players.put(std::move(row));
    fighters_.enter(visitor.actor, account, condition->value_or(Condition()));
    if (character->mounted && !fighters_.may_mount(*fighters_.find(visitor.actor)))
        if (const auto got_off = store_.set_mounted(account, false); !got_off) report(got_off.error());
    if (const auto dressed = put_on(visitor.actor, account); !dressed) report(dressed.error());
    visitor.account = account;
    here_[account] = &visitor;
    world_.joined.emit(visitor);
    return {};
}

Result<void> Characters::put_on(const std::string& actor, std::int64_t account) {
    const Result<Character> character = store_.character(account);
    if (!character) return Error{character.error()};
    const Result<std::vector<Item>> items = store_.items(account);
    if (!items) return Error{items.error()};
    std::vector<std::string> worn;
    Gear gear;
    for (const Item& item : *items) {
        if (!item.equipped) continue;
        worn.push_back(item.kind);
        const Tiers::Worth worth = bag_.tiers().worth(item);
        gear.attack_power += worth.attack_power;
        gear.defence += worth.defence;
    }
    const Outfit outfit = outfit_of(catalog_, worn, character->mounted);
    wear(world_.tables, actor, outfit);
    gear.weapon = outfit.weapon;
    gear.mounted = outfit.mounted;
    fighters_.equip(actor, gear);
    return {};
}

void Characters::dress(std::int64_t account) {
    const auto found = here_.find(account);
    if (found == here_.end()) return;
    world_.transact([&] {
        if (const auto dressed = put_on(found->second->actor, account); !dressed) report(dressed.error());
    });
}

void Characters::leave(Visitor& visitor) {
    if (!visitor.account) return;
    fighters_.leave(visitor.actor);  // first: it may change the place
    save({&visitor});
    here_.erase(visitor.account);
    world_.tables.players.erase(visitor.actor);
    undress(world_.tables, visitor.actor);
}

void Characters::save() {
    fighters_.save();
    save_places();
}

void Characters::save_places() {
    beats_since_save_ = 0;
    std::vector<const Visitor*> visitors;
    for (const auto& [account, visitor] : here_) visitors.push_back(visitor);
    save(visitors);
}

void Characters::save(const std::vector<const Visitor*>& visitors) {
    std::vector<Character> characters;
    for (const Visitor* visitor : visitors)
        if (const PlayerRow* row = world_.tables.players.find(visitor->actor))
            characters.push_back({visitor->account, row->name, row->place, row->rotation, false});
    if (characters.empty()) return;
    if (const auto saved = store_.save_places(characters); !saved) report(saved.error());
}

}  // namespace local_world
