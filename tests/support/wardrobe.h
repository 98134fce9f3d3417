#pragma once
// All figures and what they wear, read once for all tests of a program.
#include <gtest/gtest.h>

#include "game/avatar/wardrobe.h"

namespace game {

inline const engine::FolderPackage& shipped() {
    static const engine::FolderPackage files({BAKED_DATA, "data"});
    return files;
}

inline std::shared_ptr<Wardrobe> wardrobe() {
    static const std::shared_ptr<Wardrobe> shared = [] {
        const engine::SystemClock clock;
        engine::Scheduler scheduler(clock);
        engine::Tasks tasks;
        std::shared_ptr<Wardrobe> loaded;
        tasks.start([](engine::Scheduler& frames, std::shared_ptr<Wardrobe>& out) -> engine::Task<> {
            auto result = co_await Wardrobe::load(shipped(), frames);
            EXPECT_TRUE(result) << result.error();
            if (result) out = *result;
        }(scheduler, loaded));
        while (!tasks.empty()) scheduler.run();
        return loaded;
    }();
    return shared;
}

}  // namespace game
