#pragma once
// A connected game, as those see it who talk to it, on the world's thread.
#include <chrono>
#include <functional>
#include <memory>
#include <string_view>

#include "local_world/wire.h"

namespace local_world {

using Frame = std::shared_ptr<const Bytes>;

// Why a connection ends, as its closing code says it.
enum class Goodbye : std::uint16_t {
    refused = 1008,
    taken_over = 4001,  // the same account is here anew: the game must not come back by itself, or both never rest
};

class Line {
public:
    virtual ~Line() = default;
    virtual void send(Frame frame) = 0;
    virtual void hang_up(Goodbye why, std::string_view reason) = 0;
    // How long after the world has spoken the game's answer can be here. 0 until it is known.
    virtual std::chrono::milliseconds round_trip() const = 0;
};

// Hears what the game says. It goes when the connection has ended.
class Listener {
public:
    virtual ~Listener() = default;
    // Called on the connection's own thread, which reads what others needn't wait for. What it gives back is done on
    // the world's thread.
    virtual std::function<void()> receive(ByteView message) = 0;
};

}  // namespace local_world
