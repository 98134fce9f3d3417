#pragma once
// For who moves the character in several steps a frame: only the last pose of a batch goes out, and none when the line
// was lost meanwhile.
#include "engine/base/epoch.h"
#include "game/net/movement.h"

namespace reserve {

class PredictionBatch {
public:
    explicit PredictionBatch(const engine::Epoch& generation) : generation_(generation) {}

    void begin() { began_.emplace(generation_), pending_.reset(); }
    // Whether the pose waits for the end; otherwise it is to be sent at once.
    bool hold(const game::MovementPose& pose) {
        if (began_) pending_ = pose;
        return began_.has_value();
    }
    std::optional<game::MovementPose> end(bool world_ready) {
        const bool same_line = began_ && began_->holds();
        began_.reset();
        const auto last = std::exchange(pending_, std::nullopt);
        return same_line && world_ready ? last : std::nullopt;
    }
    void disconnect() { began_.reset(), pending_.reset(); }

private:
    const engine::Epoch& generation_;
    std::optional<engine::Guard<1>> began_;
    std::optional<game::MovementPose> pending_;
};

}  // namespace reserve
