#include "game/skills/skill_layout.h"

#include <algorithm>

namespace game {

using engine::Json;
using engine::JsonReader;

namespace {

constexpr char policy_file[] = "ports/king-slime-v1/skill-policy-v1.json";

constexpr int most_attempts = 3;

std::optional<SkillSlots> read_slots(const Json& layout) {
    const Json* list = engine::find(layout, "slots");
    SkillSlots slots;
    if (!list || !list->is_array() || list->size() != slots.size()) return {};
    for (std::size_t i = 0; i < slots.size(); ++i) {
        const Json& record = (*list)[i];
        const Json *skill = engine::find(record, "skill"), *key = engine::find(record, "key");
        if (!skill || !skill->is_string() || !key || !key->is_string()) return {};
        slots[i] = {skill->get<std::string>(), key->get<std::string>(), record};
    }
    return slots;
}

Json written(const SkillSlots& slots) {
    Json list = Json::array();
    for (const SkillSlot& slot : slots) {
        Json record = slot.record;
        record["skill"] = slot.skill;
        record["key"] = slot.key;
        list.push_back(std::move(record));
    }
    return list;
}

}  // namespace

engine::Result<SkillPolicy> SkillPolicy::load(const engine::Package& package) {
    return engine::read_document(package, policy_file, [](const JsonReader& json) {
        SkillPolicy policy{.endpoint = json["skillEndpoint"].text(),
                           .profile = json["bindingProfile"].text(),
                           .usual = {},
                           .reserved_keys = json["reservedKeys"].texts(),
                           .categories = json["categories"].texts(),
                           .skills = {}};
        for (const JsonReader& each : json["skills"].items()) {
            const std::string action = each["action"].text();
            Skill skill{.id = each["id"].text(),
                        .label = each["label"].text(),
                        .description = each["description"].text(),
                        .category = each["category"].text(),
                        .suggested_key = each["suggestedKey"].text(),
                        .action = action_named(action),
                        .verb = action.find(':') == std::string::npos ? "" : action};
            if (skill.action == Action::nothing && skill.verb.empty()) each["action"].refuse("is unknown");
            policy.skills.push_back(std::move(skill));
        }
        const JsonReader usual = json["defaultSlots"];
        for (std::size_t i = 0; i < policy.usual.size(); ++i)
            policy.usual[i] = {usual[i]["skill"].text(), usual[i]["key"].text()};
        if (!policy.valid(policy.usual)) usual.refuse("breaks the rules of a layout");
        return policy;
    });
}

const Skill* SkillPolicy::find(std::string_view id) const {
    const auto found = std::find_if(skills.begin(), skills.end(), [&](const Skill& skill) { return skill.id == id; });
    return found == skills.end() ? nullptr : &*found;
}

bool SkillPolicy::valid(const SkillSlots& slots) const {
    for (const SkillSlot& slot : slots) {
        const auto twice = [&](std::string SkillSlot::*part) {
            return std::count_if(slots.begin(), slots.end(), [&](const auto& s) { return s.*part == slot.*part; }) > 1;
        };
        if (slot.skill.empty() && !slot.key.empty()) return false;
        if (!slot.skill.empty() && (!find(slot.skill) || twice(&SkillSlot::skill))) return false;
        const bool reserved = std::find(reserved_keys.begin(), reserved_keys.end(), slot.key) != reserved_keys.end();
        if (!slot.key.empty() && (reserved || twice(&SkillSlot::key))) return false;
    }
    return true;
}

SkillLayout::SkillLayout(WorldLink world, engine::Scheduler& scheduler, SkillPolicy policy)
    : world_(world),
      scheduler_(scheduler),
      policy_(std::move(policy)),
      slots_(policy_.usual),
      heard_(world.status_changed().connect([this](const WorldStatus&) {
          if (world_.ready() && (!loaded_ || !error_.empty())) refresh();
      })) {
    refresh();
}

void SkillLayout::refresh() {
    if (!reading_ && !busy_) tasks_.start(read());
}

// A failure on the way may pass; what the service says holds, also that it can't just now.
engine::Task<> SkillLayout::read() {
    reading_ = true;
    for (int attempt = 0; attempt < most_attempts; ++attempt) {
        busy_ = true;
        Json question = {{"action", "read"}, {"bindingProfile", policy_.profile}};
        ApiResult reply = co_await world_.api(policy_.endpoint, std::move(question));
        busy_ = false;
        // Nobody has saved one yet.
        if (reply && reply.data.contains("revision") && engine::integer_or(reply.data, "revision", -1) == 0)
            reply.data["slots"] = written(policy_.usual);
        const bool taken = reply && take(reply.data);
        if (!taken) error_ = reply ? "Invalid skill layout" : reply.error;
        changed.emit();
        if (reply || reply.status != 0) break;
        co_await scheduler_.seconds(attempt == 0 ? 0.35 : 1);
        if (busy_) break;  // what is being saved is newer
    }
    reading_ = false;
}

bool SkillLayout::take(const Json& layout) {
    std::optional<SkillSlots> slots = read_slots(layout);
    if (!slots || !policy_.valid(*slots)) return false;
    slots_ = *std::move(slots);
    tutorial_seen_ = engine::bool_or(layout, "tutorialSeen", false);
    revision_ = engine::integer_or(layout, "revision", 0);
    loaded_ = true;
    error_.clear();
    return true;
}

bool SkillLayout::assign(int slot, std::string_view skill, std::string_view key, Done done) {
    if (!policy_.find(skill)) return false;
    SkillSlots slots = slots_;
    for (SkillSlot& other : slots)
        if (other.skill == skill) other.skill.clear(), other.key.clear();
    SkillSlot& chosen = slots[static_cast<std::size_t>(slot)];
    chosen.skill = skill, chosen.key = key;
    return commit(std::move(slots), std::move(done));
}

bool SkillLayout::clear(int slot, Done done) {
    SkillSlots slots = slots_;
    SkillSlot& chosen = slots[static_cast<std::size_t>(slot)];
    chosen.skill.clear(), chosen.key.clear();
    return commit(std::move(slots), std::move(done));
}

bool SkillLayout::commit(SkillSlots slots, Done done) {
    if (!ready() || !policy_.valid(slots)) return false;
    tasks_.start(save(std::move(slots), std::move(done)));
    return true;
}

engine::Task<> SkillLayout::save(SkillSlots slots, Done done) {
    busy_ = true;
    Json question = {{"action", "save"},
                     {"bindingProfile", policy_.profile},
                     {"expectedRevision", revision_},
                     {"slots", written(slots)},
                     {"tutorialSeen", tutorial_seen_}};
    const ApiResult reply = co_await world_.api(policy_.endpoint, std::move(question));
    busy_ = false;
    const bool taken = reply && take(reply.data);
    if (!taken) error_ = reply ? "Invalid saved layout" : reply.error;
    changed.emit();
    done(taken);
    // It was changed elsewhere, or saved although no answer came.
    if (!taken && (reply.status == 409 || reply.status == 0)) refresh();
}

}  // namespace game
