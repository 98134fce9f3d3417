/*
 * Checks the host's key names, link filter, window places and file dialogs without a real desktop.
 * Links go to a HeadlessHost that notes what it opened, and window places are worked out from
 * plain rectangles. The dialog tests put a folder of their own in place of PATH, so install()
 * decides which dialog program is found, and ask() opens it and waits for the answer.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "engine/host/file_dialog.h"
#include "engine/host/headless_host.h"
#include "engine/host/window_place.h"

namespace engine {
namespace {

TEST(Keys, HaveNamesThatFindThem) {
    int named = 0;
    for (int number = 0; number < 256; ++number) {
        const Key key = static_cast<Key>(number);
        if (key_name(key).empty()) continue;
        ++named;
        EXPECT_EQ(key_by_name(key_name(key)), key) << key_name(key);
    }
    // Keys without a name are skipped above, so this count is what notices a name that was lost or
    // added.
    EXPECT_EQ(named, 83);
    EXPECT_EQ(key_name(Key::page_down), "Page Down");
    EXPECT_EQ(key_name(Key::right_meta), "Right Meta");
    EXPECT_EQ(key_by_name("left shift"), Key::left_shift);
    EXPECT_EQ(key_by_name("Any"), Key::none);
    EXPECT_EQ(key_by_name(""), Key::none);
}

TEST(Keys, AreHeldEachByItself) {
    HeldKeys held;
    held.note({.key = Key::a, .pressed = true});
    // 260 does not fit in a byte and would turn into 4 there; its release must not let go of
    // another key.
    held.note({.key = static_cast<Key>(260)});  // the one that stops music is let go
    EXPECT_EQ(held.all(), std::vector{Key::a});
}

TEST(Links, OpenOnlyWhenTheyLeadToThePagesOrMail) {
    const auto host = *HeadlessHost::create();
    for (const char* url : {"https://example.org/a?b=c", "HTTP://example.org", "mailto:ada@example.org",
                            "file:///etc/passwd", "javascript:alert(1)", "--help", "https://", "/bin/true", "",
                            "https://example.org/ -x", "https://example.org/\n"})
        host->open_link(url);
    EXPECT_EQ(host->opened_links,
              (std::vector<std::string>{"https://example.org/a?b=c", "HTTP://example.org", "mailto:ada@example.org"}));
}

TEST(WindowPlaces, FitTheScreensOfToday) {
    const Rect hd{0, 0, 1920, 1080}, beside{1920, 0, 1920, 1080}, large{0, 0, 3840, 2160}, low{0, 0, 1280, 720};
    const Rect own{2100, 100, 1600, 900};
    // A first window takes two thirds of the screen, centred: 1920 by 1080 gives 1280 by 720 at x
    // = (1920 - 1280) / 2 = 320. A kept window that no longer fits where it was keeps its size and
    // is centred, unless it is larger than the screen; then it opens as at first.
    const struct {
        const char* what;
        WindowPlace kept;
        std::vector<Rect> rooms;
        WindowPlace opened;
    } cases[] = {
        {"at first", {}, {hd}, {{320, 180, 1280, 720}}},
        {"at first, on a large screen", {}, {large}, {{640, 360, 2560, 1440}}},
        {"at first, without room for its frame", {}, {low}, {low, true}},
        {"as it was", {own, false, true}, {hd, beside}, {own, false, true}},
        {"on a screen that is gone", {own}, {hd}, {{160, 90, 1600, 900}}},
        {"half beyond the edge", {{-800, 40, 1600, 900}}, {hd}, {{160, 90, 1600, 900}}},
        {"larger than the screen", {{100, 100, 2560, 1440}}, {hd}, {{320, 180, 1280, 720}}},
    };
    for (const auto& [what, kept, rooms, opened] : cases) {
        EXPECT_EQ(kept.fitted(rooms), opened) << what << ": " << write_json(kept.fitted(rooms).write());
        EXPECT_EQ(WindowPlace::read(opened.write()), opened) << what;
    }
    const Json broken = {{"x", "left"}, {"width", 1e300}, {"height", -5}, {"maximised", 1}};
    EXPECT_EQ(WindowPlace::read(broken).fitted(std::array{hd}), cases[0].opened);
}

// A desktop of its own, whose dialog program is a script.
class FileDialogs : public testing::Test {
protected:
    // path_ already holds the old PATH here, since members are set before this body runs.
    FileDialogs() { setenv("PATH", folder_.c_str(), 1); }
    ~FileDialogs() override {
        setenv("PATH", path_.c_str(), 1);
        std::filesystem::remove_all(folder_);
    }
    void install(const char* program, const std::string& script) {
        std::ofstream(folder_ / program) << "#!/bin/sh\n" << script;
        std::filesystem::permissions(folder_ / program, std::filesystem::perms::owner_all);
    }
    static std::optional<std::filesystem::path> ask() {
        const auto dialog = FileDialog::open({"Choose; a \"song\"", {"mp3", "ogg"}});
        if (!dialog) return {};
        // An empty path is an answer too: it means cancelled, while no value at all means that no
        // dialog could be opened.
        for (;;)
            if (auto chosen = dialog->result()) return chosen;
    }

private:
    const std::string path_ = getenv("PATH");
    const std::filesystem::path folder_ = [] {
        std::string name = testing::TempDir() + "/dialog-XXXXXX";
        return std::filesystem::path(mkdtemp(name.data()));
    }();
};

TEST_F(FileDialogs, GiveTheChosenFileOrNoneAndAreMissingOnSomeDesktops) {
    EXPECT_FALSE(ask());
    install("kdialog", "echo \"/home/ada/$2.ogg\"");  // the title comes as it is, not through a shell
    EXPECT_EQ(ask(), "/home/ada/Choose; a \"song\".ogg");
    // kdialog is still installed, so this also shows that zenity goes first. The exit code
    // outweighs what was printed.
    install("zenity", "echo unfinished; exit 1");
    EXPECT_EQ(ask(), "") << "cancelled";
    install("zenity", "echo \"$3\"");
    EXPECT_EQ(ask(), "--file-filter=*.mp3 *.MP3 *.ogg *.OGG");
}

TEST_F(FileDialogs, GoWithTheirOwner) {
    // exec puts sleep in the place of the shell, so the program has no child that could outlive
    // it. The full path is needed because PATH holds the test's folder alone.
    install("zenity", "exec /bin/sleep 60");
    const auto dialog = FileDialog::open({"Wait", {}});
    ASSERT_TRUE(dialog);
    EXPECT_FALSE(dialog->result());
}

}  // namespace
}  // namespace engine
