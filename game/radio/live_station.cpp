#include "game/radio/live_station.h"

#include "engine/base/output.h"
#include "game/sound/music_player.h"

namespace game {
namespace {

constexpr double retry_msec = 5000, oldest_media = 3500;

// The status is asked for no more often than this.
double status_interval(const engine::Package& package) {
    const auto read =
        engine::read_document(package, "ports/symbolicated-audio-v1/audio-observation-policy-v1.json",
                              [](const engine::JsonReader& json) { return json["statusIntervalMs"].number(); });
    if (!read) engine::print_line(read.error());
    return read ? *read : 1000;
}

// As tokens are written: base64 for addresses, without filling.
std::string decode_base64url(std::string_view text) {
    constexpr std::string_view digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";
    std::string bytes;
    unsigned held = 0;
    int bits = 0;
    for (const char letter : text) {
        const std::size_t digit = digits.find(letter);
        if (digit == std::string_view::npos) return {};
        held = held << 6 | static_cast<unsigned>(digit);
        if ((bits += 6) < 8) continue;
        bits -= 8;
        bytes += static_cast<char>(held >> bits);
    }
    return bytes;
}

}  // namespace

LiveStation::LiveStation(engine::Services& services, WorldConnection& connection, engine::AudioPlugin& plugin)
    : services_(services),
      connection_(connection),
      plugin_(plugin),
      status_interval_(status_interval(services.package)),
      voice_(services.sound, MusicPlayer::bus),
      stream_(voice_) {}

void LiveStation::update(const Announcement* announced, double now, bool audible) {
    const bool there = announced && announced->active && announced->expires_at > now;
    const auto holds = [this] { return !epoch_.empty() || !asking_.empty(); };
    const auto ticks = static_cast<double>(services_.clock.ticks_msec());
    if (there && (!state_ || ticks - looked_at_ >= status_interval_)) look();
    if (!there || state_->suspended) {
        if (holds()) leave();
        return;
    }
    if (!epoch_.empty() && (epoch_ != announced->epoch || state_->generation != revision_)) leave();

    const State state = state_.value_or(State());
    const double age = state.media_age < 0 ? oldest_media : state.media_age + ticks - looked_at_;
    receiving_ = !epoch_.empty() && state.connected && state.identity == "station-publisher" && age < oldest_media;
    const bool expired = token_expires_ > 0 && now >= token_expires_;
    if (!epoch_.empty() && !state.connected && (expired || !state.error.empty())) {
        leave();
        postpone(state.error);
    }
    if (!holds() && ticks >= retry_at_) asking_.start(ask(announced->epoch));
    hear(audible && receiving_);
}

void LiveStation::look() {
    const auto told = engine::parse_json(plugin_.sfu_state());
    const engine::Json state = told ? *told : engine::Json::object();
    state_ = {.connected = engine::bool_or(state, "connected", false),
              .suspended = engine::bool_or(state, "suspended", false),
              .identity = engine::text_or(state, "identity"),
              .error = engine::text_or(state, "error"),
              .generation = engine::integer_or(state, "generation", 0),
              .media_age = engine::number_or(state, "lastMediaAgeMs", -1)};
    looked_at_ = static_cast<double>(services_.clock.ticks_msec());
}

void LiveStation::postpone(std::string_view reason) {
    if (!reason.empty() && reason != problem_)
        engine::print_line(fmt::format("The live station is silent: {}", reason));
    problem_ = reason;
    retry_at_ = static_cast<double>(services_.clock.ticks_msec()) + retry_msec;
}

void LiveStation::leave() {
    ++revision_;
    asking_.stop();
    epoch_.clear();
    token_expires_ = 0;
    receiving_ = false;
    state_.reset();
    stream_.stop();
    plugin_.sfu_disconnect();
}

// What isn't to be heard is taken all the same, or the plugin would keep it.
void LiveStation::hear(bool audible) {
    if (!audible) {
        stream_.stop();
        (void)plugin_.sfu_read_pcm(PcmStream::most_frames);
        return;
    }
    if (!stream_.running()) stream_.start();
    stream_.push_samples(plugin_.sfu_read_pcm(stream_.room()));
}

engine::Task<> LiveStation::ask(std::string epoch) {
    const int revision = ++revision_;
    engine::Json request = {{"action", "listen"}};
    const ApiResult grant = co_await connection_.api("/api/dj/sfu", std::move(request));
    if (!grant || !engine::bool_or(grant.data, "active", false))
        co_return postpone(grant ? "Live station unavailable" : grant.error);
    if (engine::text_or(grant.data, "epoch") != epoch) co_return postpone({});
    const std::string url = engine::text_or(grant.data, "url"), token = engine::text_or(grant.data, "token");
    if (!url.starts_with("wss://") || token.empty()) co_return postpone("Invalid secure station listener grant");
    epoch_ = std::move(epoch);
    token_expires_ = expiry_of(token);
    plugin_.sfu_connect(url, token, epoch_, revision);
    state_.reset();
}

double LiveStation::expiry_of(std::string_view token) {
    const std::size_t first = token.find('.'), last = token.rfind('.');
    if (first == last || token.find('.', first + 1) != last) return 0;
    const auto claims = engine::parse_json(decode_base64url(token.substr(first + 1, last - first - 1)));
    return claims && claims->is_object() ? engine::number_or(*claims, "exp", 0) * 1000 : 0;
}

}  // namespace game
