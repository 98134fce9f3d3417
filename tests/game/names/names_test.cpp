// What the game's sources ask for by name is there: a misspelt sound is silence, a misspelt icon an empty button.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>

#include "game/fighting/potions.h"
#include "game/items/item_catalog.h"
#include "game/mobs/mobs.h"
#include "game/sound/soundscape.h"
#include "game/ui/icons.h"

namespace game {
namespace {

std::string content(const std::filesystem::path& file) {
    std::ifstream in(file);
    return {std::istreambuf_iterator(in), {}};
}

// All that `name` finds within the calls that `call` finds.
std::set<std::string> asked_for(const char* call, const char* name) {
    const std::regex calls(call), names(name);
    const std::sregex_iterator end;
    std::set<std::string> found;
    for (const auto& file : std::filesystem::recursive_directory_iterator("game")) {
        if (file.path().extension() != ".cpp") continue;
        const std::string text = content(file);
        for (std::sregex_iterator each(text.begin(), text.end(), calls); each != end; ++each) {
            const std::string inside = each->str();
            for (std::sregex_iterator part(inside.begin(), inside.end(), names); part != end; ++part)
                found.insert((*part)[1]);
        }
    }
    return found;
}

const engine::FolderPackage package{{BAKED_DATA, "data"}};

TEST(NamesTest, SoundsThatAreAskedForExist) {
    const auto sounds = Soundscape::load(package);
    ASSERT_TRUE(sounds) << sounds.error();
    const auto potions = Potions::load(package);
    ASSERT_TRUE(potions) << potions.error();
    auto names = asked_for(R"(play_action\([^;]*;)", R"re("([a-z-]+)")re");
    EXPECT_GT(names.size(), 15u);
    for (const auto& [kind, potion] : potions->kinds) names.insert(potion.sound);
    for (const std::string& name : names) EXPECT_TRUE(sounds->cues.contains(name)) << name;
    const auto places = package.read_json("places.json");
    ASSERT_TRUE(places) << places.error();
    for (const engine::Json& place : places->at("places"))
        EXPECT_TRUE(sounds->cues.contains(place.at("air").get<std::string>())) << place.at("air");
}

TEST(NamesTest, IconsThatAreAskedForExist) {
    const auto icons = Icons::load(package);
    ASSERT_TRUE(icons) << icons.error();
    const auto names = asked_for(R"((\bicon\(|\.icon = )[^;{}]*)", R"re((?:icon\(|\.icon = |, )"([a-z-]+)")re");
    EXPECT_GT(names.size(), 20u);
    for (const std::string& name : names) EXPECT_TRUE(icons->texture(name)) << name;
}

TEST(NamesTest, PotionsHaveTheirRowsAndIcons) {
    const auto potions = Potions::load(package);
    const auto catalog = ItemCatalog::load(package);
    const auto icons = Icons::load(package);
    ASSERT_TRUE(potions && catalog && icons);
    EXPECT_EQ(catalog->potions().size(), potions->kinds.size());
    for (const std::string& kind : catalog->potions()) {
        EXPECT_TRUE(potions->find(kind)) << kind;
        EXPECT_TRUE(icons->texture(kind)) << kind;
    }
}

TEST(NamesTest, BagAndWorldWearThingsInTheSamePlace) {
    const auto catalog = ItemCatalog::load(package);
    const auto world = package.read_json("inventory-dor119.json");
    ASSERT_TRUE(catalog && world);
    for (const auto& [kind, row] : world->at("kinds").items())
        EXPECT_EQ(catalog->info(kind).worn_in, row.at("slot").get<std::string>()) << kind;
}

TEST(NamesTest, EachKindOfMobHasPicturesAndAVoice) {
    const auto mobs = MobPolicy::load(package);
    const auto sounds = Soundscape::load(package);
    ASSERT_TRUE(mobs && sounds);
    for (const auto& [name, kind] : mobs->kinds.all()) {
        EXPECT_TRUE(mobs->pages.contains(name)) << name;
        std::vector<std::string> words{"notice", "hurt", "death"};
        if (!kind.boss) words.emplace_back("warn");  // bosses have a sound for each of their attacks
        for (const std::string& word : words)
            EXPECT_TRUE(sounds->cues.contains(kind.voice + "-" + word)) << name << " has no " << word;
    }
}

TEST(NamesTest, EntriesOfTheMenuStandInItsDocument) {
    const auto listed = engine::read_document(package, "ports/ui-icon-parity-v2/policy-v1.json", [](const auto& json) {
        std::set<std::string> ids;
        for (const char* page : {"playerItems", "gmItems"})
            for (const engine::JsonReader& item : json[page].items()) ids.insert(std::to_string(item["id"].integer()));
        return ids;
    });
    ASSERT_TRUE(listed) << listed.error();
    const auto numbers = asked_for(R"(entries\.add\(\s*\d+)", R"((\d+))");
    EXPECT_GT(numbers.size(), 10u);
    for (const std::string& number : numbers) EXPECT_TRUE(listed->contains(number)) << number;
}

// Who names each document: folders of sources, and other documents.
std::map<std::string, std::set<std::string>> readers_of_documents() {
    std::map<std::string, std::set<std::string>> readers;
    for (const std::string root : {"art", "data", "extras", "game", "local_world", "web"})
        for (const auto& file : std::filesystem::recursive_directory_iterator(root)) {
            const std::filesystem::path &path = file.path(), kind = path.extension();
            const bool document = root == "data";
            if (document ? kind != ".json" : kind != ".cpp" && kind != ".h") continue;
            const std::string text = content(path);
            const std::string reader = (document ? path.lexically_relative(root) : path.parent_path()).string();
            constexpr std::string_view end = ".json\"";
            for (std::size_t at = text.find(end); at != text.npos; at = text.find(end, at + 1)) {
                const std::size_t begin = text.rfind('"', at) + 1;
                readers[text.substr(begin, at + end.size() - 1 - begin)].insert(reader);
            }
        }
    return readers;
}

TEST(NamesTest, TheIndexOfDataKnowsAllDocumentsAndTheirReaders) {
    std::map<std::string, std::string> listed;
    std::ifstream index("data/README.md");
    const std::regex row(R"(\| (\S+\.json) \| .+ \| (.+) \|)");
    std::smatch cells;
    for (std::string line; std::getline(index, line);)
        if (std::regex_match(line, cells, row)) listed[cells[1]] = cells[2];
    auto readers = readers_of_documents();
    for (const auto& file : std::filesystem::recursive_directory_iterator("data")) {
        if (file.path().extension() != ".json") continue;
        const std::string name = file.path().lexically_relative("data").string();
        EXPECT_FALSE(readers[name].empty()) << "nobody reads " << name;
        EXPECT_EQ(listed[name], fmt::format("{}", fmt::join(readers[name], ", "))) << "in the row of " << name;
        listed.erase(name);
    }
    for (const auto& [name, who] : listed) ADD_FAILURE() << name << " is listed, but isn't there";
}

}  // namespace
}  // namespace game
