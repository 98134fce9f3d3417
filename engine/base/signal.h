#pragma once
// News to listeners the sender doesn't know. Emitted at once, on the spot, in the order of connecting.
// A listener may connect, disconnect, emit, or free the signal from within its call.
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace engine {

// Keeps a listener connected; ends the connection when it goes.
class Connection {
public:
    Connection() = default;
    explicit Connection(std::weak_ptr<bool> live) : live_(std::move(live)) {}
    Connection(Connection&& other) noexcept : live_(std::exchange(other.live_, {})) {}
    Connection& operator=(Connection&& other) noexcept {
        if (this != &other) {
            disconnect();
            live_ = std::exchange(other.live_, {});
        }
        return *this;
    }
    ~Connection() { disconnect(); }

    void disconnect() {
        if (auto live = live_.lock()) *live = false;
        live_.reset();
    }

private:
    std::weak_ptr<bool> live_;
};

using Connections = std::vector<Connection>;

template <class... Args>
class Signal {
public:
    using Listener = std::function<void(Args...)>;

    [[nodiscard]] Connection connect(Listener listener) {
        std::erase_if(slots_, [](const auto& slot) { return !slot->live; });
        auto slot = std::make_shared<Slot>(Slot{std::move(listener), true});
        slots_.push_back(slot);
        return Connection(std::weak_ptr<bool>(std::shared_ptr<bool>(slot, &slot->live)));
    }

    void emit(Args... args) const {
        const auto heard = slots_;  // later listeners hear the next emission
        for (const auto& slot : heard)
            if (slot->live) slot->listener(args...);
    }

private:
    struct Slot {
        Listener listener;
        bool live;
    };
    std::vector<std::shared_ptr<Slot>> slots_;
};

}  // namespace engine
