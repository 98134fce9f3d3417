/*
 * Poses a skeleton from clips in two separate ways. advance and frame keep a layer for each action
 * key, move the layers' times and fades, and blend them by weight; animate and animate_at write
 * one clip straight onto the bones and leave the layers alone. Both ways share last_clip_ and
 * time_, which clip_time reads. Fades run on mixer_time_, which only advance moves on.
 */
#include "extras/models/clip_mixer.h"

namespace models {

using engine::model::Pose;
using Property = Track::Property;

ClipMixer::ClipMixer(engine::model::Skeleton& skeleton, const Motion& motion, double scale)
    : skeleton_(skeleton), motion_(motion), scale_(scale) {}

// The first call moves the clip of the last frame and all fades on by dt. The second adds no time:
// it chooses the new clip and pins it to `seconds`, so a fade that starts here starts at weight 0.
void ClipMixer::frame(const std::string& clip, double dt, double seconds, bool restart) {
    if (!selected_.empty()) advance(std::string(selected_), dt, {});
    advance(clip, 0, {.restart = restart, .time = seconds});
}

// The pointer leads into layers_ and is good only until a layer is added.
ClipMixer::Layer* ClipMixer::find(const std::string& action_key) {
    for (Layer& layer : layers_)
        if (layer.action_key == action_key) return &layer;
    return nullptr;
}

// Clips with the same action key share a layer, so one replaces the other at once; a fade needs
// two different keys. Asking again for the chosen clip changes nothing unless it is to restart.
// The clip must have a blend policy, or `at` throws.
void ClipMixer::select(const std::string& clip, bool restart) {
    if (clip == selected_ && !restart) return;
    const Motion::Blend& policy = motion_.blend_policy.at(clip);
    const std::string previous = selected_.empty() ? "" : motion_.blend_policy.at(selected_).action_key;
    selected_ = clip;
    Layer* layer = find(policy.action_key);
    if (!layer) layer = &layers_.emplace_back();
    *layer = {.action_key = policy.action_key, .clip = clip};
    if (previous.empty() || previous == policy.action_key) return;
    const double end = mixer_time_ + (policy.combat ? 0.07 : 0.18);
    find(previous)->fade = {mixer_time_, end, 1, 0};
    layer->fade = {mixer_time_, end, 0, 1};
}

// A clip that doesn't exist is noted, and the figure stays as it is.
void ClipMixer::advance(const std::string& name, double dt, const Wish& wish) {
    const Clip* clip = motion_.find(name);
    if (!clip) {
        missing_clips_.insert(name);
        return;
    }
    select(name, wish.restart);
    Layer& active = *find(motion_.blend_policy.at(name).action_key);
    const bool finished = !clip->loop && active.time >= clip->duration - 0.00001;
    // A layer that had switched itself off at its end comes back at full weight once an outside
    // time has put it before that end.
    if (!wish.paused && !finished && !active.enabled) active.enabled = true, active.fade.reset();
    active.paused = wish.paused || finished;
    active.rate = playback_rate(name, wish.speed);
    mixer_time_ += dt;
    for (Layer& layer : layers_) move(layer, dt);
    // Set after the layers have moved, so that the outside time wins over the clip's own.
    if (wish.time) active.time = *wish.time;
    last_clip_ = name;
    time_ = active.time;
    compose();
}

void ClipMixer::move(Layer& layer, double dt) {
    if (!layer.enabled) {
        layer.weight = 0;
        return;
    }
    const Clip& clip = *motion_.find(layer.clip);
    // With a dt of 0 no clip wraps or ends; only the weights are worked out again.
    if (!layer.paused && dt != 0) {
        layer.time += dt * layer.rate;
        if (clip.loop) {
            layer.time = clip.within(layer.time);
        } else if (layer.time >= clip.duration) {
            layer.time = clip.duration;
            // At its end a clip either holds its last pose or stops counting in the blend.
            if (motion_.blend_policy.at(layer.clip).clamp_when_finished)
                layer.paused = true;
            else
                layer.enabled = false;
        }
    }
    layer.weight = layer.enabled ? 1 : 0;
    if (!layer.enabled || !layer.fade) return;
    const Layer::Fade fade = *layer.fade;
    // A fade from 2 to 2.07 seconds stands halfway at 2.035, where the old layer and the new one
    // both weigh 0.5.
    layer.weight =
        engine::lerp(fade.from, fade.to, std::clamp((mixer_time_ - fade.start) / (fade.end - fade.start), 0.0, 1.0));
    if (mixer_time_ <= fade.end) return;
    layer.fade.reset();
    if (fade.to == 0) layer.enabled = false;
}

// A running average, by weight, of what the layers say; what they leave open is the rest pose.
void ClipMixer::compose() {
    struct Gathered {
        std::array<double, 4> value{};
        double weight = 0;
    };
    std::map<std::pair<std::string_view, Property>, Gathered> all;
    for (const Layer& layer : layers_) {
        if (layer.weight <= 0) continue;
        for (const Track& track : motion_.find(layer.clip)->tracks) {
            Gathered& gathered = all[{track.bone, track.property}];
            const std::array<double, 4> value = track.at(layer.time);
            gathered.weight += layer.weight;
            // The first layer is taken whole, and each later one is mixed in by its part of the
            // weight so far: 0.25 followed by 0.75 mixes by 0.75 / 1.
            gathered.value = gathered.weight == layer.weight
                                 ? value
                                 : mixed(track.property, gathered.value, value, layer.weight / gathered.weight);
        }
    }
    for (const auto& [bone, rest] : motion_.rest) {
        const int index = skeleton_.find(bone);
        if (index < 0) continue;
        // Starting from rest clears what the last frame left on properties that no layer moves
        // now.
        Pose& posed = skeleton_.bones[std::size_t(index)].pose = rest;
        for (const Property property : {Property::position, Property::rotation, Property::scale}) {
            const auto found = all.find({bone, property});
            if (found == all.end()) continue;
            const auto& [value, weight] = found->second;
            set(posed, property, weight < 1 ? mixed(property, value, get(rest, property), 1 - weight) : value);
        }
    }
}

// Time starts from 0 when the clip changes. If "idle" is missing too, the pose stays.
void ClipMixer::animate(std::string name, double dt, double speed) {
    if (!motion_.find(name)) {
        missing_clips_.insert(name);
        name = "idle";
    }
    const Clip* clip = motion_.find(name);
    if (!clip) return;
    if (name != last_clip_) last_clip_ = name, time_ = 0;
    time_ += dt * playback_rate(name, speed);
    pose(*clip, time_);
}

void ClipMixer::animate_at(const std::string& name, double seconds) {
    const Clip* clip = motion_.find(name);
    if (!clip) {
        missing_clips_.insert(name);
        return;
    }
    last_clip_ = name, time_ = seconds;
    pose(*clip, seconds);
}

void ClipMixer::pose(const Clip& clip, double seconds) {
    for (const auto& [bone, rest] : motion_.rest)
        if (const int index = skeleton_.find(bone); index >= 0) skeleton_.bones[std::size_t(index)].pose = rest;
    for (const Track& track : clip.tracks)
        if (const int index = skeleton_.find(track.bone); index >= 0)
            set(skeleton_.bones[std::size_t(index)].pose, track.property, track.at(clip.within(seconds)));
}

double ClipMixer::clip_time() const {
    const Clip* clip = motion_.find(last_clip_);
    return clip ? clip->within(time_) : 0;
}

// A clip with steps goes by ground speed: speed 3 at 0.5 for each unit, on a model of scale 1.5,
// plays at rate 1. Backward speed counts as 0, and the rate stays at 0.05 or more.
double ClipMixer::playback_rate(const std::string& name, double speed) const {
    const Clip* clip = motion_.find(name);
    if (!clip) return 1;
    if (clip->rate_per_speed) return std::max(0.05, std::max(0.0, speed) * *clip->rate_per_speed / scale_);
    return clip->rate;
}

double ClipMixer::weight(const std::string& action_key) const {
    for (const Layer& layer : layers_)
        if (layer.action_key == action_key) return layer.weight;
    return 0;
}

}  // namespace models
