#pragma once
// Where TEST_SOUNDS names a folder, what a game plays in a test is kept there as WAV.
#include <gtest/gtest.h>

#include "engine/sound/recording.h"
#include "engine/sound/speaker.h"

namespace test {

class SoundTrack {
public:
    explicit SoundTrack(engine::SilentSpeaker& speaker) : speaker_(speaker) {
        if (folder()) speaker.record_into(&heard_);
    }
    ~SoundTrack() {
        if (!folder()) return;
        speaker_.record_into(nullptr);
        const auto* test = testing::UnitTest::GetInstance()->current_test_info();
        std::string name = fmt::format("{}.{}.wav", test->test_suite_name(), test->name());
        std::ranges::replace(name, '/', '-');
        const auto saved = engine::save_recording(heard_, std::filesystem::path(folder()) / name);
        EXPECT_TRUE(saved) << saved.error();
    }

private:
    static const char* folder() { return std::getenv("TEST_SOUNDS"); }

    engine::SilentSpeaker& speaker_;
    std::vector<float> heard_;
};

}  // namespace test
