// heard FILE…: how recordings would strike a listener, told in numbers: how loud they are, also on a phone, what is
// wrong with them, and how far warnings stand out from all else in their band, usually and at the worst. It also takes
// single sounds. From the folder that holds data/.
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <span>
#include <vector>

#include "bench/data.h"
#include "bench/listening/cue_finder.h"
#include "engine/sound/clip_reader.h"

namespace {

struct Heard {
    explicit Heard(std::span<const float> stereo);  // at 48 kHz
    std::string text() const;

    // Loudness as broadcasters measure it, in LUFS: of all that isn't silence, and of the loudest 0.4 s.
    struct Loudness {
        double whole = -70, loudest = -70;
    };
    Loudness loudness, phone;  // the latter through a speaker that has nothing below 300 Hz
    double peak_db = -100;
    double bent = 0;    // percent of the samples that were too loud for the mixer
    double silent = 0;  // seconds below -60 dB
    int clicks = 0;     // jumps of the wave that nothing around them explains
};

constexpr int rate = 48000, step = rate / 10;  // frames: a tenth of a second
constexpr double bends_from = 0.9;             // as the mixer has it
constexpr double longest_cue = 6;              // seconds: what is longer is a scene

// What has to be heard through everything.
constexpr std::string_view warnings[] = {"green-warn",    "blossom-warn",     "horn-warn",     "ember-warn",
                                         "king-gel-spit", "king-crown-crush", "foreman-press", "foreman-shockwave"};

struct Filter {
    double b0, b1, b2, a1, a2;
    double z1 = 0, z2 = 0;
    double operator()(double in) {
        const double out = b0 * in + z1;
        z1 = b1 * in - a1 * out + z2;
        z2 = b2 * in - a2 * out;
        return out;
    }
};

double lufs(double power) { return -0.691 + 10 * std::log10(std::max(power, 1e-12)); }

// As ears weigh it (ITU-R BS.1770), for each tenth of a second.
std::vector<double> power_of(std::span<const float> stereo, bool phone) {
    std::vector<double> power(stereo.size() / 2 / step);
    for (std::size_t side = 0; side < 2; ++side) {
        Filter speaker{0.972613969312, -1.945227938625, 0.972613969312, -1.944477657767, 0.945978219483};
        Filter head{1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585};
        Filter low_cut{1, -2, 1, -1.99004745483398, 0.99007225036621};
        for (std::size_t frame = 0; frame < power.size() * step; ++frame) {
            const double sample = stereo[2 * frame + side], weighed = low_cut(head(phone ? speaker(sample) : sample));
            power[frame / step] += weighed * weighed / step;
        }
    }
    return power;
}

double mean(std::span<const double> values) {
    double sum = 0;
    for (const double value : values) sum += value;
    return values.empty() ? 0 : sum / static_cast<double>(values.size());
}

int clicks_of(std::span<const float> stereo, std::size_t side) {
    constexpr std::size_t around = 240;
    constexpr double faintest = 0.03, sharpest = 14;  // times what the waves around it do
    std::vector<double> bend(stereo.size() / 2);
    for (std::size_t i = 2; i < bend.size(); ++i)
        bend[i] = stereo[2 * i + side] - 2 * stereo[2 * i - 2 + side] + stereo[2 * i - 4 + side];
    int clicks = 0;
    for (std::size_t i = around; i + around < bend.size(); ++i) {
        if (std::abs(bend[i]) < faintest) continue;
        double near = 0;
        for (std::size_t j = i - around; j < i + around; ++j)
            if (j + 3 < i || j > i + 3) near += bend[j] * bend[j];
        if (std::abs(bend[i]) < sharpest * std::sqrt(near / (2 * around))) continue;
        ++clicks;
        i += around;
    }
    return clicks;
}

Heard::Loudness loudness_of(const std::vector<double>& power) {
    Heard::Loudness heard;
    std::vector<double> blocks;
    for (std::size_t i = 0; i + 4 <= power.size(); ++i) {
        const double block = mean(std::span(power).subspan(i, 4));
        heard.loudest = std::max(heard.loudest, lufs(block));
        if (lufs(block) > -70) blocks.push_back(block);
    }
    const double gate = lufs(mean(blocks)) - 10;
    std::erase_if(blocks, [gate](double block) { return lufs(block) < gate; });
    if (!blocks.empty()) heard.whole = lufs(mean(blocks));
    return heard;
}

Heard::Heard(std::span<const float> stereo) {
    loudness = loudness_of(power_of(stereo, false));
    phone = loudness_of(power_of(stereo, true));
    double peak = 1e-5;
    for (std::size_t from = 0; from + 2 * step <= stereo.size(); from += 2 * step) {
        double here = 0;
        for (const float sample : stereo.subspan(from, 2 * step)) {
            here = std::max<double>(here, std::abs(sample));
            bent += std::abs(sample) > bends_from ? 100.0 / static_cast<double>(stereo.size()) : 0;
        }
        peak = std::max(peak, here);
        silent += here < 0.001 ? 0.1 : 0;
    }
    peak_db = 20 * std::log10(peak);
    clicks = clicks_of(stereo, 0) + clicks_of(stereo, 1);
}

std::string Heard::text() const {
    return fmt::format("{:6.1f} {:6.1f} {:7.1f} {:6.1f} {:6.1f} {:8.4f} {:6.1f} {:6}", loudness.whole, loudness.loudest,
                       phone.whole, phone.loudest, peak_db, bent, silent, clicks);
}

}  // namespace

int main(int count, char** files) {
    fmt::print("{:<28} {:>6} {:>6} {:>6} {:>7} {:>6} {:>6} {:>8} {:>6} {:>6}\n", "", "s", "LUFS", "0.4 s", "phone",
               "0.4 s", "peak", "% bent", "silent", "clicks");
    for (int i = 1; i < count; ++i) {
        std::ifstream in(files[i], std::ios::binary);
        const auto clip = engine::Clip::decode(engine::Bytes(std::istreambuf_iterator<char>(in), {}));
        if (!clip) {
            fmt::print("{}: {}\n", files[i], clip.error());
            continue;
        }
        const engine::ClipRef whole = engine::unpack(*clip);
        std::vector<float> stereo(2 * static_cast<std::size_t>(whole->frames));
        engine::ClipReader reader;
        reader.start(*whole, nullptr, 0, engine::ClipReader::no_loop);
        reader.read(stereo.data(), static_cast<int>(whole->frames));
        const bool scene = whole->seconds() > longest_cue;
        if (!scene) stereo.resize(stereo.size() + rate);  // silence follows
        fmt::print("{:<28} {:6.1f} {}\n", std::filesystem::path(files[i]).stem().string(), whole->seconds(),
                   Heard(stereo).text());
        if (!scene) continue;
        for (const listening::Found& found : listening::find_cues(stereo, bench::package(), warnings))
            fmt::print("    {:<24} {:3} times {:6.1f} dB, {:6.1f} at the worst\n", found.cue, found.db.size(),
                       found.db[found.db.size() / 2], found.db.front());
        std::fflush(stdout);
    }
}
