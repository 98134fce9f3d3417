#include "art/figures/pages.h"

#include "art/core/files.h"
#include "engine/base/digest.h"

namespace art {
namespace {

std::string store(Tray& tray, const std::string& bytes) {
    const std::string path = "ports/figures-v1/pages/" + engine::sha256_hex(bytes).substr(0, 20) + ".png";
    tray.write(path, bytes);
    return path;
}

engine::Json spec(Tray& tray, const char* role, const Picture& page) {
    const std::string bytes = png(page);
    const std::string path = store(tray, bytes);
    return {{"path", path},
            {"sha256", tray.written(path)},
            {"role", role},
            {"size", {page.width, page.height}},
            {"encodedBytes", bytes.size()},
            {"rgba8Bytes", page.width * page.height * 4}};
}

}  // namespace

Trimmed trimmed(const Sprite& s) {
    int left = s.width, right = -1, top = s.height, bottom = -1;
    for (int y = 0; y < s.height; y++)
        for (int x = 0; x < s.width; x++)
            if (s.at(x, y).solid())
                left = std::min(left, x), right = std::max(right, x), top = std::min(top, y),
                bottom = std::max(bottom, y);
    if (right < 0) return {Grid<Pixel>(1, 1), foot_x, foot_y};  // nothing to see, as a cape behind the body
    Trimmed out{Grid<Pixel>(right - left + 1, bottom - top + 1), left - s.foot_x + foot_x, top - s.foot_y + foot_y};
    for (int y = 0; y < out.cell.height; y++)
        for (int x = 0; x < out.cell.width; x++) {
            Pixel p = s.at(left + x, top + y);
            p.part = 0;
            if (p.solid()) out.cell.at(x, y) = p;
        }
    return out;
}

Pages draw_pages(const std::vector<Wearable>& things, const Stance& stance, const View& view) {
    Pages out;
    for (int facing = 0; facing < 8; facing++) {
        std::vector<Grid<Pixel>> cells;
        std::vector<const Pose*> drawn;
        const int first = static_cast<int>(out.fragments.size());
        for (const Clip& clip : stance.clips)
            for (const Still& still : clip.frames) {
                drawn.push_back(&still.pose);
                const auto like =
                    std::find_if(drawn.begin(), drawn.end(), [&](const Pose* p) { return *p == still.pose; });
                if (const auto first_like = static_cast<std::size_t>(like - drawn.begin());
                    first_like + 1 < drawn.size()) {
                    out.frames[facing].push_back(out.frames[facing][first_like]);
                    continue;
                }
                Trimmed t = trimmed(draw(things, still.pose, facing, view));
                auto same = std::find(cells.begin(), cells.end(), t.cell);
                out.frames[facing].push_back({first + static_cast<int>(same - cells.begin()), t.x, t.y});
                if (same == cells.end()) cells.push_back(std::move(t.cell));
            }
        std::vector<Cell> sizes;
        for (const auto& cell : cells) sizes.push_back({0, 0, cell.width, cell.height});
        const Layout layout = pack(sizes);
        Grid<Pixel> page(layout.width, layout.height);
        for (std::size_t i = 0; i < cells.size(); i++) {
            const Cell& at = layout.cells[i];
            out.fragments.push_back({facing, at});
            for (int y = 0; y < at.height; y++)
                for (int x = 0; x < at.width; x++) page.at(at.x + x, at.y + y) = cells[i].at(x, y);
        }
        out.page[facing] = std::move(page);
    }
    return out;
}

std::vector<engine::Json> write_pages(Tray& tray, const Pages& pages, const std::vector<Colour>& colours,
                                      double distance, const View& view) {
    std::vector<engine::Json> out(colours.size());
    for (int facing = 0; facing < 8; facing++) {
        const Grid<Pixel>& page = pages.page[facing];
        const engine::Json depth = spec(tray, "depth", depths(page, distance, view));
        for (std::size_t i = 0; i < colours.size(); i++) {
            Grid<Pixel> dyed = page;
            dye(dyed, colours[i].dyes);
            out[i][facings[facing]] = {spec(tray, "color", coloured(dyed)), depth};
        }
    }
    return out;
}

}  // namespace art
