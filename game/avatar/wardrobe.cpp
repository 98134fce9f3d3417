#include "game/avatar/wardrobe.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>

#include "engine/base/digest.h"
#include "engine/base/output.h"

namespace game {

using engine::Error;
using engine::Json;
using engine::Package;
using engine::Result;
using engine::Task;

namespace {

constexpr std::size_t most_layers = 16;  // of items on one figure

constexpr double pivot_depth = 6.45, cycle_pivot_depth = 6.7;  // metres

std::set<std::string, std::less<>> weapon_kinds(const BakedFigures& figures) {
    std::set<std::string, std::less<>> weapons;
    for (const auto& [kind, weapon] : figures.weapons) weapons.insert(kind);
    return weapons;
}

// The output names a damaged file; one that isn't there may be on its way.
Error unfit(const Package& package, std::string_view path, std::string problem) {
    if (package.has(path)) engine::print_line(fmt::format("{}: not the file that was shipped", path));
    return Error{std::move(problem)};
}

}  // namespace

Task<Result<std::shared_ptr<Wardrobe>>> Wardrobe::load(const Package& package, engine::Scheduler& scheduler) {
    engine::Slices slices(scheduler);
    auto figures = co_await BakedFigures::load(package, slices);
    if (!figures) co_return Error{figures.error()};
    co_return std::shared_ptr<Wardrobe>(new Wardrobe(package, *std::move(figures)));
}

Wardrobe::Wardrobe(const Package& package, BakedFigures figures)
    : package_(package),
      baked_(std::move(figures)),
      resolver_(baked_.items, weapon_kinds(baked_), baked_.sets, package) {}

// Their packages: the pieces', and behind them the masks that hide the body under some.
Result<std::vector<std::string>> Wardrobe::pieces(const std::vector<std::string>& kinds,
                                                  std::string_view family) const {
    const std::size_t most = std::min(baked_.items.max_pieces, most_layers);
    if (kinds.size() > most) return Error{"Equipment layer count exceeded"};
    std::vector<std::string> entries = kinds;
    for (std::size_t i = 0; i < kinds.size(); ++i) {
        const auto item = baked_.items.items.find(kinds[i]);
        if (item == baked_.items.items.end() || (i > 0 && kinds[i] == kinds[i - 1]))
            return Error{fmt::format("Missing or duplicated independent gear: {}", kinds[i])};
        if (!item->second.packages.contains(family))
            return Error{fmt::format("Missing item pose family: {}", kinds[i])};
        if (!item->second.occlusion.empty()) entries.push_back("mask:" + kinds[i]);
    }
    if (entries.size() > most) return Error{"Equipment and occlusion layer count exceeded"};
    return entries;
}

Result<Wardrobe::Selection> Wardrobe::selection(const Loadout& loadout, Form form) const {
    const auto weapon = baked_.weapons.find(loadout.weapon);
    const bool grounded = loadout.mobility == Mobility::ground, riding = loadout.mobility == Mobility::cycle;
    if (weapon == baked_.weapons.end()) return Error{"This item needs fitted sprite coverage"};
    if (weapon->second.as_piece && (!grounded || form != Form::normal))
        return Error{"This item needs mounted or transformed fit coverage"};
    if (loadout.back != no_item && loadout.back != wings) return Error{"Missing attachment or mounted pose coverage"};
    if (loadout.mobility == Mobility::flight && loadout.back != wings) return Error{"Flight requires equipped wings"};
    if (riding && loadout.back != no_item) return Error{"Cycle and wings share movement ownership"};
    if (form == Form::burst && (loadout.weapon != "tamrik" || !grounded))
        return Error{"Bankai requires a grounded Pump Tamrik"};

    Selection chosen{.family = riding                ? "cycle"
                               : !grounded           ? "flight"
                               : form == Form::burst ? "bankai"
                                                     : weapon->second.family};
    const auto family = baked_.families.find(chosen.family);
    if (family == baked_.families.end()) return Error{"This item needs fitted sprite coverage"};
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
    const ItemKind& item = baked_.items.items.find(mask ? entry.substr(5) : entry)->second;
    const auto& pins = mask ? item.occlusion : item.packages;
    const auto pin = pins.find(family);
    return pin == pins.end() ? nullptr : &pin->second;
}

Result<Wardrobe::PieceRef> Wardrobe::piece(std::string_view entry, const std::string& family) {
    const std::string key = piece_key(entry, family);
    if (const PieceRef* known = read_pieces_.find(key)) return *known;
    const ItemPin* pin = pin_of(entry, family);
    if (!pin) return Error{fmt::format("Missing item pose family: {}", entry)};
    const SpritePackage& body = baked_.body(family);

    const auto file = package_.read(pin->path);
    if (!file || engine::sha256_hex(*file) != pin->sha256)
        return unfit(package_, pin->path, "Stale independent item package");
    const auto text = engine::inflate_gzip(*file, pin->raw_bytes);
    const auto json = text ? engine::parse_json(engine::text_view(*text)) : Result<Json>(Error{text.error()});
    auto read = json ? SpritePackage::read_item(*json, body) : Result<SpritePackage>(Error{json.error()});
    if (!read || !has_digest(package_, read->recipe, read->recipe_sha256))
        return Error{"Stale independent item recipe"};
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
            {baked_.packages.at(slot), look->layers.empty() ? WornLayer::Role::body : WornLayer::Role::worn});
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
        auto image = pages[i].load(package_);
        if (!image) return unfit(package_, pages[i].path, "Item texture codec, digest or dimensions invalid");
        images[i] = *std::move(image);
    }
    auto decoded = LayerPage::decode(images[0], images[1], package.dyes);
    if (!decoded) return Error{decoded.error()};
    const std::size_t bytes = decoded->paint.size() * 3;
    return pages_.put(key, std::make_shared<const LayerPage>(*std::move(decoded)), bytes);
}

std::string Wardrobe::awaited_file(const Loadout& loadout, Form form, Facing facing) {
    const auto chosen = selection(loadout, form);
    if (!chosen) return {};
    for (const std::string& entry : chosen->pieces)
        if (const ItemPin* pin = pin_of(entry, chosen->family); pin && !package_.has(pin->path)) return pin->path;
    const auto look = this->look(loadout, form);
    if (!look) return {};
    for (const Look::Layer& layer : (*look)->layers) {
        const PagePair& pages = layer.package->page(facing, PagePart::steps);
        if (pages_.find(page_key(*layer.package, pages))) continue;
        for (const PageSpec& page : pages)
            if (!package_.has(page.path)) return page.path;
    }
    return {};
}

Result<void> Wardrobe::prepare(const Look& look, Facing facing) {
    std::int64_t bytes = 0;
    for (const Look::Layer& layer : look.layers) {
        const PagePair& pages = layer.package->page(facing, PagePart::steps);
        if (pages[0].path.empty())
            return Error{fmt::format("Missing direction page: {}/{}", look.family, facing_name(facing))};
        bytes += pages[0].decoded_bytes + pages[1].decoded_bytes;
    }
    if (bytes > std::max(baked_.max_decoded_bytes, baked_.items.max_decoded_bytes))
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
    FigurePicture made = compose(layers, baked_.ink_step);
    made.pivot_depth = look.pivot_depth;
    return pictures_.put(key, std::make_shared<const FigurePicture>(std::move(made)));
}

}  // namespace game
