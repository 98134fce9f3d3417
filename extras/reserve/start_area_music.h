#pragma once
// One piece of music for the starting area, as the server names it: asked for every fifteen seconds.
#include "game/net/world_connection.h"

namespace reserve {

class StartAreaMusic {
public:
    struct Choice {
        std::string track;  // "silence": none
        double gain_db = 0;
    };
    explicit StartAreaMusic(game::WorldConnection& connection) : connection_(connection) {}

    std::function<void(const Choice&)> on_change;
    void update(double dt) {
        if (!connection_.world_ready()) return;
        wait_ -= dt;
        if (wait_ > 0 || !polls_.empty()) return;
        wait_ = 15;
        polls_.start(poll());
    }

private:
    engine::Task<> poll() {
        engine::Json request = {{"mapId", "android-start-room-v1"}};
        const game::ApiResult reply = co_await connection_.api("/api/map-music", std::move(request));
        const auto music = reply ? reply.data.find("music") : reply.data.end();
        if (music == reply.data.end() || !music->is_object()) co_return;  // what plays goes on
        Choice choice{engine::text_or(*music, "track"), engine::number_or(*music, "gainDb", 0)};
        if (choice.track == last_) co_return;
        last_ = choice.track;
        if (on_change) on_change(choice);
    }

    game::WorldConnection& connection_;
    double wait_ = 0;
    std::string last_;
    engine::Tasks polls_;
};

}  // namespace reserve
