#pragma once
// Who wants to race waits here for others, is away from the city during the match, and comes back with what was earned.
// Matches are driven with the world's beats. Nobody but who was put into a match gets a line to it.
#include "local_world/line.h"
#include "local_world/races/race.h"
#include "local_world/requests.h"
#include "local_world/rules/fighters.h"
#include "local_world/rules/realm.h"

namespace local_world {

class Races {
public:
    struct Data {
        Race::Rules race;
        std::int64_t queue_msec = 0, comeback_msec = 0;  // the second: how long a match waits for who was cut off
        std::vector<int> experience;                     // by place
        static engine::Result<Data> load(const engine::Package& package);
    };
    Races(const Realm& realm, Store& store, Requests& requests, const Wearables& catalog, const Data& data,
          engine::Random random);
    ~Races();

    void wait_longer(std::int64_t msec) { patience_ = msec; }  // for others who want to race too

    void stop_waiting(std::int64_t account);  // its game isn't in the lobby any more

    bool invited(std::int64_t account, std::string_view match) const;
    std::unique_ptr<Listener> meet(std::int64_t account, const std::string& match, Line& line);

private:
    struct Match;
    struct Seat;

    ApiReply status(const Account& account) const;
    ApiReply join(const Account& account, const engine::Json& body);
    ApiReply cancel(const Account& account);
    ApiReply come_back(const Account& account, const engine::Json& body);
    void beat();
    void start();
    void pay(Match& match, std::size_t person);                             // who has finished
    void settle(Match& match, std::size_t person);                          // it has left
    Match* match_of(std::int64_t account, std::string_view id = {}) const;  // without an id: whichever

    World& world_;
    Store& store_;
    Fighters& fighters_;
    const Wearables& catalog_;
    const Data& data_;
    engine::Random random_;
    std::int64_t patience_;
    std::vector<std::int64_t> queue_;  // accounts, in their order
    std::int64_t starts_at_ = 0;       // with those who are in the queue by then
    std::vector<std::unique_ptr<Match>> matches_;
    engine::Connections connections_;
};

}  // namespace local_world
