#include "game/radio/radio.h"

#include <fmt/format.h>

#include <limits>

#include "engine/base/output.h"
#include "game/sound/music_player.h"

namespace game {
namespace {

constexpr std::int64_t poll_msec = 2000, stale_msec = 30'000;
constexpr std::int64_t seek_msec = 180;                              // between two leaps of a deck
constexpr double next_try = 10;                                      // seconds, after a song couldn't be had
constexpr double leap = 0.3, near = 0.04;                            // seconds beside its place
constexpr double nudge = 0.05, most_nudge = 0.025;                   // of the speed
constexpr double endless = std::numeric_limits<double>::infinity();  // seconds
constexpr double usual_delay = 0.35, longest_delay = 2;              // seconds
constexpr double faintest = 0.0001;                                  // gain
constexpr engine::Compressor limiter{.threshold_db = -3, .ratio = 20, .attack = 0.003, .release = 0.15};

double db(double gain) { return engine::to_db(std::max(faintest, gain)); }

}  // namespace

// ---------------------------------------------------------------- a deck

Radio::Deck::Deck(engine::Sound& sound, engine::Bus& out, int side, engine::AudioPlugin* plugin)
    : native(plugin ? std::make_unique<NativeDeck>(*plugin, side, sound, out.name()) : nullptr),
      bus((native ? native->unheard() : sound).bus(fmt::format("Dor119Deck{}", side))),
      equalizer(bus.add(engine::Equalizer())),
      pitch(bus.add(engine::PitchShift())),
      low_pass(bus.add(engine::LowPass())),
      high_pass(bus.add(engine::HighPass())),
      echo(bus.add(engine::Echo())),
      voice(native ? native->unheard() : sound, bus.name()) {
    if (!native) bus.send_to(out);
}

Radio::Deck::~Deck() {
    rest();
    for (const int effect : {equalizer, pitch, low_pass, high_pass, echo}) bus.remove(effect);
}

void Radio::Deck::set(const Tone& wanted) {
    if (tone == wanted) return;
    tone = wanted;
    const auto [low, mid, high, filter, echoes, delay, shift] = wanted;
    bus.change(equalizer, engine::Equalizer{{low, low, low, mid, mid, mid, mid, high, high, high}});
    bus.change(pitch, engine::PitchShift{shift});
    bus.change(low_pass, engine::LowPass{22000 * std::pow(0.002, -std::min(filter, 0.0))});
    bus.change(high_pass, engine::HighPass{20 * std::pow(1000, std::max(filter, 0.0))});
    bus.change(echo, engine::Echo{.seconds = delay,
                                  .level_db = db(echoes),
                                  .feedback_db = echoes > 0 ? db(0.7 * echoes) : engine::silent_db});
}

void Radio::Deck::rest() {
    voice.stop();
    if (native) native->stop(), native->rest();
}

// ---------------------------------------------------------------- the radio

Radio::Radio(engine::Services& services, WorldConnection& connection, const Preferences& preferences,
             const RadioMeter::Tuning& tuning, engine::AudioPlugin* plugin)
    : services_(services),
      connection_(connection),
      preferences_(preferences),
      songs_(services, connection),
      music_(services.sound.bus(MusicPlayer::bus)),
      bus_(services.sound.bus("Dor119RadioMaster")),
      limiter_(bus_.add(limiter)),
      meter_(music_, tuning),
      decks_{Deck(services.sound, bus_, 0, plugin), Deck(services.sound, bus_, 1, plugin)} {
    bus_.send_to(music_);
    if (!plugin) return;
    formats_ = formats_of(*plugin);
    station_.emplace(services, connection, *plugin);
}

Radio::~Radio() { bus_.remove(limiter_); }

void Radio::update(double dt, double gain) {
    const std::int64_t ticks = services_.clock.ticks_msec();
    if (ticks >= next_poll_ && polls_.empty()) {
        next_poll_ = ticks + poll_msec;
        polls_.start(poll());
    }
    if (program_) {
        bus_.set_volume(db(program_->master) + db(gain));
        const double now = static_cast<double>(services_.clock.unix_msec()) + server_offset_;
        if (station_) station_->update(fresh() ? &program_->station : nullptr, now, !preferences_.values().muted);
        for (std::size_t i = 0; i < program_->decks.size(); ++i) follow(i, now);
    }
    const bool playing = (station_ && station_->receiving()) ||
                         std::any_of(decks_.begin(), decks_.end(),
                                     [](const Deck& deck) { return deck.voice.playing() && !deck.voice.paused(); });
    meter_.update(dt, playing && !preferences_.values().muted);
}

engine::Task<> Radio::poll() {
    const auto before = static_cast<double>(services_.clock.unix_msec());
    const ApiResult reply = co_await connection_.api("/api/dj/state", {}, "GET");
    if (!reply) co_return;  // what is known holds for a while
    auto program = RadioProgram::read(reply.data);
    if (!program || (program_ && program->revision < program_->revision)) co_return;
    const auto after = static_cast<double>(services_.clock.unix_msec());
    server_offset_ = program->server_time.value_or(before) - (before + after) / 2;
    program_ = std::move(program);
    heard_at_ = services_.clock.ticks_msec();
}

bool Radio::fresh() const { return services_.clock.ticks_msec() - heard_at_ < stale_msec; }

bool Radio::plays(const RadioProgram::Deck& deck, double now) const {
    return deck.playing && program_->on_air && now >= deck.at.value_or(0) && fresh() && !preferences_.values().muted &&
           !(station_ && station_->receiving());
}

void Radio::follow(std::size_t index, double now) {
    const RadioProgram::Deck& wanted = program_->decks[index];
    Deck& deck = decks_[index];
    const RadioProgram::Track* track = program_->track(wanted.track);
    if (!track) return deck.rest();
    if (deck.track != track->id) {
        deck.rest();
        deck.clip = nullptr;
        deck.track = track->id;
        deck.loading.stop();
        deck.loading.start(prepare(deck, *track));
    }
    if (!deck.clip && !deck.decoded()) return;

    const bool plays = this->plays(wanted, now);
    if (const auto problem = deck.decoded() ? deck.native->decode(plays) : std::nullopt) {
        engine::print_line(fmt::format("The radio tries another source of \"{}\": {}", track->title, *problem));
        failed_.insert(deck.source);
        return deck.track.clear();  // it is prepared anew
    }
    const double length = track->seconds > 0 ? track->seconds : deck.clip ? deck.clip->seconds() : endless;
    const double beside = keep_place(deck, wanted.position_at(now, length), plays);

    const double rate = std::clamp(wanted.rate, 0.5, 1.5);
    const bool drifts = plays && std::abs(beside) > near && std::abs(beside) < leap;
    const double speed = rate + (drifts ? std::clamp(beside * nudge, -most_nudge, most_nudge) : 0);
    const double delay = track->bpm > 0 ? std::min(longest_delay, 60 / std::max(1.0, track->bpm) / rate) : usual_delay;
    const double pitch = wanted.key_lock ? 1 / speed : 1;
    const int side = static_cast<int>(index);
    const double volume = db(wanted.volume * program_->gain(side, now)), low = program_->low(side, now);
    deck.voice.set_speed(speed);
    if (!deck.native) {
        deck.voice.set_volume(volume + wanted.trim);
        return deck.set({low, wanted.mid, wanted.high, wanted.filter, wanted.echo, delay, pitch});
    }
    deck.voice.set_volume(0);
    deck.set({.pitch = pitch});  // the plugin does the rest
    if (plays)
        deck.native->work({low, wanted.mid, wanted.high, wanted.trim, wanted.filter, wanted.echo, delay}, volume);
    else
        deck.native->rest();
}

// Gives by how many seconds it was beside it.
double Radio::keep_place(Deck& deck, double place, bool plays) {
    const double beside = place - (deck.decoded() ? deck.native->position() : deck.voice.position());
    const std::int64_t ticks = services_.clock.ticks_msec();
    const bool leaps = plays && std::abs(beside) > leap && ticks - deck.sought_at > seek_msec;
    if (!deck.decoded()) {
        deck.voice.set_paused(!plays);
        if (plays && !deck.voice.playing()) {
            if (place < deck.clip->seconds()) deck.voice.play(deck.clip, {.from = place});
            return 0;
        }
        if (leaps) deck.voice.seek(place);
    } else if (leaps) {
        deck.native->seek(place);
    }
    if (leaps) deck.sought_at = ticks;
    return beside;
}

engine::Task<> Radio::prepare(Deck& deck, RadioProgram::Track track) {
    if (deck.native && !track.sources.contains("mp3") && !track.sources.contains("vorbis"))
        co_return co_await prepare_native(deck, std::move(track));
    auto clip = co_await songs_.fetch(track.sources);
    if (clip) {
        deck.clip = *std::move(clip);
        co_return;
    }
    engine::print_line(fmt::format("The radio goes on without \"{}\": {}", track.title, clip.error()));
    co_await services_.scheduler.seconds(next_try);
    deck.track.clear();  // it is prepared anew
}

engine::Task<> Radio::prepare_native(Deck& deck, RadioProgram::Track track) {
    deck.native->prepare();
    for (const std::string& format : codec_order(track.sources, formats_)) {
        const MusicTrack& source = track.sources.at(format);
        if (failed_.contains(source.url)) continue;
        const auto path = co_await songs_.fetch_file(source);
        if (!path) continue;
        deck.source = source.url;
        co_return deck.native->start(deck.voice, *path);
    }
    engine::print_line(fmt::format("The radio goes on without \"{}\": nothing here plays it", track.title));
}

}  // namespace game
