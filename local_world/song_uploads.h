#pragma once
// Songs on their way into the library. They come in pieces, are written anew by a thread of their own, and then every
// playlist can have them. An account sends one at a time, and what nobody finishes goes.
#include <boost/asio/io_context.hpp>
#include <boost/asio/thread_pool.hpp>

#include "local_world/music.h"
#include "local_world/song_file.h"
#include "local_world/world.h"

namespace local_world {

class SongUploads {
public:
    static constexpr std::int64_t piece_bytes = 1 << 20;

    SongUploads(World& world, Requests& requests, Music& music, std::filesystem::path folder,
                boost::asio::io_context& world_thread);
    ~SongUploads();

    // The file behind "/playlist-assets/…", for any thread; empty for what can't be one.
    std::filesystem::path file(std::string_view path) const;

private:
    enum class Stage { arriving, converting, ready, failed };
    struct Upload {
        std::string id, title;
        std::int64_t account = 0, size = 0, pieces = 0;
        Stage stage = Stage::arriving;
        std::string problem;
        std::int64_t news_at = 0;  // ms
    };

    ApiReply start(const Account& account, const engine::Json& body);
    ApiReply take_piece(const Account& account, std::string_view id_and_number, std::string_view piece);
    ApiReply finish(const Account& account, std::string_view id);
    ApiReply jobs(const Account& account) const;
    void convert(const Upload& upload);
    void converted(const std::string& id, const Result<SongFile>& song);
    void sweep();
    Upload* find(const Account& account, std::string_view id);
    std::filesystem::path arriving(const std::string& id) const { return folder_ / (id + ".part"); }
    std::filesystem::path written(std::string_view id) const { return folder_ / fmt::format("{}.ogg", id); }

    World& world_;
    Music& music_;
    const std::filesystem::path folder_;
    boost::asio::io_context& world_thread_;
    std::vector<Upload> uploads_;  // and what became of them, for an hour
    engine::Connection sweeping_;
    std::atomic<bool> stopping_ = false;
    boost::asio::thread_pool workshop_{1};
};

}  // namespace local_world
