#include "local_world/rules/skill_layouts.h"

namespace local_world {

using engine::Json;
using engine::Result;

namespace {

constexpr std::size_t most_slots = 12, longest_layout = 4096;

bool is_layout(const Json* slots) {
    return slots && slots->is_array() && slots->size() <= most_slots &&
           std::ranges::all_of(*slots, [](const Json& slot) { return slot.is_object(); }) &&
           engine::write_json(*slots).size() <= longest_layout;
}

}  // namespace

engine::Result<SkillLayouts::Data> SkillLayouts::Data::load(const engine::Package& package) {
    return engine::read_document(
        package, "ports/king-slime-v1/skill-policy-v1.json",
        [](const engine::JsonReader& read) { return Data{.profile = read["bindingProfile"].text()}; });
}

SkillLayouts::SkillLayouts(Store& store, Requests& requests, const Data& data) : store_(store), data_(data) {
    requests.on("/api/skill-layout",
                [this](const Account& account, const Json& body) { return answer(account, body); });
}

ApiReply SkillLayouts::answer(const Account& account, const Json& body) {
    const std::string action = engine::text_or(body, "action"), profile = engine::text_or(body, "bindingProfile");
    if (profile != data_.profile) return refusal(400, "Unknown profile");
    Result<SkillLayout> saved = store_.skill_layout(account.id, profile);
    if (!saved) return broken(saved.error());
    if (action == "save") {
        const Json* slots = engine::find(body, "slots");
        if (!is_layout(slots)) return refusal(400, "Malformed skill layout");
        if (engine::integer_or(body, "expectedRevision", -1) != saved->revision)
            return refusal(409, "Your skills changed elsewhere. Look again, then save.");
        *saved = {engine::write_json(*slots), engine::bool_or(body, "tutorialSeen", false), saved->revision + 1};
        if (const auto put = store_.put_skill_layout(account.id, profile, *saved); !put) return broken(put.error());
    } else if (action != "read") {
        return refusal(400, "Unknown action");
    }
    Result<Json> slots = engine::parse_json(saved->slots);
    if (!slots) return broken(slots.error());
    return {
        200, {{"slots", std::move(*slots)}, {"tutorialSeen", saved->tutorial_seen}, {"revision", saved->revision}}, {}};
}

}  // namespace local_world
