#include "game/club/price_feed.h"

#include "local_world/price_chart.h"
#include "tests/support/headless_game.h"

namespace game {
namespace {

using engine::Json;
using State = Prices::State;

struct PriceFeedTest : testing::Test, test::HeadlessGame {
    PriceFeedTest() {
        http.rule = [this](const engine::HttpRequest&) { return answer; };
    }
    Json offered(std::string_view state = "live") const { return server.snapshot(now, state); }
    void answers(const Json& body, int status = 200) {
        answer = engine::ScriptedHttp::answer(status, engine::write_json(body));
    }
    void watch(double seconds = 30) {
        feed.update(true);
        player.wait(seconds);
    }

    Market market = *Market::load(package);
    local_world::PriceChart server = *local_world::PriceChart::load(package);
    PriceFeed feed{services(), "https://game.test", market};
    std::int64_t now = 1'800'000'123'456;
    std::optional<engine::HttpReply> answer;  // none: it never comes
};

TEST_F(PriceFeedTest, OldPricesStayUntilThereAreNewerOnes) {
    EXPECT_EQ(feed.prices().state, State::loading);
    answers({}, 503);
    watch();
    EXPECT_EQ(feed.prices().state, State::unavailable);
    answers(offered());
    watch();
    EXPECT_EQ(feed.prices().state, State::live);
    const std::vector<Candle> candles = feed.prices().candles;
    ASSERT_FALSE(candles.empty());

    answers(offered("unavailable"));
    watch();
    EXPECT_EQ(feed.prices().state, State::stale);
    EXPECT_EQ(feed.prices().candles, candles);
    answers(offered());
    watch();
    EXPECT_EQ(feed.prices().state, State::live);
    now -= 600'000;
    answers(offered());
    watch();
    EXPECT_EQ(feed.prices().candles, candles);
    now += 1'200'000;
    answers(offered());
    watch();
    EXPECT_GT(feed.prices().candles.back().time, candles.back().time);
}

TEST_F(PriceFeedTest, AsksOnlyWhileSomebodyWatchesAndDropsWhatComesLater) {
    feed.update(true);
    feed.update(true);
    ASSERT_EQ(http.calls.size(), 1u);
    feed.update(false);
    EXPECT_TRUE(http.calls[0].abandoned);
    feed.update(true);
    EXPECT_EQ(http.calls.size(), 2u);
    EXPECT_EQ(feed.prices().state, State::loading);
}

TEST_F(PriceFeedTest, OneWrongValueSpoilsAllOfAnAnswer) {
    EXPECT_TRUE(market.read(offered()));
    EXPECT_TRUE(market.read(offered("stale")));
    EXPECT_TRUE(market.read(offered("unavailable")));

    const std::pair<const char*, Json> wrong[] = {{"/schema", "another"},
                                                  {"/mint", "another"},
                                                  {"/state", "loading"},
                                                  {"/pool", nullptr},
                                                  {"/currency", "EUR"},
                                                  {"/intervalSeconds", 60},
                                                  {"/observedAt", now - 600'000},
                                                  {"/candles", Json::array()},
                                                  {"/candles/3", 7},
                                                  {"/candles/3/time", 300'000},
                                                  {"/candles/3/endTime", 1},
                                                  {"/candles/3/low", 0},
                                                  {"/candles/3/high", 0.01},
                                                  {"/candles/3/close", "1.5"},
                                                  {"/candles/3/volume", -1}};
    for (const auto& [place, value] : wrong) {
        Json reply = offered();
        reply[Json::json_pointer(place)] = value;
        EXPECT_FALSE(market.read(reply)) << place;
    }
    Json long_one = offered();
    Json& candles = long_one["candles"];
    while (candles.size() < 121) {
        Json earlier = candles.front();
        earlier["endTime"] = earlier["time"];
        earlier["time"] = earlier["time"].get<std::int64_t>() - 300'000;
        candles.insert(candles.begin(), earlier);
    }
    EXPECT_FALSE(market.read(long_one));
    candles.erase(candles.begin());
    EXPECT_TRUE(market.read(long_one));
}

}  // namespace
}  // namespace game
