/*
 * Fetches market prices while they are watched and keeps the last good ones. PriceFeed::update
 * starts ask, at least 30 seconds apart as long as the watching goes on; ask hands the parsed body
 * to Market::read, and take decides whether the outcome replaces prices_ or merely changes their
 * state. Market::read accepts a reply whole or not at all, so one bad candle refuses it.
 */
#include "game/club/price_feed.h"

#include <cmath>

namespace game {

using engine::Json;

namespace {

constexpr char policy_file[] = "ports/pixel-club-v1/policy-v4.json";
constexpr std::string_view path = "/api/warehouse-tamrik-chart", schema = "brackenfold.tamrik-market-snapshot.v1";
constexpr double ask_every = 30, wait_at_most = 12;  // seconds
constexpr std::size_t largest_reply = 1'000'000, most_candles = 120;
// In the order of Prices::State: name_of and Market::read convert between the two by position.
constexpr std::string_view states[] = {"loading", "live", "stale", "unavailable"};

// Takes a candle that starts on a whole five minutes, lasts exactly that long and had ended when
// it was observed: 600000 to 900000 passes with observed_at 900000, not with 899999. A missing
// field becomes NaN and fails.
std::optional<Candle> read_candle(const Json& row, double observed_at) {
    const auto number = [&](std::string_view key) { return engine::number_or(row, key, std::nan("")); };
    const Candle read{number("time"), number("open"), number("high"), number("low"), number("close"), number("volume")};
    // Each comparison is false for what is no number.
    const bool sound = read.time > 0 && std::fmod(read.time, Prices::interval) == 0 &&
                       number("endTime") == read.time + Prices::interval && number("endTime") <= observed_at &&
                       read.low > 0 && read.low <= read.open && read.low <= read.close && read.high >= read.open &&
                       read.high >= read.close && read.volume >= 0;
    return sound ? std::optional(read) : std::nullopt;
}

}  // namespace

std::string_view name_of(Prices::State state) { return states[static_cast<std::size_t>(state)]; }

engine::Result<Market> Market::load(const engine::Package& package) {
    return engine::read_document(package, policy_file, [](const engine::JsonReader& json) {
        const engine::JsonReader market = json["market"];
        return Market{market["mint"].text(), market["pool"].text()};
    });
}

std::optional<Prices> Market::read(const Json& reply) const {
    const std::string state = engine::text_or(reply, "state");
    // The search skips loading, which is how the feed itself starts and not a state that a reply
    // may claim.
    const auto named = std::find(std::begin(states) + 1, std::end(states), state);
    if (engine::text_or(reply, "schema") != schema || engine::text_or(reply, "mint") != mint ||
        named == std::end(states))
        return {};
    Prices read{.state = static_cast<Prices::State>(named - std::begin(states))};
    const Json* candles = engine::find(reply, "candles");
    // Without prices, the pool, currency and time aren't checked, but candles would contradict the
    // state.
    if (read.state == Prices::State::unavailable)
        return !candles || (candles->is_array() && candles->empty()) ? std::optional(read) : std::nullopt;

    const Json* observed = engine::find(reply, "observedAt");
    const auto observed_at = observed ? engine::as_number(*observed) : std::nullopt;
    if (engine::text_or(reply, "pool") != pool || engine::text_or(reply, "currency") != "USD" ||
        engine::number_or(reply, "intervalSeconds", 0) != Prices::interval / 1000 || !observed_at || !candles ||
        !candles->is_array() || candles->empty() || candles->size() > most_candles)
        return {};
    read.observed_at = *observed_at;
    for (const Json& row : *candles) {
        const auto candle = read_candle(row, read.observed_at);
        // Times have to rise strictly, so a repeated candle refuses the reply; a gap is let
        // through.
        if (!candle || (!read.candles.empty() && candle->time <= read.candles.back().time)) return {};
        read.candles.push_back(*candle);
    }
    return read;
}

void PriceFeed::update(bool watched) {
    if (!watched) {
        requests_.stop();
        // Lets the feed ask at once when somebody looks again.
        next_ = 0;
        return;
    }
    const double now = services_.clock.seconds();
    if (now < next_ || !requests_.empty()) return;
    // Counted from the start of the request, so a failed one isn't repeated any sooner.
    next_ = now + ask_every;
    requests_.start(ask());
}

engine::Task<> PriceFeed::ask() {
    engine::HttpRequest request{.url = origin_ + std::string(path),
                                .headers = {{"Cache-Control", "no-store"}},
                                .timeout_seconds = wait_at_most,
                                .largest_reply = largest_reply};
    // The coroutine goes on with market_ and prices_ after the wait, so the feed has to outlive
    // it.
    const engine::HttpReply reply = co_await services_.http.send(std::move(request));
    const auto body = engine::parse_json(reply.answered() && reply.status == 200 ? reply.body : "");
    take(body ? market_.read(*body) : std::nullopt);
}

// A failure keeps old candles and calls them stale. News older than what is held is dropped, but
// equally old news is taken, which lets a stale state turn live again.
void PriceFeed::take(std::optional<Prices> news) {
    if (!news || news->state == Prices::State::unavailable)
        prices_.state = prices_.candles.empty() ? Prices::State::unavailable : Prices::State::stale;
    else if (news->observed_at >= prices_.observed_at)
        prices_ = *std::move(news);
}

}  // namespace game
