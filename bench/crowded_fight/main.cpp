// A fight that fills the screen, in the real game: 39 players without one, 60 slimes, and a game in their middle that
// strikes too, all in a local world of this process. Reports what a frame costs the game's thread, without the graphics
// driver, and how often it asks for memory.
// Where no slimes live, it is a crowd that walks and jumps. With a FILE it measures nothing, and keeps there as WAV
// what is heard.
//     crowded_fight [SECONDS] [PLAYERS] [SLIMES] [meadow|king|tower|club] [FILE]     from the folder that holds data/
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <fstream>
#include <thread>

#include "bench/allocations.h"
#include "bench/data.h"
#include "engine/app/player.h"
#include "engine/canvas/batches.h"
#include "engine/host/headless_host.h"
#include "engine/net/clients.h"
#include "engine/sound/recording.h"
#include "game/game.h"
#include "local_world/player/player.h"
#include "local_world/player/stagehand.h"

namespace {

namespace asio = boost::asio;
using engine::Json;
using local_world::Point;
using std::chrono::milliseconds;

struct Scene {
    std::string_view name;
    Point middle;
};
constexpr Scene scenes[] = {
    {"meadow", {-20000, 0, 24.5}}, {"king", {-20023, 0, -14}}, {"tower", {-21000, 0, -14}}, {"club", {-650, 0, -396}}};

// So many in rows around the middle.
Point spot(const Point& middle, int number, int count, float gap, float shift) {
    // Makes the block wider than deep: 39 figures give ceil(sqrt(70.2)) = 9 columns. Only full
    // rows are centred, here four, so the three figures left over stand in a fifth row behind
    // them. The count must be at least 1, or the columns would be 0 and divide the number.
    const int columns = static_cast<int>(std::ceil(std::sqrt(count * 1.8)));
    return {middle.x + (static_cast<float>(number % columns) - static_cast<float>(columns - 1) / 2) * gap + shift, 0,
            middle.z + (static_cast<float>(number / columns) - static_cast<float>(count / columns - 1) / 2) * gap};
}

// The game's data, but with slimes in one place, and nobody tires or falls.
void write_data(const std::filesystem::path& folder, const Point& middle, int slimes) {
    // Reads from the data folder of the working directory and writes only the changed files, under
    // their own relative names, into the new folder. The originals stay as they are.
    const engine::FolderPackage original({"data"});
    const auto change = [&](const std::string& file, const std::function<void(Json&)>& edit) {
        Json json = *original.read_json(file);
        edit(json);
        std::filesystem::create_directories((folder / file).parent_path());
        std::ofstream(folder / file) << engine::write_json(json);
    };
    change("local-world/newcomers.json", [&](Json& people) { people["place"] = {middle.x, middle.y, middle.z}; });
    change("local-world/fights.json", [&](Json& fights) {
        fights["people"]["levels"]["health"] = 9'999;
        const char* kinds[] = {"green", "blossom", "horn", "ember"};
        // Emptied first, so that these four kinds live nowhere but in the places added below.
        for (const char* kind : kinds) fights["slimes"][kind]["places"] = Json::array();
        for (int i = 0; i < slimes; ++i) {
            const Point at = spot(middle, i, slimes, 1.5, 0.7f);
            // The kinds take turns, so 60 slimes are 15 of each. Their places count from the
            // origin of the fights, which is therefore subtracted from the point in the world.
            fights["slimes"][kinds[i % 4]]["places"].push_back(
                {at.x - fights["origin"][0].get<float>(), at.z - fights["origin"][1].get<float>()});
        }
    });
    change("world-mobs-dor119-v1.json", [](Json& mobs) {
        for (Json& each : mobs["profiles"]) each["profile"]["maxHealth"] = 9'999;
    });
    change("jump-v14.json",
           [](Json& rules) { rules["policy"]["resources"]["stamina"] = rules["policy"]["resources"]["mana"] = 9'999; });
}

// Moves a player by changing its row on the server. The row is copied, changed and put back in one
// transaction. The actor must already have a row, since what is found is used without a check;
// this is why a fighter enters before it is put anywhere.
void put(local_world::Server& server, const std::string& actor, const Point& place) {
    server.inside([&](const auto& workings) {
        workings.world.transact([&] {
            auto& people = workings.world.tables.players;
            local_world::PlayerRow row = *people.find(actor);
            row.place = place;
            people.put(std::move(row));
        });
    });
}

// Stands in its place, steps about and strikes without a rest.
class Fighter {
public:
    Fighter(asio::io_context& io, local_world::Server& server, Point place, int number)
        : player_(io, {server.origin(), server.authority()}),
          timer_(io),
          server_(server),
          place_(place),
          number_(number) {}

    // Runs until over is set, which is looked at once a step, so the end may come a step late. The
    // flag is held by reference and has to outlive the coroutine.
    local_world::Player::Task<> fight(const std::atomic<bool>& over) {
        co_await player_.enter();
        put(server_, player_.actor, place_);
        player_.keeps_tables = false;
        // Hears beside the fighting, on the same executor, so that messages are taken in while
        // this coroutine walks or waits. Its loop has no end of its own: only an exception gets it
        // out, and the empty handler drops that.
        asio::co_spawn(timer_.get_executor(), hear(), [](const std::exception_ptr&) {});
        // Starting at its own number puts each fighter at another point of the circle and of the
        // blows, so neighbours don't all strike in the same step.
        for (int step = number_; !over; ++step) {
            const float turn = static_cast<float>(step) * 0.1f;
            // A circle of radius 0.3 around its place; at 0.1 a step it takes about 63 steps to go
            // round.
            co_await player_.walk({place_.x + 0.3f * std::sin(turn), 0, place_.z + 0.3f * std::cos(turn)});
            constexpr std::string_view verbs[] = {"light", "light", "light",      "light",
                                                  "skill", "burst", "skill:kick", "dodge"};
            // A call every ninth step, at least 450 ms after the last. Step 36 gives 36 / 9 % 8 =
            // 4, the first skill, step 63 the dodge, and step 72 begins the row again.
            if (step % 9 == 0)
                co_await player_.call("combat_action_v_1",
                                      local_world::combat_action(verbs[step / 9 % std::size(verbs)], turn));
            timer_.expires_after(milliseconds(50));
            co_await timer_.async_wait(asio::use_awaitable);
        }
        player_.leave();
    }

private:
    local_world::Player::Task<> hear() {
        for (;;) co_await player_.hear();
    }

    local_world::Player player_;
    asio::steady_timer timer_;
    local_world::Server& server_;
    const Point place_;
    const int number_;
};

// Runs all fighters on one thread of its own, so that their work stays out of the game thread's
// time and its count of allocations. It has to be destroyed before the server, which the fighters
// use to the end.
class Crowd {
public:
    Crowd(local_world::Server& server, const Point& middle, int count) {
        // Nothing runs before the thread starts below, so the vector is filled undisturbed. It
        // holds pointers, so its growth doesn't move a fighter whose coroutine is already made.
        for (int i = 0; i < count; ++i)
            asio::co_spawn(
                io_,
                fighters_.emplace_back(std::make_unique<Fighter>(io_, server, spot(middle, i, count, 1.7f, 0), i))
                    ->fight(over_),
                [](const std::exception_ptr& error) {
                    // A fighter that fails is reported, and the others go on.
                    if (error) std::fputs("A player couldn't join.\n", stderr);
                });
        thread_ = std::thread([this] { io_.run(); });
    }
    // Fighters see the flag, leave, and the context runs out of work, which ends the thread.
    // Joining waits for that, so the hearing coroutines must have ended too.
    ~Crowd() {
        over_ = true;
        thread_.join();
    }

private:
    // The 1 promises that a single thread runs it. Declared before the fighters, whose timers
    // belong to it, so it is destroyed after them.
    asio::io_context io_{1};
    std::atomic<bool> over_ = false;
    std::vector<std::unique_ptr<Fighter>> fighters_;
    std::thread thread_;
};

// Processor time of the calling thread alone: sleeping between frames and the work of the server
// and the crowd don't count.
double thread_msec() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1000 + static_cast<double>(time.tv_nsec) / 1e6;
}

struct Frames {
    std::vector<double> msec;
    // Allocations of all frames together, and the number of frames that made none.
    std::int64_t allocated = 0, without = 0;

    void add(double time, std::int64_t asked) {
        msec.push_back(time);
        allocated += asked;
        without += asked == 0;
    }
    void print(std::string_view name) {
        // Without frames there is no last one to look up, and size() − 1 would wrap around.
        if (msec.empty()) return fmt::print("{:<24} none\n", name);
        std::ranges::sort(msec);
        // Needs the sorted times and rounds the place down: of 100 frames, 0.99 gives 98.01, so
        // the time at index 98, the second longest.
        const auto at = [this](double share) {
            return msec[static_cast<std::size_t>(share * double(msec.size() - 1))];
        };
        const double count = double(msec.size());
        fmt::print("{:<24} {:8.2f} {:8.2f} {:8.2f} {:10.1f} {:10.0f} %   ({} frames)\n", name, at(0.5), at(0.99),
                   msec.back(), double(allocated) / count, 100 * double(without) / count, msec.size());
    }
};

// Application::frame(), without its canvas.
void measure(engine::Services& services, engine::ManualClock& clock, engine::Player& player, int seconds) {
    // Frames in which messages came are kept apart, so that their cost doesn't blur that of the
    // usual ones.
    Frames quiet, with_news;
    engine::DrawList list;
    engine::Batches batches;
    engine::FramePace pace;
    bool news = false;
    // Waiting stands in the loop's step, outside of what is measured. Frames 0 to 300 are run
    // without being counted, while things settle: of the 1200 frames of 20 seconds, 899 count.
    for (int frame = 0; frame < seconds * 60; ++frame, pace.wait()) {
        if (frame % 30 == 0) player.tap(engine::Key::e);  // with a frame of its own, not measured
        // The game's clock moves only by hand, one frame's time for each frame, however long the
        // frame really took.
        clock.advance(engine::FramePace::frame_time);
        if (frame > 300) services.laps.begin();
        const double begin = thread_msec();
        const std::int64_t before = allocations;
        services.http.poll();
        services.web_sockets.poll();
        // News is told by its traces: polling that asked for memory counts as having brought some.
        // The counter belongs to this thread, so the other threads can't raise it.
        news = allocations != before;
        services.laps.lap("news");
        services.scheduler.run();
        services.stage.current()->update(engine::FramePace::frame_time);
        services.ui.update(engine::FramePace::frame_time);
        services.stage.end_frame();
        services.laps.lap("controls");
        list.clear();
        engine::Painter painter(list);
        services.stage.current()->draw(painter);
        services.ui.draw(painter);
        services.laps.lap("controls drawn");
        batches.arrange(list);
        services.laps.lap("batches");
        services.laps.end();
        services.scheduler.frame_drawn();
        if (frame > 300) (news ? with_news : quiet).add(thread_msec() - begin, allocations - before);
    }
    fmt::print("{:<24} {:>8} {:>8} {:>8} {:>10} {:>12}\n", "milliseconds of", "p50", "p99", "max", "allocated",
               "without any");
    quiet.print("a frame");
    with_news.print("one with news");
    fmt::print("{} batches; of a frame's time, in microseconds:\n", batches.batches().size());
    // Shares each part's time among all counted frames, quiet or not: 1798 ms over 899 frames are
    // 2000 microseconds each.
    for (const engine::Laps::Part& part : services.laps.parts())
        fmt::print("  {:<20} {:6.0f}\n", part.name,
                   1000 * part.msec / double(quiet.msec.size() + with_news.msec.size()));
}

// Strikes twice a second while the speaker writes into a local vector. The recording is stopped
// before the vector is saved, and before it goes out of scope.
void listen(engine::SilentSpeaker& speaker, engine::Player& player, int seconds, const std::filesystem::path& file) {
    std::vector<float> heard;
    speaker.record_into(&heard);
    for (int blow = 0; blow < 2 * seconds; ++blow) {
        player.tap(engine::Key::e);
        player.wait(0.5);
    }
    speaker.record_into(nullptr);
    if (const auto saved = engine::save_recording(heard, file); !saved) player.complain(saved.error());
}

// Sets up server, game and crowd in the order in which they need each other; at the end they go in
// the opposite order, so the crowd leaves while the server still stands.
void play(const std::filesystem::path& folder, const Point& middle, int seconds, int players, int slimes,
          const std::filesystem::path& sound) {
    write_data(folder / "data", middle, slimes);
    // The changed files come first, ahead of the originals of the same names. Server and game
    // share this one package.
    const engine::FolderPackage package({folder / "data", bench::baked(), "data"});
    local_world::Server::Options options;
    options.state = folder;
    options.package = &package;
    const auto server = *local_world::Server::start(std::move(options));

    engine::ManualClock clock;
    engine::Random random(1);
    engine::Scheduler scheduler(clock);
    engine::MemoryUserFiles user_files;
    const auto http = engine::make_http(scheduler, {.trust_file = server->authority()});
    const auto sockets = engine::make_web_sockets({.trust_file = server->authority()});
    const auto host = *engine::HeadlessHost::create({.width = 1280, .height = 720});
    engine::SilentSpeaker speaker;
    engine::Application application({clock, random, scheduler, package, user_files, *http, *sockets, *host, speaker});
    engine::Player player(application, clock, engine::Player::Pace::real_time);
    // Any complaint ends the whole program with 1, so no figures are printed for a fight that
    // never came about.
    player.complain = [](const std::string& problem) { std::fputs((problem + "\n").c_str(), stderr), std::exit(1); };
    const auto game = *game::Game::start(application.services(), {.server = server->origin()});
    player.click("Continue");
    player.wait_for("Explore as guest", 60);
    // Seeing the button isn't enough: the click waits until the account is no longer being
    // restored.
    player.wait_until([&] { return !player.sees("Restoring your account…"); }, 60);
    player.click("Explore as guest");
    player.wait_for_line("ENTRY_CHARACTER_READY", 60);
    local_world::Stagehand(*server).stand_at(middle);
    // The game's own figure is one of the players, so 40 players make a crowd of 39.
    const Crowd crowd(*server, middle, players - 1);
    // Gives the crowd time to join and spread before the picture is taken and the measuring
    // begins.
    player.wait(6);
    // Lies beside the state folder, not in it, so it is still there after that is removed.
    player.picture(std::filesystem::temp_directory_path() / "crowded-fight.png");
    if (sound.empty()) return measure(application.services(), clock, player, seconds);
    listen(speaker, player, seconds, sound);
}

}  // namespace

int main(int argc, char** argv) {
    // Falls back to the usual number only where the argument is left out; a word that is no number
    // counts as 0.
    const auto argument = [&](int place, int usual) { return argc > place ? std::atoi(argv[place]) : usual; };
    const auto* const scene = std::ranges::find(scenes, std::string_view(argc > 4 ? argv[4] : "meadow"), &Scene::name);
    if (scene == std::end(scenes)) return std::fputs("There is no such place.\n", stderr), 2;
    // mkdtemp writes the chosen letters over the six X, so it needs a string that can be changed.
    std::string folder = std::filesystem::temp_directory_path() / "crowded-fight-XXXXXX";
    const std::filesystem::path state = mkdtemp(folder.data());
    play(state, scene->middle, argument(1, 20), argument(2, 40), argument(3, 60), argc > 5 ? argv[5] : "");
    // Only after play has returned, when the server that keeps its state there is gone.
    std::filesystem::remove_all(state);
    return 0;
}
