// Honest players on a bad line: 150 ms each way, and now and then a lost packet that holds up all behind it. They walk,
// jump, fly, fight, talk and go through doors with the real game's inside, and nothing of it may be taken back or
// refused.
//     honest_players [PLAYERS] [SECONDS]        from the folder that holds data/
// Where the machine has no time for them, they see that too.
#include <fmt/format.h>

#include <numeric>
#include <thread>

#include "bench/data.h"
#include "bench/honest_players/bad_network.h"
#include "bench/honest_players/honest_player.h"
#include "engine/net/clients.h"
#include "local_world/server.h"

namespace {

using namespace bench;

// Some players on a thread of their own.
class Group {
public:
    // Players start `between` seconds apart, beginning at `first`. The other groups run with their
    // own offsets, so their arrivals fall between these.
    Group(const local_world::Server& world, std::uint64_t number, int players, double first, double between)
        : random_(number),
          web_sockets_(engine::make_web_sockets({.trust_file = world.authority()}), clock_, random_),
          http_(engine::make_http(scheduler_, {.trust_file = world.authority()})) {
        for (int i = 0; i < players; ++i) {
            players_.push_back(std::make_unique<HonestPlayer>(
                HonestPlayer::Machine{scheduler_, random_, *http_, web_sockets_}, parts_, world.origin()));
            players_.back()->begin(first + i * between);
        }
    }

    void play(double seconds) {
        constexpr double frame = 1.0 / 30;
        const double end = clock_.seconds() + seconds;
        // `last` holds the start of the previous frame, so dt is the whole time from one frame's
        // start to the next, sleep included. The end is checked against that start too, so one
        // more frame may run a little past it.
        for (double last = clock_.seconds(); last < end;) {
            const double now = clock_.seconds(), dt = now - std::exchange(last, now);
            http_->poll();
            web_sockets_.poll();
            scheduler_.run();
            for (const auto& player : players_) player->update(dt);
            scheduler_.frame_drawn();
            // Only what is left of the thirtieth of a second is slept. After 20 ms of work that is
            // about 13 ms; after 50 ms it is negative and sleep_for returns at once. Lost time
            // isn't made up by extra frames: the next dt is just longer.
            std::this_thread::sleep_for(std::chrono::duration<double>(frame - (clock_.seconds() - now)));
        }
    }
    const std::vector<std::unique_ptr<HonestPlayer>>& players() const { return players_; }

private:
    // The order of these members matters. Each is built from ones above it: the scheduler needs
    // the clock, the sockets need clock and random numbers, and HTTP needs the scheduler. The
    // players keep a reference to the scheduler, so they stand last and are destroyed first.
    const engine::FolderPackage package_{{baked(), "data"}};
    const HonestPlayer::Parts parts_ = HonestPlayer::Parts::load(package_);
    const engine::SystemClock clock_;
    engine::Scheduler scheduler_{clock_};
    engine::Random random_;
    BadWebSockets web_sockets_;
    const std::unique_ptr<engine::Http> http_;
    std::vector<std::unique_ptr<HonestPlayer>> players_;
};

// Reads the players without any lock, so the threads that drive them must have ended.
void tell(const std::vector<std::unique_ptr<Group>>& groups, double seconds) {
    Troubles all;
    HonestPlayer::Deeds deeds;
    int count = 0, present = 0;
    for (const auto& group : groups)
        for (const auto& player : group->players()) {
            all.add(player->troubles());
            ++count;
            present += player->present();
            const HonestPlayer::Deeds& did = player->deeds();
            deeds.jumps += did.jumps;
            deeds.strikes += did.strikes;
            deeds.rides += did.rides;
            deeds.doors += did.doors;
            deeds.lines += did.lines;
            deeds.falls += did.falls;
            deeds.metres += did.metres;
        }
    const auto sum = [](const std::map<std::string, int>& times) {
        return std::accumulate(times.begin(), times.end(), 0,
                               [](int so_far, const auto& each) { return so_far + each.second; });
    };
    std::size_t moved = 0;
    // A reason holds one distance for each time it happened, so the lengths of the lists are added
    // up, not the metres.
    for (const auto& [why, metres] : all.moves) moved += metres.size();
    fmt::print(
        "{} players for {:.0f} s, {} of them still there\nmoved against their will: {}\nrefused: {}\nlines lost: {}\n",
        count, seconds, present, moved, sum(all.refusals), sum(all.losses));
    fmt::print(
        "they went {:.0f} km, jumped {} times, struck {}, rode {}, went through {} doors, said {} lines, fell {}\n",
        deeds.metres / 1000, deeds.jumps, deeds.strikes, deeds.rides, deeds.doors, deeds.lines, deeds.falls);
    if (all.stalls) fmt::print("{} frames were too slow: this machine has no time for that many\n", all.stalls);
    for (auto& [why, metres] : all.moves) {
        // Sorting puts the median in the middle and the greatest distance at the back. Of four
        // values the third smallest is printed as the usual one. Each reason needs at least one
        // value for this.
        std::ranges::sort(metres);
        fmt::print("{}: {} times, {:.2f} m usually, {:.2f} at most\n", why, metres.size(), metres[metres.size() / 2],
                   metres.back());
    }
    for (const auto& [what, times] : all.losses) fmt::print("lost the line, {}: {}\n", what, times);
    for (const auto& [what, times] : all.refusals) fmt::print("refused, {}: {}\n", what, times);
    // These are listed but left out of the sum of refusals above, because they are no trouble.
    for (const auto& [what, times] : all.rules) fmt::print("told, {}: {}\n", what, times);
}

void play(const local_world::Server& world, int players, double seconds) {
    constexpr int threads = 4;
    constexpr double between = 0.05;  // they come one after the other
    std::vector<std::unique_ptr<Group>> groups;
    // The rounding hands out the remainder one by one: 10 players make groups of 3, 3, 2 and 2.
    // Group i starts at i * 0.05 s and adds a player every 0.2 s, so together one arrives every
    // 0.05 s, and the last of 200 after 9.95 s.
    for (int i = 0; i < threads; ++i)
        groups.push_back(std::make_unique<Group>(world, i + 1, (players + threads - 1 - i) / threads, i * between,
                                                 threads * between));
    std::vector<std::thread> running;
    // The threads refer to `groups` and `seconds` here, so the list mustn't change and this
    // function mustn't return until they are joined.
    for (const auto& group : groups) running.emplace_back([&] { group->play(seconds); });
    for (std::thread& thread : running) thread.join();
    tell(groups, seconds);
}

}  // namespace

int main(int argc, char** argv) {
    // An argument that isn't a number counts as 0, as atoi has it.
    const auto argument = [&](int place, int usual) { return argc > place ? std::atoi(argv[place]) : usual; };
    const int players = argument(1, 200), seconds = argument(2, 60);
    std::string folder = std::filesystem::temp_directory_path() / "honest-players-XXXXXX";
    // mkdtemp writes the name it chose over the six X's, so it needs a string that may be changed.
    const std::filesystem::path state = mkdtemp(folder.data());
    {
        local_world::Server::Options options;
        options.state = state;
        options.package = &package();
        const auto server = sound(local_world::Server::start(std::move(options)));
        // All of it on the way back, which neither side can tell from half on each.
        server->inside([](const auto& inside) { inside.faults.delay = std::chrono::milliseconds(300); });
        play(*server, players, seconds);
    }
    // The server lived in the block above and is gone by now, so its folder isn't removed from
    // under it.
    std::filesystem::remove_all(state);
    return 0;
}
