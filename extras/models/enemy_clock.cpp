/*
 * Turns the server's state of one enemy into what its figure shows at `now`. step reads the
 * reaction and the action, fixes where the figure stands, then chooses clip and time unless a
 * freeze is on, and last works out the warning on the ground. What was shown before is kept
 * between calls, so a freeze can go on showing it and a change of clip can be noticed. `hit` and
 * `frozen` are set from outside before a step and stand in until the server's own reaction
 * arrives.
 */
#include "extras/models/enemy_clock.h"

#include <fmt/format.h>

#include <cstdlib>

#include "engine/base/utf8.h"

namespace models {

using engine::Json;
using engine::Vec3;

namespace {

// What is missing or no object reads as one shared empty object, so callers can look up keys
// without asking first.
const Json& object(const Json& from, const char* key) {
    static const Json nothing = Json::object();
    const auto found = from.find(key);
    return found != from.end() && found->is_object() ? *found : nothing;
}

double share(double value) { return std::clamp(value, 0.0, 1.0); }

}  // namespace

// Booleans count as 0 or 1. A string has to be a number to its last character: "12" gives 12,
// while "12px" and "" give the default, as do lists, objects and values that aren't finite.
double number(const Json& object, std::string_view key, double otherwise) {
    const auto found = object.find(key);
    if (found == object.end()) return otherwise;
    if (found->is_null()) return 0;
    double value = otherwise;
    if (found->is_boolean()) value = found->get<bool>();
    if (found->is_number()) value = found->get<double>();
    if (found->is_string()) {
        const std::string written = found->get<std::string>();
        char* end = nullptr;
        value = std::strtod(written.c_str(), &end);
        if (written.empty() || *end) return otherwise;
    }
    return std::isfinite(value) ? value : otherwise;
}

// What was done to the enemy. Its times count from the end of the pause in which the blow is felt.
struct EnemyClock::Reaction {
    explicit Reaction(const Json& from, double now)
        : exists(!from.empty()),
          has_freeze(from.contains("freezeUntil")),
          started(number(from, "startedAt", 0)),
          freeze_until(number(from, "freezeUntil", 0)),
          end(number(from, "endAt", 0)),
          kind(engine::lower_case(engine::text_or(from, "kind"))) {
        // The key tells one reaction from the next. It stays empty without a reaction, so the end
        // of one is seen as a change too.
        if (exists) key = fmt::format("{}:{}:{}:{}", started, freeze_until, end, kind);
        // With a freeze until 1200 and an end at 1800, it is frozen at 1100, visible at 1500 and
        // over at 1800.
        frozen = exists && freeze_until > now;
        visual = exists && now >= freeze_until && now < end;
    }
    bool exists, has_freeze;
    double started, freeze_until, end;
    std::string kind, key;
    bool frozen = false, visual = false;
};

EnemyClock::Shown EnemyClock::step(const Json& enemy, double now) {
    const Reaction reaction(object(enemy, "reaction"), now);
    const Json& action = object(enemy, "action");
    const Vec3 target(number(enemy, "x", 0), number(enemy, "y", 0), number(enemy, "z", 0));
    // This has to come before position_ is set, because a new reaction holds the place of the step
    // before.
    follow(reaction, target);

    Shown shown;
    shown.freeze = frozen.until > now || reaction.frozen || number(action, "freezeUntil", 0) > now;
    // The reaction's place goes before the one from outside; a freeze without either follows the
    // server.
    const std::optional<Vec3> held = reaction.frozen && reaction_pose_ ? reaction_pose_ : frozen.pose;
    position_ = shown.freeze && held ? *held : target;
    stepped_ = true;
    shown.position = position_;
    const auto life = enemy.find("life");
    const bool gone = life != enemy.end() && life->is_number() && life->get<double>() == 0;
    shown.visible = !gone && number(enemy, "health", 0) > 0;
    shown.rotation = {0, number(enemy, "rotation", 0), 0};
    // During a freeze clip_ and pose_time_ keep their values, and so the pose stands still.
    if (!shown.freeze) choose(reaction, action, now, shown);
    shown.clip = clip_;
    shown.time = pose_time_;
    warn(enemy, action, now, shown);
    shown.telegraph = telegraph_;
    return shown;
}

// A new reaction holds the figure where it was shown last.
void EnemyClock::follow(const Reaction& reaction, Vec3 target) {
    if (reaction.key == reaction_key_) return;
    reaction_key_ = reaction.key;
    reaction_pose_.reset();
    if (reaction.exists) reaction_pose_ = stepped_ ? position_ : target;
}

void EnemyClock::choose(const Reaction& reaction, const Json& action, double now, Shown& shown) {
    // Milliseconds become seconds, at most 0.05: after a freeze of 200 ms the fades go on by 0.05
    // and not by 0.2.
    shown.delta = std::clamp((now - last_pose_time_.value_or(now)) / 1000, 0.0, 0.05);
    last_pose_time_ = now;
    const double progress =
        reaction.visual ? share((now - reaction.freeze_until) / std::max(1.0, reaction.end - reaction.freeze_until))
                        : 0;
    // The stagger from a hit seen here waits until the pause of that hit is over.
    const bool local_hit = hit.until > now && now >= hit.freeze_until;

    std::string next = "combat_guard";
    const std::string& kind = reaction.kind;
    if (reaction.visual || local_hit) {
        next = "combat_stagger";
        if (kind == "down" || kind == "launch" || kind == "slam" || kind == "crumple") next = "combat_fall";
        if (kind == "down" && progress > 0.68) next = "combat_getup";
    } else if (!action.empty()) {
        const std::string id = engine::text_or(action, "id");
        next = id == "slam" ? "combat_heavy" : id == "sweep" ? "combat_slash_2" : "combat_jab";
    }
    const std::optional<double> key =
        action.contains("startedAt") ? std::optional(number(action, "startedAt", 0)) : std::nullopt;
    // A second jab right after the first has the same clip but another start, and it has to begin
    // anew. Both values are compared before they are overwritten.
    shown.restart = next != clip_ || key != motion_key_;
    clip_ = next;
    motion_key_ = key;
    pose_time_ = pose_time(reaction, action, now);
}

double EnemyClock::pose_time(const Reaction& reaction, const Json& action, double now) const {
    const Clip* clip = motion_.find(clip_);
    const double length = clip ? clip->duration : 0;
    if (reaction.visual) {  // once across all that is seen of it
        // If the server names no freeze, the end of the locally seen pause stands in for it, or
        // else the moment of the hit.
        const double start = reaction.has_freeze ? reaction.freeze_until : hit.freeze_until ? hit.freeze_until : hit.at;
        return std::clamp((now - start) / std::max(1.0, reaction.end - start) * length, 0.0, length);
    }
    if (clip_ == "combat_stagger") return std::min(length, (hit.at ? now - hit.at : 0) / 650 * length);
    if (action.empty()) return length > 0 ? engine::positive_modulo(now / 1000, length) : 0;
    // Across its span, without the pause of the hit.
    const double started = number(action, "startedAt", 0), impact = number(action, "hitAt", 0);
    // The pause is taken out of both the time passed and the span. With a start at 1000, a hit at
    // 1300, a freeze until 1400 and an end at 2000, the clip stays at 300 / 900 through the pause
    // and is at 600 / 900 at 1700.
    const double pause = std::max(0.0, number(action, "freezeUntil", 0) - impact);
    const double paused = impact ? std::min(std::max(0.0, now - impact), pause) : 0;
    const double span = number(action, "endAt", 0) - started;
    return std::clamp((now - started - paused) / std::max(0.001, span - pause) * length, 0.0, length);
}

void EnemyClock::warn(const Json& enemy, const Json& action, double now, Shown& shown) {
    telegraph_.visible = false;
    if (action.empty() || number(enemy, "health", 0) <= 0) return;
    telegraph_.theta_length = std::clamp(number(action, "coneDegrees", 100), 8.0, 358.0) * engine::pi / 180;
    // The fan is centred on the yaw: at yaw 0 a cone of 90 degrees runs from -135 to -45, which
    // fan_mesh lays around positive z.
    telegraph_.theta_start = number(action, "yaw", 0) - engine::pi / 2 - telegraph_.theta_length / 2;
    // Each missing time falls back on the one before it, and the end lies at least 1 ms after the
    // active part.
    const double start = number(action, "startedAt", now), active = number(action, "activeAt", start),
                 active_end = number(action, "activeEnd", active),
                 end = std::max(active_end + 1, number(action, "endAt", active_end + 1));
    telegraph_.visible = start <= now && now < end;
    if (!telegraph_.visible) return;
    const double startup = share((now - start) / std::max(1.0, active - start));
    const double recovery = share((now - active_end) / std::max(1.0, end - active_end));
    telegraph_.radius = std::max(0.2, number(action, "range", 3.5));
    // It grows from 0.14 to 0.34 during the windup, jumps to 0.52 for the strike, then falls from
    // 0.42 to 0.
    telegraph_.opacity = now < active ? 0.14 + 0.2 * startup : now < active_end ? 0.52 : 0.42 * (1 - recovery);
    const auto jumpable = action.find("jumpable");
    telegraph_.color = jumpable != action.end() && *jumpable == Json(true) ? 0xbda0ff : 0xf2a35b;
    if (now >= active) return;
    // The sine is 0 at both ends, so the lean begins and ends upright.
    const double windup = std::sin(engine::pi * startup);  // it leans back before it strikes
    shown.rotation.x = 0.045 * windup;
    shown.rotation.z = -0.035 * windup;
}

}  // namespace models
