// How enemies move: four good frames a clip. What differs from slime to slime is how it threatens and strikes.
#include <stdexcept>

#include "art/mobs/mobs.h"

namespace art::mobs {
namespace {

using enum Eyes;
using enum Mouth;
using enum Air;

// The columns: ms, width, height, lift, lean, eyes, mouth, pride, air, beat, glow, hat, depth.

// The same hop, but it means somebody; and so it stands until the next one.
Clip chase(const Clip& hop) {
    Clip out{"chase", hop.frames};
    out.frames.push_back({400});
    for (Pose& p : out.frames) {
        if (p.eyes == open || p.eyes == happy) p.eyes = fierce;
        if (p.mouth == smile) p.mouth = frown;
    }
    return out;
}

// What goes on for as long as it is shown.
std::vector<Clip> looped(std::vector<Clip> clips) {
    for (Clip& c : clips)
        c.loop = c.name.starts_with("idle") || c.name == "rest" || c.name == "flee" || c.name == "feast";
    return clips;
}

std::vector<Clip> slime_clips(std::vector<Pose> wind_up, std::vector<Pose> strike) {
    std::vector<Clip> out{
        {"idle", {{700}, {400, 0.97, 1.06, 0, 0, open, smile, 0.2}, {700}, {120, 1.02, 0.97, 0, 0, shut}}},
        {"hop",
         {{120, 1.18, 0.74, 0, 0, open, smile, -0.3},
          {100, 0.88, 1.2, 4, 6, open, smile, -0.3},
          {150, 0.96, 1.06, 13, 0, open, oh, 0.5},
          {110, 0.92, 1.12, 7, -5, open, oh, 0.9},
          {120, 1.25, 0.64, 0, 0, shut, smile, -0.5}}},
        {"notice",
         {{90, 1.12, 0.84, 0, 0, wide, small},
          {260, 0.9, 1.16, 5, 0, wide, oh, 0.8, mark},
          {200, 1.06, 0.94, 0, 0, fierce, frown, 0.4, mark}}},
        {"wind_up", std::move(wind_up)},
        {"strike", std::move(strike)},
        {"rest",
         {{220, 1.14, 0.8, 0, 0, dazed, tongue, -0.8, stars},
          {220, 1.1, 0.84, 0, 4, dazed, tongue, -1, stars, 1},
          {220, 1.14, 0.8, 0, 0, dazed, tongue, -0.8, stars, 2}}},
        {"hit",
         {{90, 1.2, 0.72, 0, -16, tight, oh, -0.6},
          {110, 0.9, 1.12, 3, -10, tight, frown, 0.4},
          {150, 1.06, 0.92, 0, 0, tight, frown}}},
        {"flee",
         {{90, 1.14, 0.8, 0, 8, tight, frown, -0.8, sweat},
          {160, 0.9, 1.12, 7, 16, tight, oh, -1, sweat, 1, 0, 0, 1.15}}},
        {"death",
         {{110, 1.25, 0.6, 0, -10, tight, oh, -0.5},
          {130, 1.1, 0.6, 0, 0, crossed, small, 0.6, drops},
          {170, 1.15, 0.24, 0, 0, none, smile, -0.6, drops, 2},
          {240, 0.7, 0.16, 0, 0, none, smile, -1}}},
        {"rebirth",
         {{220, 0.6, 0.2, 0, 0, none, smile, 0.4},
          {260, 0.95, 0.5, 0, 0, shut, small, 0.6},
          {140, 0.84, 1.24, 5, 0, happy, oh, 1},
          {240, 1.08, 0.9, 0, 0, happy}}},
    };
    out.push_back(chase(out[1]));
    return looped(std::move(out));
}

std::vector<Clip> meadow_clips() {  // rears up, then snaps at what is in front of it
    return slime_clips({{160, 1.1, 0.86, 0, 0, fierce, frown, 0.5},
                        {200, 0.92, 1.24, 0, -14, fierce, grin, 1.2},
                        {200, 0.94, 1.28, 0, -20, fierce, grin, 1.4}},
                       {{90, 1.1, 0.9, 2, 13, fierce, shout, -0.6, nothing, 0, 0, 0, 1.25},
                        {120, 1.22, 0.68, 0, 8, tight, grin, -0.8, nothing, 0, 0, 0, 1.1}});
}

std::vector<Clip> blossom_clips() {  // holds its breath until it pops
    return slime_clips(
        {{220, 1.06, 1.02, 0, 0, fierce, small, 0.4},
         {260, 1.2, 1.12, 0, 0, tight, full, 0.8},
         {260, 1.34, 1.26, 0, 0, tight, full, 1.2}},
        {{90, 1.3, 0.62, 0, 0, tight, shout, 1.2, ring}, {140, 1.05, 0.82, 0, 0, tight, oh, 0, ring, 1}});
}

std::vector<Clip> horn_clips() {  // lowers its head and snorts
    return slime_clips({{180, 1.08, 0.86, 0, 6, fierce, frown, 0.7},
                        {200, 1.12, 0.78, 0, 12, fierce, frown, 1.4},
                        {200, 1.18, 0.72, 0, 14, fierce, grin, 1.6, steam}},
                       {{120, 0.98, 0.86, 3, 14, fierce, shout, 1.5, nothing, 0, 0, 0, 1.4},
                        {140, 1.14, 0.78, 0, 10, tight, grin, 0.9, nothing, 0, 0, 0, 1.1}});
}

std::vector<Clip> ember_clips() {  // grows hotter and hotter
    return slime_clips(
        {{240, 1.1, 0.88, 0, 0, fierce, frown, 0.5},
         {280, 1.04, 1.08, 0, 0, fierce, grin, 1, nothing, 1, 1},
         {280, 1.12, 1.14, 0, 0, fierce, grin, 1.5, nothing, 0, 2}},
        {{100, 1.36, 0.62, 0, 0, fierce, shout, 1.8, ring, 0, 2}, {140, 1.2, 0.74, 0, 0, tight, oh, 0.2, ring, 1, 1}});
}

std::vector<Clip> foreman_clips() {
    return looped({
        {"idle",
         {{700, 1, 1, 0, 0, open, frown},
          {400, 0.98, 1.04, 0, 0, open, frown},
          {700, 1, 1, 0, 0, open, frown},
          {130, 1.01, 0.98, 0, 0, shut, frown}}},
        {"hop",
         {{120, 1.14, 0.8, 0, 0, open, frown},
          {120, 0.92, 1.12, 6, 0, open, frown},
          {240, 0.97, 1.04, 20, 0, open, oh},
          {160, 1.2, 0.72, 0, 0, shut, frown}}},
        {"notice",
         {{140, 1.06, 0.92, 0, 0, wide, small},
          {300, 0.95, 1.1, 6, 0, wide, oh, 0, mark},
          {260, 1.04, 0.96, 0, 0, fierce, grin, 0.3, mark}}},
        {"wind_up_press",  // lifts the wrench and leans back
         {{250, 1.08, 0.9, 0, 0, fierce, frown, 0.4},
          {300, 0.95, 1.12, 0, -8, fierce, grin, 1},
          {350, 0.96, 1.14, 0, -12, fierce, grin, 1.1}}},
        {"press",
         {{100, 1.1, 0.92, 0, 6, fierce, shout, 1.9}, {180, 1.18, 0.76, 0, 3, tight, grin, 2.1, nothing, 0, 0, 6}}},
        {"wind_up_shockwave",  // swells and glows, and the lamp on his helmet turns red
         {{400, 1.12, 0.84, 0, 0, fierce, frown, 0, nothing, 0, 1},
          {500, 1.1, 1.06, 0, 0, fierce, grin, 0, steam, 0, 1},
          {600, 1.16, 1.16, 0, 0, fierce, grin, 0, steam, 1, 2}}},
        {"shockwave",
         {{140, 0.94, 1.1, 26, 0, fierce, shout, 0, nothing, 0, 2},
          {200, 1.3, 0.62, 0, 0, tight, grin, 0, drops, 0, 1, 22}}},
        {"rest",
         {{240, 1.12, 0.82, 0, 0, dazed, tongue, -0.5, stars},
          {240, 1.09, 0.86, 0, 0, dazed, tongue, -0.5, stars, 1},
          {240, 1.12, 0.82, 0, 0, dazed, tongue, -0.5, stars, 2}}},
        {"hit",
         {{100, 1.1, 0.84, 0, -10, tight, oh},
          {120, 0.97, 1.06, 0, -5, tight, frown},
          {130, 1.03, 0.96, 0, 0, tight, frown}}},
        {"death",  // the helmet leaves him, and comes down again
         {{160, 1.1, 0.84, 0, -10, tight, oh},
          {220, 0.94, 1.08, 0, -4, wide, oh, 0, drops, 0, 0, 10},
          {220, 1.14, 0.8, 0, 8, dazed, tongue, -0.5, stars},
          {220, 1.06, 0.88, 0, -8, dazed, tongue, -0.5, stars, 1},
          {240, 1.2, 0.5, 0, 0, dazed, frown, -0.5, drops},
          {380, 1.1, 0.2, 0, 0, none, smile, -1, drops, 2},
          {300, 0.95, 0.12, 0, 0, none, smile, -1}}},
        {"rebirth",
         {{260, 0.95, 0.12, 0, 0, none, smile, -1},
          {300, 1.06, 0.5, 0, 0, shut, frown, -0.5},
          {200, 0.92, 1.12, 6, 0, open, frown},
          {240, 1, 1, 0, 0, open, frown}}},
    });
}

std::vector<Clip> king_clips() {
    std::vector<Clip> out{
        {"idle", {{800}, {450, 0.98, 1.03}, {800}, {130, 1.01, 0.98, 0, 0, shut}}},
        {"hop",
         {{120, 1.1, 0.93, 0, 0, shut},
          {120, 0.94, 1.02, 3},
          {240, 0.98, 0.86, 12, 0, happy, oh},
          {180, 1.14, 0.92, 0, 0, shut}}},
        {"notice",  // somebody struck the King
         {{200, 1.05, 0.96, 0, 0, wide, small},
          {400, 0.96, 1.06, 0, 0, wide, oh, 0, mark},
          {400, 1.04, 0.98, 0, 0, fierce, frown}}},
        {"roar",
         {{200, 1.08, 0.92, 0, 0, tight, frown},
          {180, 0.96, 1.08, 0, -6, fierce, shout},
          {180, 1, 1.04, 0, -3, fierce, shout, 0, steam}}},
        {"wind_up_spit",  // fills his cheeks
         {{250, 1, 1.04, 0, 0, fierce, small},
          {400, 1.1, 1.04, 0, -6, fierce, small, 0.6},
          {500, 1.16, 1.06, 0, -9, tight, small, 1}}},
        {"spit", {{120, 0.96, 0.98, 0, 10, tight, oh, 0, spit, 0, 0, 0, 1.1}, {200, 1.04, 0.95, 0, 0, fierce, tongue}}},
        {"wind_up_crush",  // rises until he is a tower
         {{300, 1.16, 0.8, 0, 0, fierce, grin},
          {450, 0.88, 1.22, 0, -6, fierce, grin},
          {600, 0.84, 1.34, 0, -10, fierce, shout}}},
        {"crush",
         {{120, 1.08, 1, 0, 10, fierce, shout, 0, nothing, 0, 0, 8},
          {220, 1.3, 0.62, 0, 0, tight, grin, 0, drops, 0, 0, 16}}},
        {"feast",  // eats with all of himself
         {{260, 0.98, 1.03, 0, -4, happy, shout, 0, health},
          {260, 1.05, 0.95, 0, 0, happy, full, 0.9, health, 1},
          {260, 1.02, 0.98, 0, 0, happy, full, 0.7, health, 2}}},
        {"rest",  // the opening
         {{260, 1.12, 0.86, 0, 0, dazed, tongue, 0, stars},
          {260, 1.09, 0.89, 0, 0, dazed, tongue, 0, stars, 1},
          {260, 1.12, 0.86, 0, 0, dazed, tongue, 0, stars, 2}}},
        {"hit",
         {{100, 1.07, 0.94, 0, -7, tight, oh},
          {120, 0.98, 1.02, 0, -3, tight, frown},
          {130, 1.02, 0.98, 0, 0, tight, frown}}},
        // Swells, holds out for a moment, and bursts. His crown comes down after him, bounces twice, and lies there.
        // From then on "lean" tips the crown, and "pride" is how high the jelly splashes.
        {"death",
         {{140, 1.08, 0.92, 0, -8, wide, oh},
          {130, 0.92, 1.1, 0, 3, crossed, oh, 0, nothing, 0, 1},
          {320, 1.2, 1.14, 0, 0, tight, full, 0.8, steam, 0, 2},
          {60, 0.9, 0, 0, 0, none, full, 1, nothing, 0, 0, 112},
          {80, 1.05, 0, 0, 12, none, full, 0.8, nothing, 0, 0, 126},
          {90, 1.2, 0, 0, 24, none, full, 0.4, drops, 0, 0, 128},
          {80, 1.25, 0, 0, 38, none, smile, 0, drops, 1, 0, 104},
          {60, 1.25, 0, 0, 48, none, smile, 0, drops, 1, 0, 62},
          {70, 1.3, 0, 0, 20, none, smile, 0, drops, 2},
          {70, 1.25, 0, 0, -6, none, smile, 0, drops, 2, 0, 22},
          {90, 1.25, 0, 0, -24, none, smile, 0, drops, 2, 0, 32},
          {70, 1.25, 0, 0, -36, none, smile, 0, drops, 2, 0, 18},
          {60, 1.28, 0, 0, -24, none, smile, 0, drops, 2},
          {90, 1.25, 0, 0, -8, none, smile, 0, drops, 2, 0, 9},
          {60, 1.25, 0, 0, 6, none, smile, 0, drops, 2, 0, 3},
          {4000, 1.25, 0, 0, 16, none, smile, 0, drops, 2},
          {250, 0.9, 0, 0, 16, none}}},
        {"rebirth",
         {{300, 1, 0, 0, 0, none},
          {350, 1.08, 0.5, 0, 0, shut, small},
          {200, 0.92, 1.12, 0, 0, happy, oh},
          {300, 1.03, 0.97, 0, 0, happy}}},
    };
    out.push_back(chase(out[1]));
    for (Clip& c : out)
        for (Pose& p : c.frames) p.rage = p.eyes == fierce;
    // The three steps of his rage are the same breath with another face.
    for (int rage : {1, 2, 3}) {
        Clip c{"idle_" + std::to_string(rage), out.front().frames};
        for (Pose& p : c.frames) {
            p.rage = rage;
            if (p.eyes == open) p.eyes = fierce;
            p.mouth = rage == 1 ? frown : grin;
            p.ms = p.ms * (5 - rage) / 5;
            if (rage == 3) p.air = steam, p.beat = static_cast<int>(&p - c.frames.data()) % 3;
        }
        out.insert(out.begin() + rage, std::move(c));
    }
    return looped(std::move(out));
}

}  // namespace

const std::vector<Mob>& mobs() {
    static const std::vector<Mob> all{
        {"green", "meadow", Build::meadow, neon, leaf, meadow_clips()},
        {"blossom", "meadow", Build::blossom, sakura, cloth, blossom_clips()},
        {"horn", "meadow", Build::horn, gold, cloth, horn_clips()},
        {"ember", "meadow", Build::ember, ember, gold, ember_clips()},
        {"mire", "sluice", Build::meadow, leaf, neon, meadow_clips()},
        {"mire_blossom", "sluice", Build::blossom, violet, sakura, blossom_clips()},
        {"mire_horn", "sluice", Build::horn, skin, cloth, horn_clips()},
        {"mire_ember", "sluice", Build::ember, sakura, neon, ember_clips(), 0},
        {"foreman", "foreman", Build::foreman, ember, gold, foreman_clips()},
        {"king", "king", Build::king, violet, gold, king_clips()},
    };
    return all;
}

const Mob& mob(const std::string& profile) {
    for (const Mob& e : mobs())
        if (e.profile == profile) return e;
    throw std::out_of_range("nobody is called " + profile);
}

const Clip& clip(const Mob& mob, const std::string& name) {
    for (const Clip& c : mob.clips)
        if (c.name == name) return c;
    throw std::out_of_range(mob.profile + " has no clip " + name);
}

Sprite draw(const Mob& mob, const Pose& pose, int facing, const View& view) {
    switch (mob.build) {
        case Build::king:
            return draw_king(pose, facing * 45.0, view);
        case Build::foreman:
            return draw_foreman(pose, facing * 45.0, view);
        default:
            return draw_slime(mob, pose, facing * 45.0, view);
    }
}

}  // namespace art::mobs
