#include "local_world/rules/rules.h"

#include "local_world/races/races.h"
#include "local_world/rules/belongings.h"
#include "local_world/rules/characters.h"
#include "local_world/rules/chat.h"
#include "local_world/rules/companions.h"
#include "local_world/rules/demo_party.h"
#include "local_world/rules/departed.h"
#include "local_world/rules/item_tools.h"
#include "local_world/rules/king.h"
#include "local_world/rules/loot.h"
#include "local_world/rules/map_console.h"
#include "local_world/rules/movement.h"
#include "local_world/rules/parties.h"
#include "local_world/rules/portals.h"
#include "local_world/rules/quests.h"
#include "local_world/rules/skill_layouts.h"
#include "local_world/rules/slimes.h"
#include "local_world/rules/sluice.h"

namespace local_world {

struct Rules::Documents {
    Crowd::Limits crowd;
    game::Places places;
    Movement::Data movement;
    Wearables catalog;
    Companions::Data companions;
    game::FightBook fight_book;
    Fighters::Data people;
    Slimes::Data slimes;
    Bag::Data bag;
    Loot::Data loot;
    Quests::Data quests;
    Sluice::Data sluice;
    King::Data king;
    DemoParty::Data demo_party;
    Races::Data races;
    MapConsole::Data map_console;
    ItemTools::Data item_tools;
    SkillLayouts::Data skill_layouts;
};

Result<Rules::Data> Rules::load(const engine::Package& package) {
    engine::Documents read(package);
    const auto data = std::make_shared<Documents>(Documents{.crowd = read.load<Crowd::Limits>(),
                                                            .places = read.load<game::Places>(),
                                                            .movement = read.load<Movement::Data>(),
                                                            .catalog = read.load<Wearables>(),
                                                            .companions = read.load<Companions::Data>(),
                                                            .fight_book = read.load<game::FightBook>(),
                                                            .people = read.load<Fighters::Data>(),
                                                            .slimes = read.load<Slimes::Data>(),
                                                            .bag = read.load<Bag::Data>(),
                                                            .loot = read.load<Loot::Data>(),
                                                            .quests = read.load<Quests::Data>(),
                                                            .sluice = read.load<Sluice::Data>(),
                                                            .king = read.load<King::Data>(),
                                                            .demo_party = read.load<DemoParty::Data>(),
                                                            .races = read.load<Races::Data>(),
                                                            .map_console = read.load<MapConsole::Data>(),
                                                            .item_tools = read.load<ItemTools::Data>(),
                                                            .skill_layouts = read.load<SkillLayouts::Data>()});
    return read.done(data);
}

// In this order they take their turn in each beat: a blow meets the places that were sent with it.
struct Rules::All {
    Data data;
    World& world;
    Store& store;
    Tickets& tickets;
    Requests& requests;
    engine::Random random;  // gives each rule its own, in this order

    game::Places places = data->places;
    const Realm realm{world, places, mobs, fighters, parties, bag};  // the last four are made below: names only
    const Ground meadow{places[0]};
    Ways ways{places};
    Movement movement{world, ways, data->movement};
    CombatEvents combat_events{world};
    Mobs mobs{world, combat_events};
    Fighters fighters{world, store, movement, combat_events, mobs, {meadow, data->fight_book, data->people}};
    Bag bag{world, store, data->catalog, fighters, data->bag};
    Characters characters{realm, store, tickets, data->catalog, movement};
    Presence presence{world};
    Parties parties{world, fighters, presence, places};
    Chat chat{world, store, parties};
    Companions companions{world, chat, data->catalog, next_random(), data->companions};
    Loot loot{realm, data->loot, next_random()};
    Quests quests{realm, store, requests, loot, data->quests};
    Slimes slimes{world, mobs, fighters, meadow, data->slimes, next_random()};
    Portals portals{world, fighters, places};
    Sluice sluice{realm, presence, portals, slimes, loot, quests, data->sluice, next_random()};
    King king{realm, loot, meadow, data->king, next_random()};
    DemoParty demo_party{realm, data->catalog, data->demo_party, next_random()};
    ItemTools item_tools{world, store, requests, bag, data->item_tools};
    Belongings belongings{realm, store, requests, data->catalog, characters, loot, item_tools};
    SkillLayouts skill_layouts{store, requests, data->skill_layouts};
    Races races{realm, store, requests, data->catalog, data->races, next_random()};
    MapConsole map_console{realm, requests, slimes, king, sluice, data->map_console};
    Departed departed{world, store};

private:
    engine::Random next_random() { return engine::Random(random.next()); }
};

Rules::Rules(World& world, Store& store, Tickets& tickets, Requests& requests, Data data, engine::Random random)
    : world_(world), all_(new All{std::move(data), world, store, tickets, requests, random}) {
    world.tables.crowd.limits = all_->data->crowd;
}

Rules::~Rules() = default;

Races& Rules::races() { return all_->races; }

std::set<std::string> Rules::fought_near(std::int64_t account) const {
    constexpr float near = 24;  // metres
    std::set<std::string> kinds;
    const Visitor* visitor = world_.visitor_of(account);
    const PlayerRow* player = visitor ? world_.tables.players.find(visitor->actor) : nullptr;
    if (!player) return kinds;
    all_->mobs.each([&](const Mob& mob) {
        if (mob.alive() && !mob.attackers.empty() && distance_between(mob.place, player->place) < near)
            kinds.emplace(kind_of(mob));
    });
    return kinds;
}

void Rules::hear(std::int64_t account, std::string_view map) {
    world_.transact([&] {
        all_->presence.hear(account, map);
        if (all_->presence.pastime(account) != "Racing") all_->races.stop_waiting(account);
    });
}

void Rules::save() { all_->characters.save(); }

}  // namespace local_world
