#pragma once
// What dialogs about a common undertaking share: to accept an invite, to invite who stands near, to leave the party.
//     sheet.body().add<engine::Label>("Three slime packs. One Slime Foreman.");
//     rows.emplace(sheet, connection, company);    // below what the body has by now; "Leave party" in the foot
//     rows->update(position);                      // in each frame while the sheet is open
#include "game/net/world_connection.h"
#include "game/social/company.h"
#include "game/ui/sheet.h"

namespace game {

class PartyRows {
public:
    PartyRows(Sheet& sheet, WorldConnection& connection, const Company& company);
    void update(engine::Vec3 position);                               // of the own character
    bool ask(std::string_view action, std::string_view target = {});  // the world; true: it's on its way

private:
    struct Choice {
        std::string target, name;  // of an invite, or of who could have one
        friend bool operator==(const Choice&, const Choice&) = default;
    };
    std::vector<Choice> invites() const;
    std::vector<Choice> people_near(engine::Vec3 position) const;

    Sheet& sheet_;
    WorldConnection& connection_;
    const Company& company_;
    engine::Control &invites_, &people_;
    engine::Label& hint_;  // when there is nobody to invite
    engine::Button& leave_;
    std::vector<Choice> invites_shown_, people_shown_;
    std::size_t members_ = 0;  // of the party, as last seen
    engine::Connection refused_;
};

}  // namespace game
