/*
 * Turns a grant into the body of its request and into a record on disk, and back again. keep()
 * stores body() whole, so read() finds kind, quantity and number under the same keys that are
 * sent. The file holds one grant at a time, tied to the game master who made it.
 */
#include "game/masters/item_grant.h"

namespace game {

using engine::Json;
using engine::text_or;

namespace {

constexpr char file[] = "gm-item-grant-pending-v1.json";

}  // namespace

ItemGrant::Player ItemGrant::Player::read(const Json& record) {
    return {text_or(record, "id"), text_or(record, "name")};
}

Json ItemGrant::body() const {
    return {{"action", "grant"},
            {"kind", kind},
            {"quantity", quantity},
            {"recipientId", recipient.id},
            {"requestId", request}};
}

std::optional<ItemGrant> GrantFile::read(std::string_view master) const {
    const auto json = files_.read_json(file);
    // A grant left by another game master is passed over, but stays in the file.
    if (!json || text_or(*json, "gmId") != master) return {};
    const Json* request = engine::find(*json, "request");
    const Json* recipient = engine::find(*json, "recipient");
    if (!request || !recipient) return {};
    ItemGrant grant{text_or(*request, "kind"), engine::integer_or(*request, "quantity", 1),
                    ItemGrant::Player::read(*recipient), text_or(*request, "requestId")};
    // Without its number, a repeat could not be told from a new grant.
    if (grant.request.empty()) return {};
    return grant;
}

engine::Result<void> GrantFile::keep(std::string_view master, const ItemGrant& grant) {
    return files_.write_json(file, {{"gmId", master},
                                    {"request", grant.body()},
                                    {"recipient", {{"id", grant.recipient.id}, {"name", grant.recipient.name}}}});
}

// An empty object has no request, so read() then finds nothing open.
void GrantFile::clear() { static_cast<void>(files_.write_json(file, Json::object())); }

}  // namespace game
