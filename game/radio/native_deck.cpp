#include "game/radio/native_deck.h"

#include <cstring>

#include "engine/base/json.h"

namespace game {
namespace {

constexpr std::pair<const char*, std::string_view> formats[] = {
    {"opus", "audio/opus"}, {"aac", "audio/mp4a-latm"}, {"mp3", "audio/mpeg"}, {"vorbis", "audio/vorbis"}};

}  // namespace

std::set<std::string> formats_of(engine::AudioPlugin& plugin) {
    std::set<std::string> decoded;
    const auto told = engine::parse_json(plugin.capabilities());
    for (const engine::Json& decoder : told ? member(*told, "decoders") : engine::Json())
        for (const auto& [name, type] : formats)
            if (engine::text_or(decoder, "mime") == type) decoded.insert(name);
    return decoded;
}

std::vector<std::string> codec_order(const WorldSongs::Sources& sources, const std::set<std::string>& decoded) {
    std::vector<std::string> order;
    for (const auto& [name, type] : formats) {
        const bool ours = name == std::string_view("mp3") || name == std::string_view("vorbis");
        if (sources.contains(name) && (ours || decoded.contains(name))) order.emplace_back(name);
    }
    return order;
}

NativeDeck::NativeDeck(engine::AudioPlugin& plugin, int deck, engine::Sound& sound, const std::string& bus)
    : plugin_(plugin), deck_(deck), output_(sound, bus), worked_(output_) {
    nowhere_.record_into(&frames_);
}

void NativeDeck::start(engine::Voice& player, std::string file, double seconds) {
    stop();
    file_ = std::move(file);
    decoded_.emplace(player);
    seek(seconds);
}

void NativeDeck::seek(double seconds) {
    origin_ = seconds;
    decoded_->start();
    decoded_->set_paused(true);
    plugin_.decoder_start(deck_, file_, seconds, ++revision_);
}

void NativeDeck::stop() {
    plugin_.decoder_stop(deck_);
    if (decoded_) decoded_->stop();
    decoded_.reset();
}

std::optional<std::string> NativeDeck::decode(bool playing) {
    const auto state = engine::parse_json(plugin_.decoder_state(deck_));
    if (!state || engine::integer_or(*state, "generation", -1) != revision_) return {};  // of an earlier start
    if (std::string error = engine::text_or(*state, "error"); !error.empty()) return error;
    decoded_->set_paused(!playing);
    plugin_.decoder_pause(deck_, !playing);
    if (playing) decoded_->push_samples(plugin_.decoder_read_pcm(deck_, decoded_->room()));
    return {};
}

// The deck goes on by as much as the player hears of it.
void NativeDeck::work(const Controls& controls, double volume_db) {
    if (!worked_.running()) worked_.start();
    output_.set_volume(volume_db);
    frames_.clear();
    unheard_.update(static_cast<double>(worked_.room()) / engine::sound_rate);
    if (frames_.empty()) return;
    plugin_.deck_set_controls(deck_, engine::write_json({{"low", controls.low},
                                                         {"mid", controls.mid},
                                                         {"high", controls.high},
                                                         {"trim", controls.trim},
                                                         {"filter", controls.filter},
                                                         {"echo", controls.echo},
                                                         {"delay", controls.delay}}));
    const engine::Bytes done = plugin_.deck_process_pcm(
        deck_, {reinterpret_cast<const std::uint8_t*>(frames_.data()), frames_.size() * sizeof(float)});
    frames_.resize(done.size() / (2 * sizeof(float)) * 2);
    std::memcpy(frames_.data(), done.data(), frames_.size() * sizeof(float));
    worked_.push(frames_);
}

}  // namespace game
