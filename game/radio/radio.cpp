#include "game/radio/radio.h"

#include <fmt/format.h>

#include "engine/base/output.h"
#include "game/sound/music_player.h"

namespace game {
namespace {

constexpr std::int64_t poll_msec = 2000, stale_msec = 30'000;
constexpr std::int64_t seek_msec = 180;                  // between two leaps of a deck
constexpr double leap = 0.3, near = 0.04;                // seconds beside its place
constexpr double nudge = 0.05, most_nudge = 0.025;       // of the speed
constexpr double usual_delay = 0.35, longest_delay = 2;  // seconds
constexpr double faintest = 0.0001;                      // gain
constexpr engine::Compressor limiter{.threshold_db = -3, .ratio = 20, .attack = 0.003, .release = 0.15};

double db(double gain) { return engine::to_db(std::max(faintest, gain)); }

}  // namespace

// ---------------------------------------------------------------- a deck

Radio::Deck::Deck(engine::Sound& sound, const std::string& name)
    : bus(sound.bus(name)),
      equalizer(bus.add(engine::Equalizer())),
      pitch(bus.add(engine::PitchShift())),
      low_pass(bus.add(engine::LowPass())),
      high_pass(bus.add(engine::HighPass())),
      echo(bus.add(engine::Echo())),
      voice(sound, name) {}

Radio::Deck::~Deck() {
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

// ---------------------------------------------------------------- the radio

Radio::Radio(engine::Services& services, WorldConnection& connection, const Preferences& preferences,
             const RadioMeter::Tuning& tuning)
    : services_(services),
      connection_(connection),
      preferences_(preferences),
      songs_(services, connection),
      music_(services.sound.bus(MusicPlayer::bus)),
      bus_(services.sound.bus("Dor119RadioMaster")),
      limiter_(bus_.add(limiter)),
      meter_(music_, tuning),
      decks_{Deck(services.sound, "Dor119Deck0"), Deck(services.sound, "Dor119Deck1")} {
    bus_.send_to(music_);
    for (Deck& deck : decks_) deck.bus.send_to(bus_);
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
        for (std::size_t i = 0; i < program_->decks.size(); ++i) follow(i, now);
    }
    const bool playing = std::any_of(decks_.begin(), decks_.end(),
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

bool Radio::plays(const RadioProgram::Deck& deck, double now) const {
    return deck.playing && program_->on_air && now >= deck.at.value_or(0) &&
           services_.clock.ticks_msec() - heard_at_ < stale_msec && !preferences_.values().muted;
}

void Radio::follow(std::size_t index, double now) {
    const RadioProgram::Deck& wanted = program_->decks[index];
    Deck& deck = decks_[index];
    const RadioProgram::Track* track = program_->track(wanted.track);
    if (!track) return deck.voice.stop();
    if (deck.track != track->id) {
        deck.voice.stop();
        deck.clip = nullptr;
        deck.track = track->id;
        deck.loading.stop();
        deck.loading.start(prepare(deck, *track));
    }
    if (!deck.clip) return;

    const double length = track->seconds > 0 ? track->seconds : deck.clip->seconds();
    const double place = wanted.position_at(now, length), beside = place - deck.voice.position();
    const bool plays = this->plays(wanted, now);
    const std::int64_t ticks = services_.clock.ticks_msec();
    bool on_time = true;
    if (plays && !deck.voice.playing() && place < deck.clip->seconds()) {
        deck.voice.play(deck.clip, {.from = place});
    } else if (plays && std::abs(beside) > leap && ticks - deck.sought_at > seek_msec) {
        deck.voice.seek(place);
        deck.sought_at = ticks;
    } else {
        on_time = std::abs(beside) <= near || std::abs(beside) >= leap;
    }
    deck.voice.set_paused(!plays);

    const double rate = std::clamp(wanted.rate, 0.5, 1.5);
    const double speed = rate + (plays && !on_time ? std::clamp(beside * nudge, -most_nudge, most_nudge) : 0);
    const int side = static_cast<int>(index);
    deck.voice.set_speed(speed);
    deck.voice.set_volume(db(wanted.volume * program_->gain(side, now)) + wanted.trim);
    deck.set({.low = program_->low(side, now),
              .mid = wanted.mid,
              .high = wanted.high,
              .filter = wanted.filter,
              .echo = wanted.echo,
              .delay = track->bpm > 0 ? std::min(longest_delay, 60 / std::max(1.0, track->bpm) / rate) : usual_delay,
              .pitch = wanted.key_lock ? 1 / speed : 1});
}

engine::Task<> Radio::prepare(Deck& deck, RadioProgram::Track track) {
    auto clip = co_await songs_.fetch(track.sources);
    if (clip)
        deck.clip = *std::move(clip);
    else
        engine::print_line(fmt::format("The radio goes on without \"{}\": {}", track.title, clip.error()));
}

}  // namespace game
