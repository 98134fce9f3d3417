// Keys of the player's choice: what is kept, what is refused, and how the dash gives way.
#include "game/controls/key_bindings.h"

#include <gtest/gtest.h>

#include "tests/support/machine.h"

namespace game {
namespace {

using engine::Json;
using engine::Key;

struct KeyBindingsTest : testing::Test, test::Machine {
    KeyBindings::Definition definition = *KeyBindings::Definition::load(package);

    KeyBindings started() { return {definition, user_files}; }
    void save(const std::string& text) { ASSERT_TRUE(user_files.write(definition.storage, engine::as_bytes(text))); }
    static Action bound(const KeyBindings& keys, Key key) { return keys.meanings(key)[1]; }
};

TEST_F(KeyBindingsTest, AChosenKeyIsKeptAndTheOldOnesAreFree) {
    KeyBindings keys = started();
    int told = 0;
    const auto heard = keys.changed.connect([&] { ++told; });
    ASSERT_TRUE(keys.assign(Action::jump, Key::f));
    EXPECT_EQ(told, 1);
    EXPECT_EQ(bound(keys, Key::space), Action::nothing);

    KeyBindings next = started();
    EXPECT_EQ(bound(next, Key::f), Action::jump);
    EXPECT_EQ(next.key_name(Action::jump), "F");
    EXPECT_EQ(bound(next, Key::left), Action::left);  // the others keep theirs, also the second ones
    ASSERT_TRUE(next.restore_defaults());
    EXPECT_EQ(bound(started(), Key::space), Action::jump);
}

TEST_F(KeyBindingsTest, ARefusedKeyChangesNothing) {
    KeyBindings keys = started();
    keys.set_slot_keys({Key::e, Key::r, Key::c, Key::b}, {"Strike", "Kick"});
    const struct {
        Action action;
        Key key;
        const char* error;
    } cases[] = {{Action::jump, Key::w, "Key already assigned to Walk up"},
                 {Action::jump, Key::r, "Key already assigned to Kick"},
                 {Action::jump, Key::escape, "Unsupported key"},
                 {Action::strike, Key::f, "Unsupported key"}};
    for (const auto& refused : cases) {
        const auto done = keys.assign(refused.action, refused.key);
        ASSERT_FALSE(done) << refused.error;
        EXPECT_EQ(done.error(), refused.error);
    }
    user_files.full = true;
    EXPECT_EQ(keys.assign(Action::jump, Key::f).error(), "Could not save controls");
    EXPECT_EQ(bound(keys, Key::space), Action::jump);
    EXPECT_EQ(bound(keys, Key::f), Action::nothing);
}

TEST_F(KeyBindingsTest, TellsWhenTheOldFileDoesntGiveWay) {
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "key_bindings";
    std::filesystem::create_directories(folder / definition.storage / "a folder in its place");
    engine::FolderUserFiles files(folder);
    KeyBindings keys(definition, files);
    EXPECT_EQ(keys.assign(Action::jump, Key::f).error(), "Could not commit controls");
    EXPECT_EQ(bound(keys, Key::space), Action::jump);
    std::filesystem::remove_all(folder);
}

TEST_F(KeyBindingsTest, AFileHoldsAsAWholeOrNotAtAll) {
    const struct {
        const char *bindings, *jump;
    } cases[] = {
        {R"("version": 1, "jump": ["F"])", "F"},
        {R"("version": 1, "jump": ["F"], "wings": ["G"])", "F"},
        {R"("version": 2, "jump": ["F"])", "Space"},
        {R"("jump": ["F"])", "Space"},
        {R"("version": 1, "jump": ["F"], "run": ["F"])", "Space"},
        {R"("version": 1, "jump": ["F"], "run": [])", "Space"},
        {R"("version": 1, "jump": ["F"], "run": ["Escape"])", "Space"},
        {R"("version": 1, "jump": ["F"], "run": [7])", "Space"},
    };
    for (const auto& saved : cases) {
        save(std::string(R"({"bindings": {)") + saved.bindings + "}}");
        EXPECT_EQ(started().key_name(Action::jump), saved.jump) << saved.bindings;
    }
    save("not a document");
    EXPECT_EQ(started().key_name(Action::jump), "Space");
}

// Else its default would clash with what the player chose, and every choice would be lost.
TEST_F(KeyBindingsTest, AnActionThatTheFileDoesntKnowLeavesTakenKeysAlone) {
    save(R"({"bindings": {"version": 1, "jump": ["P"]}})");
    KeyBindings keys = started();
    EXPECT_EQ(bound(keys, Key::p), Action::jump);
    EXPECT_EQ(keys.key_name(Action::menu), "");
    ASSERT_TRUE(keys.assign(Action::run, Key::f));
    EXPECT_EQ(bound(started(), Key::p), Action::jump);
}

TEST_F(KeyBindingsTest, TheDashGivesWayToSkillsAndComesBack) {
    KeyBindings keys = started();
    ASSERT_TRUE(keys.assign(Action::dash, Key::g));
    keys.set_slot_keys({Key::g, Key::v, Key::none, Key::none});
    EXPECT_EQ(keys.key_name(Action::dash), "Tab");
    ASSERT_TRUE(keys.assign(Action::jump, Key::f));  // saves G for the dash all the same
    keys.set_slot_keys({});
    EXPECT_EQ(keys.key_name(Action::dash), "G");
    EXPECT_EQ(started().key_name(Action::dash), "G");
}

TEST_F(KeyBindingsTest, WhoChoseASkillsKeyHasTheUsualOneAgain) {
    KeyBindings keys = started();
    ASSERT_TRUE(keys.assign(Action::jump, Key::e));  // where nobody knows of the skills
    keys.set_slot_keys({Key::e, Key::none, Key::none, Key::none});
    EXPECT_EQ(bound(keys, Key::e), Action::slot_0);
    EXPECT_EQ(bound(keys, Key::space), Action::jump);
}

TEST_F(KeyBindingsTest, AKeyAlsoMeansWhatItUsuallyDoes) {
    KeyBindings keys = started();
    keys.set_slot_keys({Key::e, Key::none, Key::none, Key::none});
    EXPECT_EQ(keys.meanings(Key::e), (std::array{Action::talk, Action::slot_0}));
    EXPECT_EQ(bound(keys, Key::i), Action::inventory);
    ASSERT_TRUE(keys.assign(Action::jump, Key::i));
    EXPECT_EQ(bound(keys, Key::i), Action::jump);
    EXPECT_EQ(bound(keys, Key::right_shift), Action::run);
}

}  // namespace
}  // namespace game
