/*
 * Reads which items can be worn, and for each the pinned packages by family, from one required
 * document and further ones that may be absent. The limits come from the first alone; the others
 * only add or replace items. The first error ends the reading and is returned in place of the
 * policy.
 */
#include "game/avatar/item_policy.h"

#include <algorithm>

namespace game {

using engine::Error;
using engine::JsonReader;
using engine::Result;

namespace {

constexpr char policy_file[] = "ports/combat-flow-v1/item-policy-v3.json";
constexpr const char* more_items[] = {"ports/server-demo-party-v1/items-v1.json",
                                      "ports/equipment-healing-v1/items-v2.json"};
constexpr std::int64_t largest_package = 4194304;

void read_pins(std::map<std::string, ItemPin, std::less<>>& pins, const JsonReader& json) {
    for (const JsonReader& pin : json.members()) {
        const std::int64_t size = pin["rawBytes"].integer();
        // Sizes from 1 byte to 4 MiB pass, both ends included.
        if (pin["codec"].text() != "compact-item-v1" || size < 1 || size > largest_package)
            pin.refuse("isn't an item's package");
        // Should reading go on after a refusal, the clamp keeps a size of -1 from wrapping into a
        // huge unsigned number.
        pins[pin.key()] = {pin["path"].text(), pin["sha256"].text(),
                           static_cast<std::size_t>(std::max<std::int64_t>(size, 0))};
    }
}

void read_items(ItemPolicy& policy, const JsonReader& items) {
    for (const JsonReader& json : items.members()) {
        ItemKind item{.bit = json["bit"].integer(), .slot = json.has("slot") ? json["slot"].text() : ""};
        read_pins(item.packages, json["packages"]);
        if (json.has("occlusion")) read_pins(item.occlusion, json["occlusion"]);
        // Replaces the item whole: pins of an earlier document aren't merged in, so a later one
        // has to list every family again.
        policy.items.insert_or_assign(json.key(), std::move(item));
    }
}

}  // namespace

Result<ItemPolicy> ItemPolicy::load(const engine::Package& package) {
    ItemPolicy policy;
    Result<void> done = engine::read_document(package, policy_file, [&](const JsonReader& json) {
        policy.max_pieces = static_cast<std::size_t>(json["maxPieces"].integer());
        policy.max_decoded_bytes = json["maxActiveDecodedBytes"].integer();
        read_items(policy, json["items"]);
    });
    for (const char* file : more_items)  // later files replace kinds of the same name
        if (done && package.has(file))
            done = engine::read_document(package, file,
                                         [&](const JsonReader& json) { read_items(policy, json["items"]); });
    if (!done) return Error{done.error()};
    return policy;
}

}  // namespace game
