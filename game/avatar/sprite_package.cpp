#include "game/avatar/sprite_package.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>

namespace game {

using engine::Error;
using engine::Json;
using engine::JsonReader;
using engine::Result;

namespace {

constexpr char item_schema[] = "brackenfold.compact-item-package.v1";
constexpr int largest_side = 4096;

void read_pages(SpritePackage& package, const JsonReader& json, const char* key, PagePart part) {
    if (part != PagePart::steps && !json.has(key)) return;
    for (const JsonReader& face : json[key].members()) {
        const auto place = std::find(FACINGS.begin(), FACINGS.end(), face.key());
        if (face.size() != 2 || place == FACINGS.end()) return face.refuse("isn't a pair of pages of a facing");
        package.pages[static_cast<std::size_t>(place - FACINGS.begin())][static_cast<std::size_t>(part)] = {
            PageSpec::read(face[0], PageSpec::Role::color), PageSpec::read(face[1], PageSpec::Role::depth)};
    }
}

void read_pages(SpritePackage& package, const JsonReader& json) {
    read_pages(package, json, "pages", PagePart::steps);
    read_pages(package, json, "deedPages", PagePart::deeds);
    read_pages(package, json, "restPages", PagePart::rests);
}

std::vector<Dye> read_dyes(const JsonReader& json) {
    std::vector<Dye> dyes;
    for (const JsonReader& dye : json.items()) {
        const std::int64_t from = dye[0].integer(), to = dye[1].integer(), lighter = dye[2].integer();
        if (from < 0 || from > 255 || to < 0 || to > 255 || std::abs(lighter) > 255) dye.refuse("isn't a dye");
        dyes.push_back({static_cast<std::uint8_t>(from), static_cast<std::uint8_t>(to), static_cast<int>(lighter)});
    }
    return dyes;
}

// Sorts clips by their keys, "front/idle", into the package.
void add_clip(SpritePackage& package, const JsonReader& where, SpriteClip clip) {
    const std::string& key = where.key();
    const std::size_t slash = std::min(key.find('/'), key.size());
    const auto face = std::find(FACINGS.begin(), FACINGS.end(), std::string_view(key).substr(0, slash));
    if (slash == key.size() || face == FACINGS.end() || clip.frames.empty()) return where.refuse("isn't a clip");
    const std::string animation = key.substr(slash + 1);
    auto known = std::find(package.animations.begin(), package.animations.end(), animation);
    const auto index = static_cast<std::size_t>(known - package.animations.begin());
    if (known == package.animations.end()) package.animations.push_back(animation);
    auto& clips = package.clips[static_cast<std::size_t>(face - FACINGS.begin())];
    if (clips.size() <= index) clips.resize(index + 1);
    clips[index] = std::move(clip);
}

SpriteClip read_clip_head(const JsonReader& json) {
    return {.duration = json["duration"].number(), .loop = json["loop"].boolean(), .source = json["sourceClip"].text()};
}

void set_cell(SpriteFrame& frame, const JsonReader& rect, std::size_t first = 0) {
    int* const parts[] = {&frame.x, &frame.y, &frame.width, &frame.height};
    for (std::size_t i = 0; i < 4; ++i) {
        const std::int64_t part = rect[first + i].integer();
        if (part < 0 || part > largest_side) return rect.refuse("isn't a cell of a page");
        *parts[i] = static_cast<int>(part);
    }
}

// A clip of an item, which leaves out what it shares with that of the body.
SpriteClip read_fitted_clip(const JsonReader& json, const std::vector<SpriteFrame>& fragments,
                            const SpritePackage& body) {
    SpriteClip clip = read_clip_head(json);
    const std::string_view key = json.key();
    const std::size_t slash = key.find('/');
    const SpriteClip* const fitted =
        slash == key.npos ? nullptr : body.clip(facing_by_name(key.substr(0, slash)), key.substr(slash + 1));
    const JsonReader rows = json["rows"];
    if (!fitted || rows.size() != fitted->frames.size()) return json.refuse("doesn't fit the body"), clip;
    for (const JsonReader& row : rows.items()) {
        const std::int64_t fragment = row[0].integer();
        if (row.size() < 3 || row.size() > 4 || fragment < 0 || fragment >= static_cast<std::int64_t>(fragments.size()))
            return row.refuse("isn't a frame"), clip;
        SpriteFrame frame = fragments[static_cast<std::size_t>(fragment)];
        const SpriteFrame& shared = fitted->frames[clip.frames.size()];
        frame.seconds = shared.seconds;
        frame.pivot = shared.pivot;
        frame.trim_x = static_cast<int>(row[1].integer());
        frame.trim_y = static_cast<int>(row[2].integer());
        if (row.size() == 4) {
            const JsonReader own = row[3];
            if (own.has("sampleSeconds")) frame.seconds = own["sampleSeconds"].number();
            if (own.has("pivot")) frame.pivot = own["pivot"].vec2();
        }
        clip.frames.push_back(frame);
    }
    return clip;
}

}  // namespace

std::size_t SpriteClip::frame_at(double seconds) const {
    if (!loop && seconds >= duration) return frames.size() - 1;
    const double time = loop ? engine::positive_modulo(seconds, duration) : std::max(0.0, seconds);
    std::size_t index = 0;
    for (std::size_t i = 0; i < frames.size(); ++i)
        if (frames[i].seconds <= time) index = i;
    return index;
}

const SpriteClip* SpritePackage::clip(Facing facing, std::string_view animation) const {
    const auto known = std::find(animations.begin(), animations.end(), animation);
    const auto index = static_cast<std::size_t>(known - animations.begin());
    const auto& side = clips[static_cast<std::size_t>(facing)];
    return index < side.size() && !side[index].frames.empty() ? &side[index] : nullptr;
}

Result<SpritePackage> SpritePackage::read(const Json& json, const std::string& name) {
    JsonReader read(json, name);
    SpritePackage package{.pose_key = read["poseKey"].text(),
                          .canvas_width = static_cast<int>(read["captureSize"][0].integer()),
                          .canvas_height = static_cast<int>(read["captureSize"][1].integer()),
                          .recipe = read["recipe"].text(),
                          .recipe_sha256 = read["recipeSha256"].text()};
    read_pages(package, read);

    std::map<std::string, SpriteFrame> fragments;
    for (const JsonReader& fragment : read["fragments"].members()) {
        SpriteFrame& frame = fragments[fragment.key()];
        set_cell(frame, fragment["rect"]);
        if (fragment.has("deed")) frame.part = PagePart::deeds;
        if (fragment.has("rest")) frame.part = PagePart::rests;
    }
    for (const JsonReader& entry : read["clips"].members()) {
        SpriteClip clip = read_clip_head(entry);
        for (const JsonReader& record : entry["frames"].items()) {
            SpriteFrame frame;
            if (record.has("fragmentId")) {
                const auto cell = fragments.find(record["fragmentId"].text());
                if (cell == fragments.end()) return Error{"Missing sprite fragment"};
                frame = cell->second;
            } else if (record.has("rect")) {
                set_cell(frame, record["rect"]);
            } else {
                return Error{"Missing sprite fragment"};
            }
            frame.seconds = record["sampleSeconds"].number();
            frame.pivot = record["pivot"].vec2();
            frame.trim_x = static_cast<int>(record["trim"][0].integer());
            frame.trim_y = static_cast<int>(record["trim"][1].integer());
            clip.frames.push_back(frame);
        }
        add_clip(package, entry, std::move(clip));
    }
    return read.done(std::move(package));
}

Result<SpritePackage> SpritePackage::read_item(const Json& json, const SpritePackage& body) {
    JsonReader read(json, "item");
    if (read["schema"].text() != item_schema) read["schema"].refuse("isn't known");
    if (read["sourceGridPoseKey"].text() != body.pose_key) read["sourceGridPoseKey"].refuse("is another body's");
    const JsonReader header = read["header"];
    SpritePackage package{.pose_key = header["poseKey"].text(),
                          .canvas_width = static_cast<int>(header["captureSize"][0].integer()),
                          .canvas_height = static_cast<int>(header["captureSize"][1].integer()),
                          .recipe = header["recipe"].text(),
                          .recipe_sha256 = header["recipeSha256"].text(),
                          .hides_body = header.has("role") && header["role"].text() == "body-occlusion"};
    if (read.has("dyes")) package.dyes = read_dyes(read["dyes"]);
    read_pages(package, read);

    std::vector<SpriteFrame> fragments;
    const std::size_t faces = read["faces"].size();
    for (const JsonReader& row : read["fragments"].items()) {
        if (row.size() < 5 || row.size() > 6 || row[0].integer() < 0 ||
            row[0].integer() >= static_cast<std::int64_t>(faces))
            row.refuse("isn't a fragment of a face");
        set_cell(fragments.emplace_back(), row, 1);
        if (row.size() == 6)
            fragments.back().part = static_cast<PagePart>(std::clamp<std::int64_t>(row[5].integer(), 0, 2));
    }
    for (const JsonReader& entry : read["clips"].members())
        add_clip(package, entry, read_fitted_clip(entry, fragments, body));
    return read.done(std::move(package));
}

bool compatible(const SpritePackage& a, const SpritePackage& b) {
    constexpr double same_time = 0.00001, same_place = 0.0001;
    const auto same_frame = [](const SpriteFrame& x, const SpriteFrame& y) {
        return std::abs(x.seconds - y.seconds) <= same_time && (x.pivot - y.pivot).length() <= same_place;
    };
    const auto same_clip = [&](const SpriteClip& x, const SpriteClip& y) {
        return std::abs(x.duration - y.duration) <= same_time && x.loop == y.loop && x.source == y.source &&
               std::equal(x.frames.begin(), x.frames.end(), y.frames.begin(), y.frames.end(), same_frame);
    };
    if (a.pose_key != b.pose_key || a.canvas_width != b.canvas_width || a.canvas_height != b.canvas_height ||
        a.animations != b.animations)
        return false;
    for (std::size_t i = 0; i < a.clips.size(); ++i)
        if (!std::equal(a.clips[i].begin(), a.clips[i].end(), b.clips[i].begin(), b.clips[i].end(), same_clip))
            return false;
    return true;
}

}  // namespace game
