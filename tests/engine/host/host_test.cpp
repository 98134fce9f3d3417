#include <gtest/gtest.h>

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

TEST(Links, OpenOnlyWhenTheyLeadToThePagesOrMail) {
    const auto host = *HeadlessHost::create();
    for (const char* url : {"https://example.org/a?b=c", "HTTP://example.org", "mailto:ada@example.org",
                            "file:///etc/passwd", "javascript:alert(1)", "--help", "https://", "/bin/true", "",
                            "https://example.org/ -x", "https://example.org/\n"})
        host->open_link(url);
    EXPECT_EQ(host->opened_links,
              (std::vector<std::string>{"https://example.org/a?b=c", "HTTP://example.org", "mailto:ada@example.org"}));
}

}  // namespace
}  // namespace engine
