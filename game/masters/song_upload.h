#pragma once
// Sends one of the player's files to the world's song library, piece after piece: never more than one is in memory. It
// needs no line to the world, and goes on where that breaks.
#include <iosfwd>

#include "engine/app/services.h"
#include "game/masters/gate.h"
#include "game/ui/state_line.h"

namespace game {

class SongUpload {
public:
    using State = StateLine::State;

    SongUpload(engine::Services& services, WorldConnection& connection, const MasterGate& gate);
    std::function<void(State, std::string)> on_news;
    std::function<void()> on_sent;  // the world makes a song of it now

    void start(const std::filesystem::path& file);  // one at a time
    void cancel();                                  // without a word
    bool busy() const { return !tasks_.empty(); }
    double share() const { return share_; }  // of it that has arrived

private:
    engine::Task<> send(std::filesystem::path path);
    engine::Task<engine::Result<void>> send_pieces(std::ifstream& file, std::int64_t size, std::string name);
    engine::Task<engine::Result<void>> send_piece(std::string path, std::string piece);

    engine::Services& services_;
    WorldConnection& connection_;
    const MasterGate& gate_;
    double share_ = 0;
    engine::Tasks tasks_;
};

}  // namespace game
