#pragma once
// References to what may vanish between frames, and tells so by its alive(): a control, a part of a scene.
#include <memory>
#include <utility>

namespace engine {

// Null once it was discarded or freed. Never keeps it.
template <class T>
class Handle {
public:
    Handle() = default;
    Handle(T& thing) : thing_(&thing), alive_(thing.alive()) {}
    Handle(T* thing) {
        if (thing) *this = Handle(*thing);
    }

    T* get() const { return alive_.expired() ? nullptr : thing_; }
    explicit operator bool() const { return get(); }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }

private:
    T* thing_ = nullptr;
    std::weak_ptr<const void> alive_;
};

// A handle that discards what it refers to when it goes: for the member of a dialog's class that holds its window.
template <class T>
class Owned {
public:
    Owned() = default;
    Owned(T& thing) : handle_(thing) {}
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
        if (T* thing = std::exchange(handle_, {}).get()) thing->discard();
    }
    T* get() const { return handle_.get(); }
    explicit operator bool() const { return get(); }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }

private:
    Handle<T> handle_;
};

}  // namespace engine
