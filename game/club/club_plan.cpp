/*
 * Gathers six documents of the package into one ClubPlan: where things and dancers stand, which
 * pixels show them, and how the crowd moves. A single Documents reads them and hands over the
 * result at the end; the small readers before load turn a JSON entry into a frame or a thing. The
 * order of reading matters: the middle of the hall has to be known before dancers are placed, and
 * the dancers before their figures are counted and the number of labels is checked.
 */
#include "game/club/club_plan.h"

#include <fmt/format.h>

namespace game {

using engine::JsonReader;

namespace {

constexpr char finish_file[] = "ports/pixel-club-v1/finish-v1/manifest-v1.json",
               things_file[] = "ports/pixel-club-v1/bakes-v3/manifest-v3.json",
               crowd_file[] = "ports/pixel-club-v1/bakes-v1/crowd-manifest-v1.json",
               fields_file[] = "ports/pixel-club-v1/bakes-v1/fields-v1.json", rules_file[] = "ui-world-dor119.json",
               area_file[] = "ports/pixel-club-v1/policy-v4.json";

ClubFrame read_frame(const JsonReader& frame) {
    ClubFrame read{frame["rect"].rect(), frame["pivotPixels"].vec2()};
    // Without the key the 48 of ClubFrame stands and passes the check below; a given density of 0
    // or less is refused.
    if (frame.has("pixelsPerMeter")) read.density = frame["pixelsPerMeter"].number();
    if (read.density <= 0) frame["pixelsPerMeter"].refuse("has to be positive");
    return read;
}

// "3:1" is how the second state looks from the fourth side.
ClubPlan::Thing read_thing(const JsonReader& thing) {
    ClubPlan::Thing read{.id = thing.key(), .place = thing["pivot"].vec3()};
    for (std::size_t side = 0; side < ClubPlan::sides; ++side) {
        // With "frames" a thing has a single state, keyed by the side alone, 0 to 7; otherwise the
        // keys name side and state.
        if (thing.has("frames")) {
            read.states[side].push_back(read_frame(thing["frames"][std::to_string(side)]));
            continue;
        }
        const JsonReader frames = thing["stateFrames"];
        // State 0 is read without asking for its key first, so a side can't quietly end up without
        // a frame; later ones stop at the first gap. Keys 3:0, 3:1 and 3:3 give side 3 two states.
        for (std::size_t state = 0; state == 0 || frames.has(fmt::format("{}:{}", side, state)); ++state)
            read.states[side].push_back(read_frame(frames[fmt::format("{}:{}", side, state)]));
    }
    return read;
}

}  // namespace

engine::Result<ClubPlan> ClubPlan::load(const engine::Package& package) {
    engine::Documents documents(package);
    ClubPlan plan;
    documents.read(finish_file, [&](const JsonReader& json) {
        plan.ball_speed = json["rotationRadiansPerSecond"].number();
        plan.reflections_part = json["reflectionRotationFactor"].number();
        plan.files.reflections = json["floor"].text();
        plan.files.north = json["north"].text();
        plan.beams = read_frame(json["beamFrame"]);
    });
    documents.read(things_file, [&](const JsonReader& json) {
        const JsonReader walls = json["walls"];
        plan.files.floor = walls["floor"]["file"].text();
        plan.files.south = walls["south"]["file"].text();
        plan.files.west = walls["west"]["file"].text();
        plan.files.east = walls["east"]["file"].text();
        for (const JsonReader& thing : json["props"].members())
            if (thing.key() == "disco")
                plan.ball = read_thing(thing);
            else
                plan.things.push_back(read_thing(thing));
    });
    const engine::Vec2 middle = documents.read(area_file, [](const JsonReader& json) {
        return engine::Vec2{json["area"]["origin"]["x"].number(), json["area"]["origin"]["z"].number()};
    });
    documents.read(crowd_file, [&](const JsonReader& json) {
        for (const JsonReader& slot : json["slots"].items()) {
            // Moves the slot to metres from the middle: with an origin x of 10, a slot at 12.5
            // stands at 2.5.
            plan.dancers.push_back({.name = slot["name"].text(),
                                    .place = engine::Vec2{slot["x"].number(), slot["z"].number()} - middle,
                                    .number = static_cast<std::uint32_t>(slot["slotIndex"].integer()),
                                    .delay = slot["delaySeconds"].number(),
                                    .duration = slot["durationSeconds"].number()});
            // Crowd::step divides by the duration.
            if (plan.dancers.back().duration <= 0) slot["durationSeconds"].refuse("has to be positive");
        }
        // One set of poses more than there are dancers, for the turntables: 10 dancers need (10 +
        // 1) * 3 = 33 frames, keys 0 to 32.
        for (std::size_t i = 0; i < (plan.dancers.size() + 1) * poses; ++i)
            plan.figures.push_back(read_frame(json["frames"][std::to_string(i)]));
    });
    documents.read(fields_file, [&](const JsonReader& json) {
        plan.files.fields = json["file"].text();
        for (std::size_t i = 0; i < plan.fields.size(); ++i) plan.fields[i] = json["frames"][i]["rect"].rect();
    });
    documents.read(rules_file, [&](const JsonReader& json) {
        const JsonReader crowd = json["crowd"], presentation = crowd["presentation"];
        plan.dance = DanceRules::read(crowd["motion"]);
        // A negative number becomes 0 before the cast, which would otherwise wrap it to a huge
        // one.
        plan.labels = static_cast<std::size_t>(std::max<std::int64_t>(0, presentation["maxVisibleLabels"].integer()));
        plan.label_distance = presentation["labelDistanceMeters"].number();
        if (plan.labels > plan.dancers.size()) presentation["maxVisibleLabels"].refuse("is more than there are");
    });
    return documents.done(std::move(plan));
}

}  // namespace game
