#pragma once
// All that figures are drawn from, read and verified once and shared by every avatar: families of movements, bodies,
// items, and the pictures made of them so far.
#include <memory>

#include "engine/base/recent.h"
#include "engine/base/slices.h"
#include "game/avatar/figure_picture.h"
#include "game/avatar/loadout.h"

namespace game {

enum class Form : std::uint8_t { normal, bankai };  // bankai: while the burst lasts

// What a loadout comes down to: the layers of one figure.
struct Look {
    struct Layer {
        std::shared_ptr<const SpritePackage> package;
        WornLayer::Role role;
    };
    std::uint32_t id = 0;  // the same for the same layers
    std::string family;
    std::vector<Layer> layers;  // the body first
    double pivot_depth = 0;     // metres from the baking camera to the foot point

    const SpritePackage& body() const { return *layers.front().package; }
};
using LookRef = std::shared_ptr<const Look>;

class Wardrobe {
public:
    // Takes its time between frames. The error is the first thing that isn't as it was shipped.
    static engine::Task<engine::Result<std::shared_ptr<Wardrobe>>> load(const engine::Package& package,
                                                                        engine::Scheduler& scheduler);

    const LoadoutResolver& resolver() const { return *resolver_; }
    const std::string& view_sha256() const { return view_sha256_; }

    engine::Result<LookRef> look(const Loadout& loadout, Form form);
    // Reads one piece more of a look that may be asked for; false once there is none left.
    bool prepare_look(const Loadout& loadout, Form form);
    // Whether something isn't there yet that its steps are drawn from: in browsers rarer things come when somebody
    // wears them.
    bool awaits_files(const Loadout& loadout, Form form);
    // Reads the pages of a facing, so that pictures of its steps can be made of them.
    engine::Result<void> prepare(const Look& look, Facing facing);
    // Reads one page more for its other deeds, so that none of them has to wait; false once there is none left.
    bool prepare_deeds(const Look& look, Facing facing);
    // Null if the pages can't be read, or not yet. `animation` is one that the look's body has.
    std::shared_ptr<const FigurePicture> picture(const Look& look, Facing facing, std::size_t animation,
                                                 std::size_t frame);

private:
    struct Family {
        std::map<std::string, std::string, std::less<>> layers;  // role → package: base, armor, weapon, back, mount
        std::string metal_armor;
    };
    struct Weapon {
        std::string family;
        bool as_piece = false;  // drawn like clothes, not as the family's own layer
    };
    struct Selection {
        std::string family;
        std::vector<std::string> slots;   // package names, the base first
        std::vector<std::string> pieces;  // kinds, then "mask:" + kind
    };
    using PageRef = std::shared_ptr<const LayerPage>;
    using PieceRef = std::shared_ptr<const SpritePackage>;

    explicit Wardrobe(const engine::Package& package) : package_(package) {}
    engine::Task<engine::Result<void>> read(engine::Slices& slices);
    engine::Task<engine::Result<void>> verify_sources(engine::Slices& slices);
    engine::Result<void> verify_coverage(const engine::JsonReader& metal_set) const;
    engine::Result<void> verify_families(const std::vector<std::string>& independent) const;
    bool has_digest(std::string_view path, std::string_view sha256) const;

    engine::Result<Selection> selection(const Loadout& loadout, Form form) const;
    engine::Result<std::vector<std::string>> pieces(const std::vector<std::string>& kinds,
                                                    std::string_view family) const;
    static std::string piece_key(std::string_view entry, const std::string& family) {
        return family + ":" + std::string(entry);
    }
    const ItemPin* pin_of(std::string_view entry, std::string_view family) const;
    engine::Result<PieceRef> piece(std::string_view entry, const std::string& family);
    static std::string page_key(const SpritePackage& package, const PagePair& pages);
    engine::Result<PageRef> page(const SpritePackage& package, Facing facing, PagePart part);

    const engine::Package& package_;
    std::map<std::string, std::shared_ptr<const SpritePackage>, std::less<>> packages_;
    std::map<std::string, Family, std::less<>> families_;
    std::map<std::string, Weapon, std::less<>> weapons_;
    std::int64_t max_decoded_bytes_ = 0;  // of the slots' pages of one facing
    int ink_step_ = 0;
    std::string view_sha256_;
    ItemPolicy items_;
    std::unique_ptr<LoadoutResolver> resolver_;

    std::map<std::string, std::uint32_t> look_ids_;
    engine::Recent<std::string, PieceRef> read_pieces_{128};  // by family and entry; some 70 KB each
    engine::Recent<std::string, PageRef> pages_{24u << 20};   // bytes
    engine::Recent<std::uint64_t, std::shared_ptr<const FigurePicture>> pictures_{1000};
};

}  // namespace game
