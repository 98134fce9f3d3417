#include "game/radio/radio_meter.h"

namespace game {

engine::Result<RadioMeter::Tuning> RadioMeter::Tuning::load(const engine::Package& package) {
    return engine::read_document(package, "ui-world-dor119.json", [](const engine::JsonReader& json) {
        const engine::JsonReader audio = json["reactive"]["audio"], bands = audio["bandsHz"];
        const auto band = [&bands](const char* name) {
            const std::vector<double> ends = bands[name].numbers(2);
            return Band{ends[0], ends[1]};
        };
        const std::vector<double> weights = audio["energyWeights"].numbers(3);
        return Tuning{.rate = audio["sampleHz"].number(),
                      .size = static_cast<int>(audio["fftSize"].integer()),
                      .bands = {band("bass"), band("mid"), band("air")},
                      .smoothing = audio["fftSmoothing"].number(),
                      .quiet_db = audio["minDecibels"].number(),
                      .loud_db = audio["maxDecibels"].number(),
                      .gamma = audio["gamma"].number(),
                      .attack = audio["attackSeconds"].number(),
                      .release = audio["releaseSeconds"].number(),
                      .pulse_decay = audio["pulseDecaySeconds"].number(),
                      .least = audio["deadBand"].number(),
                      .weights = {weights[0], weights[1], weights[2]},
                      .pulse_gain = audio["pulseGain"].number()};
    });
}

RadioMeter::RadioMeter(engine::Bus& bus, const Tuning& tuning)
    : bus_(bus), tuning_(tuning), analyser_(bus.add(engine::Analyser{.size = tuning.size})) {}

void RadioMeter::update(double dt, bool playing) {
    since_ += dt;
    if (since_ * tuning_.rate < 1) return;
    const double step = std::clamp(std::exchange(since_, 0), 1 / tuning_.rate, 0.1);
    const auto rested = [this](double level) { return level < tuning_.least ? 0 : level; };

    const engine::Spectrum spectrum = playing ? bus_.spectrum(analyser_) : engine::Spectrum();
    bins_.resize(playing ? static_cast<std::size_t>(tuning_.size) / 2 : 0);
    double energy = 0;
    for (std::size_t i = 0; i < levels_.size(); ++i) {
        const double wanted = playing ? level(spectrum, tuning_.bands[i]) : 0;
        const double time = wanted > levels_[i] ? tuning_.attack : tuning_.release;
        levels_[i] = rested(levels_[i] + (wanted - levels_[i]) * (1 - std::exp(-step / time)));
        energy += levels_[i] * tuning_.weights[i];
    }
    const double rise = std::clamp((levels_[0] - envelope_.bass) * tuning_.pulse_gain, 0.0, 1.0);
    envelope_ = {.energy = std::clamp(energy, 0.0, 1.0),
                 .bass = levels_[0],
                 .pulse = rested(std::max(envelope_.pulse * std::exp(-step / tuning_.pulse_decay), rise)),
                 .playing = playing,
                 .samples = envelope_.samples + 1};
}

double RadioMeter::level(const engine::Spectrum& spectrum, const Tuning::Band& band) {
    const double width = engine::sound_rate / double(tuning_.size);
    const auto first = static_cast<std::size_t>(std::max(1.0, std::ceil(band.low / width)));
    const std::size_t end = std::min(bins_.size(), static_cast<std::size_t>(band.high / width) + 1);
    double sum = 0;
    for (std::size_t bin = first; bin < end; ++bin) {
        const double hertz = double(bin) * width;
        const auto [left, right] = spectrum.loudest(hertz - width / 2, hertz + width / 2);
        bins_[bin] = engine::lerp((left + right) / 2, bins_[bin], tuning_.smoothing);
        const double db = 20 * std::log10(std::max(bins_[bin], 1e-6));
        const double share = std::clamp((db - tuning_.quiet_db) / (tuning_.loud_db - tuning_.quiet_db), 0.0, 1.0);
        const double quantised = std::floor(share * 255) / 255;
        sum += quantised * quantised;
    }
    return std::pow(std::sqrt(sum / static_cast<double>(std::max<std::size_t>(1, end - std::min(first, end)))),
                    tuning_.gamma);
}

}  // namespace game
