#pragma once
// The live session and the real rules of movement with a bad network between them.
#include "engine/net/bad_way.h"
#include "local_world/rules/movement.h"
#include "tests/game/live/live_session.h"

namespace game {

struct BadNetwork : LiveSession, local_world::Line {
    static constexpr double friend_pace = 1.8;

    BadNetwork() {
        world.on_call_before_joining("join_android_room_v1",
                                     [this](local_world::Visitor& who, const std::string&) { return join(who); });
        world.on_call("heartbeat", [](local_world::Visitor&) -> engine::Result<void> { return {}; });
        connection->connect_world();
        frame(0.02, 3);
        line().state = engine::WebSocket::State::open;
        visitor = &world.connect(*this, {1}, {2});
        for (int i = 0; i < 1000 && !live.own().spawned(); ++i) play();
    }
    ~BadNetwork() override { world.disconnect(*visitor); }

    engine::Result<void> join(local_world::Visitor& who) {
        who.account = 1;
        local_world::PlayerRow row;
        row.actor = who.actor;
        row.place = {-20006, 0, 9.5};
        world.tables.players.put(row);
        const std::string fit = R"({"health":100,"mana":100,"maxMana":100})";
        world.tables.combat_actors.put({who.actor, fit, fit});
        row.actor = "friend";
        row.place.z = 12.5;
        row.clip = "walk";
        row.speed = friend_pace;
        world.tables.players.put(row);
        return {};
    }
    void send(local_world::Frame message) override { to_game.send(std::move(message), clock.seconds()); }
    void hang_up(local_world::Goodbye, std::string_view reason) override { ADD_FAILURE() << reason; }
    std::chrono::milliseconds round_trip() const override { return {}; }

    // A frame of the game; the world beats on, and a friend walks there.
    void play(engine::Vec2 axis = {}) {
        dt = frames[static_cast<std::size_t>(++frame_count) % frames.size()];
        pass(dt, axis);
        for (auto& message : line().from_client) to_world.send(std::move(message.content), clock.seconds());
        line().from_client.clear();
        to_world.deliver(clock.seconds(), [this](const engine::Bytes& message) {
            world.receive(*visitor, local_world::read_game_message(message));
        });
        to_game.deliver(clock.seconds(), [this](const local_world::Frame& message) { line().deliver(*message); });
        for (; beat_at <= clock.seconds(); beat_at += 0.05) {
            if (const local_world::PlayerRow* row = world.tables.players.find("friend")) {
                friend_went = beat_at;
                world.transact([&] {
                    local_world::PlayerRow next = *row;
                    next.place.x = static_cast<float>(-20030 + friend_pace * beat_at);
                    next.updated_at = world.now();
                    world.tables.players.put(next);
                });
            }
            world.beat();
        }
    }
    engine::Vec3 in_the_world() const {
        const local_world::Point place = world.tables.players.find(visitor->actor)->place;
        return {place.x, place.y, place.z};
    }

    engine::Random chance{7};
    engine::BadWay<local_world::Frame> to_game{chance};
    engine::BadWay<engine::Bytes> to_world{chance};
    local_world::World world{clock};
    const engine::FolderPackage files{{BAKED_DATA, "data"}};
    const local_world::Ways ways{places};
    const local_world::Movement::Data steps = *local_world::Movement::Data::load(files);
    local_world::Movement movement{world, ways, steps};
    local_world::Visitor* visitor = nullptr;
    std::vector<double> frames{0.016, 0.017, 0.033, 0.008, 0.016, 0.045};  // seconds, in turn
    double dt = 0, beat_at = 0, friend_went = 0;
    int frame_count = 0;
};

}  // namespace game
