#pragma once
// What dialogs about a common undertaking share: to accept an invite, to invite who stands near, to leave the party.
// However people come and go meanwhile, nothing moves away under the pointer.
//     sheet.body().add<engine::Label>("Three slime packs. One Slime Foreman.");
//     rows.emplace(sheet, connection, company);    // below what the body has by now; "Leave party" in the foot
//     rows->update(now);                           // in each frame while the sheet is open
#include "game/net/world_link.h"
#include "game/social/company.h"
#include "game/ui/sheet.h"
#include "game/view/moment.h"

namespace game {

class PartyRows {
public:
    // `part`: of the sheet's body, where they stand below each other.
    PartyRows(Sheet& sheet, engine::Control& part, WorldLink world, const Company& company);
    void update(const Moment& now);
    bool ask(std::string_view action, std::string_view target = {});  // the world; true: it's on its way

private:
    struct Choice {
        std::string name, target;  // the other's; what is accepted, or who is invited
        bool accepts = false;
        friend bool operator==(const Choice&, const Choice&) = default;
    };
    struct Place {
        engine::Button* button;  // hidden while it is free
        Choice choice;
        double rests = 0;  // seconds for which it stays free
    };
    std::vector<Choice> choices(engine::Vec3 position) const;
    void add_people_near(std::vector<Choice>& choices, engine::Vec3 position) const;
    void add_place();
    void show(Place& place, Choice choice);
    void press(const Choice& choice);
    std::string_view hint() const;

    Sheet& sheet_;
    const WorldLink world_;
    const Company& company_;
    engine::Control& people_;
    engine::Button& leave_;
    std::vector<Place> places_;
    std::size_t members_ = 0;  // of the party, as last seen
    std::string_view hint_;
    engine::Connection refused_;
};

}  // namespace game
