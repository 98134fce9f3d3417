#pragma once
// What the plate says about a character: read from its state in fights and its progress, whatever they hold.
#include "engine/base/json_text.h"
#include "game/hud/portrait_policy.h"
#include "game/net/inventory.h"

namespace game {

// A resource against its maximum.
struct Metric {
    bool known = false;
    double now = 0, most = 0;
    double ratio() const { return known ? now / most : 0; }
    friend bool operator==(const Metric&, const Metric&) = default;
};

struct Vitals {
    Metric hp, mp, stamina;
    std::int64_t level = 1, experience = 0;
    bool online = false;
    std::string notice;  // a word of warning, mostly none
    friend bool operator==(const Vitals&, const Vitals&) = default;

    static Vitals read(const engine::JsonValue& state, const Inventory::Progress& progress,
                       const PortraitPolicy& policy);
};

// "86", or "—" for what isn't known. What is left of a point still counts as one.
std::string label(const Metric& metric, double largest_number);

}  // namespace game
