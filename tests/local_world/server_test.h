#pragma once
// A whole local world on a free port, with time in the test's hand, and players who come over real connections.
#include <gmock/gmock.h>

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/use_future.hpp>

#include "local_world/player/player.h"
#include "local_world/server.h"

namespace local_world {

class ServerTest : public testing::Test {
protected:
    ServerTest() {
        std::string folder = testing::TempDir() + "/local-world-XXXXXX";
        state_ = mkdtemp(folder.data());
        start();
    }
    ~ServerTest() override {
        players_.clear();
        server_.reset();
        std::filesystem::remove_all(state_);
    }

    void start() {
        Server::Options options;
        options.state = state_;
        options.web = state_ / "web";
        options.package = &package_;
        options.clock = &clock_;
        options.beats_by_itself = false;
        options.api.password_cost = {4};
        options.api.all_masters = all_masters_;
        options.api.send_code = [this](std::string_view, std::string_view code) { code_ = code; };
        auto started = Server::start(std::move(options));
        ASSERT_TRUE(started) << started.error();
        server_ = std::move(*started);
    }
    void restart() {
        server_.reset();
        start();
    }

    Player& player() {
        return *players_.emplace_back(
            std::make_unique<Player>(io_, WorldAddress{server_->origin(), server_->authority()}));
    }
    std::int64_t account_of(Player& player) {
        const std::string id = engine::text_or(run(player.ask("/api/session")).body, "id");
        return std::stoll(id.substr(id.rfind('-') + 1));
    }
    void set_role(Player& of, std::string_view role) {
        auto database = Sqlite::open(state_ / "world.sqlite");
        ASSERT_TRUE(database->run("UPDATE accounts SET role = ? WHERE id = ?", role, account_of(of)));
    }
    Player& player_of_many_days() {  // who isn't in the world yet
        Player& known = player();
        const std::int64_t account = account_of(known);
        server_->inside([&](const Server::Workings& inside) {
            EXPECT_TRUE(inside.store.save_conditions({{.account = account, .health = 100, .victories = 1000}}));
        });
        return known;
    }
    Player& player_in_the_world() {
        Player& entered = player();
        run(entered.enter());
        return entered;
    }

    template <class T>
    T run(Player::Task<T> task) {
        std::future<T> result = boost::asio::co_spawn(io_, std::move(task), boost::asio::use_future);
        io_.restart();
        io_.run();
        return result.get();
    }

    void pass(double seconds) {
        server_->inside([&](const Server::Workings&) { clock_.advance(seconds); });
        server_->beat();
    }
    // Until the player's tables are as they should be. Time stands still, but the world goes on telling.
    template <class Condition>
    void hear_until(Player& listener, Condition holds) {
        while (!holds()) {
            server_->beat();
            run(listener.call_and_hear("heartbeat", {}));
        }
    }

    engine::ManualClock clock_;
    engine::FolderPackage package_{{BAKED_DATA, "data"}};
    std::string code_;  // the latest that was sent
    bool all_masters_ = false;
    std::filesystem::path state_;
    std::unique_ptr<Server> server_;
    boost::asio::io_context io_;
    std::vector<std::unique_ptr<Player>> players_;
};

}  // namespace local_world
