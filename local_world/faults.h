#pragma once
// Faults on purpose: what a game must survive, switched on by tests.
#include <atomic>
#include <chrono>
#include <map>
#include <set>
#include <string>

#include "local_world/wire.h"

namespace local_world {

class SocketLine;

struct Faults {
    struct Answer {
        int status = 500;
        std::string body;
        bool afterwards = false;  // what was asked is done all the same
    };
    const Answer* answer(const std::string& path, bool afterwards) const {
        const auto found = answers.find(path);
        return found != answers.end() && found->second.afterwards == afterwards ? &found->second : nullptr;
    }

    // Of every reply and every message of the world. Lines read it on threads of their own.
    std::atomic<std::chrono::milliseconds> delay{};
    std::map<std::string, Answer> answers;  // by path, in place of the real ones
    std::string prices = "live";            // or "stale" or "unavailable"
    std::string subprotocol;                // chosen for the world's connection in place of the right one

    void cut();                  // every connection to the world, without a word
    void say(ByteView message);  // to every game in the world, whatever it is

    std::set<SocketLine*> lines;  // kept by the lines themselves
};

}  // namespace local_world
