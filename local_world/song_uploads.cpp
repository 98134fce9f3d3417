#include "local_world/song_uploads.h"

#include <boost/asio/post.hpp>
#include <charconv>
#include <fstream>

#include "engine/base/utf8.h"
#include "local_world/secrets.h"

namespace local_world {

using engine::Json;

namespace {

constexpr std::int64_t largest_upload = 100 << 20, largest_library = 2LL << 30;
constexpr std::uintmax_t disk_reserve = 1LL << 30;
constexpr std::int64_t patience_msec = 5 * 60'000, memory_msec = 60 * 60'000;
constexpr std::size_t id_digits = 32, longest_title = 80, longest_word = 64;
constexpr std::string_view path_before = "/playlist-assets/", path_behind = ".ogg";
constexpr std::string_view stage_names[] = {"uploading", "converting", "ready", "failed"};

constexpr std::string_view lost = "Part of the song got lost. Upload it again.",
                           no_room = "No room for more songs. Tell whoever runs this world.";

// "01 Rain_on_tin.flac" is "01 Rain on tin": a title to read, never a path.
std::string title_of(std::string_view file) {
    file = file.substr(file.find_last_of("/\\") + 1);
    if (const std::size_t dot = file.rfind('.'); dot != std::string_view::npos && dot > 0) file = file.substr(0, dot);
    std::string title;
    for (const char c : file) title += c == '_' || static_cast<unsigned char>(c) < ' ' ? ' ' : c;
    if (title.find_first_not_of(' ') == std::string::npos) return "Song";
    return std::string(engine::first_characters(title, longest_title));
}

}  // namespace

SongUploads::SongUploads(World& world, Requests& requests, Music& music, std::filesystem::path folder,
                         boost::asio::io_context& world_thread)
    : world_(world), music_(music), folder_(std::move(folder)), world_thread_(world_thread) {
    std::error_code error;
    std::filesystem::create_directories(folder_, error);
    for (const auto& entry : std::filesystem::directory_iterator(folder_, error)) {  // of an earlier run, unfinished
        const std::string id = entry.path().stem();
        if (entry.path().extension() != ".ogg" || !music_.song(id)) std::filesystem::remove(entry.path(), error);
    }
    const std::string path = "/api/playlists/upload/";
    requests.for_masters(path + "start", [this](const auto&... asked) { return start(asked...); });
    requests.for_masters(path + "jobs", [this](const Account& account, const Json&) { return jobs(account); });
    requests.for_masters_below(path + "chunk/", piece_bytes,
                               [this](const auto&... sent) { return take_piece(sent...); });
    requests.for_masters_below(
        path + "finish/", longest_word,
        [this](const Account& account, std::string_view id, std::string_view) { return finish(account, id); });
    sweeping_ = world_.beating.connect([this] { sweep(); });
}

SongUploads::~SongUploads() {
    stopping_ = true;
    workshop_.join();
}

std::filesystem::path SongUploads::file(std::string_view path) const {
    if (!path.starts_with(path_before) || !path.ends_with(path_behind)) return {};
    path.remove_prefix(path_before.size());
    const std::string_view id = path.substr(0, path.size() - std::min(path.size(), path_behind.size()));
    return is_hexadecimal(id, id_digits) ? written(id) : std::filesystem::path();
}

SongUploads::Upload* SongUploads::find(const Account& account, std::string_view id) {
    const auto found = std::ranges::find(uploads_, id, &Upload::id);
    return found == uploads_.end() || found->account != account.id ? nullptr : &*found;
}

// Whoever begins anew has given up what they had begun before: a game that is closed doesn't say so.
ApiReply SongUploads::start(const Account& account, const Json& body) {
    const std::int64_t size = engine::integer_or(body, "size", 0);
    if (size <= 0) return refusal(400, "There's no music in this file. Choose another.");
    if (size > largest_upload) return refusal(413, "Too big. Save it as MP3 or Ogg, under 100 MiB.");
    const auto own = [&](Stage stage) {
        return [&account, stage](const Upload& each) { return each.account == account.id && each.stage == stage; };
    };
    if (std::ranges::any_of(uploads_, own(Stage::converting)))
        return refusal(409, "One song at a time. Wait for the other.");
    std::error_code error;
    for (const Upload& upload : uploads_)
        if (own(Stage::arriving)(upload)) std::filesystem::remove(arriving(upload.id), error);
    std::erase_if(uploads_, own(Stage::arriving));

    const std::filesystem::space_info disk = std::filesystem::space(folder_, error);
    if (error || disk.available < disk_reserve + static_cast<std::uintmax_t>(size) ||
        music_.added_bytes() >= largest_library)
        return refusal(507, no_room);
    const Upload& upload = uploads_.emplace_back(Upload{.id = random_token().substr(0, id_digits),
                                                        .title = title_of(engine::text_or(body, "name")),
                                                        .account = account.id,
                                                        .size = size,
                                                        .news_at = world_.now()});
    return {200, {{"id", upload.id}, {"chunkSize", piece_bytes}}, {}};
}

ApiReply SongUploads::take_piece(const Account& account, std::string_view id_and_number, std::string_view piece) {
    const std::size_t slash = std::min(id_and_number.find('/'), id_and_number.size());
    const std::string_view digits = id_and_number.substr(std::min(slash + 1, id_and_number.size()));
    std::int64_t number = -1;
    const auto [end, problem] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    Upload* upload = find(account, id_and_number.substr(0, slash));
    if (!upload || upload->stage != Stage::arriving || problem != std::errc() || end != digits.data() + digits.size())
        return refusal(404, lost);
    const std::int64_t expected = std::min(piece_bytes, upload->size - number * piece_bytes);
    if (number != upload->pieces || static_cast<std::int64_t>(piece.size()) != expected) return refusal(409, lost);
    std::ofstream file(arriving(upload->id), std::ios::binary | std::ios::app);
    file.write(piece.data(), static_cast<std::streamsize>(piece.size()));
    file.close();
    if (!file) return refusal(507, no_room);
    ++upload->pieces;
    upload->news_at = world_.now();
    return {200, {{"received", upload->pieces}}, {}};
}

ApiReply SongUploads::finish(const Account& account, std::string_view id) {
    Upload* upload = find(account, id);
    if (!upload) return refusal(404, lost);
    if (upload->stage == Stage::arriving) {
        if (upload->pieces * piece_bytes < upload->size) return refusal(409, lost);
        upload->stage = Stage::converting;
        upload->news_at = world_.now();
        convert(*upload);
    }
    return {200, {{"status", stage_names[static_cast<int>(upload->stage)]}}, {}};
}

void SongUploads::convert(const Upload& upload) {
    boost::asio::post(workshop_, [this, id = upload.id] {
        auto song = write_song(arriving(id), written(id), stopping_);
        boost::asio::post(world_thread_, [this, id, song = std::move(song)] { converted(id, song); });
    });
}

void SongUploads::converted(const std::string& id, const Result<SongFile>& song) {
    std::error_code error;
    std::filesystem::remove(arriving(id), error);
    const auto upload = std::ranges::find(uploads_, id, &Upload::id);
    upload->news_at = world_.now();
    Result<void> added = song ? Result<void>() : Error{song.error()};
    if (song) {
        Json track = {{"id", id}, {"title", upload->title}, {"duration", song->seconds}};
        track["codecs"]["vorbis"] = {{"url", fmt::format("{}{}{}", path_before, id, path_behind)},
                                     {"sha256", song->sha256},
                                     {"bytes", song->bytes}};
        added = music_.add(std::move(track));
    }
    upload->stage = added ? Stage::ready : Stage::failed;
    if (added) return;
    upload->problem = added.error();
    std::filesystem::remove(written(id), error);
}

ApiReply SongUploads::jobs(const Account& account) const {
    Json jobs = Json::array();
    for (const Upload& upload : uploads_) {
        if (upload.account != account.id) continue;
        jobs.push_back({{"status", stage_names[static_cast<int>(upload.stage)]},
                        {"metadata", {{"id", upload.id}, {"title", upload.title}}}});
        if (!upload.problem.empty()) jobs.back()["error"] = upload.problem;
    }
    return {200, {{"jobs", std::move(jobs)}}, {}};
}

void SongUploads::sweep() {
    std::erase_if(uploads_, [this](const Upload& upload) {
        const std::int64_t quiet = world_.now() - upload.news_at;
        if (upload.stage == Stage::converting ||
            quiet < (upload.stage == Stage::arriving ? patience_msec : memory_msec))
            return false;
        std::error_code error;
        std::filesystem::remove(arriving(upload.id), error);
        return true;
    });
}

}  // namespace local_world
