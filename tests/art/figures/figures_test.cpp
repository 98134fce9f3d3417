#include <gmock/gmock.h>

#include "art/figures/pages.h"
#include "art/figures/rules.h"

namespace art {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;

View view() {
    return View::read(
        {{"pitchDegrees", 30}, {"pixelsPerMeter", 48}, {"cameraDistanceMeters", 6}, {"sun", {-0.5, 0.74, 0.45}}});
}

TEST(MotionRules, HoldForEveryStanceAndNoticeWhatWouldBreakTheGame) {
    for (const Stance& s : stances()) EXPECT_THAT(broken_rules(s, view()), IsEmpty()) << s.name;

    Stance broken = stance("blade");
    for (Clip& clip : broken.clips) {
        if (clip.name == "walk") clip.frames[1].pose.foot[0].z += 2;
        if (clip.name == "pulse") clip.frames[1].seconds = 0;
    }
    std::erase_if(broken.clips, [](const Clip& c) { return c.name == "strike3"; });
    const std::vector<std::string> found = broken_rules(broken, view());
    EXPECT_THAT(found, Contains(HasSubstr("walk: after frame 0 a standing foot moves 3.00 pixels, not 5")));
    EXPECT_THAT(found, Contains(HasSubstr("pulse: frame 1 is out of time")));
    EXPECT_THAT(found, Contains(HasSubstr("there is no strike3")));
}

// The game takes frame i of a clip from every layer, cuts out its rectangle and lays it at its corner on the canvas.
TEST(Pages, GiveEveryFrameBack) {
    const Wearable& boots = pieces()[3];
    const Stance& s = stance("cycle");
    const Pages pages = draw_pages({boots}, s, view());
    for (int facing : {0, 3}) {
        std::size_t frame = 0;
        for (const Clip& clip : s.clips)
            for (const Still& still : clip.frames) {
                Sprite wanted(canvas_width, canvas_height, foot_x, foot_y), shown = wanted;
                merge(wanted, draw(boots, still.pose, facing, view()));
                const Shown& at = pages.frames[facing][frame++];
                const Pages::Fragment& fragment = pages.fragments[static_cast<std::size_t>(at.fragment)];
                ASSERT_EQ(fragment.facing, facing);
                for (int y = 0; y < fragment.rect.height; y++)
                    for (int x = 0; x < fragment.rect.width; x++)
                        shown.at(at.x + x, at.y + y) =
                            pages.page[facing][fragment.part].at(fragment.rect.x + x, fragment.rect.y + y);
                for (Pixel& p : wanted.cells) p.part = 0;
                ASSERT_TRUE(shown == wanted) << clip.name << " " << still.seconds;
            }
    }
}

}  // namespace
}  // namespace art
