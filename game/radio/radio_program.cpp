#include "game/radio/radio_program.h"

#include <numbers>

namespace game {

using engine::Json;
using engine::number_or;
using engine::text_or;

namespace {

constexpr double transition_bass_db = -12;

std::optional<double> number(const Json& object, std::string_view key) {
    const Json* found = engine::find(object, key);
    return found && found->is_number() ? std::optional(found->get<double>()) : std::nullopt;
}

RadioProgram::Deck read_deck(const Json& row) {
    RadioProgram::Deck deck{.track = text_or(row, "trackId"),
                            .playing = engine::bool_or(row, "playing", false),
                            .position = number_or(row, "position", 0),
                            .at = number(row, "at"),
                            .rate = number_or(row, "rate", 1),
                            .key_lock = engine::bool_or(row, "keyLock", true),
                            .volume = number_or(row, "volume", 0.8),
                            .trim = number_or(row, "trim", 0),
                            .low = number_or(row, "low", 0),
                            .mid = number_or(row, "mid", 0),
                            .high = number_or(row, "high", 0),
                            .filter = number_or(row, "filter", 0),
                            .echo = number_or(row, "echo", 0)};
    const Json& loop = member(row, "loop");
    const RadioProgram::Loop read{number_or(loop, "start", 0), number_or(loop, "end", 0)};
    if (read.end > read.start) deck.loop = read;
    return deck;
}

}  // namespace

std::optional<RadioProgram> RadioProgram::read(const Json& reply) {
    const Json& state = member(reply, "state");
    if (!state.is_object()) return {};
    RadioProgram program{.revision = engine::integer_or(state, "revision", 0),
                         .server_time = number(reply, "serverTime"),
                         .on_air = engine::bool_or(state, "onAir", false),
                         .master = number_or(state, "master", 0.65),
                         .crossfader = number_or(state, "crossfader", 0),
                         .linear = text_or(state, "curve") == "linear"};
    if (const Json& row = member(state, "transition"); row.is_object())
        program.transition = Transition{.from = number_or(row, "from", 0),
                                        .to = number_or(row, "to", 0),
                                        .start = number_or(row, "start", 0),
                                        .end = number_or(row, "end", 0),
                                        .out = static_cast<int>(engine::integer_or(row, "out", 0))};
    for (const Json& row : member(state, "decks"))
        if (program.decks.size() < 2) program.decks.push_back(read_deck(row));
    for (const Json& row : member(reply, "tracks"))
        program.tracks.push_back({.id = text_or(row, "id"),
                                  .title = text_or(row, "title", "Server DJ"),
                                  .seconds = number_or(row, "duration", 0),
                                  .bpm = number_or(row, "bpm", 0),
                                  .sources = WorldSongs::read(member(row, "codecs"))});
    const Json& station = member(reply, "sfu");
    program.station = {.active = program.on_air && engine::bool_or(station, "active", false),
                       .epoch = text_or(station, "epoch"),
                       .expires_at = number_or(station, "expiresAt", 0)};
    return program;
}

const RadioProgram::Track* RadioProgram::track(std::string_view id) const {
    const auto found = std::find_if(tracks.begin(), tracks.end(), [id](const Track& each) { return each.id == id; });
    return found == tracks.end() ? nullptr : &*found;
}

double RadioProgram::Deck::position_at(double now, double length) const {
    double here = position;
    if (playing) here += std::max(0.0, now - at.value_or(now)) / 1000 * rate;
    if (loop && here >= loop->end) here = loop->start + std::fmod(here - loop->start, loop->end - loop->start);
    return std::clamp(here, 0.0, length);
}

double RadioProgram::Transition::share(double now) const {
    return std::clamp((now - start) / std::max(1.0, end - start), 0.0, 1.0);
}

double RadioProgram::gain(int deck, double now) const {
    const double fader =
        transition ? engine::lerp(transition->from, transition->to, transition->share(now)) : crossfader;
    if (linear) return deck == 1 ? fader : 1 - fader;
    const double angle = fader * std::numbers::pi / 2;
    return deck == 1 ? std::sin(angle) : std::cos(angle);
}

double RadioProgram::low(int deck, double now) const {
    const double own = decks[static_cast<std::size_t>(deck)].low;
    if (!transition) return own;
    const double share = transition->share(now);
    return own + transition_bass_db * (deck == transition->out ? share : 1 - share);
}

}  // namespace game
