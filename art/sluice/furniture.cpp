// What stands where. Pillars line the way and machinery stands in the water; where people fight the floor is bare, but
// for a few low things in the corners behind each gate.
#include "art/sluice/sluice.h"

namespace art::sluice {

Plan Plan::read(const engine::Json& policy) {
    Plan plan{policy.at("instances").at("spawnZ"), policy.at("boss").at("z"), {}};
    for (const engine::Json& pack : policy.at("packs")) plan.gates.push_back(pack.at("gateZ"));
    return plan;
}

std::vector<Placement> furniture(const Plan& plan) {
    // clang-format off
    std::vector<Placement> all{
        // where one arrives
        {"sluice-sakura", -12.2, 42.2}, {"sluice-sakura", 12.4, 41.4}, {"sluice-spout", -8.6, 41.6}, {"sluice-spout", 8.6, 41.6},
        {"sluice-pillar", -11.2, 35.5}, {"sluice-pillar", 11.2, 35.5}, {"lantern-low", -9.2, 38.4}, {"lantern-low", 9.2, 38.4},
        // the welcome committee
        {"sluice-sakura", -12.6, 31.0}, {"sluice-pillar", -11.2, 27.0}, {"sluice-pillar", 11.2, 27.0}, {"sakura-bush", -9.0, 31.6},
        {"sluice-wheel-left", -11.4, 22.4}, {"sluice-sakura", 12.5, 23.2}, {"sluice-valve", -9.0, 19.8}, {"sluice-pipe", 8.4, 19.2},
        {"lantern-low", -9.2, 24.8}, {"lantern-low", 9.2, 30.6}, {"lantern-low", 9.2, 22.4},
        // the horn section
        {"sluice-horns", -7.4, 15.9}, {"sluice-horns", 7.4, 15.9}, {"sluice-pillar", -11.2, 13.2}, {"sluice-pillar", 11.2, 13.2},
        {"sluice-wheel-right", 11.4, 8.6}, {"sluice-sakura", -12.5, 9.0}, {"sluice-pillar", -11.2, 4.6}, {"sluice-pillar-broken", 11.2, 3.6},
        {"sluice-spout", -9.2, 0.2}, {"sluice-valve", 9.0, -0.2}, {"sluice-sakura", -12.6, 0.4}, {"sakura-bush", 9.2, 12.4},
        {"lantern-low", -9.2, 11.0}, {"lantern-low", 9.2, 6.0}, {"lantern-low", -9.2, 2.8},
        // the boiler room
        {"sluice-boiler", -8.4, -4.2}, {"sluice-boiler", 8.4, -4.2}, {"sluice-pillar", -11.2, -7.4}, {"sluice-pillar-broken", 11.2, -7.4},
        {"sluice-wheel-left", -11.4, -12.2}, {"sluice-sakura", 12.5, -12.0}, {"sluice-pillar-broken", -11.2, -16.6}, {"sluice-pillar", 11.2, -16.6},
        {"sluice-pipe", -8.4, -20.8}, {"sluice-boiler", 9.2, -20.0}, {"sluice-valve", -6.2, -20.9}, {"sluice-sakura", -12.5, -20.0},
        {"lantern-low", 9.2, -9.4}, {"lantern-low", -9.2, -14.6}, {"lantern-low", 9.2, -15.2},
        // a warning, then the Foreman
        {"foreman-barrier", -5.6, -24.6}, {"foreman-barrier", 5.6, -24.6}, {"sluice-pillar", -11.2, -28.4}, {"sluice-pillar", 11.2, -28.4},
        {"sluice-sakura", -12.5, -33.6}, {"sluice-wheel-right", 11.4, -34.6}, {"sluice-wheel-left", -11.4, -44.4}, {"sluice-sakura", 12.5, -43.0},
        {"lantern-low", -9.2, -31.6}, {"lantern-low", 9.2, -31.0}, {"lantern-low", -9.2, -40.2}, {"lantern-low", 9.2, -39.6},
        {"lantern-low", -7.4, -48.6}, {"lantern-low", 7.4, -48.6}, {"foreman-hoard", -3.2, -50.2}, {"foreman-barrier", -5.4, -50.0},
        {"foreman-barrier", 5.6, -50.0}, {"sluice-pipe", 2.6, -51.4}, {"sluice-valve", 8.6, -46.4}, {"sluice-boiler", 0, -54.0},
        {"sluice-pillar", -11.2, -52.6}, {"sluice-pillar", 11.2, -52.6}, {"sluice-sakura", -6.4, -55.2}, {"sluice-sakura", 6.6, -55.0}};
    // clang-format on
    for (const double gate : plan.gates)
        for (const int x : {-11, -7, -3, 3, 7, 11}) all.push_back({"seal-post", double(x), gate});  // between the bars
    return all;
}

}  // namespace art::sluice
