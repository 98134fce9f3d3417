/*
 * Checks that a packed clip stays alive while the page still unpacks it, even when its voice has
 * already stopped. The browser functions are defined here, so that whatever reaches them is
 * written into the shared page, which the test reads back. Commands of the voice pass through
 * Sound and WebSpeaker to these functions during the updates. The test first holds the unpacking
 * open, then ends it and looks at what arrives late.
 */
#include "engine/web/web_speaker.h"

#include <gmock/gmock.h>

#include <cstring>

#include "engine/base/browser.h"
#include "engine/sound/sound.h"

namespace {

// What the page was told of clips and voices. It takes every command at once, as a mixer at work does.
struct Page {
    bool unpacks = true;
    std::uint32_t taken = 0;
    std::vector<std::string> told;
} page;

}  // namespace

void browser_sound_start() {}
bool browser_sound_runs() { return true; }
void browser_sound_pause(bool) {}
void browser_sound_clip(unsigned, const void*, int, int, int, int, bool) {}
void browser_sound_unpack(unsigned, const void*, int) {}
bool browser_sound_unpacks(unsigned) { return page.unpacks; }
void browser_sound_forget(unsigned) { page.told.emplace_back("forget"); }
void browser_sound_command(const void* bytes, int) {
    const auto& command = *static_cast<const engine::SoundCommand*>(bytes);
    ++page.taken;
    if (std::holds_alternative<engine::sound_command::Play>(command)) page.told.emplace_back("play");
    if (std::holds_alternative<engine::sound_command::Stop>(command)) page.told.emplace_back("stop");
}
int browser_sound_told(void* report, void*) {
    // The report carries back how many commands the page has used up; a call with a null report
    // just gets the 0.
    if (report) static_cast<engine::SoundReport*>(report)->taken = page.taken;
    return 0;
}

namespace engine {
namespace {

TEST(WebSpeakerTest, KeepsASongThatIsStoppedWhileThePageUnpacksIt) {
    WebSpeaker speaker;
    Sound sound(speaker);
    Voice voice(sound);
    auto song = std::make_shared<const Clip>(Clip{.frames = 48000, .packed = {1}});  // in a format that only pages know
    const std::weak_ptr<const Clip> kept = song;
    // The move leaves the test with a weak pointer only, so expired() tells whether the engine
    // still holds the clip.
    voice.play(std::move(song));
    voice.stop();
    for (int i = 0; i < 9; ++i) sound.master().set_volume(-i);
    sound.update(0.01);
    sound.update(0.01);
    EXPECT_FALSE(kept.expired());
    EXPECT_THAT(page.told, testing::ElementsAre("forget")) << "what may have lain at the same place";

    page.unpacks = false;
    sound.update(0.01);
    sound.update(0.01);
    EXPECT_THAT(page.told, testing::ElementsAre("forget", "play", "stop", "forget"));
    EXPECT_TRUE(kept.expired());
}

}  // namespace
}  // namespace engine
