// pack PAGE FOLDER FOLDER…: the shipped package as files for the browser, into the page's folder. The first folder that
// has a file gives it. game.pack leads into the world and dresses everybody who may be met at the start, as they stand,
// walk and jump; sounds.pack has all sounds and the music of the sign-in. How people fight in what they wear, what is
// seen elsewhere only, or worn by few, and each large picture, lies in many packs below later/, which come when one is
// needed. Other music is fetched when it is played.
// pack ALL FOLDER: everything that lies there, as one file.
#include "engine/files/pack.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <set>

#include "game/avatar/wardrobe.h"

namespace {

using engine::Error;
using engine::Json;
using engine::Result;

constexpr std::string_view figure_pages = "ports/figures-v1/pages/", figure_pieces = "ports/figures-v1/pieces/",
                           recordings = "ports/soundscape-v1/";
// Begin the names of pictures that are seen in one place only, and its pack.
constexpr std::pair<std::string_view, std::string_view> places[] = {{"ports/pixel-club-v1/", "club"},
                                                                    {"ports/slime-dungeon-v1/", "sluice"},
                                                                    {"ports/anime-art-direction-v1/sluice-", "sluice"},
                                                                    {"ports/pixel-racing-v1/", "race"},
                                                                    {"ports/sprite-training-v1/", "training"}};
// For texts in scripts that few players meet.
constexpr std::string_view more_letters = "ports/synchronization-v1/cyber-ui-v1/fonts/letters.bin";
// Begin the names of pictures that fill the screen, of which it shows one at a time.
constexpr std::string_view of_the_gallery[] = {"ports/login-art-regeneration-", "ports/slice-of-life-art-"};
// Begin the names of documents about something that few wear or see at the start.
constexpr std::string_view documents_of_few[] = {
    figure_pieces, "ports/figures-v1/layers/", "ports/exterior-facade-v1/floor-", "ports/anime-art-direction-v1/king-",
    "ports/anime-art-direction-v1/foreman-"};

constexpr std::string_view sign_in_music = "ports/music-store-v1/intro.ogg";

// Notes what is read.
class WatchedPackage final : public engine::Package {
public:
    explicit WatchedPackage(const engine::Package& package) : package_(package) {}
    Result<engine::Bytes> read(std::string_view path) const override { return seen.emplace(path), package_.read(path); }
    bool has(std::string_view path) const override { return package_.has(path); }

    mutable std::set<std::string, std::less<>> seen;

private:
    const engine::Package& package_;
};

// What people wear who may be met at the start, each as the kinds of its items.
using Outfits = std::vector<std::vector<std::string>>;

Result<Outfits> outfits(const engine::Package& package) {
    Outfits all;
    const auto newcomers = package.read_json("local-world/newcomers.json");
    const auto companions = package.read_json("local-world/companions.json");
    const auto rules = package.read_json("ports/city-playability-v1/city-rules-v1.json");
    if (!newcomers) return Error{newcomers.error()};
    if (!companions) return Error{companions.error()};
    if (!rules) return Error{rules.error()};
    const engine::JsonReader arrival(*newcomers, "newcomers"), company(*companions, "companions"), city(*rules, "city");
    std::vector<std::string> common;
    for (const engine::JsonReader& item : arrival["items"].items())
        if (item["equipped"].boolean()) common.push_back(item["kind"].text());
    for (const engine::JsonReader& look : arrival["looks"].items()) {
        all.push_back(look.texts());
        all.back().insert(all.back().end(), common.begin(), common.end());
    }
    for (const engine::JsonReader& companion : company["companions"].items()) all.push_back(companion["worn"].texts());
    for (const engine::JsonReader& person : city["npcs"].items()) {
        all.push_back(person["worn"].texts());
        if (const std::string weapon = person["weapon"].text(); weapon != game::no_item) all.back().push_back(weapon);
    }
    if (const Result<void> done = arrival.done(); !done) return Error{done.error()};
    if (const Result<void> done = city.done(); !done) return Error{done.error()};
    return company.done(std::move(all));
}

Result<game::LookRef> look_of(game::Wardrobe& wardrobe, const std::vector<std::string>& outfit) {
    game::Inventory owned;
    for (const std::string& kind : outfit) owned.items.push_back({.id = kind, .kind = kind, .equipped = true});
    const game::ResolvedLoadout worn = wardrobe.resolver().resolve_saved(owned);
    if (!worn.reason.empty()) return Error{worn.reason};
    return wardrobe.look(worn.loadout, game::Form::normal);
}

Json read_document(const engine::Package& package, const std::string& document) {
    engine::Bytes content = *package.read(document);
    if (document.ends_with(".gz")) content = *engine::inflate_gzip(content);
    return *engine::parse_json(engine::text_view(content));
}

// Calls visit(picture, "-deeds", "-rests" or "") for all that a document names.
void each_picture(const Json& part, const std::function<void(const std::string&, std::string_view)>& visit,
                  std::string_view shows = "") {
    if (const std::string* name = engine::as_text(part); name && name->ends_with(".png")) visit(*name, shows);
    if (part.is_structured())
        for (const auto& [key, inner] : part.items())
            each_picture(inner, visit, key == "deedPages" ? "-deeds" : key == "restPages" ? "-rests" : shows);
}

// The packs of what few need: a place's pictures, and all that one of their documents names. Clothes come in two: who
// wears them has to be seen soon, and fights later. `common`: what many need.
engine::Elsewhere divide(const engine::Package& package, const std::vector<std::string>& files,
                         const std::set<std::string, std::less<>>& common) {
    engine::Elsewhere packs;
    for (const std::string& file : files) {
        const auto begins = [&file](std::string_view name) { return file.starts_with(name); };
        const std::filesystem::path path(file);
        if (file == more_letters) {
            packs[file] = "later/letters.pack";
        } else if (file.ends_with(".png.bin") &&
                   std::ranges::any_of(of_the_gallery, begins)) {  // with what moves in it
            const std::string name = path.filename().string(), scene = name.substr(0, name.find("-loops"));
            packs[file] = fmt::format("later/{}-{}.pack", path.parent_path().filename().string(),
                                      scene.substr(0, scene.find("-v1")));
        } else if (file.ends_with(".png")) {
            for (const auto& [name, place] : places)
                if (begins(name)) packs[file] = fmt::format("later/{}.pack", place);
        } else if (std::ranges::any_of(documents_of_few, begins)) {
            const auto pack = [name = path.stem().stem().string()](std::string_view shows) {
                return fmt::format("later/{}{}.pack", name, shows);
            };
            if (begins(figure_pieces) && !common.contains(file)) packs[file] = pack("");
            each_picture(read_document(package, file), [&](const std::string& picture, std::string_view shows) {
                if (!common.contains(picture)) packs.try_emplace(picture, pack(shows));
            });
        }
    }
    return packs;
}

Result<void> write_pack(const std::filesystem::path& path, const engine::Package& package,
                        const std::vector<std::string>& files, const engine::Elsewhere& elsewhere = {}) {
    const auto pack = engine::pack_files(package, files, elsewhere);
    if (!pack) return Error{pack.error()};
    std::ofstream out(path, std::ios::binary | std::ios::trunc);
    out.write(reinterpret_cast<const char*>(pack->data()), static_cast<std::streamsize>(pack->size()));
    out.close();
    if (!out) return Error{path.string() + " can't be written"};
    return {};
}

Result<void> write_packs(const std::filesystem::path& page, const std::vector<std::filesystem::path>& folders) {
    const auto files = engine::list_files(folders);
    if (!files) return Error{files.error()};
    const engine::FolderPackage shipped(folders);
    const WatchedPackage package(shipped);
    const auto wardrobe =
        engine::at_once([&](engine::Scheduler& frames) { return game::Wardrobe::load(package, frames); });
    if (!wardrobe) return Error{wardrobe.error()};
    const auto worn = outfits(shipped);
    if (!worn) return Error{worn.error()};
    package.seen.clear();
    for (const std::vector<std::string>& outfit : *worn) {
        const auto look = look_of(**wardrobe, outfit);
        if (!look) return Error{look.error()};
        for (int facing = 0; facing < game::facing_count; ++facing)
            if (auto ready = (*wardrobe)->prepare(**look, static_cast<game::Facing>(facing)); !ready) return ready;
    }

    const engine::Elsewhere elsewhere = divide(shipped, *files, package.seen);
    std::vector<std::string> now, sounds;
    std::map<std::string, std::vector<std::string>> later;
    for (const std::string& file : *files) {
        if (const auto pack = elsewhere.find(file); pack != elsewhere.end())
            later[pack->second].push_back(file);
        else if (file == sign_in_music || (file.starts_with(recordings) && file.ends_with(".ogg")))
            sounds.push_back(file);
        else if (!file.ends_with(".ogg") && !file.ends_with(".md"))
            now.push_back(file);
    }
    std::filesystem::remove_all(page / "later");
    std::filesystem::create_directory(page / "later");
    Result<void> written = write_pack(page / "game.pack", shipped, now, elsewhere);
    if (written) written = write_pack(page / "sounds.pack", shipped, sounds);
    for (const auto& [pack, held] : later)
        if (written) written = write_pack(page / pack, shipped, held);
    return written;
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 3) {
        std::fputs("usage: pack PAGE FOLDER FOLDER... | pack ALL FOLDER\n", stderr);
        return 2;
    }
    const auto written = count == 3 ? write_pack(arguments[1], engine::FolderPackage({arguments[2]}),
                                                 *engine::list_files({arguments[2]}))
                                    : write_packs(arguments[1], {arguments + 2, arguments + count});
    if (!written) std::fprintf(stderr, "pack: %s\n", written.error().c_str());
    return written ? 0 : 1;
}
