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
    ItemCatalog catalog;
    Companions::Data companions;
    Ground ground;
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
};

Result<Rules::Data> Rules::load(const engine::Package& package) {
    engine::Documents read(package);
    const auto data = std::make_shared<Documents>(Documents{.crowd = read.load<Crowd::Limits>(),
                                                            .places = read.load<game::Places>(),
                                                            .movement = read.load<Movement::Data>(),
                                                            .catalog = read.load<ItemCatalog>(),
                                                            .companions = read.load<Companions::Data>(),
                                                            .ground = read.load<Ground>(),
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
                                                            .item_tools = read.load<ItemTools::Data>()});
    return read.done(data);
}

// In this order they take their turn in each beat: a blow meets the places that were sent with it.
struct Rules::All {
    All(World& world, Store& store, Tickets& tickets, Requests& requests, Data given, engine::Random random)
        : data(std::move(given)),
          places(data->places),
          ways(places),
          movement(world, ways, data->movement),
          combat_events(world),
          mobs(world, combat_events),
          fighters(world, store, movement, combat_events, mobs, data->ground, data->fight_book, data->people),
          bag(world, store, data->catalog, fighters, data->bag),
          characters(world, store, tickets, data->catalog, movement, fighters, bag),
          parties(world, fighters),
          chat(world, parties),
          companions(world, chat, data->catalog, engine::Random(random.next()), data->companions),
          loot(world, mobs, fighters, parties, bag, data->loot, engine::Random(random.next())),
          quests(store, requests, fighters, bag, loot, world, data->quests),
          slimes(world, mobs, fighters, data->ground, data->slimes, engine::Random(random.next())),
          portals(world, fighters, places),
          sluice(world, places, portals, fighters, slimes, parties, bag, quests, data->sluice,
                 engine::Random(random.next())),
          king(world, mobs, fighters, parties, bag, data->ground, data->king, engine::Random(random.next())),
          demo_party(world, mobs, fighters, parties, data->catalog, data->demo_party, engine::Random(random.next())),
          belongings(world, store, requests, data->catalog, characters, fighters, bag, loot),
          skill_layouts(store, requests),
          item_tools(store, requests, bag, data->item_tools),
          races(world, store, fighters, requests, data->catalog, data->races, engine::Random(random.next())),
          map_console(world, requests, ways, mobs, fighters, parties, slimes, king, sluice, data->map_console),
          departed(world, store) {}

    Data data;
    game::Places places;
    Ways ways;
    Movement movement;
    CombatEvents combat_events;
    Mobs mobs;
    Fighters fighters;
    Bag bag;
    Characters characters;
    Parties parties;
    Chat chat;
    Companions companions;
    Loot loot;
    Quests quests;
    Slimes slimes;
    Portals portals;
    Sluice sluice;
    King king;
    DemoParty demo_party;
    Belongings belongings;
    SkillLayouts skill_layouts;
    ItemTools item_tools;
    Races races;
    MapConsole map_console;
    Departed departed;
};

Rules::Rules(World& world, Store& store, Tickets& tickets, Requests& requests, Data data, engine::Random random)
    : world_(world), all_(std::make_unique<All>(world, store, tickets, requests, std::move(data), random)) {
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

void Rules::save() { all_->characters.save(); }

}  // namespace local_world
