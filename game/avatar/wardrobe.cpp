#include "game/avatar/wardrobe.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>

#include "engine/base/digest.h"

namespace game {

using engine::Error;
using engine::Json;
using engine::JsonReader;
using engine::Package;
using engine::Result;
using engine::Slices;
using engine::Task;

namespace {

constexpr char policy_file[] = "ports/combat-flow-v1/equipment-policy-v2.json";
constexpr char policy_schema[] = "brackenfold.sprite-gearing-policy.v1";
constexpr char registry_file[] = "ports/combat-flow-v1/registry-v2.json";
constexpr std::size_t most_layers = 16;  // of items on one figure

constexpr double pivot_depth = 6.45, cycle_pivot_depth = 6.7;  // metres

struct Pin {
    std::string path, sha256;
    explicit Pin(const JsonReader& json) : path(json["path"].text()), sha256(json["sha256"].text()) {}
};

}  // namespace

bool Wardrobe::has_digest(std::string_view path, std::string_view sha256) const {
    const auto content = package_.read(path);
    return content && engine::sha256_hex(*content) == sha256;
}

Task<Result<std::shared_ptr<Wardrobe>>> Wardrobe::load(const Package& package, engine::Scheduler& scheduler) {
    std::shared_ptr<Wardrobe> wardrobe(new Wardrobe(package));
    Slices slices(scheduler);
    if (Result<void> read = co_await wardrobe->read(slices); !read) co_return Error{read.error()};
    co_return wardrobe;
}

// The data that the bakers worked from is pinned too: figures of another age would not fit together.
Task<Result<void>> Wardrobe::verify_sources(Slices& slices) {
    const auto json = package_.read_json(registry_file);
    if (!json) co_return Error{json.error()};
    const JsonReader registry(*json, registry_file);
    const Pin policy(registry["equippedPolicy"]), recipe(registry["wearerRecipe"]);
    if (policy.path != policy_file || !has_digest(policy.path, policy.sha256))
        co_return Error{"Incompatible combat pose policy"};
    for (const char* key : {"itemPolicy", "wearerRecipe", "motion"}) {
        const Pin source(registry[key]);
        if (!has_digest(source.path, source.sha256)) co_return Error{fmt::format("Stale combat source: {}", key)};
    }
    const auto wearer = package_.read_json(recipe.path);
    const Json* model = wearer ? engine::find(*wearer, "model") : nullptr;
    if (!model || engine::text_or(*model, "sha256") != registry["modelIdentity"].text())
        co_return Error{"Combat rig identity mismatch"};
    for (const JsonReader& entry : registry["entries"].members()) {
        const Pin item(entry);
        if (!has_digest(item.path, item.sha256)) co_return Error{"Stale item entity"};
        const auto entity = package_.read_json(item.path);
        const Json* loose = entity ? engine::find(*entity, "loose") : nullptr;
        if (!loose || !has_digest(engine::text_or(*loose, "path"), engine::text_or(*loose, "sha256")))
            co_return Error{"Stale loose item"};
        co_await slices.rest();
    }
    for (const auto& [kind, item] : items_.items) {
        for (const auto* pins : {&item.packages, &item.occlusion})
            for (const auto& [family, pin] : *pins)
                if (package_.has(pin.path) && !has_digest(pin.path, pin.sha256))
                    co_return Error{"Stale independent combat item"};
        co_await slices.rest();
    }
    co_return registry.done();
}

Result<void> Wardrobe::verify_coverage(const JsonReader& metal_set) const {
    const std::string file = metal_set["coverage"].text();
    if (!has_digest(file, metal_set["coverageSha256"].text())) return Error{"Stale equipment coverage"};
    const auto json = package_.read_json(file);
    if (!json) return Error{json.error()};
    const JsonReader coverage(*json, file);
    const Pin measured(coverage["reference"]);
    if (!has_digest(measured.path, measured.sha256)) return Error{"Stale measured body regions"};
    const auto regions = package_.read_json(measured.path);
    if (!regions) return Error{regions.error()};
    const Json* known = engine::find(*regions, "regions");
    for (const JsonReader& required : coverage["fullSet"]["requiredCoveredRegions"].items()) {
        const Json* region = known ? engine::find(*known, required.text()) : nullptr;
        if (!region || engine::integer_or(*region, "vertices", 0) <= 0)
            return Error{fmt::format("Missing required armor region: {}", required.text())};
    }
    return coverage.done();
}

Result<void> Wardrobe::verify_families(const std::vector<std::string>& independent) const {
    for (const auto& [name, family] : families_) {
        const auto package_of = [&](std::string_view layer) {
            const auto known = packages_.find(layer);
            return known == packages_.end() ? nullptr : known->second.get();
        };
        const auto base_name = family.layers.find("base");
        const SpritePackage* base = base_name == family.layers.end() ? nullptr : package_of(base_name->second);
        if (!base) return Error{fmt::format("{}: {} has no body", policy_file, name)};
        for (int facing = 0; facing < facing_count; ++facing)
            for (const std::string& animation : base->animations)
                if (!base->clip(static_cast<Facing>(facing), animation))
                    return Error{fmt::format("Incomplete facing coverage: {}/{}", name,
                                             FACINGS[static_cast<std::size_t>(facing)])};
        for (const auto& [role, layer] : family.layers)
            if (const SpritePackage* worn = package_of(layer); !worn || !compatible(*base, *worn))
                return Error{fmt::format("Incompatible pose grid: {}", layer)};
        if (std::find(independent.begin(), independent.end(), name) != independent.end()) continue;
        if (const SpritePackage* metal = package_of(family.metal_armor); !metal || !compatible(*base, *metal))
            return Error{"Metal pose grid mismatch"};
    }
    return {};
}

Task<Result<void>> Wardrobe::read(Slices& slices) {
    auto items = ItemPolicy::load(package_);
    if (!items) co_return Error{items.error()};
    items_ = *std::move(items);
    if (Result<void> verified = co_await verify_sources(slices); !verified) co_return verified;

    const auto json = package_.read_json(policy_file);
    if (!json || engine::text_or(*json, "schema") != policy_schema) co_return Error{"Invalid gearing policy"};
    const JsonReader policy(*json, policy_file);

    for (const JsonReader& entry : policy["packages"].members()) {
        const Pin pin(entry);
        if (!has_digest(pin.path, pin.sha256)) co_return Error{fmt::format("Stale sprite package: {}", entry.key())};
        const auto document = package_.read_json(pin.path);
        if (!document) co_return Error{document.error()};
        auto sprites = SpritePackage::read(*document, pin.path);
        if (!sprites) co_return Error{sprites.error()};
        if (!has_digest(sprites->recipe, sprites->recipe_sha256)) co_return Error{"Stale bake recipe"};
        const auto recipe = package_.read_json(sprites->recipe);
        const Json* view = recipe ? engine::find(*recipe, "view") : nullptr;
        sprites->view_sha256 = view ? engine::text_or(*view, "sha256") : "";
        if (!view || !has_digest(engine::text_or(*view, "path"), sprites->view_sha256))
            co_return Error{"Stale pinned bake camera"};
        packages_[entry.key()] = std::make_shared<const SpritePackage>(*std::move(sprites));
        co_await slices.rest();
    }

    for (const JsonReader& entry : policy["families"].members()) {
        Family family{.metal_armor = entry["metalArmor"].text()};
        for (const JsonReader& layer : entry["layers"].members()) family.layers[layer.key()] = layer.text();
        families_[entry.key()] = std::move(family);
    }
    std::vector<std::string> independent;
    for (const JsonReader& name : policy["independentEquipmentFamilies"].items()) independent.push_back(name.text());
    if (Result<void> verified = verify_families(independent); !verified) co_return verified;
    if (Result<void> verified = verify_coverage(policy["armors"]["metal_set"]); !verified) co_return verified;

    std::vector<ArmorSet> sets;
    for (const JsonReader& armor : policy["armors"].members()) sets.push_back({armor.key(), armor["mask"].integer()});
    for (const JsonReader& weapon : policy["weapons"].members()) weapons_[weapon.key()] = {weapon["family"].text()};
    for (const auto& [kind, family] : {std::pair{"fone", "unarmed"}, {"laptop", "unarmed"}, {"dual_tamrik", "tamrik"}})
        if (items_.items.contains(kind)) weapons_[kind] = {.family = family, .as_piece = true};
    max_decoded_bytes_ = policy["resources"]["maxDecodedAtlasBytes"].integer();
    const JsonReader style = policy["pixelStyle"];
    ink_step_ = static_cast<int>(
        style["internalDepthThresholdMeters"].number() / style["depthRangeMeters"].number() * 65534 + 0.5);
    if (Result<void> done = policy.done(); !done) co_return done;

    const Family& unarmed = families_["unarmed"];
    if (const auto base = unarmed.layers.find("base"); base != unarmed.layers.end())
        view_sha256_ = packages_[base->second]->view_sha256;
    std::set<std::string, std::less<>> weapons;
    for (const auto& [kind, weapon] : weapons_) weapons.insert(kind);
    resolver_ = std::make_unique<LoadoutResolver>(items_, std::move(weapons), std::move(sets), package_);
    co_return Result<void>();
}

// Their packages: the pieces', and behind them the masks that hide the body under some.
Result<std::vector<std::string>> Wardrobe::pieces(const std::vector<std::string>& kinds,
                                                  std::string_view family) const {
    const std::size_t most = std::min(items_.max_pieces, most_layers);
    if (kinds.size() > most) return Error{"Equipment layer count exceeded"};
    std::vector<std::string> entries = kinds;
    for (std::size_t i = 0; i < kinds.size(); ++i) {
        const auto item = items_.items.find(kinds[i]);
        if (item == items_.items.end() || (i > 0 && kinds[i] == kinds[i - 1]))
            return Error{fmt::format("Missing or duplicated independent gear: {}", kinds[i])};
        if (!item->second.packages.contains(family))
            return Error{fmt::format("Missing item pose family: {}", kinds[i])};
        if (!item->second.occlusion.empty()) entries.push_back("mask:" + kinds[i]);
    }
    if (entries.size() > most) return Error{"Equipment and occlusion layer count exceeded"};
    return entries;
}

Result<Wardrobe::Selection> Wardrobe::selection(const Loadout& loadout, Form form) const {
    const auto weapon = weapons_.find(loadout.weapon);
    const bool grounded = loadout.mobility == Mobility::ground, riding = loadout.mobility == Mobility::cycle;
    if (weapon == weapons_.end()) return Error{"This item needs fitted sprite coverage"};
    if (weapon->second.as_piece && (!grounded || form != Form::normal))
        return Error{"This item needs mounted or transformed fit coverage"};
    if (loadout.back != no_item && loadout.back != wings) return Error{"Missing attachment or mounted pose coverage"};
    if (loadout.mobility == Mobility::flight && loadout.back != wings) return Error{"Flight requires equipped wings"};
    if (riding && loadout.back != no_item) return Error{"Cycle and wings share movement ownership"};
    if (form == Form::bankai && (loadout.weapon != "tamrik" || !grounded))
        return Error{"Bankai requires a grounded Pump Tamrik"};

    Selection chosen{.family = riding                 ? "cycle"
                               : !grounded            ? "flight"
                               : form == Form::bankai ? "bankai"
                                                      : weapon->second.family};
    const auto family = families_.find(chosen.family);
    if (family == families_.end()) return Error{"This item needs fitted sprite coverage"};
    const auto add_slot = [&](std::string_view role) {
        if (const auto layer = family->second.layers.find(role); layer != family->second.layers.end())
            chosen.slots.push_back(layer->second);
    };
    add_slot("base");
    if (grounded && loadout.weapon != no_item && !weapon->second.as_piece) add_slot("weapon");
    if (riding)
        add_slot("mount");
    else if (loadout.back != no_item)
        add_slot("back");

    auto worn = pieces(loadout.armor, chosen.family);
    if (!worn) return Error{worn.error()};
    chosen.pieces = *std::move(worn);
    if (weapon->second.as_piece) {
        if (chosen.pieces.size() >= most_layers) return Error{"Equipment layer count exceeded"};
        chosen.pieces.push_back(loadout.weapon);
    }
    return chosen;
}

const ItemPin* Wardrobe::pin_of(std::string_view entry, std::string_view family) const {
    const bool mask = entry.starts_with("mask:");
    const ItemKind& item = items_.items.find(mask ? entry.substr(5) : entry)->second;
    const auto& pins = mask ? item.occlusion : item.packages;
    const auto pin = pins.find(family);
    return pin == pins.end() ? nullptr : &pin->second;
}

Result<Wardrobe::PieceRef> Wardrobe::piece(std::string_view entry, const std::string& family) {
    const std::string key = piece_key(entry, family);
    if (const PieceRef* known = read_pieces_.find(key)) return *known;
    const ItemPin* pin = pin_of(entry, family);
    if (!pin) return Error{fmt::format("Missing item pose family: {}", entry)};
    const SpritePackage& body = *packages_.at(families_.at(family).layers.at("base"));

    const auto file = package_.read(pin->path);
    if (!file || engine::sha256_hex(*file) != pin->sha256) return Error{"Stale independent item package"};
    const auto text = engine::inflate_gzip(*file, pin->raw_bytes);
    const auto json = text ? engine::parse_json(engine::text_view(*text)) : Result<Json>(Error{text.error()});
    auto read = json ? SpritePackage::read_item(*json, body) : Result<SpritePackage>(Error{json.error()});
    if (!read || !has_digest(read->recipe, read->recipe_sha256)) return Error{"Stale independent item recipe"};
    if (!compatible(body, *read)) return Error{"Independent item pose grid mismatch"};
    return read_pieces_.put(key, std::make_shared<const SpritePackage>(*std::move(read)));
}

bool Wardrobe::prepare_look(const Loadout& loadout, Form form) {
    const auto chosen = selection(loadout, form);
    if (!chosen) return false;
    const auto unread = std::ranges::find_if(
        chosen->pieces, [&](const std::string& entry) { return !read_pieces_.find(piece_key(entry, chosen->family)); });
    return unread != chosen->pieces.end() && piece(*unread, chosen->family);
}

Result<LookRef> Wardrobe::look(const Loadout& loadout, Form form) {
    auto chosen = selection(loadout, form);
    if (!chosen) return Error{chosen.error()};
    auto look = std::make_shared<Look>();
    look->family = chosen->family;
    look->pivot_depth = chosen->family == "cycle" ? cycle_pivot_depth : pivot_depth;
    for (const std::string& slot : chosen->slots)
        look->layers.push_back(
            {packages_.at(slot), look->layers.empty() ? WornLayer::Role::body : WornLayer::Role::worn});
    Result<void> all;
    for (const std::string& entry : chosen->pieces) {  // to the last: what is read while it is missing comes
        if (const auto worn = piece(entry, chosen->family))
            look->layers.push_back({*worn, (*worn)->hides_body ? WornLayer::Role::mask : WornLayer::Role::worn});
        else
            all = Error{worn.error()};
    }
    if (!all) return Error{all.error()};
    const std::string key =
        fmt::format("{}|{}|{}", chosen->family, fmt::join(chosen->slots, ","), fmt::join(chosen->pieces, ","));
    look->id = look_ids_.try_emplace(key, static_cast<std::uint32_t>(look_ids_.size())).first->second;
    return LookRef(std::move(look));
}

std::string Wardrobe::page_key(const SpritePackage& package, const PagePair& pages) {
    std::string key = pages[0].path + pages[1].path;
    for (const Dye& dye : package.dyes) key += fmt::format(":{},{},{}", dye.from, dye.to, dye.lighter);
    return key;
}

Result<Wardrobe::PageRef> Wardrobe::page(const SpritePackage& package, Facing facing, PagePart part) {
    const PagePair& pages = package.page(facing, part);
    const std::string key = page_key(package, pages);
    if (const PageRef* known = pages_.find(key)) return *known;
    std::array<engine::Image, 2> images;
    for (std::size_t i = 0; i < 2; ++i) {
        const PageSpec& spec = pages[i];
        const auto file = package_.read(spec.path);
        const bool sound = file &&
                           (spec.file_bytes == 0 || static_cast<std::int64_t>(file->size()) == spec.file_bytes) &&
                           (spec.sha256.empty() || engine::sha256_hex(*file) == spec.sha256);
        auto image = sound ? engine::decode_image(*file, i == 0 ? 4 : 2) : Result<engine::Image>(Error{spec.path});
        if (!image || image->width != spec.width || image->height != spec.height)
            return Error{"Item texture codec, digest or dimensions invalid"};
        images[i] = *std::move(image);
    }
    auto decoded = LayerPage::decode(images[0], images[1], package.dyes);
    if (!decoded) return Error{decoded.error()};
    const std::size_t bytes = decoded->paint.size() * 3;
    return pages_.put(key, std::make_shared<const LayerPage>(*std::move(decoded)), bytes);
}

bool Wardrobe::awaits_files(const Loadout& loadout, Form form) {
    const auto chosen = selection(loadout, form);
    if (!chosen) return false;
    for (const std::string& entry : chosen->pieces)
        if (const ItemPin* pin = pin_of(entry, chosen->family); pin && !package_.has(pin->path)) return true;
    const auto look = this->look(loadout, form);
    if (!look) return false;
    for (const Look::Layer& layer : (*look)->layers)
        for (const auto& [steps, deeds] : layer.package->pages)
            for (const PageSpec& page : steps)
                if (!package_.has(page.path)) return true;
    return false;
}

Result<void> Wardrobe::prepare(const Look& look, Facing facing) {
    std::int64_t bytes = 0;
    for (const Look::Layer& layer : look.layers) {
        const PagePair& pages = layer.package->page(facing, PagePart::steps);
        if (pages[0].path.empty())
            return Error{fmt::format("Missing direction page: {}/{}", look.family, facing_name(facing))};
        bytes += pages[0].decoded_bytes + pages[1].decoded_bytes;
    }
    if (bytes > std::max(max_decoded_bytes_, items_.max_decoded_bytes))
        return Error{"Active facing page budget exceeded"};
    Result<void> all;
    for (const Look::Layer& layer : look.layers)  // to the last, too
        if (auto read = page(*layer.package, facing, PagePart::steps); !read) all = Error{read.error()};
    return all;
}

bool Wardrobe::prepare_deeds(const Look& look, Facing facing) {
    for (const Look::Layer& layer : look.layers) {
        const PagePair& pages = layer.package->page(facing, PagePart::deeds);
        if (pages[0].path.empty() || pages_.find(page_key(*layer.package, pages))) continue;
        if (page(*layer.package, facing, PagePart::deeds)) return true;
    }
    return false;
}

std::shared_ptr<const FigurePicture> Wardrobe::picture(const Look& look, Facing facing, std::size_t animation,
                                                       std::size_t frame) {
    const auto side = static_cast<std::size_t>(facing);
    const std::uint64_t key = std::uint64_t{look.id} << 32 | side << 24 | animation << 12 | frame;
    if (const auto* known = pictures_.find(key)) return *known;
    std::vector<PageRef> pages;  // held until all is drawn
    std::vector<WornLayer> layers;
    for (const Look::Layer& layer : look.layers) {
        const auto& clips = layer.package->clips[side];
        if (animation >= clips.size() || frame >= clips[animation].frames.size()) return nullptr;
        const SpriteFrame& shown = clips[animation].frames[frame];
        auto read = page(*layer.package, facing, shown.part);
        if (!read) return nullptr;
        pages.push_back(*read);
        layers.push_back({pages.back().get(), &shown, layer.role});
    }
    FigurePicture made = compose(layers, ink_step_);
    made.pivot_depth = look.pivot_depth;
    return pictures_.put(key, std::make_shared<const FigurePicture>(std::move(made)));
}

}  // namespace game
