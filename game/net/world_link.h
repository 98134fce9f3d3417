#pragma once
// The shared world, for whoever lives in it: a value that is handed on. Who may also end the line to it, move the
// character or change the account takes the WorldConnection itself.
#include <memory>

#include "engine/base/signal.h"
#include "engine/base/task.h"
#include "game/net/inventory.h"
#include "game/net/refusal.h"
#include "game/net/session.h"
#include "game/net/tables.h"
#include "game/net/wire_writer.h"

namespace game {

class WorldConnection;

class WorldLink {
public:
    WorldLink(WorldConnection& connection) : connection_(&connection) {}

    bool ready() const;
    engine::Task<> until_ready() const;
    const std::string& actor_id() const;    // of the character, until the line ends
    const std::string& account_id() const;  // of its player, for good; empty while not known
    const Tables& tables() const;
    const std::shared_ptr<const Inventory>& inventory() const;
    const std::string& origin() const;           // of the services, as an address
    const engine::Epoch& generation() const;     // ends with the world's state
    bool knows(std::string_view reducer) const;  // older worlds lack some
    bool sluice_supported() const;
    bool king_supported() const;
    bool party_supported() const;

    int call_reducer(std::string_view name, WireFields arguments = {}) const;  // a request id; -1: it didn't go out
    bool request_in_flight(int request) const;
    engine::Task<ApiResult> api(std::string path, engine::Json body = {}, std::string method = "POST") const;

    engine::Signal<const WorldStatus&>& status_changed() const;
    engine::Signal<const Refusal&>& command_error() const;
    engine::Signal<const std::string&, bool>& command_completed() const;  // the reducer, whether it succeeded
    engine::Signal<const std::shared_ptr<const Inventory>&>& inventory_received() const;

private:
    WorldConnection* connection_;
};

}  // namespace game
