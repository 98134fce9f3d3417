#include "game/skills/skill_layout.h"

#include "tests/support/scripted_world.h"

namespace game {
namespace {

// A service that keeps one layout, as the real one does.
struct SkillLayoutTest : ScriptedWorld {
    SkillLayoutTest() {
        scripted = std::exchange(http.rule, [this](const engine::HttpRequest& request) {
            return request.url.ends_with("/api/skill-layout") ? answer(*engine::parse_json(request.body))
                                                              : scripted(request);
        });
    }
    std::optional<engine::HttpReply> answer(const Json& question) {
        questions.push_back(question);
        if (failure) return failure;
        if (question["action"] == "save") {
            if (question["expectedRevision"] != saved["revision"]) return refused(409, R"({"error":"Changed"})");
            saved["slots"] = question["slots"];
            saved["revision"] = saved["revision"].get<int>() + 1;
        }
        return ok(engine::write_json(saved));
    }
    SkillLayout& open() {
        layout.emplace(*connection, scheduler, *SkillPolicy::load(package));
        frame(0.02, 5);
        return *layout;
    }
    std::string shown() const {
        std::string all;
        for (const SkillSlot& slot : layout->slots()) all += slot.skill + ":" + slot.key + " ";
        return all;
    }
    bool saves(bool asked) {
        frame(0.02, 5);
        return asked && std::exchange(agreed, {}) == true;
    }

    engine::ScriptedHttp::Rule scripted;
    Json saved = {{"slots", Json::array()}, {"tutorialSeen", false}, {"revision", 0}};
    std::vector<Json> questions;
    std::optional<engine::HttpReply> failure;
    std::optional<SkillLayout> layout;
    std::optional<bool> agreed;
    const SkillLayout::Done done = [this](bool is_saved) { agreed = is_saved; };
};

TEST_F(SkillLayoutTest, MovesASkillInOneSaveAndKeepsWhatItDoesNotKnow) {
    SkillLayout& skills = open();
    EXPECT_TRUE(skills.loaded());
    EXPECT_EQ(shown(), "strike:E pulse:R guard:C bankai:B ");  // never saved
    EXPECT_TRUE(saves(skills.assign(1, "bankai", "Q", done)));
    EXPECT_EQ(shown(), "strike:E bankai:Q guard:C : ");
    EXPECT_TRUE(saves(skills.clear(2, done)));
    EXPECT_EQ(shown(), "strike:E bankai:Q : : ");

    saved["slots"][0]["colour"] = "red";
    skills.refresh();
    frame(0.02, 5);
    EXPECT_TRUE(saves(skills.assign(3, "kick", "", done)));
    EXPECT_EQ(saved["slots"][0]["colour"], "red");
}

TEST_F(SkillLayoutTest, RefusesWhatBreaksTheRulesWithoutAsking) {
    SkillLayout& skills = open();
    const std::size_t asked = questions.size();
    EXPECT_FALSE(skills.assign(1, "kick", "E", done)) << "strike has that key";
    EXPECT_FALSE(skills.assign(1, "kick", "M", done)) << "reserved";
    EXPECT_FALSE(skills.assign(1, "juggle", "Q", done));
    EXPECT_EQ(questions.size(), asked);
    EXPECT_EQ(shown(), "strike:E pulse:R guard:C bankai:B ");
}

TEST_F(SkillLayoutTest, TakesWhatWasSavedElsewhere) {
    SkillLayout& skills = open();
    saved = *engine::parse_json(R"({"revision":7,"slots":[{"skill":"kick","key":"F"},{"skill":"","key":""},
        {"skill":"","key":""},{"skill":"guard","key":""}]})");
    EXPECT_FALSE(saves(skills.assign(0, "pulse", "R", done)));
    EXPECT_EQ(shown(), "kick:F : : guard: ");
    EXPECT_TRUE(saves(skills.assign(0, "pulse", "R", done)));

    saved["slots"][1] = {{"skill", "kick"}, {"key", "F"}};
    failure = engine::HttpReply{};
    EXPECT_FALSE(saves(skills.assign(1, "kick", "F", done))) << "it was, but the answer is lost";
    failure.reset();
    frame(0.1, 10);
    EXPECT_EQ(shown(), "pulse:R kick:F : guard: ");
}

TEST_F(SkillLayoutTest, AsksAgainOnlyWhenTheNetworkFails) {
    failure = engine::HttpReply{};
    open();
    frame(0.1, 30);
    EXPECT_EQ(questions.size(), 3u);
    EXPECT_EQ(layout->error(), "Connection unavailable");
    EXPECT_EQ(shown(), "strike:E pulse:R guard:C bankai:B ");

    failure = ok(R"({"revision":3,"slots":[{"skill":"kick","key":"F"}]})");
    questions.clear();
    layout->refresh();
    frame(0.1, 30);
    EXPECT_EQ(questions.size(), 1u);
    EXPECT_EQ(layout->error(), "Invalid skill layout");
    EXPECT_FALSE(layout->loaded());
}

TEST_F(SkillLayoutTest, TellsWithTheWorldWhetherTheLastChangeWasSaved) {
    SkillLayout& skills = open();
    enter();
    failure = engine::HttpReply{};
    EXPECT_FALSE(saves(skills.assign(1, "kick", "F", done)));
    frame(0.1, 40);  // it has stopped asking
    saved = {{"revision", 1}, {"slots", questions.front()["slots"]}};
    for (const Json& question : questions)
        if (question["action"] == "save") saved["slots"] = question["slots"];
    failure.reset();
    line().state = engine::WebSocket::State::closed;
    for (int i = 0; i < 200 && sockets.lines.size() < 2; ++i) frame();
    enter();
    frame(0.02, 5);
    EXPECT_EQ(shown(), "strike:E kick:F guard:C bankai:B ");
    EXPECT_EQ(skills.error(), "");
}

TEST_F(SkillLayoutTest, AsksForNothingOldWhileItSaves) {
    SkillLayout& skills = open();
    failure = engine::HttpReply{};
    skills.refresh();
    frame(0.02, 5);  // it will ask once more
    http.rule = scripted;
    ASSERT_TRUE(skills.assign(1, "kick", "F", done));
    frame(0.1, 10);
    EXPECT_EQ(engine::parse_json(http.calls.back().request.body)->at("action"), "save");
    EXPECT_FALSE(skills.ready());
}

TEST_F(SkillLayoutTest, ComesWithTheWorldWhenTheNetworkWasAwayBefore) {
    saved = *engine::parse_json(R"({"revision":7,"slots":[{"skill":"kick","key":"F"},{"skill":"","key":""},
        {"skill":"","key":""},{"skill":"guard","key":""}]})");
    failure = engine::HttpReply{};
    open();
    frame(0.1, 30);
    failure.reset();
    enter();
    frame(0.02, 5);
    EXPECT_EQ(shown(), "kick:F : : guard: ");
}

}  // namespace
}  // namespace game
