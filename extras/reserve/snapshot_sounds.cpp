/*
 * Derives sound cues by comparing the new picture of the world with the last one kept. Players and
 * mobs are compared by id, and those missing from either picture stay silent; blows are heard once
 * per id instead. Each cue comes with its distance from the listener, and the new picture then
 * replaces the old.
 */
#include "extras/reserve/snapshot_sounds.h"

namespace reserve {
namespace {

using Player = SnapshotSounds::Player;
using Mob = SnapshotSounds::Mob;

constexpr double restarted = 0.05;  // seconds by which a clip has gone back

// The same strike again shows only by its time going back: from 0.40 to 0.10 it sounds anew, from
// 0.40 to 0.38 it does not. The clip "punch_a" gives the cue "punch-a".
std::string cue_of(const Player& before, const Player& now) {
    const bool changed = now.clip != before.clip;
    const bool strikes = now.clip.starts_with("punch_") || now.clip.starts_with("slash_");
    if (strikes && (changed || now.clip_seconds + restarted < before.clip_seconds)) {
        std::string cue = now.clip;
        std::replace(cue.begin(), cue.end(), '_', '-');
        return cue;
    }
    if (changed && now.clip == "jump_start") return "jump";
    return changed && now.clip == "jump_land" ? "land" : "";
}

// One cue per mob at most, the first that fits: a deadly hit sounds as death, not as a hit.
const char* cue_of(const Mob& before, const Mob& now) {
    if (before.health > 0 && now.health <= 0) return "slime-death";
    if (now.hit_at > before.hit_at) return "slime-hit";
    if (now.life > before.life) return "slime-spawn";
    return now.hopped_at > before.hopped_at ? "slime-hop" : "";
}

bool cuts(std::string_view skill, std::string_view clip) {
    return clip.starts_with("slash_") || clip.starts_with("saber_") || skill.find("slash") != skill.npos ||
           skill.find("saber") != skill.npos;
}

}  // namespace

std::vector<SnapshotSounds::Heard> SnapshotSounds::hear(Snapshot now, std::string_view listener) {
    std::vector<Heard> heard;
    const auto self = now.players.find(listener);
    // Drops cues at the first picture and without a listener, so callers need not check.
    const auto play = [&](std::string cue, engine::Vec2 place) {
        if (before_ && !cue.empty() && self != now.players.end())
            heard.push_back({std::move(cue), (place - self->second.place).length()});
    };
    const auto find = [&](const std::string& actor) {
        const auto found = now.players.find(actor);
        return found == now.players.end() ? nullptr : &found->second;
    };
    if (before_) {
        for (const auto& [id, player] : now.players) {
            const auto before = before_->players.find(id);
            if (id == listener || before == before_->players.end()) continue;
            play(cue_of(before->second, player), player.place);
            if (player.armed != before->second.armed) play(player.armed ? "equip" : "unequip", player.place);
        }
        for (const auto& [id, mob] : now.mobs)
            if (const auto before = before_->mobs.find(id); before != before_->mobs.end())
                play(cue_of(before->second, mob), mob.place);
    }
    for (const Blow& blow : now.blows) {
        // The id is remembered before the damage is looked at and even at the first picture, so
        // such a blow stays silent later too.
        if (blow.id.empty() || !known_blows_.insert(blow.id).second || blow.damage <= 0) continue;
        const Player *actor = find(blow.actor), *target = find(blow.target), *there = target ? target : actor;
        if (!blow.place && !there) continue;
        play(cuts(blow.skill, actor ? actor->clip : "") ? "blade-hit" : "body-hit",
             blow.place ? *blow.place : there->place);
    }
    // Has to come last: self and the found players point into now.
    before_ = std::move(now);
    return heard;
}

std::string_view SnapshotSounds::cue_of_jump(std::string_view before, std::string_view now) {
    if (before == "takeoff" && now == "air") return "jump";
    return before == "air" && now == "land" ? "land" : "";
}

}  // namespace reserve
