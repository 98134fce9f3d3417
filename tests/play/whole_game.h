#pragma once
// The whole game against a local world of this process, over the network of this machine.
#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>
#include <mutex>

#include "engine/app/player.h"
#include "engine/host/headless_host.h"
#include "engine/net/clients.h"
#include "engine/sound/speaker.h"
#include "game/game.h"
#include "local_world/player/conductor.h"
#include "local_world/player/stagehand.h"

namespace test {

class WholeGame : public testing::Test {
protected:
    // Long plays have a time of their own, which passes as fast as the machine can.
    enum class Time { real, own };

    explicit WholeGame(Time passing = Time::real) : time(passing) {
        replace("ports/seamless-session-v1/policy-v1.json", [](engine::Json& policy) {
            policy["recovery"]["delaysSeconds"] = {0.2};  // or tests would wait longer than players
        });
        start_world();
        play();
    }
    ~WholeGame() override {
        stop_playing();
        server.reset();
        std::filesystem::remove_all(folder);
    }

    void start_world() {  // where it was before, if there was one
        local_world::Server::Options options;
        options.state = folder / "world";
        options.package = &data;
        options.web = page;
        options.port = port;
        options.clock = &clock;
        options.beats_by_itself = time == Time::real;
        options.api.password_cost = {.log2_n = 4};
        options.api.all_masters = masters;
        options.api.send_code = [this](std::string_view, std::string_view sent) {
            const std::lock_guard lock(mutex);
            code = sent;
        };
        auto started = local_world::Server::start(std::move(options));
        ASSERT_TRUE(started) << started.error();
        server = *std::move(started);
        const std::string& origin = server->origin();
        port = static_cast<std::uint16_t>(std::stoi(origin.substr(origin.rfind(':') + 1)));
    }
    void stop_world() { server.reset(); }
    // From now on everybody who signs in is a game master.
    void play_as_master() {
        masters = true;
        stop_playing();
        stop_world();
        start_world();
        play();
    }
    std::string mailed_code() {
        const std::lock_guard lock(mutex);
        return code;
    }

    struct Program {
        Program(const engine::Package& package, engine::UserFiles& user_files, const std::filesystem::path& trust,
                engine::Player::Pace pace)
            : http(engine::make_http(scheduler, {.trust_file = trust})),
              sockets(engine::make_web_sockets({.trust_file = trust})),
              application({clock, random, scheduler, package, user_files, *http, *sockets, *host, speaker}),
              player(application, clock, pace) {}

        void enter_as_guest() {
            const auto enters = [&] {
                for (const char* way : {"Enter world", "Go on as guest"})
                    if (player.sees(way)) return way;
                return "Explore as guest";
            };
            player.click("Continue");
            player.wait_until([&] { return player.sees(enters()); }, 60);  // the first: who is somebody already
            player.wait_until([&] { return !player.sees("Restoring your account…"); }, 60);
            player.click(enters());
        }
        void reach_world() {
            enter_as_guest();
            player.wait_for_line("ENTRY_CHARACTER_READY", 60);
        }

        engine::ManualClock clock;
        engine::Random random{1};
        engine::Scheduler scheduler{clock};
        std::unique_ptr<engine::Http> http;
        std::unique_ptr<engine::WebSockets> sockets;
        std::unique_ptr<engine::HeadlessHost> host =
            *engine::HeadlessHost::create({.width = 640, .height = 360});  // soon drawn
        engine::SilentSpeaker speaker;
        engine::Application application;
        engine::Player player;
        std::unique_ptr<game::Game> game;
    };
    std::unique_ptr<Program> start_program(engine::UserFiles& files, const std::filesystem::path& trust = {},
                                           const game::Build& build = {}) {
        using Pace = engine::Player::Pace;
        auto program = std::make_unique<Program>(package, files, trust.empty() ? server->authority() : trust,
                                                 time == Time::real ? Pace::real_time : Pace::at_once);
        program->host->seen = time == Time::real;  // else pictures are drawn when one is wanted
        program->player.before_frame = [this, own = program.get()] { keep_in_step(*own); };
        program->player.complain = [](const std::string& problem) { FAIL() << problem; };
        auto started = game::Game::start(program->application.services(), {.server = server->origin(), .build = build});
        EXPECT_TRUE(started) << started.error();
        if (started) program->game = *std::move(started);
        return program;
    }

    // The program, started anew.
    void play(const std::filesystem::path& trust = {}) {
        stop_playing();
        running = start_program(user_files, trust);
    }
    void stop_playing() {
        partner = nullptr;
        running.reset();
    }
    engine::Player& player() { return running->player; }
    void enter_as_guest() { running->enter_as_guest(); }
    void reach_world() { running->reach_world(); }

    // From now on both games go on whenever one of them does.
    void play_with(Program& other) { partner = &other; }
    // The first asks; they stand side by side.
    static void form_party(engine::Player& host, const std::string& host_name, engine::Player& guest,
                           const std::string& guest_name) {
        host.click("Menu");
        host.click("Party");
        host.wait_for("Invite " + guest_name);
        host.click("Invite " + guest_name);
        guest.wait_for(host_name + " invites you to a party");
        guest.click("Join " + host_name + "?");
        guest.click("Accept " + host_name + "'s invite");
        guest.wait_for(host_name + " · ");
        host.wait_for(guest_name + " · ");
        host.tap(engine::Key::escape);
        guest.tap(engine::Key::escape);
    }

    // With an account of their own people can come back, and come twice.
    static constexpr char password[] = "correct horse battery";
    static void give_address(engine::Player& player) {
        player.click("Continue");
        player.wait_for("New? Your email is enough.", 60);
        player.click("Email address");
        player.type("ada@example.com");
        player.tap(engine::Key::tab);
    }
    void create_account() {
        give_address(player());
        player().tap(engine::Key::enter);
        player().wait_for("Create my account", 30);
        player().type(mailed_code());
        player().click("New password (12–128)");
        player().type(password);
        player().click("Create my account");
        player().wait_for_line("ENTRY_CHARACTER_READY", 60);
    }

    // By the key E, which is at rest for a moment behind a door.
    void take(std::string_view offer) {
        player().wait_for(offer);
        player().wait(1.5);
        player().tap(engine::Key::e);
        // Where pictures come slowly, it may have been at rest still.
        if (!player().wait_until([&] { return !player().sees(offer); }, 3)) player().tap(engine::Key::e);
    }

    // What the world knows of somebody: the first who came is 1.
    local_world::PlayerRow row_of(std::int64_t visitor = 1) { return stagehand().row_of(visitor); }
    std::int64_t owned(std::string_view kind) {  // by the first
        std::int64_t count = 0;
        server->inside([&](const auto& workings) {
            const auto items = workings.store.items(1);
            for (const local_world::Item& item : *items)
                if (item.kind == kind) count += item.quantity;
        });
        return count;
    }
    // The way there is another test's.
    void stand_at(local_world::Point place, std::int64_t visitor = 1) { stagehand().stand_at(place, visitor); }
    std::string find_mob(std::string_view kind) { return stagehand().find_mob(kind); }
    local_world::MobRow mob(const std::string& id) { return stagehand().mob(id); }
    void stand_beside(const std::string& id, std::int64_t visitor = 1, float aside = 0) {
        local_world::Point place = mob(id).place;
        place.x += aside, place.z += 1.5f;
        stand_at(place, visitor);
    }
    // Strikes it until it falls; `strike` presses the button.
    void beat(const std::string& id, const std::function<void()>& strike) {
        for (int tries = 0; tries < 25 && mob(id).health > 0; ++tries) {
            stand_beside(id);
            player().wait(0.2);
            for (int blows = 0; blows < 4 && mob(id).health > 0; ++blows) {
                strike();
                player().wait(0.5);
            }
        }
        EXPECT_EQ(mob(id).health, 0);
    }

    // What takes minutes is played where WHOLE_RUN is set. TEST_PICTURES names a folder for pictures to look at.
    static bool whole_run() { return std::getenv("WHOLE_RUN") != nullptr; }
    static bool takes_pictures() { return std::getenv("TEST_PICTURES") != nullptr; }
    static void photograph(engine::Player& seen_by, const std::string& what) {
        if (!takes_pictures()) return;
        seen_by.frame();  // another game may have drawn last
        seen_by.picture(std::filesystem::path(std::getenv("TEST_PICTURES")) / (what + ".png"));
    }
    void photograph(const std::string& what) { photograph(player(), what); }

    // Changes a file of the game's data for this test, or one of the next world's.
    void replace(const std::string& path, const std::function<void(engine::Json&)>& change) {
        replace(own_data() / path, path, change);
    }
    void replace_in_world(const std::string& path, const std::function<void(engine::Json&)>& change) {
        replace(folder / "rules" / path, path, change);
    }
    std::filesystem::path own_data() const { return folder / "data"; }

    const Time time;
    const engine::SystemClock system_clock;
    local_world::Conductor conductor;
    const engine::Clock& clock =
        time == Time::real ? static_cast<const engine::Clock&>(system_clock) : conductor.clock();
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("play_test_" + std::to_string(::getpid()));
    const engine::FolderPackage data{{folder / "rules", BAKED_DATA, "data"}},  // of the world
        package{{own_data(), BAKED_DATA, "data"}};
    engine::MemoryUserFiles user_files;  // outlive the program
    std::filesystem::path page;          // the browser build, for worlds that offer it
    bool masters = false;                // everybody is a game master in the next world
    std::unique_ptr<local_world::Server> server;
    std::unique_ptr<Program> running;

private:
    void keep_in_step(const Program& leader) {
        if (std::exchange(in_step, true)) return;
        if (partner) (&leader == partner ? *running : *partner).player.frame();
        if (time == Time::own) conductor.frame(*server);
        in_step = false;
    }
    local_world::Stagehand stagehand() { return local_world::Stagehand(*server); }
    void replace(const std::filesystem::path& file, const std::string& path,
                 const std::function<void(engine::Json&)>& change) {
        engine::Json json = *data.read_json(path);
        change(json);
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file) << engine::write_json(json);
    }

    Program* partner = nullptr;
    bool in_step = false;  // one game goes on because the other does
    std::uint16_t port = 0;
    std::mutex mutex;
    std::string code;
};

}  // namespace test
