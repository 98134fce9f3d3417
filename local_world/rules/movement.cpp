#include "local_world/rules/movement.h"

namespace local_world {
namespace {

constexpr float fastest = 24;                        // metres a second, wings at a run included
constexpr float most_reach = 2 * fastest;            // what a stalled network may deliver at once
constexpr std::int64_t correction_takes_msec = 500;  // until then the game goes on sending from the wrong place

struct MovementFrame {
    std::uint32_t sequence = 0, client_time = 0;
    Place place;
    float rotation = 0;
    std::uint8_t speed = 0, clip = 0;
    std::uint16_t clip_paused = 0, clip_time = 0;
    std::uint32_t motion_revision = 0;
    std::uint16_t cell = 0;
};

std::uint16_t cell_of(const Place& place) {
    const auto x = static_cast<std::int64_t>(std::floor(place.x / 64));
    const auto z = static_cast<std::int64_t>(std::floor(place.z / 64));
    return static_cast<std::uint16_t>((z + 10'000) * 20'001 + x + 10'000);
}

bool inside_the_world(const Place& place) {
    constexpr float edge = 640'000;                                          // of the grid of cells
    const auto inside = [](float value) { return std::abs(value) < edge; };  // false for what is no number
    return inside(place.x) && inside(place.y) && inside(place.z);
}

std::optional<MovementFrame> read_frame(ByteView payload) {
    WireReader in(payload);
    MovementFrame frame;
    frame.sequence = in.u32();
    frame.client_time = in.u32();
    frame.place = {in.f32(), in.f32(), in.f32()};
    frame.rotation = in.f32();
    frame.speed = in.u8();
    frame.clip = in.u8();
    frame.clip_paused = in.u16();
    frame.clip_time = in.u16();
    frame.motion_revision = in.u32();
    frame.cell = in.u16();
    if (!in.done() || !inside_the_world(frame.place) || !std::isfinite(frame.rotation) || frame.clip_paused > 1 ||
        frame.cell != cell_of(frame.place))
        return {};
    return frame;
}

float distance(const Place& a, const Place& b) { return std::hypot(a.x - b.x, a.y - b.y, a.z - b.z); }

}  // namespace

Movement::Movement(World& world, std::vector<std::string> animations)
    : world_(world), animations_(std::move(animations)) {
    world.on_call("move_intent", [this](Visitor& visitor, Bytes payload) { return move(visitor, payload); });
    connections_.push_back(world.beating.connect([this] { beat(); }));
    connections_.push_back(world.left.connect([this](Visitor& visitor) {
        walkers_.erase(visitor.actor);
        world_.tables.corrections.erase(visitor.actor);
    }));
}

Result<void> Movement::move(Visitor& visitor, const Bytes& payload) {
    const std::optional<MovementFrame> frame = read_frame(payload);
    if (!frame || frame->clip >= animations_.size()) return Error{"Malformed movement"};
    Walker& walker = walkers_[visitor.actor];
    if (frame->sequence <= walker.last_frame) return Error{"Movement out of order"};
    walker.last_frame = frame->sequence;

    const PlayerRow* row = world_.tables.players.find(visitor.actor);
    if (!row) return Error{"No character"};
    if (frame->motion_revision != row->motion_revision) return {};  // sent before it learned that it was moved

    // A step that still waits for the beat doesn't count once the world has moved the player.
    if (walker.next && walker.next->motion_revision != row->motion_revision) walker.next.reset();
    const PlayerRow& last = walker.next ? *walker.next : *row;
    const float since = static_cast<float>(world_.now() - walker.reach_at) / 1000;
    walker.reach = std::min(most_reach, walker.reach + std::max(0.f, since) * fastest);
    walker.reach_at = world_.now();
    const float step = distance(last.place, frame->place);
    if (step > walker.reach) {
        if (world_.now() - walker.corrected_at < correction_takes_msec) return {};
        walker.corrected_at = world_.now();
        // A game heeds only corrections that are newer than its own row.
        const std::int64_t at = std::max(world_.now(), last.updated_at + 1);
        world_.tables.corrections.put({visitor.actor, last.place, "speed", at});
        return {};
    }
    walker.reach -= step;

    PlayerRow next = *row;
    next.place = frame->place;
    next.rotation = frame->rotation;
    next.speed = static_cast<float>(frame->speed) * 5 / 255;
    next.clip = animations_[frame->clip];
    next.clip_time = static_cast<float>(frame->clip_time) / 1000;
    next.clip_paused = frame->clip_paused == 1;
    next.updated_at = world_.now();
    walker.next = std::move(next);
    return {};
}

void Movement::beat() {
    for (auto& [actor, walker] : walkers_) {
        if (!walker.next) continue;
        // The world may have moved the player since the frame came.
        const PlayerRow* row = world_.tables.players.find(actor);
        if (row && row->motion_revision == walker.next->motion_revision) world_.tables.players.put(*walker.next);
        walker.next.reset();
    }
}

}  // namespace local_world
