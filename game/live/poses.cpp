#include "game/live/poses.h"

#include <array>

namespace game {
namespace {

bool has(std::string_view text, std::string_view part) { return text.find(part) != std::string_view::npos; }

}  // namespace

bool needs_hands(std::string_view clip) {
    return clip == "sit" || clip == "rest" || clip == "dance_loop" || clip == "dance_slow";
}

std::string_view animation_for(const SpritePackage& body, std::string_view clip, int combo) {
    static constexpr std::array<std::string_view, 4> strikes = {"strike1", "strike2", "strike3", "strike4"};
    if (has(clip, "dnf") || has(clip, "slash") || clip == "punch_jab" || clip == "punch_cross")
        return strikes[static_cast<std::size_t>(combo) % strikes.size()];

    std::string_view plain = clip;
    if (plain.starts_with("saber_")) plain.remove_prefix(6);
    if (plain == "jump_start" || plain == "jump_loop" || plain == "jump_land") return plain;

    const auto& clips = body.clips[static_cast<std::size_t>(Facing::right)];
    for (std::size_t i = 0; i < clips.size(); ++i)
        if (clips[i].source == clip) return body.animations[i];
    if (plain == "jog") return "run";
    if (plain == "walk") return "walk";
    if (clip == guard_clip) return "combat";
    if (has(clip, "pulse")) return "pulse";
    return "idle";
}

}  // namespace game
