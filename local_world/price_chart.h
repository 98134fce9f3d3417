#pragma once
// What a share of the company is worth, in candles of five minutes. Nobody trades: the price wanders by the clock
// alone, so that it is the same for everybody and after a restart.
#include "engine/files/files.h"

namespace local_world {

class PriceChart {
public:
    static constexpr std::string_view path = "/api/warehouse-tamrik-chart";
    static engine::Result<PriceChart> load(const engine::Package& package);

    // `state`: "live", "stale" or "unavailable".
    engine::Json snapshot(std::int64_t now, std::string_view state) const;

private:
    std::string mint_, pool_;
};

}  // namespace local_world
