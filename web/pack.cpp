// pack FIRST NEXT REST FOLDER…: the shipped package as three files for the browser. The first folder that has a file
// gives it. FIRST leads into the world and dresses everybody who may be met at the start, as they stand, walk and jump;
// NEXT shows them fight, with all sounds and the music of the sign-in; what nobody wears at the start is in REST. Other
// music is fetched when it is played.
// pack ALL FOLDER: everything that lies there, as one file.
#include "engine/files/pack.h"

#include <cstdio>
#include <fstream>
#include <set>

#include "game/avatar/wardrobe.h"

namespace {

using engine::Error;
using engine::Json;
using engine::Result;

constexpr std::string_view figure_pages = "ports/figures-v1/pages/";  // all else is small, or needed by everyone,
constexpr std::string_view recordings = "ports/soundscape-v1/";       // but for what is first heard in the world

constexpr std::string_view sign_in_music = "ports/music-store-v1/login.ogg";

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

Result<std::shared_ptr<game::Wardrobe>> open_wardrobe(const engine::Package& package) {
    engine::SystemClock clock;
    engine::Scheduler scheduler(clock);
    Result<std::shared_ptr<game::Wardrobe>> wardrobe = Error{"not read yet"};
    engine::Tasks tasks;
    tasks.start([](const auto& files, auto& frames, auto& out) -> engine::Task<> {
        out = co_await game::Wardrobe::load(files, frames);
    }(package, scheduler, wardrobe));
    while (!tasks.empty()) scheduler.run();
    return wardrobe;
}

// What newcomers and companions wear, each as the kinds of its items.
Result<std::vector<std::vector<std::string>>> outfits(const engine::Package& package) {
    std::vector<std::vector<std::string>> all = {{}};  // a figure is plain until its clothes are known
    const auto kinds = [](const engine::JsonReader& list) {
        std::vector<std::string> out;
        for (const engine::JsonReader& kind : list.items()) out.push_back(kind.text());
        return out;
    };
    const auto newcomers = package.read_json("local-world/newcomers.json");
    const auto companions = package.read_json("local-world/companions.json");
    if (!newcomers) return Error{newcomers.error()};
    if (!companions) return Error{companions.error()};
    const engine::JsonReader arrival(*newcomers, "newcomers"), company(*companions, "companions");
    std::vector<std::string> common;
    for (const engine::JsonReader& item : arrival["items"].items())
        if (item["equipped"].boolean()) common.push_back(item["kind"].text());
    for (const engine::JsonReader& look : arrival["looks"].items()) {
        all.push_back(kinds(look));
        all.back().insert(all.back().end(), common.begin(), common.end());
    }
    for (const engine::JsonReader& companion : company["companions"].items()) all.push_back(kinds(companion["worn"]));
    if (const Result<void> done = arrival.done(); !done) return Error{done.error()};
    return company.done(std::move(all));
}

Result<game::LookRef> look_of(game::Wardrobe& wardrobe, const std::vector<std::string>& outfit) {
    game::Inventory owned;
    for (const std::string& kind : outfit) owned.items.push_back({.id = kind, .kind = kind, .equipped = true});
    const game::ResolvedLoadout worn = wardrobe.resolver().resolve_saved(owned);
    if (!worn.reason.empty()) return Error{worn.reason};
    return wardrobe.look(worn.loadout, game::Form::normal);
}

Result<void> write_pack(const char* path, const engine::Package& package, const std::vector<std::string>& files) {
    const auto pack = engine::pack_files(package, files);
    if (!pack) return Error{pack.error()};
    std::ofstream out(path, std::ios::binary | std::ios::trunc);
    out.write(reinterpret_cast<const char*>(pack->data()), static_cast<std::streamsize>(pack->size()));
    out.close();
    if (!out) return Error{std::string(path) + " can't be written"};
    std::printf("%s: %.1f MB\n", path, static_cast<double>(pack->size()) / 1e6);
    return {};
}

Result<void> write_packs(const char* first, const char* next, const char* rest,
                         const std::vector<std::filesystem::path>& folders) {
    const auto files = engine::list_files(folders);
    if (!files) return Error{files.error()};
    const engine::FolderPackage shipped(folders);
    const WatchedPackage package(shipped);
    const auto wardrobe = open_wardrobe(package);
    if (!wardrobe) return Error{wardrobe.error()};
    const auto worn = outfits(shipped);
    if (!worn) return Error{worn.error()};
    std::vector<game::LookRef> looks;
    for (const std::vector<std::string>& outfit : *worn) {
        const auto look = look_of(**wardrobe, outfit);
        if (!look) return Error{look.error()};
        looks.push_back(*look);
        for (int facing = 0; facing < game::facing_count; ++facing)
            if (auto ready = (*wardrobe)->prepare(**look, static_cast<game::Facing>(facing)); !ready) return ready;
    }
    const auto for_steps = package.seen;
    for (const game::LookRef& look : looks)
        for (int facing = 0; facing < game::facing_count; ++facing)
            while ((*wardrobe)->prepare_deeds(*look, static_cast<game::Facing>(facing))) {
            }

    std::vector<std::string> now, soon, later;
    for (const std::string& file : *files) {
        const bool music = file == sign_in_music;
        if (file.ends_with(".ogg") && !music) continue;
        const bool page = file.starts_with(figure_pages);
        const bool heard = file.starts_with(recordings) && file.ends_with(".wav");
        if (music || heard || (page && package.seen.contains(file) && !for_steps.contains(file)))
            soon.push_back(file);
        else
            (page && !for_steps.contains(file) ? later : now).push_back(file);
    }
    if (auto written = write_pack(first, shipped, now); !written) return written;
    if (auto written = write_pack(next, shipped, soon); !written) return written;
    return write_pack(rest, shipped, later);
}

Result<void> write_all(const char* path, const std::filesystem::path& folder) {
    const auto files = engine::list_files({folder});
    if (!files) return Error{files.error()};
    return write_pack(path, engine::FolderPackage({folder}), *files);
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 5 && count != 3) {
        std::fputs("usage: pack FIRST NEXT REST FOLDER... | pack ALL FOLDER\n", stderr);
        return 2;
    }
    const auto written =
        count == 3 ? write_all(arguments[1], arguments[2])
                   : write_packs(arguments[1], arguments[2], arguments[3], {arguments + 4, arguments + count});
    if (!written) std::fprintf(stderr, "pack: %s\n", written.error().c_str());
    return written ? 0 : 1;
}
