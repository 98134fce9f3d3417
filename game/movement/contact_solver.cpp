#include "game/movement/contact_solver.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "game/places/meadow_solids.h"

namespace game {

using engine::Error;
using engine::JsonReader;
using engine::Result;
using engine::Vec3;

namespace {

constexpr double mob_height = 1.76, player_height = 1.8;
constexpr double same_place = 0.0001;
constexpr std::string_view mount_prefix = "mount:";

// Coordinates come from the server; a row without sound ones isn't there.
bool finite(std::initializer_list<double> numbers) {
    return std::all_of(numbers.begin(), numbers.end(), [](double n) { return std::isfinite(n); });
}

}  // namespace

Result<ContactSolver> ContactSolver::load(const engine::Package& package) {
    engine::Documents documents(package);
    ContactSolver solver;
    Shapes& shapes = solver.shapes_;
    shapes = documents.read("contact-adapter-v19.json", [](const JsonReader& json) {
        Shapes read{.player_radius = json["defaultPlayerRadius"].number(),
                    .slime_radius = json["slimeRadius"].number(),
                    .combat_radius = json["combatRadius"].number()};
        for (const JsonReader& asset : json["bounds"].members())
            read.placed[asset.key()] = {asset["min"].vec3(), asset["max"].vec3()};
        for (const JsonReader& mount : json["mounts"].members())
            read.mounts[mount.key()] = {mount["yaw"].number(), mount["halfWidth"].number(),
                                        mount["halfLength"].number(), mount["height"].number()};
        if (!read.mounts.contains("")) json["mounts"].refuse("lack the shape of any other mount");
        return read;
    });
    shapes.mobs = documents.load<MobKinds>();
    solver.sweep_ = HullSweep(documents.load<SweepRules>());
    solver.own_radius_ = shapes.player_radius;
    return documents.done(std::move(solver));
}

double ContactSolver::radius(std::string_view actor_id) const {
    const auto binding = bindings_.find(actor_id);
    if (binding == bindings_.end()) return shapes_.player_radius;
    const auto collider = asset_collider_.find(binding->second);
    if (collider == asset_collider_.end()) return shapes_.player_radius;
    const auto radius = asset_radius_.find(collider->second);
    return radius == asset_radius_.end() || radius->second == 0 ? shapes_.player_radius : radius->second;
}

const MountState* ContactSolver::mount(std::string_view actor_id) const {
    const auto mount = mounts_.find(actor_id);
    return mount == mounts_.end() ? nullptr : &mount->second;
}

void ContactSolver::read_assets(const Tables& tables) {
    const Table& assets = tables["world_assets"];
    if (asset_revision_ != assets.revision()) {
        asset_revision_ = assets.revision();
        const Column key = assets.column("assetKey"), definition = assets.column("definition");
        for (const Row& row : assets) {
            if (read_assets_.contains(row.text(key))) continue;
            const engine::JsonValue json = row.document(definition);
            if (!json.is_object()) continue;
            const std::string name(row.text(key));
            read_assets_.insert(name);
            if (const double radius = number_or(json, "radius", 0); radius > 0) asset_radius_[name] = radius;
            if (const engine::JsonValue collider = json["collider"])
                asset_collider_[name] =
                    fmt::format("{}@{}", text_or(collider, "assetId"), integer_or(collider, "version", 0));
        }
    }
    const Table& entities = tables["world_entity_assets"];
    if (std::exchange(binding_revision_, entities.revision()) == entities.revision()) return;
    const Column entity = entities.column("entityId"), asset = entities.column("assetKey");
    bindings_.clear();
    for (const Row& row : entities) bindings_.insert_or_assign(std::string(row.text(entity)), row.text(asset));
}

void ContactSolver::read_mounts(const Tables& tables) {
    const Table& mounts = tables["world_mounts_v1"];
    if (std::exchange(mount_revision_, mounts.revision()) == mounts.revision()) return;
    const Column actor = mounts.column("actorId"), mounted = mounts.column("mounted"), kind = mounts.column("kind");
    mounts_.clear();
    for (const Row& row : mounts)
        mounts_.insert_or_assign(std::string(row.text(actor)),
                                 MountState{row.boolean(mounted), std::string(row.text(kind))});
}

double ContactSolver::mob_radius(std::string_view mob) const {
    const double body = shapes_.mobs.of(mob).body;
    return body > 0 ? body + own_radius_ : shapes_.slime_radius;
}

void ContactSolver::gather_bodies(const Tables& tables, std::string_view self, const Present& present) {
    const auto add = [&](double x, double z, double radius, double foot, double height, bool gives_way = false) {
        if (finite({x, z, radius, foot})) bodies_.push_back({x, z, radius, foot, height, gives_way});
    };
    bodies_.clear();
    const Table& mobs = tables["world_mobs"];
    const Column mob = mobs.column("mobId"), health = mobs.column("health"), mob_x = mobs.column("x"),
                 mob_y = mobs.column("y"), mob_z = mobs.column("z");
    for (const Row& row : mobs) {
        if (!(row.number(health) > 0)) continue;
        add(row.number(mob_x), row.number(mob_z), mob_radius(row.text(mob)), row.number(mob_y), mob_height);
    }

    const Table& players = tables["world_players"];
    const Column actor = players.column("actorId"), x = players.column("x"), y = players.column("y"),
                 z = players.column("z");
    for (const Row& row : players)
        if (row.text(actor) != self && (!present || present(row)))
            add(row.number(x), row.number(z), own_radius_ + radius(row.text(actor)), row.number(y), player_height,
                true);

    const Table& warnings = tables["world_combat_enemies_v1"];
    const Column state = warnings.column("state");
    for (const Row& row : warnings) {
        const engine::JsonValue json = row.document(state);
        if (number_or(json, "health", 0) > 0)
            add(number_or(json, "x", NAN), number_or(json, "z", NAN), shapes_.combat_radius, 0, player_height);
    }
}

void ContactSolver::gather_hulls(const Tables& tables, std::string_view self, const Present& present) {
    const auto add = [&](Hull hull) {
        if (finite({hull.x, hull.z, hull.yaw, hull.bottom, hull.top})) hulls_.push_back(std::move(hull));
    };
    hulls_.clear();
    const Table& placed = tables["world_objects_v1"];
    const Column id = placed.column("id"), asset = placed.column("assetId"), map = placed.column("mapId"),
                 x = placed.column("x"), y = placed.column("y"), z = placed.column("z"),
                 rotation = placed.column("rotation"), scale = placed.column("scale");
    for (const Row& row : placed) {
        const auto bounds = shapes_.placed.find(row.text(asset));
        if (row.text(map) != map_id() || bounds == shapes_.placed.end()) continue;
        const double size = std::clamp(row.number(scale), 0.1, 100.0);
        const Vec3 low = bounds->second.low * size, high = bounds->second.high * size;
        Hull hull{.id = std::string(row.text(id)),
                  .x = row.number(x),
                  .z = row.number(z),
                  .yaw = row.number(rotation),
                  .half_width = (high.x - low.x) / 2,
                  .half_length = (high.z - low.z) / 2,
                  .bottom = row.number(y) + low.y,
                  .top = row.number(y) + high.y};
        const Vec3 center = hull.world({(low.x + high.x) / 2, (low.z + high.z) / 2}, 0);
        hull.x = center.x, hull.z = center.z;
        add(std::move(hull));
    }

    const Table& players = tables["world_players"];
    const Column actor = players.column("actorId"), px = players.column("x"), py = players.column("y"),
                 pz = players.column("z"), yaw = players.column("rotation");
    for (const Row& row : players) {
        const MountState* ridden = mount(row.text(actor));
        if (row.text(actor) == self || !ridden || !ridden->mounted || ridden->kind == "white_levitation_wings" ||
            (present && !present(row)))
            continue;
        const auto known = shapes_.mounts.find(ridden->kind);
        const MountShape& shape = known != shapes_.mounts.end() ? known->second : shapes_.mounts.at("");
        add({.id = fmt::format("{}{}", mount_prefix, row.text(actor)),
             .x = row.number(px),
             .z = row.number(pz),
             .yaw = row.number(yaw) + shape.yaw,
             .half_width = shape.half_width,
             .half_length = shape.half_length,
             .bottom = row.number(py),
             .top = row.number(py) + shape.height});
    }
}

void ContactSolver::apply_snapshot(const Tables& tables, std::string_view actor_id, const Present& present) {
    read_assets(tables);
    read_mounts(tables);
    own_radius_ = radius(actor_id);
    gather_bodies(tables, actor_id, present);
    gather_hulls(tables, actor_id, present);
}

const Place ContactSolver::open_land{.bounds = {-1e6, -1e6, 2e6, 2e6}};

const Solids& ContactSolver::solids() const {
    static const MeadowSolids plain;
    return place_->solids ? *place_->solids : plain;
}

// What is in the way of a step, as the tables tell.
void ContactSolver::find_near(Vec3 from, Vec3 to, bool pushes) const {
    constexpr double grazing = 0.001, aside = 2;  // metres; a step may be turned aside, but not that far
    const double lower = std::min(from.y, to.y), upper = std::max(from.y, to.y) + player_height;
    near_bodies_.clear();
    for (ContactBody body : bodies_) {
        if (pushes && body.gives_way) continue;
        const double apart = std::hypot(from.x - body.x, from.z - body.z);
        if (apart > body.radius + planar_distance(from, to) + aside) continue;
        // Who stands above or below the step is not in its way.
        if (upper <= body.foot + grazing || lower >= body.foot + body.height - grazing) continue;
        // Who came nearer by himself stops further steps towards him, but pushes nobody away.
        if (apart > same_place) body.radius = std::min(body.radius, apart);
        near_bodies_.push_back(body);
    }
    near_things_.clear();
    for (const auto* hulls : {&actors_, &hulls_})
        for (const Hull& hull : *hulls)
            // A mount that was ridden into the character carries nobody away.
            if (!hull.id.starts_with(mount_prefix) || !(pushes || sweep_.penetrates(hull, from, own_radius_)))
                near_things_.push_back(&hull);
}

MoveResult ContactSolver::move(Vec3 from, Vec3 to, bool in_air, bool pushes) const {
    if (!finite({to.x, to.y, to.z})) return {.position = from, .support = support(from)};
    find_near(from, to, pushes);
    return solids().move({.place = *place_,
                          .from = from,
                          .to = to,
                          .in_air = in_air,
                          .radius = own_radius_,
                          .bodies = near_bodies_,
                          .things = near_things_,
                          .sweep = sweep_});
}

bool ContactSolver::touches_people(Vec3 position) const {
    constexpr double touch = 0.05;  // metres
    return std::ranges::any_of(bodies_,
                               [&](const ContactBody& body) {
                                   return body.gives_way &&
                                          std::hypot(position.x - body.x, position.z - body.z) < body.radius + touch;
                               }) ||
           std::ranges::any_of(hulls_, [&](const Hull& hull) {
               return hull.id.starts_with(mount_prefix) && sweep_.penetrates(hull, position, own_radius_ + touch);
           });
}

void ContactSolver::find_hulls(Vec3 from, Vec3 to, HullSweep::Hulls& found) const {
    for (const auto* hulls : {&actors_, &hulls_})
        for (const Hull& hull : *hulls) found.push_back(&hull);
    solids().find(from, to, own_radius_, found);
}

}  // namespace game
