#include "local_world/rules/rules.h"

#include "engine/base/json.h"

namespace local_world {

engine::Result<Rules::Data> Rules::Data::load(const engine::Package& package) {
    constexpr std::string_view file = "protocol.json";
    const auto json = package.read_json(file);
    if (!json) return engine::Error{json.error()};
    auto companions = load_companions(package);
    if (!companions) return engine::Error{companions.error()};
    const engine::JsonReader read(*json, std::string(file));
    Data data{{}, std::move(*companions)};
    for (const engine::JsonReader& name : read["animations"].items()) data.animations.push_back(name.text());
    return read.done(std::move(data));
}

}  // namespace local_world
