#pragma once
// Asks the server for one map of the world again and again, and for what a game master does to somebody on it. It says
// how sure it is of what it has: nobody acts on what may have changed.
#include "game/masters/gate.h"
#include "game/masters/live_map.h"
#include "game/ui/state_line.h"

namespace game {

class MapReader {
public:
    struct Policy {
        std::string path;
        double poll_seconds = 0;
        std::vector<std::string> lists;  // what the server calls the kinds

        static engine::Result<Policy> load(const engine::Package& package);
    };
    struct Choice {
        std::string id, label;
        friend bool operator==(const Choice&, const Choice&) = default;
    };

    MapReader(WorldConnection& connection, const MasterGate& gate, Policy policy);
    std::function<void()> on_news;  // something that it tells may have changed

    void open();
    void close();
    bool is_open() const { return open_; }
    void update(double dt);

    void refresh();
    void choose(const std::string& map);
    // `action`: "heal_mob" and so on. One that comes while the map is read follows that, if it still makes sense.
    void act(std::string action, LiveKind kind, std::string id);

    const std::optional<LiveMap>& map() const { return map_; }
    const std::string& chosen() const { return chosen_; }  // the map's id; empty: the server's choice
    const std::vector<Choice>& choices() const { return choices_; }
    const std::string& words() const { return words_; }
    StateLine::State state() const { return state_; }
    bool sure() const { return !stale_ && !slow(); }  // what it has is what there is

private:
    struct Deed {
        std::string action;
        LiveKind kind;
        std::string id;
    };

    enum class Asks : std::uint8_t { nothing, news, deed };

    bool slow() const;
    void ask(Asks what, engine::Json body);
    engine::Task<> exchange(engine::Json body);
    void take(const ApiResult& answer);
    void say(StateLine::State state, std::string words);
    void tell() const;

    WorldConnection& connection_;
    const MasterGate& gate_;
    const Policy policy_;

    Asks asks_ = Asks::nothing;
    bool open_ = false, stale_ = true;
    double until_poll_ = 0, until_reread_ = 0, waits_ = 0;  // seconds
    std::string chosen_, words_;
    StateLine::State state_ = StateLine::State::busy;
    std::optional<LiveMap> map_;
    std::vector<Choice> choices_;
    std::optional<Deed> next_;
    engine::Epoch question_;
    engine::Tasks tasks_;
};

}  // namespace game
