#pragma once
// A guest's way back is the session of this device, and nothing else. Who is about to end it is asked first, by name,
// and can keep the character: then the sign-in asks for an address. Lives as long as the program, as that session does.
#include "engine/app/services.h"
#include "game/net/world_connection.h"
#include "game/ui/sheet.h"

namespace game {

class Farewell {
public:
    // `leave` goes to the sign-in, whatever scene there is.
    Farewell(engine::Services& services, const Interface& interface, std::function<void()> leave)
        : services_(services), interface_(interface), leave_(std::move(leave)) {}

    void follow(WorldConnection& connection);           // it knows who is signed in
    void forget() { name_.clear(); }                    // the session is over
    const std::string& guest() const { return name_; }  // who has been in the world; empty: nobody could be lost

    // Whether the player wants to `go`, such as "Log out": at once where nobody would be lost. To ask for the same
    // again is an answer, too.
    engine::Task<bool> agrees(std::string_view go);
    bool keeps_guest() { return std::exchange(keeps_, false) && !name_.empty(); }  // what the sign-in is for, once

private:
    void hear(const SessionProfile& profile);
    void meet(const WorldConnection& connection);
    void ask();
    void answer(bool agreed);
    void keep();

    engine::Services& services_;
    const Interface& interface_;
    const std::function<void()> leave_;
    std::string id_, name_;
    bool keeps_ = false;

    engine::Owned<Sheet> question_;
    std::string go_;
    std::optional<engine::Pending<bool>> answer_;  // while it is open
    engine::Connections heard_;
};

}  // namespace game
