#include "art/place/stands.h"

#include "art/core/atlas.h"
#include "art/core/files.h"
#include "art/place/marks.h"

namespace art::place {

std::uint32_t dipped(std::uint32_t colour, const std::array<int, 3>& percent) {
    if (mark_of(colour) != Mark::none) return colour;
    std::uint32_t out = 0;
    for (int i = 0, shift = 16; i < 3; i++, shift -= 8)
        out |= ((colour >> shift & 255) * percent[i] + 50) / 100 << shift;
    return opaque(out);
}

std::size_t StandPage::add(Stand stand) {
    const auto same = std::find(stands_.begin(), stands_.end(), stand);
    if (same != stands_.end()) return static_cast<std::size_t>(same - stands_.begin());
    stands_.push_back(std::move(stand));
    return stands_.size() - 1;
}

std::vector<engine::Json> StandPage::lay(Picture& page) const {
    std::vector<Cell> sizes;
    for (const Stand& s : stands_) sizes.push_back({0, 0, s.art.width, s.art.height});
    const Layout layout = pack(sizes, 2048);  // which every phone takes
    page = Picture(layout.width, layout.height);
    std::vector<engine::Json> frames;
    for (std::size_t i = 0; i < stands_.size(); i++) {
        const Cell& c = layout.cells[i];
        stamp(page, stands_[i].art, c.x, c.y);
        frames.push_back(
            {{"rect", {c.x, c.y, c.width, c.height}}, {"pivotPixels", {stands_[i].foot_x, stands_[i].foot_y}}});
    }
    return frames;
}

std::vector<engine::Json> StandPage::write(Tray& tray, const std::string& file) const {
    Picture page;
    std::vector<engine::Json> frames = lay(page);
    tray.write(file, png(page));
    return frames;
}

}  // namespace art::place
