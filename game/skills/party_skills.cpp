#include "game/skills/party_skills.h"

namespace game {
namespace {

constexpr char policy_file[] = "ports/king-slime-v1/policy-v1.json";

}  // namespace

engine::Result<PartySkills> PartySkills::load(const engine::Package& package) {
    return engine::read_document(package, policy_file, [](const engine::JsonReader& json) {
        PartySkills skills;
        for (const engine::JsonReader& role : json["roles"].members())
            skills.skills_[role.key()] = role["skill"].text();
        return skills;
    });
}

PartySkills::Role::Role(const Row& row) : actor_id(row["actorId"].text()) {
    const auto state = engine::parse_json(row["state"].text());
    if (!state) return;
    name = engine::text_or(*state, "role");
    rests_until = engine::number_or(*state, "cooldownUntil", 0);
}

void PartySkills::read(const Tables& tables, std::string_view self) {
    if (!roles_.read(tables)) return;
    skill_.clear();
    rests_until_ = 0;
    for (const Role& role : roles_) {
        const auto skill = skills_.find(role.name);
        if (role.actor_id != self || skill == skills_.end()) continue;
        skill_ = skill->second;
        rests_until_ = role.rests_until;
    }
}

}  // namespace game
