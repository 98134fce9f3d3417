/*
 * Loads the baked sprite packages and the rules for combining them, and refuses the whole set when
 * a part fails its digest or doesn't fit the others. load() first verifies the sources, then reads
 * the policy's packages and families, compares their pose grids, and only then fills in sets,
 * weapons and drawing values. The first failure ends it, so a caller gets either complete figures
 * or an error. Between files it rests on the slices it was given.
 */
#include "game/avatar/baked_figures.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/base/digest.h"
#include "engine/base/output.h"

namespace game {

using engine::Error;
using engine::Json;
using engine::JsonReader;
using engine::Package;
using engine::Result;
using engine::Slices;
using engine::Task;

namespace {

// load() reads this path and verify_sources() demands that the registry pins the same one, so a
// new policy file means changing both the registry and this.
constexpr char policy_file[] = "ports/combat-flow-v1/equipment-policy-v2.json";
constexpr char policy_schema[] = "brackenfold.sprite-gearing-policy.v1";
constexpr char registry_file[] = "ports/combat-flow-v1/registry-v2.json";

struct Pin {
    std::string path, sha256;
    explicit Pin(const JsonReader& json) : path(json["path"].text()), sha256(json["sha256"].text()) {}
    bool holds(const Package& package) const { return has_digest(package, path, sha256); }
};

// The data that the bakers worked from is pinned too: figures of another age would not fit together.
Task<Result<void>> verify_sources(const Package& package, const ItemPolicy& items, Slices& slices) {
    const auto json = package.read_json(registry_file);
    if (!json) co_return Error{json.error()};
    const JsonReader registry(*json, registry_file);
    const Pin policy(registry["equippedPolicy"]), recipe(registry["wearerRecipe"]);
    // The pin must name the very path that load() reads later, or the digest would vouch for
    // another file.
    if (policy.path != policy_file || !policy.holds(package)) co_return Error{"Incompatible combat pose policy"};
    for (const char* key : {"itemPolicy", "wearerRecipe", "motion"})
        if (!Pin(registry[key]).holds(package)) co_return Error{fmt::format("Stale combat source: {}", key)};
    // The recipe's digest has been checked by now, so the model it names can be held against the
    // registry's. A recipe that can't be read or names no model counts as a mismatch.
    const auto wearer = package.read_json(recipe.path);
    const Json* model = wearer ? engine::find(*wearer, "model") : nullptr;
    if (!model || engine::text_or(*model, "sha256") != registry["modelIdentity"].text())
        co_return Error{"Combat rig identity mismatch"};
    for (const JsonReader& entry : registry["entries"].members()) {
        const Pin item(entry);
        if (!item.holds(package)) co_return Error{"Stale item entity"};
        // The pin vouches for the entity file, and that in turn names the loose file and its
        // digest, so the entity must be checked first.
        const auto entity = package.read_json(item.path);
        const Json* loose = entity ? engine::find(*entity, "loose") : nullptr;
        if (!loose || !has_digest(package, engine::text_or(*loose, "path"), engine::text_or(*loose, "sha256")))
            co_return Error{"Stale loose item"};
        co_await slices.rest();
    }
    for (const auto& [kind, item] : items.items) {
        // These packages may be absent; those that are there must match. has() is asked first,
        // since has_digest() refuses a file that can't be read.
        for (const auto* pins : {&item.packages, &item.occlusion})
            for (const auto& [family, pin] : *pins)
                if (package.has(pin.path) && !has_digest(package, pin.path, pin.sha256))
                    co_return Error{"Stale independent combat item"};
        co_await slices.rest();
    }
    co_return registry.done();
}

// Follows a chain: the metal set pins the coverage file, this pins the measured regions, and each
// region that the full set must cover needs at least one vertex there. An unknown region fails
// like an empty one.
Result<void> verify_coverage(const Package& package, const JsonReader& metal_set) {
    const std::string file = metal_set["coverage"].text();
    if (!has_digest(package, file, metal_set["coverageSha256"].text())) return Error{"Stale equipment coverage"};
    const auto json = package.read_json(file);
    if (!json) return Error{json.error()};
    const JsonReader coverage(*json, file);
    const Pin measured(coverage["reference"]);
    if (!measured.holds(package)) return Error{"Stale measured body regions"};
    const auto regions = package.read_json(measured.path);
    if (!regions) return Error{regions.error()};
    const Json* known = engine::find(*regions, "regions");
    for (const JsonReader& required : coverage["fullSet"]["requiredCoveredRegions"].items()) {
        const Json* region = known ? engine::find(*known, required.text()) : nullptr;
        if (!region || engine::integer_or(*region, "vertices", 0) <= 0)
            return Error{fmt::format("Missing required armor region: {}", required.text())};
    }
    return coverage.done();
}

// `independent`: those whose metal armour consists of items.
Result<void> verify_families(const BakedFigures& figures, const std::vector<std::string>& independent) {
    const auto package_of = [&](std::string_view layer) {
        const auto known = figures.packages.find(layer);
        return known == figures.packages.end() ? nullptr : known->second.get();
    };
    for (const auto& [name, family] : figures.families) {
        const auto base_name = family.layers.find("base");
        const SpritePackage* base = base_name == family.layers.end() ? nullptr : package_of(base_name->second);
        // body() relies on this check, because it looks up the base layer without asking whether
        // it is there.
        if (!base) return Error{fmt::format("{}: {} has no body", policy_file, name)};
        for (int facing = 0; facing < facing_count; ++facing)
            for (const std::string& animation : base->animations)
                if (!base->clip(static_cast<Facing>(facing), animation))
                    return Error{fmt::format("Incomplete facing coverage: {}/{}", name,
                                             FACINGS[static_cast<std::size_t>(facing)])};
        for (const auto& [role, layer] : family.layers)
            if (const SpritePackage* worn = package_of(layer); !worn || !compatible(*base, *worn))
                return Error{fmt::format("Incompatible pose grid: {}", layer)};
        // Ends the round for this family, so checks meant for all families belong above.
        if (std::find(independent.begin(), independent.end(), name) != independent.end()) continue;
        if (const SpritePackage* metal = package_of(family.metal_armor); !metal || !compatible(*base, *metal))
            return Error{"Metal pose grid mismatch"};
    }
    return {};
}

// Each link is checked before the next is read: the policy pins the package, the package its
// recipe, and the recipe its view. The digest of the view is kept, as load() passes on that of the
// unarmed body.
Result<SpritePackage> read_package(const Package& package, const JsonReader& entry) {
    const Pin pin(entry);
    if (!pin.holds(package)) return Error{fmt::format("Stale sprite package: {}", entry.key())};
    const auto document = package.read_json(pin.path);
    if (!document) return Error{document.error()};
    auto sprites = SpritePackage::read(*document, pin.path);
    if (!sprites) return sprites;
    if (!has_digest(package, sprites->recipe, sprites->recipe_sha256)) return Error{"Stale bake recipe"};
    const auto recipe = package.read_json(sprites->recipe);
    const Json* view = recipe ? engine::find(*recipe, "view") : nullptr;
    sprites->view_sha256 = view ? engine::text_or(*view, "sha256") : "";
    if (!view || !has_digest(package, engine::text_or(*view, "path"), sprites->view_sha256))
        return Error{"Stale pinned bake camera"};
    return sprites;
}

}  // namespace

// False for a file that can't be read as well as for a changed one. The reason is printed here,
// since many of the callers' errors name no path.
bool has_digest(const Package& package, std::string_view path, std::string_view sha256) {
    const auto content = package.read(path);
    const bool same = content && engine::sha256_hex(*content) == sha256;
    if (!same) engine::print_line(content ? fmt::format("{}: not the file that was shipped", path) : content.error());
    return same;
}

// The family must be one of those loaded, as nothing is tested here. That it has a base layer with
// a package was settled by verify_families().
const SpritePackage& BakedFigures::body(std::string_view family) const {
    return *packages.find(families.find(family)->second.layers.find("base")->second)->second;
}

Task<Result<BakedFigures>> BakedFigures::load(const Package& package, Slices& slices) {
    BakedFigures figures;
    auto items = ItemPolicy::load(package);
    if (!items) co_return Error{items.error()};
    figures.items = *std::move(items);
    // Comes before the policy is read below, as this is what checks that file against its pin.
    if (Result<void> verified = co_await verify_sources(package, figures.items, slices); !verified)
        co_return Error{verified.error()};

    const auto json = package.read_json(policy_file);
    if (!json || engine::text_or(*json, "schema") != policy_schema) co_return Error{"Invalid gearing policy"};
    const JsonReader policy(*json, policy_file);
    for (const JsonReader& entry : policy["packages"].members()) {
        auto sprites = read_package(package, entry);
        if (!sprites) co_return Error{sprites.error()};
        figures.packages[entry.key()] = std::make_shared<const SpritePackage>(*std::move(sprites));
        co_await slices.rest();
    }
    for (const JsonReader& entry : policy["families"].members()) {
        Family family{.metal_armor = entry["metalArmor"].text()};
        for (const JsonReader& layer : entry["layers"].members()) family.layers[layer.key()] = layer.text();
        figures.families[entry.key()] = std::move(family);
    }
    // Needs all packages and families in place, since it looks layers up by name across both maps.
    if (Result<void> verified = verify_families(figures, policy["independentEquipmentFamilies"].texts()); !verified)
        co_return Error{verified.error()};
    if (Result<void> verified = verify_coverage(package, policy["armors"]["metal_set"]); !verified)
        co_return Error{verified.error()};

    for (const JsonReader& armor : policy["armors"].members())
        figures.sets.push_back({armor.key(), armor["mask"].integer()});
    for (const JsonReader& weapon : policy["weapons"].members())
        figures.weapons[weapon.key()] = {weapon["family"].text()};
    // These come in only when the item policy knows them, and they replace a weapon of the same
    // name from the gearing policy.
    for (const auto& [kind, family] : {std::pair{"fone", "unarmed"}, {"laptop", "unarmed"}, {"dual_tamrik", "tamrik"}})
        if (figures.items.items.contains(kind)) figures.weapons[kind] = {.family = family, .as_piece = true};
    figures.max_decoded_bytes = policy["resources"]["maxDecodedAtlasBytes"].integer();
    const JsonReader style = policy["pixelStyle"];
    // The threshold as a share of the depth range, counted in 65534 steps and rounded to the
    // nearest by the 0.5: 0.02 m in a range of 4 m gives 327.67, so 328.
    figures.ink_step = static_cast<int>(
        style["internalDepthThresholdMeters"].number() / style["depthRangeMeters"].number() * 65534 + 0.5);
    // body() may only be asked for a family that exists, hence the test.
    if (figures.families.contains("unarmed")) figures.view_sha256 = figures.body("unarmed").view_sha256;
    // Comes after the last read, because it answers for the policy as a whole.
    if (Result<void> done = policy.done(); !done) co_return Error{done.error()};
    co_return figures;
}

}  // namespace game
