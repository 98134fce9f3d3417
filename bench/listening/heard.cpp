// heard FILE…: how recordings would strike a listener, told in numbers.
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <span>
#include <vector>

#include "engine/sound/clip_reader.h"

namespace {

struct Heard {
    explicit Heard(std::span<const float> stereo);  // at 48 kHz
    std::string text() const;

    // Loudness as broadcasters measure it, in LUFS: of all that isn't silence, and of the loudest three seconds.
    double loudness = -70, loudest = -70;
    double peak_db = -100;
    double clipped = 0;  // seconds at full scale
    double silent = 0;   // seconds below -60 dB
    int clicks = 0;      // jumps of the wave that nothing around them explains
};

constexpr int rate = 48000, step = rate / 10;  // frames: a tenth of a second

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
std::vector<double> power_of(std::span<const float> stereo) {
    std::vector<double> power(stereo.size() / 2 / step);
    for (std::size_t side = 0; side < 2; ++side) {
        Filter head{1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585};
        Filter low_cut{1, -2, 1, -1.99004745483398, 0.99007225036621};
        for (std::size_t frame = 0; frame < power.size() * step; ++frame) {
            const double weighed = low_cut(head(stereo[2 * frame + side]));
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

Heard::Heard(std::span<const float> stereo) {
    const std::vector<double> power = power_of(stereo);
    std::vector<double> blocks;
    for (std::size_t i = 0; i + 4 <= power.size(); ++i) {
        const double block = mean(std::span(power).subspan(i, 4));
        if (lufs(block) > -70) blocks.push_back(block);
    }
    const double gate = lufs(mean(blocks)) - 10;
    std::erase_if(blocks, [gate](double block) { return lufs(block) < gate; });
    if (!blocks.empty()) loudness = lufs(mean(blocks));
    for (std::size_t i = 0; i + 30 <= power.size(); ++i)
        loudest = std::max(loudest, lufs(mean(std::span(power).subspan(i, 30))));

    double peak = 1e-5;
    for (std::size_t from = 0; from + 2 * step <= stereo.size(); from += 2 * step) {
        double here = 0;
        for (const float sample : stereo.subspan(from, 2 * step)) {
            here = std::max<double>(here, std::abs(sample));
            clipped += std::abs(sample) >= 0.999 ? 0.5 / rate : 0;
        }
        peak = std::max(peak, here);
        silent += here < 0.001 ? 0.1 : 0;
    }
    peak_db = 20 * std::log10(peak);
    clicks = clicks_of(stereo, 0) + clicks_of(stereo, 1);
}

std::string Heard::text() const {
    return fmt::format("{:6.1f} LUFS, loudest {:6.1f}, peak {:5.1f} dB, {:.3f} s clipped, {:5.1f} s silent, {} clicks",
                       loudness, loudest, peak_db, clipped, silent, clicks);
}

}  // namespace

int main(int count, char** files) {
    for (int i = 1; i < count; ++i) {
        std::ifstream in(files[i], std::ios::binary);
        const auto clip = engine::Clip::decode(engine::Bytes(std::istreambuf_iterator<char>(in), {}));
        if (!clip) {
            fmt::print("{}: {}\n", files[i], clip.error());
            continue;
        }
        std::vector<float> stereo(2 * static_cast<std::size_t>((*clip)->frames));
        engine::ClipReader reader;
        const engine::DecoderRef decoder = engine::open_decoder(**clip);
        reader.start(**clip, decoder.get(), 0, engine::ClipReader::no_loop);
        reader.read(stereo.data(), static_cast<int>((*clip)->frames));
        fmt::print("{:<40} {:6.1f} s {}\n", std::filesystem::path(files[i]).stem().string(), (*clip)->seconds(),
                   Heard(stereo).text());
    }
}
