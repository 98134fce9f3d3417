// Many players at once in a local world of this process: they join, walk 20 times a second, chat, and each fights a
// slime; without slimes they only walk. Reports how long one of them waited for answers, how old the news of others
// were when they came, what each beat and all of it cost, how much each game had to read, and whether anybody was lost.
//     world_load [PLAYERS] [SECONDS] [SLIMES]        from the folder that holds data/
// An hour of 200 who fight is `world_load 200 3600`, one of 400 who walk `world_load 400 3600 0`.
#include <pthread.h>
#include <unistd.h>

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <fstream>
#include <numeric>
#include <thread>

#include "bench/data.h"
#include "local_world/player/player.h"
#include "local_world/server.h"

namespace {

using namespace local_world;
namespace asio = boost::asio;
using Clock = std::chrono::steady_clock;
using std::chrono::milliseconds;

double since(Clock::time_point start) {
    return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

// How long something took, counted in tenths of a millisecond: an hour's worth takes no more memory than a minute's.
class Delays {
public:
    void add(double msec) {
        ++counts_[std::min(static_cast<std::size_t>(msec * 10), counts_.size() - 1)];
        most_ = std::max(most_, msec);
    }
    void add(const Delays& others) {
        for (std::size_t i = 0; i < counts_.size(); ++i) counts_[i] += others.counts_[i];
        most_ = std::max(most_, others.most_);
    }
    void print(std::string_view name) const {
        const std::size_t count = std::accumulate(counts_.begin(), counts_.end(), std::size_t{0});
        const auto at = [&](double share) {
            std::size_t i = 0;
            for (std::size_t passed = counts_[0]; static_cast<double>(passed) < share * static_cast<double>(count);)
                passed += counts_[++i];
            return static_cast<double>(i) / 10;
        };
        fmt::print("{:<28} {:8.1f} {:8.1f} {:8.1f}   ({} samples)\n", name, at(0.5), at(0.99), most_, count);
    }

private:
    std::vector<std::size_t> counts_ = std::vector<std::size_t>(10'000);
    double most_ = 0;
};

// What one thread's players have measured.
struct Report {
    Delays joining, answers, news;
    std::map<std::string, double> bytes;  // of rows, by table
    std::size_t failures = 0, lost = 0, falls = 0;
};

class Walker {
public:
    // Fights around that place, if there is one.
    Walker(asio::io_context& io, const WorldAddress& address, Report& report, Clock::time_point end, int number,
           std::optional<Point> fight)
        : player_(io, address), timer_(io), report_(report), end_(end), number_(number), fight_(fight) {}

    Player::Task<> play() {
        // Players come one after another, a hundred a second.
        timer_.expires_after(milliseconds(10 * number_));
        co_await timer_.async_wait(asio::use_awaitable);
        const Clock::time_point start = Clock::now();
        co_await player_.enter();
        player_.keeps_tables = false;
        report_.joining.add(since(start));
        asio::co_spawn(
            timer_.get_executor(), [this] { return walk(); }, [](const std::exception_ptr&) {});
        while (Clock::now() < end_) note(co_await player_.hear());
        walking_ = false;
    }

private:
    Player::Task<> walk() {
        constexpr float pace = 0.12f;  // metres a step
        Point place = own().place;
        std::uint32_t revision = own().motion_revision;
        for (int step = 0; walking_; ++step) {
            const bool moved = own().motion_revision != revision;  // it has fallen, and got up elsewhere
            report_.falls += moved;
            revision = own().motion_revision;
            if (moved || distance_between(own().place, place) > 1) {
                place = own().place;
                detour_ = step + 40;  // something may stand in the way
            }
            // To the slime and round it, or in a circle.
            const float towards = fight_ ? yaw_between(place, *fight_) : 0;
            const bool there = !fight_ || distance_between(place, *fight_) < 2;
            place = ahead(place, there || step < detour_ ? static_cast<float>(number_ + step * 0.05) : towards, pace);
            const Clock::time_point sent = Clock::now();
            sent_[co_await player_.walk(place)] = sent;
            if (fight_ && step % 10 == 0)
                sent_[co_await player_.call("combat_action_v_1", combat_action("light", towards))] = sent;
            if (step % 400 == 399) sent_[co_await player_.call("send_general_chat_v1", text_argument("hello"))] = sent;
            timer_.expires_after(milliseconds(47));  // out of step with the beats
            co_await timer_.async_wait(asio::use_awaitable);
        }
    }
    const PlayerRow& own() { return player_.tables.players.at(player_.actor); }

    void note(const WorldMessage& message) {
        if (message.kind == WorldMessage::Kind::result) {
            if (const auto call = sent_.extract(message.request)) report_.answers.add(since(call.mapped()));
            // Whoever is out of breath or down can't strike: that is an answer like any other.
            report_.failures += message.error == "Malformed movement" || message.error == "Unknown reducer";
        }
        for (const WorldMessage::Rows& rows : message.rows)
            report_.bytes[rows.table] += static_cast<double>(rows.inserts.size() + rows.deletes.size());
        if (message.kind != WorldMessage::Kind::update || ++updates_ % 20 != 0) return;
        const std::int64_t now = clock_.unix_msec();
        PlayerTables news;
        news.apply(message);
        std::int64_t newest = 0;
        for (const auto& [actor, row] : news.players) newest = std::max(newest, row.updated_at);
        if (newest) report_.news.add(static_cast<double>(now - newest));
    }

    Player player_;
    asio::steady_timer timer_;
    Report& report_;
    Clock::time_point end_;
    int number_, detour_ = 0;
    std::optional<Point> fight_;
    bool walking_ = true;
    std::size_t updates_ = 0;
    std::map<std::uint32_t, Clock::time_point> sent_;
    engine::SystemClock clock_;
};

// What the whole process holds, the players' ends of the lines too.
double megabytes() {
    std::size_t pages = 0;
    std::ifstream("/proc/self/statm") >> pages >> pages;
    return static_cast<double>(pages) * static_cast<double>(::sysconf(_SC_PAGESIZE)) / 1e6;
}

double thread_seconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

// The game's data, but with so many green slimes all over the meadow.
void crowd_the_meadow(const std::filesystem::path& folder, int slimes) {
    constexpr std::string_view file = "local-world/fights.json";
    engine::Json fights = bench::sound(bench::package().read_json(file)), places = engine::Json::array();
    for (int i = 0; i < slimes; ++i) places.push_back({-18 + i % 20 * 3, -24 + i / 20 * 3.5});
    for (engine::Json& slime : fights["slimes"]) slime.erase("places");
    fights["slimes"]["green"]["places"] = places;
    std::filesystem::create_directories(folder / "local-world");
    std::ofstream(folder / file) << engine::write_json(fights);
}

// All players, on threads of their own. The first has one for himself, as people have a machine: how long he waits for
// an answer is the world's doing.
class Crowd {
public:
    Crowd(const WorldAddress& address, int players, const std::vector<Point>& slimes, Clock::time_point end) {
        for (int thread = 0; thread <= shared_threads; ++thread)
            threads_.emplace_back([=, this] {
                asio::io_context io(1);
                Report& report = reports_[static_cast<std::size_t>(thread)];
                std::vector<std::unique_ptr<Walker>> walkers;
                for (int i = thread; i < players; i += thread == 0 ? players : shared_threads) {
                    std::optional<Point> fight;
                    if (!slimes.empty()) fight = slimes[static_cast<std::size_t>(i) % slimes.size()];
                    Walker& walker =
                        *walkers.emplace_back(std::make_unique<Walker>(io, address, report, end, i, fight));
                    asio::co_spawn(io, walker.play(), [&report](const std::exception_ptr& error) {
                        if (error) ++report.lost;
                    });
                }
                io.run();
            });
    }

    Report finish() {
        for (std::thread& thread : threads_) thread.join();
        Report all;
        all.answers = reports_[0].answers;
        for (const Report& each : reports_) {
            all.joining.add(each.joining);
            all.news.add(each.news);
            for (const auto& [table, bytes] : each.bytes) all.bytes[table] += bytes;
            all.failures += each.failures;
            all.lost += each.lost;
            all.falls += each.falls;
        }
        return all;
    }

private:
    static constexpr int shared_threads = 4;
    std::array<Report, shared_threads + 1> reports_;
    std::vector<std::thread> threads_;
};

std::unique_ptr<Server> start_world(const std::filesystem::path& state, const engine::Package& package) {
    Server::Options options;
    options.state = state;
    options.package = &package;
    options.beats_by_itself = false;
    return bench::sound(Server::start(std::move(options)));
}

void play(Server& server, int players, int seconds, int slimes) {
    const auto world_seconds = [&server] {
        double used = 0;
        server.inside([&](const Server::Workings&) { used = thread_seconds(); });
        return used;
    };
    const double used_before = world_seconds();
    std::vector<Point> places;  // of the slimes
    server.inside([&](const Server::Workings& inside) {
        inside.world.tables.mobs.each([&](const MobRow& row) {
            if (row.id.starts_with("meadow:")) places.push_back(row.place);
        });
    });
    const Clock::time_point start = Clock::now(), end = start + std::chrono::seconds(seconds);
    Crowd crowd({server.origin(), server.authority()}, players, places, end);
    Delays beats;
    double settled = 0;  // MB, a sixth of the way
    for (Clock::time_point next = start; next < end; next += milliseconds(beat_msec)) {
        std::this_thread::sleep_until(next);
        if (settled == 0 && next - start > (end - start) / 6) settled = megabytes();
        server.inside([&](const Server::Workings& inside) {
            const double begin = thread_seconds();  // whatever else this machine does
            inside.world.beat();
            beats.add(1000 * (thread_seconds() - begin));
        });
    }
    const Report all = crowd.finish();
    const double wall = since(start) / 1000, held = megabytes();

    fmt::print("{} players and {} slimes for {:.0f} s; milliseconds\n{:<28} {:>8} {:>8} {:>8}\n", players, slimes, wall,
               "", "p50", "p99", "max");
    all.joining.print("from first request to world");
    all.answers.print("answer to a call");
    all.news.print("age of the newest pose");
    beats.print("processor time of a beat");
    fmt::print("the world's own thread: {:.0f} % of one core; failures: {}\n",
               100 * (world_seconds() - used_before) / wall, all.failures);
    std::int64_t victories = 0;
    server.inside([&](const Server::Workings& inside) {
        for (int account = 1; account <= players; ++account)
            if (const auto condition = inside.store.condition(account); condition && *condition)
                victories += (*condition)->victories;
    });
    fmt::print("players lost: {}; victories: {}; falls: {}\n", all.lost, victories, all.falls);
    fmt::print("memory: {:.0f} MB after {:.0f} s, {:.0f} MB at the end\n", settled, wall / 6, held);
    fmt::print("each game heard a second, in kB:");
    for (const auto& [table, bytes] : all.bytes)
        if (const double heard = bytes / 1000 / players / wall; heard >= 0.1) fmt::print(" {} {:.1f}", table, heard);
    fmt::print("\n");
}

}  // namespace

int main(int argc, char** argv) {
    const auto argument = [&](int place, int usual) { return argc > place ? std::atoi(argv[place]) : usual; };
    const int players = argument(1, 200), seconds = argument(2, 20), slimes = argument(3, 300);
    std::string folder = std::filesystem::temp_directory_path() / "world-load-XXXXXX";
    const std::filesystem::path state = mkdtemp(folder.data());
    crowd_the_meadow(state / "data", slimes);
    const engine::FolderPackage package({state / "data", bench::baked(), "data"});
    play(*start_world(state, package), players, seconds, slimes);
    std::filesystem::remove_all(state);
    return 0;
}
