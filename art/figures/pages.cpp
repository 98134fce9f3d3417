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

Pages::Part part_of(const Clip& clip) {
    const auto is = [&](std::initializer_list<std::string_view> names) {
        return std::find(names.begin(), names.end(), clip.name) != names.end();
    };
    if (is({"idle", "walk", "run"}) || clip.name.starts_with("jump_")) return Pages::steps;
    return is({"sit", "rest", "dance", "sway"}) ? Pages::rests : Pages::deeds;
}

Grid<Pixel> packed(const std::vector<Grid<Pixel>>& pictures, std::vector<Cell>& cells) {
    for (const auto& picture : pictures) cells.push_back({0, 0, picture.width, picture.height});
    const Layout layout = pack(cells);
    cells = layout.cells;
    Grid<Pixel> page(layout.width, layout.height);
    for (std::size_t i = 0; i < cells.size(); i++)
        for (int y = 0; y < cells[i].height; y++)
            for (int x = 0; x < cells[i].width; x++) page.at(cells[i].x + x, cells[i].y + y) = pictures[i].at(x, y);
    return page;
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
    std::size_t count = 0;
    for (const Clip& clip : stance.clips) count += clip.frames.size();
    for (int facing = 0; facing < 8; facing++) {
        out.frames[facing].resize(count);
        std::vector<std::pair<const Pose*, Shown>> drawn;
        std::vector<std::pair<Grid<Pixel>, int>> known;  // pictures and their fragments
        std::size_t steps_drawn = 0, steps_known = 0;
        for (const Pages::Part part : {Pages::steps, Pages::deeds, Pages::rests}) {  // the others may show a step's
            if (part == Pages::deeds) steps_drawn = drawn.size(), steps_known = known.size();
            if (part == Pages::rests) drawn.resize(steps_drawn), known.resize(steps_known);
            std::vector<Grid<Pixel>> pictures;
            const int first = static_cast<int>(out.fragments.size());
            std::size_t frame = 0;
            for (const Clip& clip : stance.clips)
                for (const Still& still : clip.frames) {
                    Shown& shown = out.frames[facing][frame++];
                    if (part_of(clip) != part) continue;
                    const auto like =
                        std::find_if(drawn.begin(), drawn.end(), [&](const auto& d) { return *d.first == still.pose; });
                    if (like != drawn.end()) {
                        shown = like->second;
                        continue;
                    }
                    Trimmed t = trimmed(draw(things, still.pose, facing, view));
                    const auto same =
                        std::find_if(known.begin(), known.end(), [&](const auto& k) { return k.first == t.cell; });
                    shown = {same != known.end() ? same->second : first + static_cast<int>(pictures.size()), t.x, t.y};
                    if (same == known.end()) {
                        known.emplace_back(t.cell, shown.fragment);
                        pictures.push_back(std::move(t.cell));
                    }
                    drawn.emplace_back(&still.pose, shown);
                }
            if (pictures.empty()) continue;
            std::vector<Cell> cells;
            out.page[facing][part] = packed(pictures, cells);
            for (const Cell& cell : cells) out.fragments.push_back({facing, part, cell});
        }
    }
    return out;
}

engine::Json write_pages(Tray& tray, const Pages& pages, Pages::Part part, double distance, const View& view) {
    engine::Json out = engine::Json::object();
    for (int facing = 0; facing < 8; facing++) {
        const Grid<Pixel>& page = pages.page[facing][part];
        if (page.width > 0)
            out[facings[facing]] = {spec(tray, "color", coloured(page)),
                                    spec(tray, "depth", depths(page, distance, view))};
    }
    return out;
}

}  // namespace art
