#pragma once
// Dresses figures: says which baked layers a loadout comes down to, and makes a picture of each moment of them. Every
// avatar shares what has been read and made so far.
#include <memory>

#include "engine/base/recent.h"
#include "game/avatar/baked_figures.h"
#include "game/avatar/figure_picture.h"

namespace game {

enum class Form : std::uint8_t { normal, burst };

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

    const LoadoutResolver& resolver() const { return resolver_; }
    const std::string& view_sha256() const { return baked_.view_sha256; }

    engine::Result<LookRef> look(const Loadout& loadout, Form form);
    // Reads one piece more of a look that may be asked for; false once there is none left.
    bool prepare_look(const Loadout& loadout, Form form);
    // One that its steps are drawn from and that isn't there yet, or empty: in browsers rarer things come when somebody
    // wears them.
    std::string awaited_file(const Loadout& loadout, Form form, Facing facing);
    bool has_file(const std::string& path) const { return !path.empty() && package_.has(path); }
    // Reads the pages of a facing, so that pictures of its steps can be made of them.
    engine::Result<void> prepare(const Look& look, Facing facing);
    // Reads one page more for its other deeds, so that none of them has to wait; false once there is none left.
    bool prepare_deeds(const Look& look, Facing facing);
    // Null if the pages can't be read, or not yet. `animation` is one that the look's body has.
    std::shared_ptr<const FigurePicture> picture(const Look& look, Facing facing, std::size_t animation,
                                                 std::size_t frame);

private:
    struct Selection {
        std::string family;
        std::vector<std::string> slots;   // package names, the base first
        std::vector<std::string> pieces;  // kinds, then "mask:" + kind
    };
    using PageRef = std::shared_ptr<const LayerPage>;
    using PieceRef = std::shared_ptr<const SpritePackage>;

    Wardrobe(const engine::Package& package, BakedFigures figures);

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
    const BakedFigures baked_;
    const LoadoutResolver resolver_;

    std::map<std::string, std::uint32_t> look_ids_;
    engine::Recent<std::string, PieceRef> read_pieces_{128};  // by family and entry; some 70 KB each
    engine::Recent<std::string, PageRef> pages_{24u << 20};   // bytes
    engine::Recent<std::uint64_t, std::shared_ptr<const FigurePicture>> pictures_{1000};
};

}  // namespace game
