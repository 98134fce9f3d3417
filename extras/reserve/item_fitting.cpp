/*
 * Checks a registry of fitted items against the package by comparing recorded digests with the
 * files. It goes from what the items share, namely policy, recipe and body, to the files of each
 * item, and returns at the first mismatch.
 */
#include "extras/reserve/item_fitting.h"

#include "game/avatar/baked_figures.h"

namespace reserve {

using engine::Error;
using engine::JsonReader;

engine::Result<void> verify_item_fitting(const engine::Package& package, std::string_view policy) {
    const std::string file = "ports/gear-cards-eight-v1/registry-v1.json";
    const auto json = package.read_json(file);
    if (!json) return Error{json.error()};
    const JsonReader registry(*json, file), accepted = registry["equippedPolicy"], recipe = registry["wearerRecipe"];
    const auto holds = [&](const JsonReader& pin) {
        return game::has_digest(package, pin["path"].text(), pin["sha256"].text());
    };
    // Path and content both have to match: the named file with other bytes is refused, and so is
    // another file even if the recorded one is intact.
    if (accepted["path"].text() != policy || !holds(accepted)) return Error{"Incompatible item animation policy"};
    if (!holds(recipe)) return Error{"Stale wearer fitting recipe"};
    const auto wearer = package.read_json(recipe["path"].text());
    const engine::Json* model = wearer ? engine::find(*wearer, "model") : nullptr;
    if (!model || engine::text_or(*model, "sha256") != registry["modelIdentity"].text())
        return Error{"New actor requires matching item fitting adapter"};
    for (const JsonReader& entry : registry["entries"].members()) {
        // An entry is opened only after its own digest holds, since the digests for its loose and
        // worn packages are taken from it.
        const auto entity = holds(entry) ? package.read_json(entry["path"].text()) : Error{""};
        if (!entity) return Error{"Stale item package entity"};
        const JsonReader item(*entity, entry["path"].text());
        if (!holds(item["loose"])) return Error{"Stale loose item package"};
        for (const JsonReader& worn : item["equipped"].items())
            if (!holds(worn["package"])) return Error{"Stale equipped item package"};
    }
    return registry.done();
}

}  // namespace reserve
