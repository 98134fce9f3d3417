#pragma once
// Staleness in one place: a task notes the epochs its answer belongs to and asks after each wait.
#include <array>
#include <cstdint>

namespace engine {

class Epoch {
public:
    void advance() { ++value_; }
    std::uint64_t value() const { return value_; }

private:
    std::uint64_t value_ = 0;
};

template <std::size_t Count>
class Guard {
public:
    template <class... Epochs>
    explicit Guard(const Epochs&... epochs) : noted_{Noted{&epochs, epochs.value()}...} {}

    bool holds() const {
        for (const Noted& noted : noted_)
            if (noted.epoch->value() != noted.value) return false;
        return true;
    }

private:
    struct Noted {
        const Epoch* epoch;
        std::uint64_t value;
    };
    std::array<Noted, Count> noted_;
};
template <class... Epochs>
Guard(const Epochs&...) -> Guard<sizeof...(Epochs)>;

}  // namespace engine
