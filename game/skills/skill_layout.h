#pragma once
// Which skill lies in each place of the skill bar, and its key. The world keeps the layout with the account; every
// change is a whole new one that it has to confirm, and until then nothing changes here.
#include <array>

#include "engine/base/signal.h"
#include "engine/files/files.h"
#include "game/controls/action.h"
#include "game/net/world_link.h"

namespace game {

struct Skill {
    std::string id, label, description, category, suggested_key;
    Action action = Action::nothing;
    std::string verb;  // in place of an action: asks the world for it by name, "skill:…" or "king:…"
};

struct SkillSlot {
    std::string skill, key;                        // empty: a free place, or one without a key
    engine::Json record = engine::Json::object();  // all that the world says about it
};
using SkillSlots = std::array<SkillSlot, slot_count>;

struct SkillPolicy {
    std::string endpoint, profile;
    SkillSlots usual;
    std::vector<std::string> reserved_keys, categories;
    std::vector<Skill> skills;

    static engine::Result<SkillPolicy> load(const engine::Package& package);
    const Skill* find(std::string_view id) const;
    bool valid(const SkillSlots& slots) const;
};

class SkillLayout {
public:
    // Asks for it at once, and again when the world is there, if the last question has failed by then.
    SkillLayout(WorldLink world, engine::Scheduler& scheduler, SkillPolicy policy);

    void refresh();  // unless the world is being asked already

    // True: the world is asked. `done` learns whether it agreed; `changed` comes before.
    using Done = std::function<void(bool saved)>;
    bool assign(int slot, std::string_view skill, std::string_view key, Done done);  // and out of any other place
    bool clear(int slot, Done done);

    const SkillPolicy& policy() const { return policy_; }
    const SkillSlots& slots() const { return slots_; }
    const Skill* skill_in(int slot) const { return policy_.find(slots_[static_cast<std::size_t>(slot)].skill); }
    bool ready() const { return loaded_ && !busy_; }  // for changes
    bool loaded() const { return loaded_; }
    const std::string& error() const { return error_; }  // empty: the last question went well

    engine::Signal<> changed;  // after each answer

private:
    engine::Task<> read();
    engine::Task<> save(SkillSlots slots, Done done);
    bool commit(SkillSlots slots, Done done);
    bool take(const engine::Json& layout);

    const WorldLink world_;
    engine::Scheduler& scheduler_;
    const SkillPolicy policy_;
    SkillSlots slots_;
    bool tutorial_seen_ = false, loaded_ = false, reading_ = false, busy_ = false;
    std::int64_t revision_ = 0;
    std::string error_;
    engine::Connection heard_;
    engine::Tasks tasks_;
};

}  // namespace game
