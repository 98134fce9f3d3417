#pragma once
// How long each step into the world took, in milliseconds since the program's start; printed for people and tools.
#include "engine/base/clock.h"
#include "engine/base/json.h"

namespace game {

class EntryTiming {
public:
    explicit EntryTiming(const engine::Clock& clock) : clock_(&clock) {}
    void note(const char* step) { record_[step] = clock_->ticks_msec(); }
    void set(const char* key, int value) { record_[key] = value; }
    std::string line(std::string_view marker) const {
        return std::string(marker).append(" ").append(engine::write_json(record_, engine::JsonStyle::sorted));
    }

private:
    const engine::Clock* clock_;
    engine::Json record_ = engine::Json::object();
};

}  // namespace game
