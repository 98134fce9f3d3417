#pragma once
// Does something when the scope is left, also when a task is ended in the middle of a wait.
#include <utility>

namespace engine {

template <class Action>
class [[nodiscard]] AtExit {
public:
    explicit AtExit(Action action) : action_(std::move(action)) {}
    AtExit(const AtExit&) = delete;
    ~AtExit() { action_(); }

private:
    Action action_;
};

}  // namespace engine
