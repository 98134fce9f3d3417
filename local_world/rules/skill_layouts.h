#pragma once
// Which skill a player has put where. Two windows of one player can't undo each other's work: whoever saves names the
// layout that the change began with.
#include "engine/files/files.h"
#include "local_world/requests.h"

namespace local_world {

class SkillLayouts {
public:
    struct Data {
        std::string profile;  // the only one that the game has: whoever could make up more would fill the disk
        static engine::Result<Data> load(const engine::Package& package);
    };
    SkillLayouts(Store& store, Requests& requests, const Data& data);

private:
    ApiReply answer(const Account& account, const engine::Json& body);

    Store& store_;
    const Data& data_;
};

}  // namespace local_world
