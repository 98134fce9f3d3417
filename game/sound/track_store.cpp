#include "game/sound/track_store.h"

#include <algorithm>

#include "engine/base/digest.h"

namespace game {

using engine::Bytes;
using engine::ClipRef;
using engine::Error;
using engine::Result;

namespace {

constexpr double patience = 20, slowest_line = 16'000;  // seconds, and bytes in each further one
constexpr std::string_view ending = ".audio", index_file = "index-v1.json";

bool is_digest(std::string_view text) {
    return text.size() == 64 && text.find_first_not_of("0123456789abcdef") == std::string_view::npos;
}

bool verify(const MusicTrack& track, engine::ByteView file) {
    return static_cast<std::int64_t>(file.size()) == track.bytes && engine::sha256_hex(file) == track.sha256;
}

}  // namespace

bool MusicTrack::valid(std::int64_t largest) const { return is_digest(sha256) && bytes >= 1 && bytes <= largest; }

VerifiedTrackStore::VerifiedTrackStore(engine::Services& services, Cache cache)
    : services_(services), cache_(std::move(cache)), keeps_(!services.host.page()) {}

Result<ClipRef> VerifiedTrackStore::find(const MusicTrack& track) {
    auto file = read(track);
    if (!file) return Error{file.error()};
    return engine::Clip::decode(*std::move(file));
}

engine::Task<Result<ClipRef>> VerifiedTrackStore::acquire(MusicTrack track, Headers headers) {
    auto file = co_await fetch(std::move(track), std::move(headers));
    if (!file) co_return Error{file.error()};
    co_return engine::Clip::decode(*std::move(file));
}

engine::Task<Result<std::string>> VerifiedTrackStore::acquire_file(MusicTrack track, Headers headers) {
    const std::string name = file_of(track.sha256);
    const auto file = co_await fetch(std::move(track), std::move(headers));
    if (!file) co_return Error{file.error()};
    if (!services_.user_files.has(name)) co_return Error{"Unable to commit music cache"};
    co_return name;
}

Result<Bytes> VerifiedTrackStore::read(const MusicTrack& track) {
    if (!track.local.empty())
        if (auto shipped = services_.package.read(track.local); shipped && verify(track, *shipped)) return shipped;
    if (!keeps_) return Error{"Bundled track unavailable"};
    const std::string name = file_of(track.sha256);
    auto kept = services_.user_files.read(name);
    if (!kept) return Error{"Offline track unavailable"};
    if (!verify(track, *kept)) {
        (void)services_.user_files.remove(name);
        return Error{"Offline track unavailable"};
    }
    touch(track.sha256);
    return kept;
}

engine::Task<Result<Bytes>> VerifiedTrackStore::fetch(MusicTrack track, Headers headers) {
    if (auto known = read(track)) co_return *std::move(known);
    if (track.url.empty()) co_return Error{"Remote source is unavailable or unapproved"};
    if (keeps_ && track.bytes > cache_.most_bytes) co_return Error{"Music cache budget exceeded"};

    engine::HttpRequest request{.url = track.url,
                                .headers = std::move(headers),
                                .timeout_seconds = patience + static_cast<double>(track.bytes) / slowest_line,
                                .largest_reply = static_cast<std::size_t>(track.bytes)};
    // A browser that has the song doesn't ask the server, unless what it has is an earlier version.
    if (!keeps_) request.headers.emplace_back("Cache-Control", "max-stale");
    for (bool last = keeps_;; last = true) {
        const engine::HttpReply reply = co_await services_.http.send(request);
        const engine::ByteView file = engine::as_bytes(reply.body);
        if (reply.answered() && reply.status == 200 && verify(track, file)) {
            keep(track, file);
            co_return Bytes(file.begin(), file.end());
        }
        if (last) co_return Error{"Music download failed integrity or transport checks"};
        request.headers.back().second = "max-age=0";
    }
}

// Where it can't be kept it is heard all the same.
void VerifiedTrackStore::keep(const MusicTrack& track, engine::ByteView file) {
    if (keeps_ && make_room(track.bytes) && services_.user_files.write(file_of(track.sha256), file))
        touch(track.sha256);
}

std::string VerifiedTrackStore::file_of(std::string_view sha256) const {
    return fmt::format("{}/{}{}", cache_.root, sha256, ending);
}

// The index only tells the order: what lies there without being listed was heard before all that is.
std::vector<std::string> VerifiedTrackStore::kept() const {
    std::vector<std::string> there, order;
    for (const std::string& name : services_.user_files.list(cache_.root))
        if (name.ends_with(ending) && is_digest(name.substr(0, name.size() - ending.size())))
            there.push_back(name.substr(0, name.size() - ending.size()));
    const auto index = services_.user_files.read_json(fmt::format("{}/{}", cache_.root, index_file));
    if (index && index->is_array())
        for (const engine::Json& entry : *index)
            if (const std::string* digest = engine::as_text(entry))
                if (const auto known = std::find(there.begin(), there.end(), *digest); known != there.end()) {
                    order.push_back(*digest);
                    there.erase(known);
                }
    there.insert(there.end(), order.begin(), order.end());
    return there;
}

bool VerifiedTrackStore::make_room(std::int64_t bytes) {
    std::vector<std::pair<std::string, std::int64_t>> files;
    std::int64_t total = bytes;
    for (const std::string& digest : kept()) {
        const auto file = services_.user_files.read(file_of(digest));
        files.emplace_back(file_of(digest), file ? static_cast<std::int64_t>(file->size()) : 0);
        total += files.back().second;
    }
    std::size_t left = files.size();
    for (const auto& [name, size] : files) {
        if (total <= cache_.most_bytes && left < cache_.most_tracks) break;
        if (!services_.user_files.remove(name)) continue;
        total -= size;
        --left;
    }
    return total <= cache_.most_bytes && left < cache_.most_tracks;
}

void VerifiedTrackStore::touch(const std::string& sha256) {
    std::vector<std::string> order = kept();
    if (!order.empty() && order.back() == sha256) return;
    std::erase(order, sha256);
    order.push_back(sha256);
    (void)services_.user_files.write_json(fmt::format("{}/{}", cache_.root, index_file), order);
}

}  // namespace game
