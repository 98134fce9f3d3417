#pragma once
// Where a party is formed, and each of its members picks a role against the King Slime.
#include "game/king/king.h"
#include "game/social/party_rows.h"
#include "game/ui/foreground.h"

namespace game {

class PartyDialog {
public:
    // `open_skills` shows the skills that roles bring.
    PartyDialog(const Foreground& front, WorldLink world, const Company& company, const King& king,
                std::function<void()> open_skills);

    void open();
    void update(const Moment& now);
    void lose_world() { sheet_.reset(); }

private:
    class MemberCard;
    void show_role();
    void show_members();

    const Foreground front_;
    const WorldLink world_;
    const Company& company_;
    const KingPolicy& policy_;
    const KingNews& king_;
    const std::function<void()> open_skills_;

    engine::Owned<Sheet> sheet_;
    std::optional<PartyRows> rows_;
    struct Role {
        engine::Button* button;
        engine::Control* duty;  // what it does, and…
        engine::Button* way;    // …the way to its skill
    };
    std::vector<Role> roles_;  // in the policy's order
    engine::Label *about_ = nullptr, *role_ = nullptr, *no_duty_ = nullptr;
    engine::Grid* members_ = nullptr;
    std::optional<std::pair<std::uint64_t, std::uint64_t>> shown_;  // the revisions of what King and company say
};

}  // namespace game
