#pragma once
// All rules of the world. A new one is a file of its own and a member here.
#include "local_world/rules/characters.h"
#include "local_world/rules/chat.h"
#include "local_world/rules/companions.h"
#include "local_world/rules/movement.h"
#include "local_world/rules/parties.h"

namespace local_world {

struct Rules {
    struct Data {
        std::vector<std::string> animations;
        std::vector<Companion> companions;

        static engine::Result<Data> load(const engine::Package& package);
    };

    Rules(World& world, Store& store, Tickets& tickets, const ItemCatalog& catalog, Data data, engine::Random random)
        : characters(world, store, tickets, catalog),
          movement(world, std::move(data.animations)),
          parties(world),
          chat(world, parties),
          companions(world, chat, catalog, random, std::move(data.companions)) {}

    Characters characters;
    Movement movement;
    Parties parties;
    Chat chat;
    Companions companions;
};

}  // namespace local_world
