// What a beat costs the world's own thread, with all that players all over the meadow send meanwhile: they walk, and
// strike once a second. There is no network, so it tells the same on a busy machine, and leaves out what sockets cost.
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "bench/data.h"
#include "local_world/player/arguments.h"
#include "local_world/rules/rules.h"

namespace local_world {
namespace {

using bench::sound;

// Runs a whole world in one process, with an in-memory store and a clock moved by hand, and times
// its beats. Each player is a Listener, which takes the place of a network line and only counts
// the bytes it is sent. Meadow joins the players through the same calls and subscriptions that the
// world receives from games, and each play() sends their moves and strikes before one beat.
// BM_Beat first plays a while untimed, then reports the time of a play and the bytes that each
// game gets.
struct Listener final : Line {
    void send(Frame frame) override { heard += frame->size(); }
    void hang_up(Goodbye, std::string_view) override {}
    std::chrono::milliseconds round_trip() const override { return {}; }

    std::size_t heard = 0;  // bytes
    Visitor* visitor = nullptr;
    Point home;
};

class Meadow {
public:
    explicit Meadow(int players) {
        // Sets the players on a nearly square grid: 60 of them need 8 columns, since the root is
        // 7.7, and number 59 stands in column 3 of row 7.
        const int columns = static_cast<int>(std::ceil(std::sqrt(players)));
        for (int i = 0; i < players; ++i) {
            const auto share = [&](int n) {
                // The middle of cell n, as a share between -0.5 and 0.5: of 8 columns the first
                // gives -0.4375 and the last 0.4375, so nobody stands on the edge.
                return (static_cast<float>(n) + 0.5f) / static_cast<float>(columns) - 0.5f;
            };
            join(i, {-20'012 + 60 * share(i % columns), 0, 50 * share(i / columns)});
        }
    }

    // A step of everybody, and the beat that tells of it.
    void play() {
        constexpr double turn = 0.1;  // a step
        ++steps_;
        for (std::size_t i = 0; i < games_.size(); ++i) {
            Listener& game = *games_[i];
            // Everybody walks a circle of radius 1 around home, each i radians ahead of player 0,
            // so that they don't all move alike.
            const double angle = turn * steps_ + static_cast<double>(i);
            const Point to{game.home.x + static_cast<float>(std::cos(angle)), 0,
                           game.home.z + static_cast<float>(std::sin(angle))};
            // Looked up before each move, as the world may have changed it since the last one. The
            // player must be in the table, so join() has to have succeeded.
            const std::uint32_t revision = world_.tables.players.find(game.visitor->actor)->motion_revision;
            call(game, "move_intent", movement(static_cast<std::uint32_t>(steps_), to, revision));
            // Spreads the strikes over the beats: player 0 strikes at steps 20 and 40, player 1 at
            // 19 and 39. With 60 players three strike in each beat.
            if ((static_cast<std::size_t>(steps_) + i) % 20 == 0)
                call(game, "combat_action_v_1", combat_action("light", 0));
        }
        // World time passes only here, so beats lie beat_msec apart however long they take to
        // compute.
        clock_.advance(beat_msec / 1000.0);
        world_.beat();
    }
    std::size_t heard() const {
        std::size_t bytes = 0;
        for (const auto& game : games_) bytes += game->heard;
        return bytes;
    }

private:
    void call(Listener& game, std::string reducer, Bytes arguments) {
        world_.receive(*game.visitor, CallReducer{1, std::move(reducer), std::move(arguments)});
    }
    // The order matters: connecting gives the visitor, whose identity the ticket is issued for
    // together with the new account, and the ticket is what joins the room.
    void join(int number, const Point& place) {
        Listener& game = *games_.emplace_back(std::make_unique<Listener>());
        game.home = place;
        WideNumber<32> identity{};
        WideNumber<16> connection{};
        // Spreads number + 1 over the first four bytes, lowest first: number 299 gives 300, so 44,
        // 1, 0, 0. Adding 1 keeps the first player's identity from being all zeros.
        for (std::size_t i = 0; i < 4; ++i)
            identity[i] = connection[i] = static_cast<std::uint8_t>((number + 1) >> 8 * i);
        game.visitor = &world_.connect(game, identity, connection);
        const std::int64_t now = clock_.unix_msec(),
                           account =
                               sound(store_.create_guest({0, fmt::format("Fern_{}", number), place, 0, false},
                                                         {{fmt::format("sword-{}", number), "tamrik", true}}, now));
        call(game, "join_android_room_v1", text_argument(tickets_.issue(account, game.visitor->identity, now)));
        Subscribe all{1, 1, {}};
        for (const AnyTable* table : world_.tables.all())
            all.queries.push_back(fmt::format("SELECT * FROM {}", table->name()));
        world_.receive(*game.visitor, all);
    }

    // Members are built in this order, and later ones are given earlier ones: the world its clock,
    // the rules the world, store, tickets and requests.
    engine::ManualClock clock_;
    World world_{clock_};
    Store store_ = sound(Store::open(":memory:", clock_.unix_msec()));
    Tickets tickets_;
    Requests requests_;
    Rules rules_{world_, store_, tickets_, requests_, sound(Rules::load(bench::package())), engine::Random(1)};
    // Held by pointer, because the world goes on sending to a Listener after connect() and growing
    // the vector must not move it.
    std::vector<std::unique_ptr<Listener>> games_;
    int steps_ = 0;
};

void BM_Beat(benchmark::State& state) {
    Meadow meadow(static_cast<int>(state.range(0)));
    // In 40 plays everybody strikes twice. The bytes of joining and of these plays are left out of
    // the count below.
    for (int i = 0; i < 40; ++i) meadow.play();
    const std::size_t before = meadow.heard();
    for (auto _ : state) meadow.play();
    // Time in the world, not on the wall, so the traffic counter doesn't depend on the machine's
    // speed.
    const double seconds = static_cast<double>(state.iterations() * beat_msec) / 1000;
    state.counters["kB_a_game_a_second"] =
        static_cast<double>(meadow.heard() - before) / 1000 / seconds / static_cast<double>(state.range(0));
}
BENCHMARK(BM_Beat)->Arg(60)->Arg(200)->Arg(1000)->Arg(2000)->Iterations(200)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace local_world
