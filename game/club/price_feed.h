#pragma once
// What a share of the company is worth, as the club's wall shows it. Prices are asked for while somebody is there to
// see them, and checked to the last candle; old ones stay until there are newer ones.
#include "engine/app/services.h"

namespace game {

struct Candle {
    double time = 0;  // when its five minutes began, milliseconds since 1970
    double open = 0, high = 0, low = 0, close = 0, volume = 0;
    friend bool operator==(const Candle&, const Candle&) = default;
};

struct Prices {
    static constexpr double interval = 300'000;  // milliseconds

    enum class State : std::uint8_t { loading, live, stale, unavailable };
    State state = State::loading;
    double observed_at = 0;  // milliseconds since 1970
    std::vector<Candle> candles;
    friend bool operator==(const Prices&, const Prices&) = default;
};
std::string_view name_of(Prices::State state);

// What is traded, and where.
struct Market {
    std::string mint, pool;
    static engine::Result<Market> load(const engine::Package& package);

    std::optional<Prices> read(const engine::Json& reply) const;  // nothing: it breaks a rule
};

class PriceFeed {
public:
    PriceFeed(engine::Services& services, std::string origin, Market market)
        : services_(services), origin_(std::move(origin)), market_(std::move(market)) {}

    void update(bool watched);  // each frame
    const Prices& prices() const { return prices_; }

private:
    engine::Task<> ask();
    void take(std::optional<Prices> news);  // nothing: they can't be had

    engine::Services& services_;
    const std::string origin_;
    const Market market_;
    Prices prices_;
    double next_ = 0;  // seconds of the clock
    engine::Tasks requests_;
};

}  // namespace game
