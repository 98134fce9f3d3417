#include "local_world/rules/movement.h"

#include "local_world/rules/elbow_room.h"

namespace local_world {
namespace {

constexpr std::int64_t away_after_msec = 5000;       // a game that shows its player says so every other second
constexpr std::int64_t loads_msec = 60'000;          // until then it must have begun to
constexpr std::int64_t correction_takes_msec = 500;  // until then the game goes on sending from the wrong place
constexpr std::string_view wings = "white_levitation_wings";

// Metres a second; somewhat more than in the game. On foot people dash now and then.
constexpr float on_foot = 5, on_a_cycle = 6.5f, on_wings = 18;
constexpr float stall = 4;         // seconds of way that a stalled network may deliver at once
constexpr float unrest = 1.4f;     // likewise, of one that delivers all the time: as many dashes as one has breath for
constexpr float forgets = 2;       // seconds of a silence, with each in which the line delivers again
constexpr float longest_step = 1;  // seconds of way between two poses, however slow the game runs
constexpr float unseen = 0.3f;     // seconds in which one may have gone round a corner between them

constexpr float standing = 0.3f;       // metres between feet and floor that are nothing
constexpr float landed = 0.05f;        // likewise, at the end of a jump
constexpr float above_floor = 1.6f;    // wings carry no higher over it
constexpr float imprecision = 0.2f;    // metres
constexpr float lag_in_flight = 0.4f;  // seconds

struct MovementFrame {
    std::uint32_t sequence = 0, client_time = 0;
    Point place;
    float rotation = 0;
    std::uint8_t speed = 0, clip = 0;
    std::uint16_t clip_paused = 0, clip_time = 0;
    std::uint32_t motion_revision = 0;
    std::uint16_t cell = 0;
};

std::uint16_t cell_of(const Point& place) {
    const auto x = static_cast<std::int64_t>(std::floor(place.x / 64));
    const auto z = static_cast<std::int64_t>(std::floor(place.z / 64));
    return static_cast<std::uint16_t>((z + 10'000) * 20'001 + x + 10'000);
}

bool inside_the_world(const Point& place) {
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

}  // namespace

engine::Result<Movement::Data> Movement::Data::load(const engine::Package& package) {
    engine::Documents documents(package);
    Data data;
    data.animations =
        documents.read("protocol.json", [](const engine::JsonReader& json) { return json["animations"].texts(); });
    documents.read("ports/attack-motion-tuning-v1/locomotion-v1.json", [&](const engine::JsonReader& json) {
        data.gravity = static_cast<float>(json["physics"]["gravity"].number());
        data.jump_speed = static_cast<float>(json["physics"]["jumpSpeed"].number());
    });
    return documents.done(std::move(data));
}

Movement::Movement(World& world, const Ways& ways, const Data& data) : world_(world), ways_(ways), data_(data) {
    world.on_call("move_intent", [this](Visitor& visitor, Bytes payload) { return move(visitor, payload); });
    connections_.push_back(world.beating.connect([this] { beat(); }));
    connections_.push_back(world.joined.connect([this](Visitor& visitor) { hear(visitor.actor, visitor.account); }));
    connections_.push_back(world.left.connect([this](Visitor& visitor) {
        walkers_.erase(visitor.actor);
        world_.tables.corrections.erase(visitor.actor);
    }));
}

Result<void> Movement::move(Visitor& visitor, const Bytes& payload) {
    const std::optional<MovementFrame> frame = read_frame(payload);
    if (!frame || frame->clip >= data_.animations.size()) return Error{"Malformed movement"};
    Walker& walker = walkers_[visitor.actor];
    if (frame->sequence <= walker.last_frame) return Error{"Movement out of order"};
    walker.last_frame = frame->sequence;
    walker.heard_at = world_.now();
    walker.shown = true;

    const PlayerRow* row = world_.tables.players.find(visitor.actor);
    if (!row) return Error{"No character"};
    if (frame->motion_revision != row->motion_revision) return {};  // sent before it learned that it was moved

    // A step that still waits for the beat doesn't count once the world has moved the player.
    if (walker.next && walker.next->motion_revision != row->motion_revision) walker.next.reset();
    const PlayerRow& last = walker.next ? *walker.next : *row;
    if (walker.revision != row->motion_revision) {
        walker.revision = row->motion_revision;
        walker.stood_at = row->place.y;
        walker.left_at = 0;
    }
    Legs& legs = legs_[visitor.account];
    Point to = frame->place;
    if (world_.now() >= legs.held_from && world_.now() < legs.held_until) {  // its last steps may come late
        to.x = last.place.x;
        to.z = last.place.z;
    }
    // Neither below the floor nor higher than anyone rises, or no wall would hold.
    const float floor = ways_.lowest(to, last.place.y);
    to.y = std::clamp(to.y, floor, std::max(floor, walker.stood_at) + above_floor);
    if (!can_have_come(legs, last, to)) {
        if (world_.now() - walker.corrected_at < correction_takes_msec) return {};
        walker.corrected_at = world_.now();
        // A game heeds only corrections that are newer than its own row.
        const std::int64_t at = std::max(world_.now(), last.updated_at + 1);
        world_.tables.corrections.put({visitor.actor, last.place, "impossible", at});
        return {};
    }

    PlayerRow next = *row;
    next.place = to;
    next.rotation = frame->rotation;
    next.speed = static_cast<float>(frame->speed) * 5 / 255;
    next.clip = data_.animations[frame->clip];
    next.clip_time = static_cast<float>(frame->clip_time) / 1000;
    next.clip_paused = frame->clip_paused == 1;
    next.updated_at = world_.now();
    settle(walker, next, &last.place);
    walker.next = std::move(next);
    return {};
}

void Movement::hold(std::int64_t account, std::int64_t from, std::int64_t until) {
    Legs& legs = legs_[account];
    if (world_.now() >= legs.held_until) legs.held_from = from;  // else they lie there already
    legs.held_until = std::max(legs.held_until, until);
}

// Whoever was silent may have walked meanwhile. Whoever is heard all the time has told their steps, and saves up none.
void Movement::allow(Legs& legs, const std::string& actor) const {
    const std::int64_t now = world_.now(), last = std::exchange(legs.heard_at, now);
    const MountRow* mount = world_.tables.mounts.find(actor);
    const float pace = !mount || !mount->mounted ? on_foot : mount->kind == wings ? on_wings : on_a_cycle;
    if (now >= legs.slows_at || pace > legs.pace) legs.pace = pace;
    const float since = std::min(stall, static_cast<float>(std::max<std::int64_t>(0, now - last)) / 1000);
    legs.silence = std::max({unrest, since, legs.silence - forgets * since});
    legs.reach = std::min(legs.silence * legs.pace, legs.reach + since * legs.pace);
}

bool Movement::can_have_come(Legs& legs, const PlayerRow& from, const Point& to) const {
    allow(legs, from.actor);
    const float step = std::hypot(to.x - from.place.x, to.z - from.place.z);
    if (step > legs.reach || step > longest_step * legs.pace) return false;
    if (!ways_.leads(from.place, to, unseen * legs.pace)) return false;
    legs.reach -= step;
    return true;
}

bool Movement::stands(const Point& place) const { return place.y < ways_.floor(place) + standing; }

bool Movement::is_airborne(const std::string& actor) const {
    const auto walker = walkers_.find(actor);
    if (walker != walkers_.end() && walker->second.next) return !stands(walker->second.next->place);
    const PlayerRow* row = world_.tables.players.find(actor);
    return row && !stands(row->place);
}

// One may jump again in the moment of landing, which no pose need tell: then it's from the floor below the last one.
void Movement::jump(const std::string& actor) {
    Walker& walker = walkers_[actor];
    walker.may_rise = true;
    const PlayerRow* row = walker.next ? &*walker.next : world_.tables.players.find(actor);
    if (row) walker.stood_at = std::max(ways_.floor(row->place), std::min(walker.stood_at, row->place.y));
}

void Movement::hear(const std::string& actor, std::int64_t account) {
    Walker& walker = walkers_[actor];
    walker.heard_at = world_.now();
    if (walker.shown) allow(legs_[account], actor);
}

bool Movement::is_away(const std::string& actor) const {
    const auto walker = walkers_.find(actor);
    return walker != walkers_.end() &&
           world_.now() - walker->second.heard_at > (walker->second.shown ? away_after_msec : loads_msec);
}

Point Movement::free_place(const std::string& actor, Point wish) const {
    constexpr float apart = 1.1f;  // metres from ring to ring, and about as far from place to place
    constexpr int rings = 8;
    wish.y = ways_.floor(wish);
    if (stands_free(world_, wish, actor)) return wish;
    for (int ring = 1; ring <= rings; ++ring)
        for (int i = 0; i < 6 * ring; ++i) {
            const double turn = i * engine::pi / (3 * ring), away = apart * ring;
            const Point place{wish.x + static_cast<float>(away * std::cos(turn)), wish.y,
                              wish.z + static_cast<float>(away * std::sin(turn))};
            if (stands_free(world_, place, actor) && ways_.leads(wish, place, 0)) return place;
        }
    return wish;
}

void Movement::settle(Walker& walker, PlayerRow& row, const Point* last) const {
    const MountRow* mount = world_.tables.mounts.find(row.actor);
    const bool flies = mount && mount->mounted && mount->kind == wings;
    const float floor = ways_.floor(row.place);
    const bool jumps = walker.left_at || walker.may_rise;
    if (last) walker.goes_up = row.place.y > last->y;
    if (row.place.y < floor + (!jumps ? standing : walker.goes_up ? 0 : landed)) {  // one may rise past a thing
        walker.stood_at = floor;
        walker.left_at = 0;
        return;
    }
    const float gravity = data_.gravity;
    if (!walker.left_at || (last && walker.may_rise) || flies) {
        const float jump = std::exchange(walker.may_rise, false) ? data_.jump_speed : 0;
        walker.left_at = world_.now();
        walker.rises = flies ? std::sqrt(2 * gravity * above_floor) : jump;  // as if it had jumped that high
    }
    const float highest = std::max(floor, walker.stood_at) + walker.rises * walker.rises / (2 * gravity) + imprecision;
    const float lasts = walker.rises / gravity + std::sqrt(2 * (highest - floor) / gravity) + lag_in_flight;
    const float since = static_cast<float>(world_.now() - walker.left_at) / 1000;
    if (row.place.y > highest || since > lasts) {
        row.place.y = floor;
        walker.goes_up = false;
    }
}

void Movement::beat() {
    for (auto& [actor, walker] : walkers_) {
        const PlayerRow* row = world_.tables.players.find(actor);
        // The world may have moved the player since the frame came.
        if (walker.next && row && row->motion_revision == walker.next->motion_revision) {
            world_.tables.players.put(*std::move(walker.next));
        } else if (walker.left_at && row && row->motion_revision == walker.revision) {  // silent in the air
            PlayerRow still = *row;
            settle(walker, still, nullptr);
            world_.tables.players.put(std::move(still));
        }
        walker.next.reset();
    }
    std::erase_if(legs_, [now = world_.now()](const auto& each) {
        const Legs& legs = each.second;
        return now >= legs.held_until && static_cast<float>(now - legs.heard_at) >= stall * 1000;
    });
}

}  // namespace local_world
