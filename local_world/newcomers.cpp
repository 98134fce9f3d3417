/*
 * Reads what new characters begin with, then deals it out. load() fills everything once, including
 * the names that the world's own people hold. character() draws a name and leaves the object as it
 * is, while items() moves next_look_ on with each call, so the order of its calls decides who
 * wears what.
 */
#include "local_world/newcomers.h"

#include "local_world/secrets.h"

namespace local_world {

engine::Result<Newcomers> Newcomers::load(const engine::Package& package) {
    engine::Documents documents(package);
    Newcomers newcomers;
    documents.read("local-world/newcomers.json", [&](const engine::JsonReader& read) {
        newcomers.names_ = read["names"].texts();
        newcomers.place_ = Point::at(read["place"].vec3());
        for (const engine::JsonReader& item : read["items"].items())
            newcomers.items_.push_back({"", item["kind"].text(), item["equipped"].boolean(),
                                        item.has("quantity") ? item["quantity"].integer() : 1});
        for (const engine::JsonReader& look : read["looks"].items()) newcomers.looks_.push_back(look.texts());
        newcomers.taken_ = read["offices"].texts();
        // Neither list may be empty: character() and items() draw an index up to size - 1, and
        // items() also divides by the number of looks.
        if (newcomers.names_.empty()) read["names"].refuse("is empty");
        if (newcomers.looks_.empty()) read["looks"].refuse("is empty");
    });
    // `people` picks the list inside a document, since each keeps its people under another key;
    // every entry needs a "name".
    const auto take_names = [&](const char* document, auto people) {
        documents.read(document, [&](const engine::JsonReader& read) {
            for (const engine::JsonReader& each : people(read).items()) newcomers.taken_.push_back(each["name"].text());
        });
    };
    take_names("local-world/companions.json", [](const auto& read) { return read["companions"]; });
    take_names("local-world/fights.json", [](const auto& read) { return read["demoParty"]["members"]; });
    take_names("local-world/racing.json", [](const auto& read) { return read["drivers"]; });
    take_names("ports/city-playability-v1/city-rules-v1.json", [](const auto& read) { return read["npcs"]; });
    documents.read("local-world/playlists.json", [&](const engine::JsonReader& read) {
        newcomers.taken_.push_back(read["radio"]["dj"]["name"].text());
    });
    return documents.done(std::move(newcomers));
}

// Each taken name makes the range ten times wider: with 0 the number is 100 to 99,999, with 2 it
// is 100 to 9,999,999.
Character Newcomers::character(engine::Random& random, int taken) const {
    std::int64_t numbers = 100'000;
    for (; taken > 0; --taken) numbers *= 10;
    const auto pick = static_cast<std::size_t>(random.integer(0, static_cast<std::int64_t>(names_.size()) - 1));
    Character character;
    character.name = fmt::format("{}_{}", names_[pick], random.integer(100, numbers - 1));
    character.place = place_;
    return character;
}

std::vector<Item> Newcomers::items(engine::Random& random) {
    std::vector<Item> items = items_;
    // Only the first call draws at random; later ones count on. With three looks and a start at 2,
    // people get looks 2, 0, 1, 2.
    if (!next_look_)
        next_look_ = static_cast<std::size_t>(random.integer(0, static_cast<std::int64_t>(looks_.size()) - 1));
    const std::vector<std::string>& look = looks_[(*next_look_)++ % looks_.size()];
    for (const std::string& kind : look) items.push_back({"", kind, true});
    // Runs after the look was added, so that its pieces too get an id and are bound. The copies
    // from items_ come with an empty id, which must not be shared.
    for (Item& item : items) {
        item.id = random_uuid();
        item.bound = item.quantity;  // newcomers cost nothing: or many would make one rich
    }
    return items;
}

}  // namespace local_world
