/*
 * Sends one audio file to the world in pieces and reports through on_news how it goes. send()
 * checks the file, send_pieces() opens a session, sends the pieces in order and finishes it, and
 * send_piece() makes one request. Errors travel back as results to send(), which alone reports
 * them. on_sent follows only when the world has accepted the finish.
 */
#include "game/masters/song_upload.h"

#include <fstream>

#include "engine/base/digest.h"
#include "engine/base/utf8.h"

namespace game {

using engine::Error;
using engine::Json;
using engine::Result;
using engine::Task;

namespace {

constexpr std::int64_t largest_file = 100 << 20, largest_piece = 5 << 20;
constexpr std::size_t longest_name = 180, id_length = 32, largest_reply = 32768;
constexpr double piece_timeout = 45;  // seconds

}  // namespace

SongUpload::SongUpload(engine::Services& services, WorldConnection& connection, const MasterGate& gate)
    : services_(services), connection_(connection), gate_(gate) {}

// Ignored while another upload runs, since share_ and the tasks serve one at a time.
void SongUpload::start(const std::filesystem::path& file) {
    if (!busy() && gate_.open()) tasks_.start(send(file));
}

void SongUpload::cancel() { tasks_.stop(); }

// What ends because its sender has left, or is no game master any more, ends silently.
Task<> SongUpload::send(std::filesystem::path path) {
    // Opened at its end, so the position is the size; -1 stands for a file that can't be opened.
    // It must be wound back before reading.
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    const std::int64_t size = file ? static_cast<std::int64_t>(file.tellg()) : -1;
    if (size < 0) co_return on_news(State::failed, "Unable to read this audio file");
    if (size == 0 || size > largest_file) co_return on_news(State::failed, "Choose audio up to 100 MiB");
    file.seekg(0);
    share_ = 0;
    on_news(State::busy, "Preparing upload…");
    const Result<void> sent =
        co_await send_pieces(file, size, std::string(engine::first_characters(path.filename().string(), longest_name)));
    if (!gate_.open()) co_return;
    if (!sent) co_return on_news(State::failed, sent.error());
    on_news(State::busy, "Uploaded · converting for playback…");
    on_sent();
}

Task<Result<void>> SongUpload::send_pieces(std::ifstream& file, std::int64_t size, std::string name) {
    Json about = {{"name", std::move(name)}, {"size", size}};
    const ApiResult started = co_await connection_.api("/api/playlists/upload/start", std::move(about));
    if (!started) co_return Error{started.error};
    const std::int64_t room = engine::integer_or(started.data, "chunkSize", 0);
    const std::string id = engine::text_or(started.data, "id");
    // The world chooses the piece size. Zero would divide by zero below, and the upper limit
    // bounds the memory for a piece.
    if (room <= 0 || room > largest_piece || id.size() != id_length) co_return Error{"Invalid upload session"};

    // Rounds up: 12 MiB in pieces of 5 MiB gives three, of 5, 5 and 2.
    const std::int64_t count = (size + room - 1) / room;
    for (std::int64_t number = 0; number < count; ++number) {
        if (!gate_.open()) co_return Error{"Upload cancelled"};
        std::string piece(static_cast<std::size_t>(std::min(room, size - number * room)), '\0');
        if (!file.read(piece.data(), static_cast<std::streamsize>(piece.size())))
            co_return Error{"Unable to read this audio file"};
        // Counts the pieces already accepted, so three pieces show 0, 33 and 67%.
        share_ = static_cast<double>(number) / static_cast<double>(count);
        on_news(State::busy, fmt::format("Uploading · {}%", std::lround(100 * share_)));
        const Result<void> sent = co_await send_piece(
            fmt::format("/api/playlists/upload/chunk/{}/{}", engine::percent_encode(id), number), std::move(piece));
        if (!sent) co_return Error{sent.error()};
    }
    share_ = 1;
    const ApiResult finished =
        co_await connection_.api("/api/playlists/upload/finish/" + engine::percent_encode(id), Json::object());
    if (!finished) co_return Error{finished.error};
    co_return Result<void>();
}

// Goes to the HTTP service directly because the body is raw bytes, so origin and cookie are added
// by hand.
Task<Result<void>> SongUpload::send_piece(std::string path, std::string piece) {
    engine::HttpRequest request{
        .method = "POST",
        .url = connection_.origin() + path,
        .headers = {{"Origin", connection_.origin()}, {"Content-Type", "application/octet-stream"}},
        .body = std::move(piece),
        .timeout_seconds = piece_timeout,
        .largest_reply = largest_reply};
    if (!connection_.cookie().empty()) request.headers.emplace_back("Cookie", connection_.cookie());
    const engine::HttpReply reply = co_await services_.http.send(std::move(request));
    if (reply.outcome == engine::HttpReply::Outcome::refused) co_return Error{"Upload could not start"};
    // A redirect counts as a failed connection, not as an accepted piece.
    if (!reply.answered() || (reply.status >= 300 && reply.status < 400)) co_return Error{"Upload connection failed"};
    const auto answer = engine::parse_json(reply.body);
    if (!answer || !answer->is_object()) co_return Error{"Upload response unavailable"};
    const bool accepted = reply.status >= 200 && reply.status < 300;
    // An error text fails the piece even with status 200. Without one, a status outside 200 to 299
    // gives "Upload declined".
    const std::string problem = engine::text_or(*answer, "error", accepted ? "" : "Upload declined");
    if (!problem.empty()) co_return Error{problem};
    co_return Result<void>();
}

}  // namespace game
