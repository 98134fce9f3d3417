#pragma once
// The world and the game in one process, on one time that only moves with the game's frames: however busy the machine
// is, a road through the game always shows the same moments.
#include <filesystem>

#include "engine/app/player.h"
#include "engine/host/headless_host.h"
#include "engine/net/clients.h"
#include "game/game.h"
#include "local_world/player/conductor.h"
#include "local_world/player/player.h"
#include "local_world/player/stagehand.h"

namespace film {

class Studio {
public:
    enum class Guest { usual, master, mighty };  // whose blows fell a boss within seconds
    // `folder` is the studio's own, for the world's files.
    static engine::Result<std::unique_ptr<Studio>> open(const std::filesystem::path& folder, Guest guest);
    ~Studio();

    engine::Player& player() { return *player_; }
    local_world::Stagehand stagehand() { return local_world::Stagehand(*server_); }

    // What the guest comes with, to be said before enter().
    local_world::Condition condition{.account = 1, .health = 100, .mana = 100};
    void pack(local_world::Item item);  // over what a newcomer has; what is worn takes the place of all other clothes
    void start(const std::string& build);  // an earlier one, instead of the newest
    void enter();

    void stand_beside(std::string_view mob, double right, double down);  // metres from the first that lives
    void slay();                                                         // all who are near now, with the own hands
    void slay(std::string_view mob, double away = 2.1);                  // the first that lives; returns as it falls
    void invite(const local_world::Point& place);                        // another player, who stands there

    void record(const std::filesystem::path& sound);  // what is heard from now on, as WAV
    void cut();

private:
    Studio(const std::filesystem::path& folder);
    void equip();
    std::optional<local_world::MobRow> living(std::string_view mob);

    const engine::FolderPackage package_;
    engine::ManualClock clock_;
    local_world::Conductor conductor_;
    engine::Random random_{1};
    engine::Scheduler scheduler_{clock_};
    engine::MemoryUserFiles user_files_;
    engine::SilentSpeaker speaker_;
    std::unique_ptr<local_world::Server> server_;
    std::unique_ptr<engine::Http> http_;
    std::unique_ptr<engine::WebSockets> sockets_;
    std::unique_ptr<engine::HeadlessHost> host_;
    std::unique_ptr<engine::Application> application_;
    std::unique_ptr<engine::Player> player_;
    std::unique_ptr<game::Game> game_;
    boost::asio::io_context company_;
    std::vector<std::unique_ptr<local_world::Player>> guests_;

    std::filesystem::path recording_;  // empty: none
    std::vector<float> heard_;
    std::vector<local_world::Item> luggage_;
};

}  // namespace film
