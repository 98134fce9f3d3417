#pragma once
// References to controls that may vanish between frames.
#include <memory>
#include <utility>

namespace engine {

// Null once the control was discarded or freed. Never keeps it.
template <class T>
class Handle {
public:
    Handle() = default;
    Handle(T& control) : control_(&control), alive_(control.alive()) {}
    Handle(T* control) {
        if (control) *this = Handle(*control);
    }

    T* get() const { return alive_.expired() ? nullptr : control_; }
    explicit operator bool() const { return get(); }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }

private:
    T* control_ = nullptr;
    std::weak_ptr<const void> alive_;
};

// A handle whose control goes with it: for the member of a dialog's class that holds its window.
template <class T>
class Owned {
public:
    Owned() = default;
    Owned(T& control) : handle_(control) {}
    Owned(Owned&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
    Owned& operator=(Owned&& other) noexcept {
        if (this != &other) {
            reset();
            handle_ = std::exchange(other.handle_, {});
        }
        return *this;
    }
    ~Owned() { reset(); }

    void reset() {
        if (T* control = std::exchange(handle_, {}).get()) control->discard();
    }
    T* get() const { return handle_.get(); }
    explicit operator bool() const { return get(); }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }

private:
    Handle<T> handle_;
};

}  // namespace engine
