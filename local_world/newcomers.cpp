#include "local_world/newcomers.h"

#include "local_world/secrets.h"

namespace local_world {

engine::Result<Newcomers> Newcomers::load(const engine::Package& package) {
    constexpr std::string_view file = "local-world/newcomers.json";
    const auto json = package.read_json(file);
    if (!json) return engine::Error{json.error()};
    const engine::JsonReader read(*json, std::string(file));
    Newcomers newcomers;
    for (const engine::JsonReader& name : read["names"].items()) newcomers.names_.push_back(name.text());
    const std::vector<double> place = read["place"].numbers(3);
    newcomers.place_ = {static_cast<float>(place[0]), static_cast<float>(place[1]), static_cast<float>(place[2])};
    newcomers.scatter_ = static_cast<float>(read["scatter"].number());
    for (const engine::JsonReader& item : read["items"].items())
        newcomers.items_.push_back({"", item["kind"].text(), item["equipped"].boolean(),
                                    item.has("quantity") ? item["quantity"].integer() : 1});
    for (const engine::JsonReader& look : read["looks"].items()) {
        std::vector<std::string>& kinds = newcomers.looks_.emplace_back();
        for (const engine::JsonReader& kind : look.items()) kinds.push_back(kind.text());
    }
    if (newcomers.names_.empty()) read["names"].refuse("is empty");
    if (newcomers.looks_.empty()) read["looks"].refuse("is empty");
    return read.done(std::move(newcomers));
}

Character Newcomers::character(engine::Random& random) const {
    const auto pick = static_cast<std::size_t>(random.integer(0, static_cast<std::int64_t>(names_.size()) - 1));
    Character character;
    character.name = fmt::format("{}_{}", names_[pick], random.integer(100, 99'999));
    character.place = place_;
    character.place.x += static_cast<float>(random.between(-scatter_, scatter_));
    character.place.z += static_cast<float>(random.between(-scatter_, scatter_));
    return character;
}

std::vector<Item> Newcomers::items(engine::Random& random) {
    std::vector<Item> items = items_;
    if (!next_look_)
        next_look_ = static_cast<std::size_t>(random.integer(0, static_cast<std::int64_t>(looks_.size()) - 1));
    const std::vector<std::string>& look = looks_[(*next_look_)++ % looks_.size()];
    for (const std::string& kind : look) items.push_back({"", kind, true});
    for (Item& item : items) item.id = random_uuid();
    return items;
}

}  // namespace local_world
