#include "art/figures/packages.h"

#include "art/core/files.h"
#include "engine/base/digest.h"

namespace art {
namespace {

using engine::Json;

template <class F>
void each_clip(const Stance& stance, F f) {  // f(facing, clip, index of its first frame)
    for (int facing = 0; facing < 8; facing++) {
        std::size_t first = 0;
        for (const Clip& clip : stance.clips) {
            f(facing, clip, first);
            first += clip.frames.size();
        }
    }
}

std::string key(int facing, const Clip& clip) { return std::string(facings[facing]) + "/" + clip.name; }

Json header(Tray& tray, const Stance& stance) {
    return {{"recipe", paths::recipe},
            {"recipeSha256", tray.digest(paths::recipe)},
            {"poseKey", pose_key(stance)},
            {"captureSize", {canvas_width, canvas_height}}};
}

}  // namespace

std::string paths::layer(const std::string& kind, const std::string& stance) {
    return folder + "layers/" + kind + "-" + stance + ".json";
}
std::string paths::piece(const std::string& kind, const std::string& stance) {
    return folder + "pieces/" + kind + "-" + stance + ".json.gz";
}

std::string pose_key(const Stance& stance) {
    Json grid = {canvas_width, canvas_height, foot_x, foot_y};
    for (const Clip& clip : stance.clips) {
        grid.push_back({clip.name, clip.source, clip.loop, clip.duration});
        for (const Still& still : clip.frames) grid.push_back(still.seconds);
    }
    return stance.name + "-" + engine::sha256_hex(engine::write_json(grid)).substr(0, 12);
}

void write_layer(Tray& tray, const std::string& name, const std::vector<Wearable>& things, const Stance& stance) {
    const View view = View::read(tray.json(view_file));
    const Pages pages = draw_pages(things, stance, view);
    Json package = header(tray, stance);
    Json clips = Json::object(), fragments = Json::object();
    each_clip(stance, [&](int facing, const Clip& clip, std::size_t first) {
        Json frames = Json::array();
        for (std::size_t i = 0; i < clip.frames.size(); i++) {
            const Shown& shown = pages.frames[facing][first + i];
            frames.push_back({{"sampleSeconds", clip.frames[i].seconds},
                              {"pivot", {foot_x, foot_y}},
                              {"frame", i},
                              {"trim", {shown.x, shown.y}},
                              {"fragmentId", std::to_string(shown.fragment)}});
        }
        clips[key(facing, clip)] = {{"duration", clip.duration},
                                    {"loop", clip.loop},
                                    {"sourceClip", clip.source},
                                    {"frames", std::move(frames)}};
    });
    for (std::size_t i = 0; i < pages.fragments.size(); i++) {
        const Cell& r = pages.fragments[i].rect;
        fragments[std::to_string(i)] = {{"rect", {r.x, r.y, r.width, r.height}}};
        if (const auto part = pages.fragments[i].part; part != Pages::steps)
            fragments[std::to_string(i)][part == Pages::deeds ? "deed" : "rest"] = true;
    }
    package["pages"] = write_pages(tray, pages, Pages::steps, stance.distance, view);
    package["deedPages"] = write_pages(tray, pages, Pages::deeds, stance.distance, view);
    package["restPages"] = write_pages(tray, pages, Pages::rests, stance.distance, view);
    package["textures"] = package["pages"][facings[0]];
    package["fragments"] = std::move(fragments);
    package["clips"] = std::move(clips);
    tray.write_json(paths::layer(name, stance.name), package);
}

void write_pieces(Tray& tray, const Wearable& thing, const Stance& stance) {
    const View view = View::read(tray.json(view_file));
    const Pages pages = draw_pages({thing}, stance, view);
    Json clips = Json::object(), fragments = Json::array();
    each_clip(stance, [&](int facing, const Clip& clip, std::size_t first) {
        Json rows = Json::array();
        for (std::size_t i = 0; i < clip.frames.size(); i++) {
            const Shown& shown = pages.frames[facing][first + i];
            rows.push_back({shown.fragment, shown.x, shown.y});
        }
        clips[key(facing, clip)] = {
            {"rows", std::move(rows)}, {"duration", clip.duration}, {"loop", clip.loop}, {"sourceClip", clip.source}};
    });
    for (const Pages::Fragment& f : pages.fragments)
        fragments.push_back({f.facing, f.rect.x, f.rect.y, f.rect.width, f.rect.height, static_cast<int>(f.part)});
    const Json steps = write_pages(tray, pages, Pages::steps, stance.distance, view),
               deeds = write_pages(tray, pages, Pages::deeds, stance.distance, view),
               rests = write_pages(tray, pages, Pages::rests, stance.distance, view);
    for (const Colourway& colour : thing.colours) {  // they share the pages: the game dyes what it reads
        Json dyes = Json::array();
        for (const Dye& dye : colour.dyes) dyes.push_back({dye.from, dye.to, dye.lighter});
        tray.write(paths::piece(colour.kind, stance.name),
                   gzip(engine::write_json({{"schema", "brackenfold.compact-item-package.v1"},
                                            {"sourceGridPoseKey", pose_key(stance)},
                                            {"header", header(tray, stance)},
                                            {"pages", steps},
                                            {"deedPages", deeds},
                                            {"restPages", rests},
                                            {"dyes", std::move(dyes)},
                                            {"faces", facings},
                                            {"fragments", fragments},
                                            {"clips", clips}})));
    }
}

}  // namespace art
