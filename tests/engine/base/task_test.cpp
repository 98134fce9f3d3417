#include "engine/base/task.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace engine {
namespace {

struct Fixture : testing::Test {
    ManualClock clock;
    Scheduler scheduler{clock};
    std::vector<std::string> log;
};
using TaskTest = Fixture;

Task<int> add_later(Scheduler& scheduler, int a, int b) {
    co_await scheduler.next_frame();
    co_return a + b;
}

TEST_F(TaskTest, WaitsForFramesTimersAndAnswers) {
    Pending<std::string> answer(scheduler);
    Tasks tasks;
    tasks.start([](Fixture& f, Pending<std::string> pending) -> Task<> {
        f.log.push_back("started");
        f.log.push_back(std::to_string(co_await add_later(f.scheduler, 2, 3)));
        co_await f.scheduler.seconds(1.5);
        f.log.push_back("waited");
        f.log.push_back(co_await pending);
        co_await f.scheduler.drawn_frame();
        f.log.push_back("drawn");
    }(*this, answer));

    EXPECT_EQ(log, std::vector<std::string>{"started"});
    scheduler.run();
    clock.advance(1.4);
    scheduler.run();
    EXPECT_EQ(log.back(), "5");
    clock.advance(0.1);
    scheduler.run();
    EXPECT_EQ(log.back(), "waited");
    answer.resolve("answered");
    answer.resolve("too late");
    EXPECT_EQ(log.back(), "waited") << "a task never goes on inside the call that answers it";
    scheduler.run();
    EXPECT_EQ(log.back(), "answered");
    scheduler.run();
    EXPECT_EQ(log.back(), "answered");
    scheduler.frame_drawn();
    scheduler.run();
    EXPECT_EQ(log.back(), "drawn");
    EXPECT_TRUE(tasks.empty());
}

TEST_F(TaskTest, EndsWithItsOwnerInEveryKindOfWait) {
    struct Mark {
        std::vector<std::string>& log;
        ~Mark() { log.push_back("freed"); }
    };
    Pending<int> never(scheduler);
    {
        Tasks tasks;
        tasks.start([](Fixture& f) -> Task<> {
            Mark mark{f.log};
            co_await add_later(f.scheduler, 1, 1);
        }(*this));
        tasks.start([](Fixture& f) -> Task<> {
            Mark mark{f.log};
            co_await f.scheduler.seconds(1);
        }(*this));
        tasks.start([](Fixture& f, Pending<int> pending) -> Task<> {
            Mark mark{f.log};
            co_await pending;
        }(*this, never));
        never.resolve(1);  // ready, but its owner goes first
    }
    EXPECT_EQ(log.size(), 3u);
    clock.advance(2);
    scheduler.run();
    EXPECT_EQ(log.size(), 3u);
}

TEST_F(TaskTest, ManyTasksThatNeverWaitNeedNoStack) {
    int sum = 0;
    Tasks tasks;
    tasks.start([](int& total) -> Task<> {
        for (int i = 0; i < 1'000'000; ++i) total += co_await []() -> Task<int> { co_return 1; }();
    }(sum));
    EXPECT_EQ(sum, 1'000'000);
}

}  // namespace
}  // namespace engine
