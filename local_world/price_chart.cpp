#include "local_world/price_chart.h"

#include <cmath>

#include "engine/base/blend.h"
#include "engine/base/random.h"

namespace local_world {

using engine::Json;

namespace {

constexpr std::int64_t interval = 300'000;     // milliseconds
constexpr std::int64_t shown = 72;             // candles: six hours
constexpr double usual_price = 1.4;            // dollars
constexpr std::int64_t stale_after = 900'000;  // how old the prices are that are called so

// Chance that belongs to a moment: 0 to 1.
double chance(std::int64_t at, std::uint64_t kind) {
    engine::Random random(static_cast<std::uint64_t>(at) * 8 + kind);
    return random.unit();
}

// Waves of a day, some hours, and minutes, each smooth between its chances.
double price(double candle) {
    struct Wave {
        double candles, height;
    };
    constexpr Wave waves[] = {{288, 0.5}, {60, 0.22}, {17, 0.1}, {5, 0.045}, {1, 0.022}};
    double exponent = 0;
    std::uint64_t kind = 0;
    for (const Wave& wave : waves) {
        const double at = candle / wave.candles, from = std::floor(at), part = at - from;
        const auto first = static_cast<std::int64_t>(from);
        exponent += wave.height * (std::lerp(chance(first, kind), chance(first + 1, kind), engine::smooth(part)) - 0.5);
        ++kind;
    }
    return usual_price * std::exp(exponent);
}

Json candle(std::int64_t number) {
    const double open = price(static_cast<double>(number)), close = price(static_cast<double>(number + 1)),
                 reach = 0.008 * usual_price, excitement = std::abs(close - open) / reach;
    return {{"time", number * interval},
            {"endTime", (number + 1) * interval},
            {"open", open},
            {"high", std::max(open, close) + reach * chance(number, 5)},
            {"low", std::min(open, close) - reach * chance(number, 6)},
            {"close", close},
            {"volume", 40 + 160 * chance(number, 7) * (1 + excitement)}};
}

}  // namespace

engine::Result<PriceChart> PriceChart::load(const engine::Package& package) {
    return engine::read_document(package, "ports/pixel-club-v1/policy-v4.json", [](const engine::JsonReader& json) {
        PriceChart chart;
        chart.mint_ = json["market"]["mint"].text();
        chart.pool_ = json["market"]["pool"].text();
        return chart;
    });
}

Json PriceChart::snapshot(std::int64_t now, std::string_view state) const {
    Json answer = {{"schema", "brackenfold.tamrik-market-snapshot.v1"}, {"mint", mint_}, {"state", state}};
    if (state == "unavailable") return answer;
    const std::int64_t observed = state == "stale" ? now - stale_after : now, end = observed / interval;
    answer["pool"] = pool_;
    answer["currency"] = "USD";
    answer["intervalSeconds"] = interval / 1000;
    answer["observedAt"] = observed;
    Json& candles = answer["candles"] = Json::array();
    for (std::int64_t number = end - shown; number < end; ++number) candles.push_back(candle(number));
    return answer;
}

}  // namespace local_world
