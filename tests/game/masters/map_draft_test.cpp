/*
 * Paints on a map draft and checks what each press, undo, save and load leaves behind. A stroke
 * runs from begin_stroke through its stamps to end_stroke, which tells whether anything changed
 * and makes the whole press one step for undo. Saving writes a draft file and a pointer to it, and
 * loading follows that pointer. No test touches the disk, and the clock moves only by hand, so
 * file names and failures are the same in each run.
 */
#include "game/masters/map_draft.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace game {
namespace {

using Layer = Brush::Layer;

// Members are initialised in the order declared, so the catalog, files and clock must stand above
// the draft that is built from them. The permission is a function that reads the flag anew, which
// lets a test withdraw the role in the middle of a stroke.
struct MapDraftTest : testing::Test {
    const MapCatalog catalog{"view", {"ground-0", "stone"}, {"bench", "lantern"}, {}};
    engine::MemoryUserFiles files;
    engine::ManualClock clock;
    bool allowed = true;
    MapDraft draft{catalog, MapDocument(), [this] { return allowed; }, files, clock};

    bool stroke(std::initializer_list<std::pair<int, int>> cells, const Brush& brush) {
        EXPECT_TRUE(draft.begin_stroke());
        for (const auto& [x, z] : cells) draft.stamp(x, z, brush);
        return draft.end_stroke();
    }
    std::uint16_t tile(int x, int z) const { return draft.document().ground[MapDocument::cell(x, z)]; }
    int stones() const { return static_cast<int>(std::ranges::count(draft.document().ground, 1)); }
    std::vector<std::string> things() const {
        std::vector<std::string> out;
        for (const Decoration& d : draft.document().decorations)
            out.push_back(d.key() + " " + d.asset + " " + std::to_string(d.turn));
        return out;
    }
    std::string content() const { return draft.document().write(catalog); }
};

TEST_F(MapDraftTest, OnePressIsOneStep) {
    EXPECT_FALSE(draft.undo());
    // A brush of size 3 covers 5 by 5 cells. Around 10, 5 that gives 25, in the corner only 3 by 3
    // lie on the map, and a centre at -1 paints nothing. Size 2 covers 3 by 3, of which the corner
    // keeps 4.
    EXPECT_TRUE(stroke({{0, 0}, {10, 5}, {-1, 3}}, {.asset = "stone", .size = 3}));
    EXPECT_EQ(stones(), 9 + 25) << "clipped to the map, and nothing for a cell outside";
    EXPECT_FALSE(stroke({{0, 0}}, {.asset = "stone"})) << "it lies there already";
    EXPECT_FALSE(stroke({{3, 3}}, {.asset = "lava"}));
    EXPECT_TRUE(stroke({{0, 0}}, {.size = 2, .erases = true}));
    EXPECT_EQ(stones(), 9 + 25 - 4);

    EXPECT_TRUE(draft.undo());
    EXPECT_EQ(stones(), 34);
    EXPECT_TRUE(draft.undo());
    EXPECT_EQ(stones(), 0);
    EXPECT_EQ(draft.undo().error(), "Nothing to undo");
    EXPECT_TRUE(draft.redo());
    EXPECT_EQ(stones(), 34);
    // Two strokes, two undos and one redo make 5. Strokes that changed nothing and the undo that
    // failed don't count.
    EXPECT_EQ(draft.document().revision, 5) << "it only grows";
    EXPECT_TRUE(stroke({{20, 15}}, {.asset = "stone"}));
    EXPECT_FALSE(draft.can_redo());
}

TEST_F(MapDraftTest, ThingsAndCornersStandOncePerCell) {
    stroke({{3, 4}, {2, 4}, {3, 4}}, {.layer = Layer::decoration, .asset = "bench", .turn = 1});
    stroke({{3, 4}}, {.layer = Layer::decoration, .asset = "lantern"});
    EXPECT_THAT(things(), testing::ElementsAre("2:4 bench 1", "3:4 lantern 0"));
    stroke({{3, 4}}, {.layer = Layer::decoration, .erases = true});
    EXPECT_THAT(things(), testing::ElementsAre("2:4 bench 1"));

    ASSERT_TRUE(draft.begin_stroke());
    // Each of the 41 stamps succeeds, yet only 40 corners are kept and the last is left out. The
    // limit applies to new corners only, so the one at 5, 0 can still be altered, and takes the
    // brush's default size of 1.
    for (int i = 0; i < 41; ++i)
        EXPECT_TRUE(draft.stamp(i % 24, i / 24, {.layer = Layer::corner, .turn = 0, .size = 3}));
    draft.stamp(5, 0, {.layer = Layer::corner, .turn = 2});
    draft.end_stroke();
    const auto& corners = draft.document().corners;
    ASSERT_EQ(corners.size(), 40u) << "one more changes nothing";
    EXPECT_EQ(corners[0], (Corner{0, 0, 0, 3}));
    EXPECT_EQ(corners[5], (Corner{5, 0, 2, 1})) << "one that stands there turns";
    EXPECT_TRUE(MapDocument::read(*engine::parse_json(content()), catalog)) << "whatever was painted can be read";
}

TEST_F(MapDraftTest, KeepsFortySteps) {
    // Each stroke needs a cell of its own, or it would change nothing and be no step. After 41
    // strokes the oldest step is dropped, so its stone can't be undone.
    for (int i = 0; i < 41; ++i) EXPECT_TRUE(stroke({{i % 24, i / 24}}, {.asset = "stone"}));
    for (int i = 0; i < 40; ++i) EXPECT_TRUE(draft.undo()) << i;
    EXPECT_FALSE(draft.undo());
    EXPECT_EQ(stones(), 1);
}

TEST_F(MapDraftTest, NobodyElseEdits) {
    stroke({{1, 1}}, {.asset = "stone"});
    ASSERT_TRUE(draft.begin_stroke());
    draft.stamp(2, 2, {.asset = "stone"});
    // The stone at 2, 2 was laid while it was still allowed, but goes with the rest; only the
    // earlier stroke's stone remains.
    allowed = false;  // the role is lost on the way
    EXPECT_FALSE(draft.stamp(3, 3, {.asset = "stone"}));
    EXPECT_FALSE(draft.end_stroke());
    EXPECT_EQ(stones(), 1) << "the stroke is taken back";
    for (const auto& refused : {draft.begin_stroke(), draft.undo(), draft.redo(), draft.replace(content()),
                                draft.save(), draft.load_latest()}) {
        ASSERT_FALSE(refused);
        EXPECT_EQ(refused.error(), "Game Master required for landscape authoring");
    }
}

TEST_F(MapDraftTest, DraftsComeBackWhole) {
    EXPECT_EQ(draft.load_latest().error(), "No saved draft yet");
    engine::Json first = *engine::parse_json(content());
    first["kept"] = "whatever";
    EXPECT_TRUE(draft.replace(first.dump()));
    EXPECT_FALSE(draft.saved());
    ASSERT_TRUE(draft.save());
    EXPECT_TRUE(draft.saved());
    EXPECT_TRUE(files.has("pixel-landscape-v1/drafts/start-1800000000000-0.json"));
    // Neither the draft nor the clock has moved, so the name is the same, and the existing draft
    // isn't overwritten.
    EXPECT_EQ(draft.save().error(), "Draft filename collision");

    stroke({{1, 1}}, {.asset = "stone"});
    clock.advance(1);
    files.full = true;
    EXPECT_EQ(draft.save().error(), "Draft write failed");
    files.full = false;
    ASSERT_TRUE(draft.load_latest()) << "the one before is still there";
    EXPECT_EQ(stones(), 0);
    EXPECT_THAT(content(), testing::HasSubstr("\n \"kept\": \"whatever\""));
    EXPECT_TRUE(draft.undo());
    EXPECT_EQ(stones(), 1) << "loading is a step";

    const std::string before = content();
    // A reference that leads out of the folder, begins otherwise or is empty is turned down.
    // Blanks around a name are cut off: the last one gets past that check and fails only because
    // no such draft can be read.
    for (const auto& [pointer, problem] : {std::pair{"../start-1.json", "Invalid draft reference"},
                                           {"other.json", "Invalid draft reference"},
                                           {"", "Invalid draft reference"},
                                           {" start-1.json\n", "Wrong map document"}}) {
        (void)files.write("pixel-landscape-v1/drafts/latest-v1.txt", engine::as_bytes(pointer));
        EXPECT_EQ(draft.load_latest().error(), problem) << pointer;
    }
    EXPECT_EQ(draft.replace("{}").error(), "Wrong map document");
    EXPECT_EQ(draft.replace("no JSON").error(), "Wrong map document");
    EXPECT_EQ(content(), before);
}

TEST_F(MapDraftTest, EachFailureOfSavingHasItsOwnWords) {
    struct RefusingFiles : engine::UserFiles {
        std::optional<engine::WriteResult::Failure> why;  // none: the pointer to the draft can't be written
        bool has(std::string_view) const override { return false; }
        engine::Result<engine::Bytes> read(std::string_view) const override { return engine::Error{""}; }
        engine::WriteResult write(std::string_view name, engine::ByteView) override {
            // With a failure set, the draft itself is refused and the pointer would pass. With
            // none, the draft passes and the pointer is refused as unfinished. As has() finds
            // nothing, repeated saves never collide.
            if (name.ends_with("latest-v1.txt") == why.has_value()) return {};
            return {name, why.value_or(engine::WriteResult::Failure::unfinished)};
        }
        engine::Result<void> remove(std::string_view) override { return {}; }
        std::vector<std::string> list(std::string_view) const override { return {}; }
    } disk;
    MapDraft refused{catalog, MapDocument(), [] { return true; }, disk, clock};
    using enum engine::WriteResult::Failure;
    for (const auto& [why, told] : {std::pair(std::optional(no_folder), "Cannot create draft directory"),
                                    {not_begun, "Cannot save draft"},
                                    {unfinished, "Draft write failed"},
                                    {old_one_stays, "Draft write failed"},
                                    {std::nullopt, "Cannot save draft pointer"}}) {
        disk.why = why;
        EXPECT_EQ(refused.save().error(), told);
    }
}

}  // namespace
}  // namespace game
