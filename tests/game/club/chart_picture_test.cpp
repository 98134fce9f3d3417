#include "game/club/chart_picture.h"

namespace game {
namespace {

Prices prices(std::vector<Candle> candles) { return {.state = Prices::State::live, .candles = std::move(candles)}; }

TEST(ChartPicture, DrawsWhateverPricesThereAre) {
    const engine::FolderPackage package({BAKED_DATA});
    auto art = ChartArt::load(package);
    ASSERT_TRUE(art) << art.error();
    const engine::Image ground = art->ground;
    ChartPicture chart(*std::move(art));
    const auto drawn = [&](int x, int y) {
        return !std::equal(ground.at(x, y), ground.at(x, y) + 4, chart.texture()->image().at(x, y));
    };

    constexpr double begin = 300'000, tiny = 0.00001234, huge = 1e300;
    struct Case {
        const char* what;
        std::vector<Candle> candles;
        std::vector<int> columns, gaps;  // in the middle of a candle's place
    };
    const Case cases[] = {
        {"a single one that never moved", {{begin, 2, 2, 2, 2, 0}}, {704}, {}},
        {"tiny ones, to the last figure of the longest text", {{begin, tiny, tiny, tiny, tiny, 1}}, {704, 1491}, {}},
        {"huge ones", {{begin, huge, huge, 1, 1, huge}}, {704}, {}},
        {"a gap between two", {{begin, 2, 3, 1, 2, 1}, {3 * begin, 2, 3, 1, 2, 1}}, {260, 1148}, {704}}};
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        EXPECT_TRUE(chart.update(prices(each.candles)));
        EXPECT_FALSE(chart.update(prices(each.candles)));
        const auto any_in = [&](int x) {
            for (int y = 88; y <= 349; ++y)
                if (drawn(x, y)) return true;
            return false;
        };
        for (const int x : each.columns) EXPECT_TRUE(any_in(x)) << x;
        for (const int x : each.gaps) EXPECT_FALSE(any_in(x)) << x;
    }
}

}  // namespace
}  // namespace game
