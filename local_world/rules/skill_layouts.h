#pragma once
// Which skill a player has put where. Two windows of one player can't undo each other's work: whoever saves names the
// layout that the change began with.
#include "local_world/requests.h"

namespace local_world {

class SkillLayouts {
public:
    SkillLayouts(Store& store, Requests& requests);

private:
    ApiReply answer(const Account& account, const engine::Json& body);

    Store& store_;
};

}  // namespace local_world
