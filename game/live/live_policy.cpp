/*
 * Gathers the movement and drawing numbers from seven package documents and the locomotion rules,
 * then answers questions about frame time with them. The documents are read in a chain: after a
 * failure the rest are skipped and that error is returned, so no half-filled policy gets out.
 * steps() cuts a frame for the own character, and peer_share() tells how far a peer gets in the
 * same time.
 */
#include "game/live/live_policy.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Error;
using engine::JsonReader;
using engine::read_document;
using engine::Result;

Result<LivePolicy> LivePolicy::load(const engine::Package& package) {
    LivePolicy policy;
    Result<void> done =
        read_document(package, "ports/pixel-landscape-v1/live-policy-v1.json", [&](const JsonReader& json) {
            policy.interest_meters = json["interestMeters"].number();
            // Raised to 0 before the cast, since a negative number would turn into an enormous
            // limit as an unsigned one.
            policy.peer_limit = static_cast<std::size_t>(std::max<std::int64_t>(json["peerLimit"].integer(), 0));
        });
    if (done)
        done = read_document(package, "ports/movement-feedback-v1/policy-v1.json", [&](const JsonReader& json) {
            policy.maximum_step = json["maxPredictionStepSeconds"].number();
            policy.log_size =
                static_cast<std::size_t>(std::max<std::int64_t>(json["diagnostics"]["maxEvents"].integer(), 0));
            policy.facing = {json["facingDeadzone"].number(), json["facingHysteresisDegrees"].number()};
            // The list must match FACINGS entry by entry; another order is refused, not sorted.
            for (std::size_t i = 0; i < FACINGS.size(); ++i)
                if (json["facings"][i].text() != FACINGS[i]) json["facings"].refuse("are in another order");
        });
    if (done)
        done = read_document(package, "ports/frame-independent-motion-v1/policy-v1.json", [&](const JsonReader& json) {
            policy.maximum_catchup = json["maximumCatchupSeconds"].number();
            policy.maximum_substeps = static_cast<int>(json["maximumSubsteps"].integer());
            // The smaller of two documents' limits holds, so this has to follow the read that sets
            // the first: 0.05 and 0.02 give 0.02.
            policy.maximum_step = std::min(policy.maximum_step, json["maximumSubstepSeconds"].number());
            policy.peer_decay = json["peerDecayPerSecond"].number();
            // steps() divides by the step length and by the number of steps; zero in either would
            // break it.
            if (policy.maximum_step <= 0 || policy.maximum_substeps < 1) json.refuse("leaves no time for movement");
        });
    if (done)
        done = read_document(package, "ports/attack-motion-tuning-v1/playback-policy-v1.json",
                             [&](const JsonReader& json) {
                                 policy.gait = {json["gaitReferenceSpeeds"]["walk"].number(),
                                                json["gaitReferenceSpeeds"]["run"].number()};
                                 // Zero and negative speeds are turned away here, before GaitClock
                                 // gets them as its references.
                                 if (policy.gait.walk <= 0 || policy.gait.run <= 0)
                                     json["gaitReferenceSpeeds"].refuse("must be above 0");
                             });
    if (done)
        done = read_document(package, "ports/attack-motion-tuning-v1/policy-v1.json", [&](const JsonReader& json) {
            policy.jump = {json["sourceJumpStartSeconds"].number(), json["jumpStartSeconds"].number(),
                           json["sourceLandingSeconds"].number(), json["landingSeconds"].number()};
        });
    if (done)
        done = read_document(package, "ports/pixel-landscape-v1/room-policy-v8.json", [&](const JsonReader& json) {
            policy.hover_height = json["flight"]["hoverHeightMeters"].number();
        });
    if (done)
        done = read_document(package, "ports/combat-flow-v1/equipment-policy-v2.json", [&](const JsonReader& json) {
            for (const JsonReader& rate : json["jump"]["sourceRates"].members()) {
                // Written as a negation so that a value that isn't a number is refused too.
                if (!(rate.number() > 0)) rate.refuse("isn't above 0");
                policy.jump_rates[rate.key()] = rate.number();
            }
        });
    if (!done) return Error{done.error()};
    const auto locomotion = Locomotion::load(package);
    if (!locomotion) return Error{locomotion.error()};
    policy.locomotion = locomotion->rules();
    return policy;
}

// Rounds the number of steps up, so a step is no longer than maximum_step unless maximum_substeps
// cuts in. With a step of 0.02 s, a frame of 0.05 s makes 3 steps of about 0.0167; if 2 are the
// most, it makes 2 of 0.025. Time beyond maximum_catchup is lost.
LivePolicy::Steps LivePolicy::steps(double dt) const {
    if (!std::isfinite(dt) || dt <= 0) return {};
    const double total = std::min(dt, maximum_catchup);
    const int count = std::min(maximum_substeps, std::max(1, static_cast<int>(std::ceil(total / maximum_step))));
    return {count, total / count};
}

// A clip without an entry runs at the same speed as its pictures.
double LivePolicy::jump_rate(std::string_view clip) const {
    const auto rate = jump_rates.find(clip);
    return rate == jump_rates.end() ? 1 : rate->second;
}

// Exponential, so the frame rate doesn't matter: at a decay of 10, one frame of 0.1 s closes 63 %
// of the gap, and two of 0.05 s close 39 % of what is left each time, which comes to the same. A
// frame without valid time closes nothing.
double LivePolicy::peer_share(double dt) const {
    if (!std::isfinite(dt) || dt <= 0) return 0;
    return 1 - std::exp(-peer_decay * std::min(dt, maximum_catchup));
}

}  // namespace game
