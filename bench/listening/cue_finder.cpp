/*
 * Searches a recording for known sounds by normalised cross-correlation. Both channels are mixed
 * into one; then each variant of a wanted cue is rendered through the mixer, made into a Template
 * and slid along the recording by way of Fourier transforms. The Template keeps only the band with
 * most of the wave's power, so noise elsewhere doesn't count. Where the likeness peaks above
 * chance, a level in dB joins the cue's list, which its variants share.
 */
#include "bench/listening/cue_finder.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/sound/fourier.h"
#include "engine/sound/mixer.h"
#include "game/sound/cue_file.h"
#include "game/sound/soundscape.h"

namespace listening {
namespace {

using engine::Fourier;
using Wave = std::vector<float>;
using Tones = std::vector<Fourier::Complex>;

// As the mixer plays it: each variant of a cue always has the same speed.
Wave played(const engine::ClipRef& packed, std::size_t variant) {
    const engine::ClipRef clip = engine::unpack(packed);
    engine::Mixer mixer;
    mixer.take(engine::sound_command::Play{.voice = 0,
                                           .bus = 0,
                                           .serial = 1,
                                           .clip = clip.get(),
                                           .decoder = nullptr,
                                           .from = 0,
                                           .loop_from = engine::ClipReader::no_loop,
                                           .volume_db = -12,
                                           .speed = variant % 2 == 0 ? 0.985 : 1.015,
                                           .paused = false});
    // As long as the clip at normal speed: a slowed variant loses its last 1.5 percent or so, and
    // a quickened one ends in silence.
    Wave stereo(2 * static_cast<std::size_t>(clip->seconds() * engine::sound_rate));
    mixer.render(stereo.data(), static_cast<int>(stereo.size() / 2));
    Wave wave(stereo.size() / 2);
    for (std::size_t i = 0; i < wave.size(); ++i) wave[i] = stereo[2 * i];
    return wave;
}

class Template {
public:
    explicit Template(const Wave& wave)
        : length_(wave.size()), size_(std::bit_ceil(std::max<std::size_t>(4 * length_, 1 << 15))), fourier_(size_) {
        tones_ = transformed(wave, 0);
        // Needs the whole spectrum, so it comes before the tones outside the band are cleared.
        choose_band();
        for (std::size_t i = 0; i < size_; ++i) {
            if (!in_band(i)) tones_[i] = 0;
            power_ += std::norm(tones_[i]) / static_cast<double>(size_);
        }
    }

    // How much of each stretch of the recording is this very wave, −1 to 1, and where that is more than chance.
    void find(const Wave& recording, std::vector<double>& db) const {
        const double seconds = static_cast<double>(length_) / engine::sound_rate;
        const double bandwidth = static_cast<double>(to_ - from_) * hertz_each();
        // Noise correlates with a spread of about 1 / sqrt(2 * bandwidth * seconds), and six times
        // that is asked for. 100 Hz over 0.5 s gives 6 / 10 = 0.6; 2000 Hz would give 0.13 and is
        // raised to 0.3.
        const double chance = std::clamp(6 / std::sqrt(2 * bandwidth * seconds), 0.3, 0.7);
        // The transform wraps round, so only the first size_ - length_ offsets of a block compare
        // the full wave with unwrapped samples. The blocks overlap by length_ to cover the rest.
        const std::size_t step = size_ - length_;
        double best = 0;
        std::size_t best_at = 0;
        const auto take = [&] {
            // The square of the likeness is the wave's part of the power, and the remainder is
            // everything else: 0.5 gives 0.25 / 0.75, or -4.8 dB.
            if (best > 0) db.push_back(10 * std::log10(best * best / (1 - best * best)));
            best = 0;
        };
        for (std::size_t start = 0; start < recording.size(); start += step) {
            Tones heard = transformed(recording, start);
            for (std::size_t i = 0; i < size_; ++i) {  // both are real: the second takes the imaginary half
                const Fourier::Complex here = in_band(i) ? heard[i] : 0, like = here * std::conj(tones_[i]);
                // Conjugating before a forward transform gives the inverse one, conjugated and
                // size_ times too large. The real half is then the correlation and the imaginary
                // half the recording within the band, with its sign turned, which squaring hides.
                heard[i] = std::conj(like + Fourier::Complex(0, 1) * here);
            }
            fourier_.transform(heard);
            const auto scale = static_cast<double>(size_);
            double around = 0;
            for (std::size_t i = 0; i < length_; ++i) around += std::pow(heard[i].imag() / scale, 2);
            for (std::size_t i = 0; i < step && start + i < recording.size(); ++i) {
                const double share = heard[i].real() / scale / std::sqrt(around * power_ + 1e-12);
                // A peak is final once half a wave's length has passed without a better one; until
                // then a stronger match replaces it. So one sound isn't counted at each offset
                // near it.
                if (best > 0 && start + i > best_at + length_ / 2) take();
                // The cap keeps 1 - best * best above zero; a perfect match comes out at about 37
                // dB.
                if (share > std::max(chance, best)) best = std::min(share, 0.9999), best_at = start + i;
                // Slides the window by one sample, adding the one that enters and taking off the
                // one that leaves. Rounding could push the sum below zero, and the root above
                // would fail.
                around += std::pow(heard[i + length_].imag() / scale, 2) - std::pow(heard[i].imag() / scale, 2);
                around = std::max(around, 0.0);
            }
        }
        take();
    }

private:
    double hertz_each() const { return static_cast<double>(engine::sound_rate) / static_cast<double>(size_); }
    bool in_band(std::size_t i) const {
        // The upper half of the spectrum mirrors the lower, so both are kept alike and the
        // filtered wave stays real. With a size of 8, index 6 is tone 2.
        const std::size_t tone = std::min(i, size_ - i);
        return tone >= from_ && tone < to_;
    }
    Tones transformed(const Wave& wave, std::size_t from) const {
        Tones tones(size_);
        for (std::size_t i = 0; i < size_ && from + i < wave.size(); ++i) tones[i] = wave[from + i];
        fourier_.transform(tones);
        return tones;
    }
    // Nine tenths of its power lie there.
    void choose_band() {
        double all = 0, below = 0;
        for (std::size_t i = 0; i < size_ / 2; ++i) all += std::norm(tones_[i]);
        // Cuts about 5 percent of the power at either end. Powers of 1, 3, 90 and 6 give from_ = 1
        // and to_ = 4, where to_ itself is outside.
        for (to_ = 0; to_ < size_ / 2 && below < 0.95 * all; ++to_) {
            below += std::norm(tones_[to_]);
            if (below < 0.05 * all) from_ = to_;
        }
    }

    const std::size_t length_, size_;
    const Fourier fourier_;
    Tones tones_;
    std::size_t from_ = 0, to_ = 0;
    double power_ = 0;
};

}  // namespace

std::vector<Found> find_cues(std::span<const float> stereo, const engine::Package& package,
                             std::span<const std::string_view> cues) {
    Wave recording(stereo.size() / 2);
    for (std::size_t i = 0; i < recording.size(); ++i) recording[i] = (stereo[2 * i] + stereo[2 * i + 1]) / 2;
    std::vector<Found> all;
    const auto scape = game::Soundscape::load(package);
    // Without the catalog the result is empty, just as when nothing was found.
    if (!scape) return all;
    for (const std::string_view name : cues) {
        const auto cue = scape->cues.find(name);
        if (cue == scape->cues.end()) continue;
        Found found{std::string(name), {}};
        for (std::size_t variant = 0; variant < cue->second.variants.size(); ++variant) {
            const auto& [path, sha256] = cue->second.variants[variant];
            if (const auto clip = game::load_cue_file(package, path, sha256))
                Template(played(*clip, variant)).find(recording, found.db);
        }
        std::ranges::sort(found.db);
        // Whoever gets the list may therefore read the first and the middle value without
        // checking.
        if (!found.db.empty()) all.push_back(std::move(found));
    }
    return all;
}

}  // namespace listening
