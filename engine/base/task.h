#pragma once
// Waiting is a coroutine with an owner.
//     Task<> Dialog::sign_in() { HttpReply reply = co_await http_.send(request); … }
//     tasks_.start(sign_in());
// The owner's Tasks member ends its tasks with it, so `this` is valid after every wait. A task goes on from
// Scheduler::run only, never from inside the call that ended its wait.
#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <utility>

#include "engine/base/check.h"
#include "engine/base/clock.h"
#include "engine/base/link.h"

namespace engine {

template <class T = void>
class Task;

namespace detail {

// Whoever awaits a task runs it up to its first wait. A task that ends by then lets its caller simply go on; one
// that ends later resumes it. (Handing over by returning a handle would be shorter, but browsers that can't make
// tail calls would run out of stack.)
struct TaskPromiseBase {
    struct Final {
        bool await_ready() noexcept { return false; }
        template <class Promise>
        void await_suspend(std::coroutine_handle<Promise> done) noexcept {
            TaskPromiseBase& promise = done.promise();
            promise.finished = true;
            if (promise.awaited) promise.caller.resume();  // may free this task
        }
        void await_resume() noexcept {}
    };
    std::suspend_always initial_suspend() noexcept { return {}; }
    Final final_suspend() noexcept { return {}; }
    void unhandled_exception() noexcept { std::terminate(); }

    std::coroutine_handle<> caller;
    bool finished = false;
    bool awaited = false;  // the caller is suspended
};

template <class T>
struct TaskPromise : TaskPromiseBase {
    Task<T> get_return_object();
    template <class Value>
    void return_value(Value&& value) {
        result.emplace(std::forward<Value>(value));
    }
    T take() { return std::move(*result); }
    std::optional<T> result;
};

template <>
struct TaskPromise<void> : TaskPromiseBase {
    Task<void> get_return_object();
    void return_void() {}
    void take() {}
};

}  // namespace detail

// Starts when it is awaited, or when a Tasks starts it.
template <class T>
class [[nodiscard]] Task {
public:
    using promise_type = detail::TaskPromise<T>;

    explicit Task(std::coroutine_handle<promise_type> handle) : handle_(handle) {}
    Task(Task&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
    Task& operator=(Task&&) = delete;
    ~Task() {
        if (handle_) handle_.destroy();
    }

    auto operator co_await() && {
        struct Awaiter {
            std::coroutine_handle<promise_type> task;
            bool await_ready() { return false; }
            bool await_suspend(std::coroutine_handle<> caller) {
                task.promise().caller = caller;
                task.resume();
                if (task.promise().finished) return false;
                task.promise().awaited = true;
                return true;
            }
            T await_resume() { return task.promise().take(); }
        };
        return Awaiter{handle_};
    }

private:
    std::coroutine_handle<promise_type> handle_;
};

template <class T>
Task<T> detail::TaskPromise<T>::get_return_object() {
    return Task<T>(std::coroutine_handle<TaskPromise>::from_promise(*this));
}
inline Task<void> detail::TaskPromise<void>::get_return_object() {
    return Task<void>(std::coroutine_handle<TaskPromise>::from_promise(*this));
}

// A suspended coroutine in one of the scheduler's queues; it lives in the coroutine's frame.
struct Waiter : Link {
    std::coroutine_handle<> handle;
    double due = 0;
};

// Decides when waiting tasks go on. The application runs it once a frame.
class Scheduler {
public:
    explicit Scheduler(const Clock& clock) : clock_(clock) {}

    void run();          // tasks whose wait is over, until none is ready
    void frame_drawn();  // the frame's picture stands: those who waited for it are ready

    auto next_frame() { return Wait{{}, next_frame_, 0}; }
    auto drawn_frame() { return Wait{{}, drawn_, 0}; }
    auto seconds(double delay) { return Wait{{}, timers_, clock_.seconds() + delay}; }

    void make_ready(Waiter& waiter) { ready_.push_back(waiter); }
    const Clock& clock() const { return clock_; }

private:
    struct Wait {
        Waiter waiter;
        LinkList<Waiter>& queue;
        double due;
        bool await_ready() { return false; }
        void await_suspend(std::coroutine_handle<> caller) {
            waiter.handle = caller;
            waiter.due = due;
            queue.push_back(waiter);
        }
        void await_resume() {}
    };

    const Clock& clock_;
    LinkList<Waiter> ready_, next_frame_, drawn_, timers_;
};

// One answer that arrives later, for one task that waits for it. Copies are handles to the same answer, so the
// side that will answer keeps one; nothing happens if nobody waits any more.
template <class T>
class Pending {
public:
    explicit Pending(Scheduler& scheduler) : state_(std::make_shared<State>(State{scheduler, {}, nullptr})) {}

    void resolve(T value) {  // the first answer counts
        if (state_->value) return;
        state_->value = std::move(value);
        if (state_->waiter) state_->scheduler.make_ready(*state_->waiter);
    }
    bool resolved() const { return state_->value.has_value(); }

    auto operator co_await() const {
        struct Awaiter {
            std::shared_ptr<State> state;
            Waiter waiter{};
            ~Awaiter() {
                if (state && state->waiter == &waiter) state->waiter = nullptr;
            }
            bool await_ready() { return state->value.has_value(); }
            void await_suspend(std::coroutine_handle<> caller) {
                check(!state->waiter, "one task waits for an answer");
                waiter.handle = caller;
                state->waiter = &waiter;
            }
            T await_resume() { return std::move(*state->value); }
        };
        return Awaiter{state_};
    }

private:
    struct State {
        Scheduler& scheduler;
        std::optional<T> value;
        Waiter* waiter;
    };
    std::shared_ptr<State> state_;
};

// The tasks of one owner. Declare it as the last member: tasks end before what they use.
class Tasks {
public:
    Tasks() = default;
    ~Tasks() { stop(); }

    void start(Task<> task) { drive(*this, std::move(task)); }  // runs up to its first wait at once
    void stop();                                                // ends all; never from within one of them
    bool empty() const { return running_.empty(); }

private:
    struct Root {
        struct promise_type : Link {
            promise_type(Tasks& owner, Task<>&) { owner.running_.push_back(*this); }
            Root get_return_object() { return {}; }
            std::suspend_never initial_suspend() noexcept { return {}; }
            std::suspend_never final_suspend() noexcept { return {}; }  // frees itself
            void return_void() {}
            void unhandled_exception() noexcept { std::terminate(); }
        };
    };
    static Root drive(Tasks& owner, Task<> task);

    LinkList<Root::promise_type> running_;
};

}  // namespace engine
