// What lies in the folders of a local world: the browser build, and the lock on its state.
#include <fstream>

#include "local_world/state_lock.h"
#include "local_world/static_files.h"

namespace local_world {
namespace {

class FilesTest : public testing::Test {
protected:
    FilesTest() {
        std::string name = testing::TempDir() + "/local-world-XXXXXX";
        folder_ = mkdtemp(name.data());
    }
    ~FilesTest() override { std::filesystem::remove_all(folder_); }

    void write(const char* name, std::string_view text) { std::ofstream(folder_ / name) << text; }
    std::string sent(const std::optional<StaticFile>& file) { return file->path.filename(); }

    std::filesystem::path folder_;
};

TEST_F(FilesTest, WhoeverTakesPackedFilesGetsThem) {
    write("page.css", "plain");
    write("page.css.br", "packed");
    write("only.js", "plain");
    const StaticFiles files(folder_);
    EXPECT_EQ(sent(files.find("/page.css", true)), "page.css.br");
    EXPECT_TRUE(files.find("/page.css", true)->packed);
    EXPECT_EQ(files.find("/page.css", true)->type, "text/css; charset=utf-8");
    EXPECT_EQ(sent(files.find("/page.css", false)), "page.css");
    EXPECT_EQ(sent(files.find("/only.js", true)), "only.js");
    EXPECT_FALSE(files.find("/only.js", true)->packed);
}

TEST_F(FilesTest, WhatTheBrowserHasIsNotSentAgainUntilItChanges) {
    write("game.wasm", "old");
    write("game.wasm.br", "packed");
    const StaticFiles files(folder_);
    const std::string tag = files.find("/game.wasm", false)->tag;
    EXPECT_TRUE(files.find("/game.wasm", false, "\"other\", W/" + tag)->kept);
    EXPECT_FALSE(files.find("/game.wasm", true, tag)->kept) << "packed it is another file";
    write("game.wasm", "newer");
    EXPECT_FALSE(files.find("/game.wasm", false, tag)->kept);
}

TEST_F(FilesTest, OnlyPlainPathsInsideTheFolderAreServed) {
    std::filesystem::create_directory(folder_ / "web");
    write("secret", "");
    write("web/index.html", "");
    std::filesystem::create_symlink("../secret", folder_ / "web" / "link");
    const StaticFiles files(folder_ / "web");
    EXPECT_TRUE(files.find("/", false));
    for (const char* path : {"/../secret", "/%2e%2e/secret", "//secret", "/link", "/absent", "/.", "index.html"})
        EXPECT_FALSE(files.find(path, false)) << path;
}

TEST_F(FilesTest, AFolderHasOneWorldAndTellsItsAddress) {
    auto first = std::make_unique<StateLock>(std::move(*StateLock::open(folder_)));
    StateLock second = std::move(*StateLock::open(folder_));
    ASSERT_TRUE(first->take());
    EXPECT_FALSE(second.take());
    EXPECT_EQ(second.address(), "");
    first->publish("https://localhost:7443");
    EXPECT_EQ(second.address(), "https://localhost:7443");
    EXPECT_EQ(second.link(), "");
    first->publish("https://localhost:7443", "https://192.168.1.5:7443/friends/word");
    EXPECT_EQ(second.address(), "https://localhost:7443");
    EXPECT_EQ(second.link(), "https://192.168.1.5:7443/friends/word");
    first.reset();
    EXPECT_TRUE(second.take());
    EXPECT_EQ(second.address(), "") << "nobody may be sent to a world that is gone";
}

}  // namespace
}  // namespace local_world
