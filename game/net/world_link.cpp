#include "game/net/world_link.h"

#include "game/net/world_connection.h"

namespace game {

bool WorldLink::ready() const { return connection_->world_ready(); }
engine::Task<> WorldLink::until_ready() const { return connection_->until_ready(); }
const std::string& WorldLink::actor_id() const { return connection_->actor_id(); }
const std::string& WorldLink::account_id() const { return connection_->session_profile().id; }
const Tables& WorldLink::tables() const { return connection_->tables(); }
const std::shared_ptr<const Inventory>& WorldLink::inventory() const { return connection_->inventory(); }
const std::string& WorldLink::origin() const { return connection_->origin(); }
const engine::Epoch& WorldLink::generation() const { return connection_->generation(); }
bool WorldLink::knows(std::string_view reducer) const { return connection_->schema().reducers.contains(reducer); }
bool WorldLink::sluice_supported() const { return connection_->sluice_supported(); }
bool WorldLink::king_supported() const { return connection_->king_supported(); }
bool WorldLink::party_supported() const { return connection_->party_supported(); }

int WorldLink::call_reducer(std::string_view name, WireFields arguments) const {
    return connection_->call_reducer(name, arguments);
}
bool WorldLink::request_in_flight(int request) const { return connection_->request_in_flight(request); }
engine::Task<ApiResult> WorldLink::api(std::string path, engine::Json body, std::string method) const {
    return connection_->api(std::move(path), std::move(body), std::move(method));
}

engine::Signal<const WorldStatus&>& WorldLink::status_changed() const { return connection_->status_changed; }
engine::Signal<const Refusal&>& WorldLink::command_error() const { return connection_->command_error; }
engine::Signal<const std::string&, bool>& WorldLink::command_completed() const {
    return connection_->command_completed;
}
engine::Signal<const std::shared_ptr<const Inventory>&>& WorldLink::inventory_received() const {
    return connection_->inventory_received;
}

}  // namespace game
