#include <gtest/gtest.h>

#include <fstream>

#include "engine/host/file_dialog.h"
#include "engine/host/headless_host.h"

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

// A desktop of its own, whose dialog program is a script.
class FileDialogs : public testing::Test {
protected:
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
    install("zenity", "echo unfinished; exit 1");
    EXPECT_EQ(ask(), "") << "cancelled";
}

TEST_F(FileDialogs, GoWithTheirOwner) {
    install("zenity", "exec /bin/sleep 60");
    const auto dialog = FileDialog::open({"Wait", {}});
    ASSERT_TRUE(dialog);
    EXPECT_FALSE(dialog->result());
}

}  // namespace
}  // namespace engine
