/*
 * Runs cloth in fixed steps of a sixtieth of a second beside a clip, so that the cloth has taken
 * the same number of steps by a given time however the caller's samples are spaced. configure
 * picks the garments, prepare binds a clip and warms the cloth up, and sample then goes forward
 * tick by tick. Each step poses the figure before the cloth moves, since the contacts read the
 * bones as they stand.
 */
#include "extras/models/garment_bake.h"

namespace models {

using engine::Error;
using engine::Result;
using engine::model::normalized;

namespace {
constexpr double rate = 60, step_seconds = 1 / rate;
}

Result<void> GarmentBake::configure(engine::model::Node& model, engine::model::Skeleton& skeleton,
                                    std::vector<GarmentSway::Worn> worn, std::string_view model_sha256, double units) {
    // The row is narrowed to the kind its mesh is marked with, as sway_ takes the first one that
    // it knows. If no row is left, sway_.prepare fails.
    std::erase_if(worn, [this](GarmentSway::Worn& row) {
        const std::string kind = row.mesh->marks.value("dor119Kind", "");
        row.kinds = {kind};
        return !row.mesh->visible || !sway_.knows(kind);
    });
    model_ = model;
    return sway_.prepare(model, skeleton, worn, model_sha256, units);
}

Result<void> GarmentBake::prepare(ClipMixer& playback, std::string clip, double length, bool loop, double root_speed) {
    playback_ = &playback;
    clip_ = std::move(clip);
    duration_ = length, looping_ = loop, speed_ = root_speed;
    tick_ = steps_ = 0;
    requested_ = 0;
    sway_.reset();
    // A loop of 0.8 s warms up for 1.6 s, so 96 steps with i from -95 to 0. A clip that plays once
    // and lasts 0.8 s gets 30 steps, held at its first frame because pose clamps negative times.
    // These count in steps_ but not in tick_.
    const double warm_up = std::max(0.5, loop ? 2 * length : 0);
    const int count = int(std::ceil(warm_up / step_seconds - 1e-9));
    for (int i = 1 - count; i <= 0; ++i) {
        pose(i * step_seconds);
        if (const auto stepped = step(); !stepped) return stepped;
    }
    return refresh();
}

Result<void> GarmentBake::sample(double seconds) {
    if (seconds < requested_) return Error{"Backward garment sample requires prepare"};
    // Rounds to the nearest tick: 0.04 s is 2.4 ticks, so the cloth stops at tick 2 and the figure
    // alone is then posed at 0.04.
    const std::int64_t target = std::llround(seconds * rate);
    for (; tick_ < target; ++tick_) {
        pose(double(tick_ + 1) * step_seconds);
        if (const auto stepped = step(); !stepped) return stepped;
    }
    requested_ = seconds;
    pose(seconds);
    return refresh();
}

void GarmentBake::pose(double seconds) {
    const double time = looping_ ? engine::positive_modulo(seconds, duration_) : std::clamp(seconds, 0.0, duration_);
    playback_->animate_at(clip_, time);
    if (pose_callback) pose_callback(seconds);
}

Result<void> GarmentBake::step() {
    if (!model_) return Error{"Active Virivar adapter is not prepared"};
    engine::model::Basis frame = model_->global().basis;
    // Without the axes' scale, speed_ along the model's own z means the same speed for a scaled
    // figure.
    frame = {normalized(frame.x), normalized(frame.y), normalized(frame.z)};
    const GarmentSway::Sample sample{.dt = step_seconds, .velocity = frame * engine::Vec3(0, 0, speed_)};
    auto updated = sway_.update({sample}, frame, 1);
    if (updated) ++steps_;
    return updated;
}

engine::Json GarmentBake::snapshot() const {
    engine::Json states = engine::Json::array();
    for (const GarmentSway::Garment& garment : sway_.garments()) {
        const engine::Vec3& at = garment.state.position;
        const engine::Vec2 offset = MaterialMotion::garment_offset(garment.state, garment.profile);
        states.push_back({{"kind", garment.kind}, {"position", {at.x, at.y, at.z}}, {"offset", {offset.x, offset.y}}});
    }
    return {{"source", "pixel-garment-contact-v1"},
            {"fixedHz", int(rate)},
            {"steps", steps_},
            {"tick", tick_},
            {"time", requested_},
            {"rows", states.size()},
            {"states", states},
            {"contactRefreshes", sway_.contact_refreshes()}};
}

Result<void> GarmentBake::refresh() {
    for (const GarmentSway::Garment& garment : sway_.garments())
        if (garment.mesh) garment.mesh->materials = {nullptr, {garment.shown.begin(), garment.shown.end()}};
    return sway_.refresh_contacts();
}

}  // namespace models
