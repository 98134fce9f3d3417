#include "art/synth/room.h"

#include <algorithm>
#include <array>
#include <deque>

namespace sound {
namespace {

struct Delay {
    explicit Delay(int length) : row(length) {}
    float& now() { return row[place]; }
    void step() { place = place + 1 == static_cast<int>(row.size()) ? 0 : place + 1; }
    Mono row;
    int place = 0;
};

// Runs an effect over the ring's last seconds first, so that it is in the middle of them when the ring starts.
template <class Effect>
Stereo around(const Stereo& in, double warm_seconds, Effect effect) {
    const std::size_t size = in.size();
    Stereo out(size);
    float left, right;
    const std::size_t warm = std::min<std::size_t>(size, samples(warm_seconds));
    for (std::size_t i = size - warm; i < size; ++i) effect(in.left[i], in.right[i], left, right);
    for (std::size_t i = 0; i < size; ++i) effect(in.left[i], in.right[i], out.left[i], out.right[i]);
    return out;
}

}  // namespace

Stereo room(const Stereo& dry, double seconds, double dark_hertz) {
    constexpr int lines = 8;
    constexpr std::array<int, lines> lengths{1433, 1601, 1867, 2053, 2251, 2399, 2617, 2797};
    std::vector<Delay> delays, smear;
    std::array<double, lines> keep;
    std::vector<Filter> dark(lines, Filter(Filter::low, dark_hertz, 0.5));
    for (int i = 0; i < lines; ++i) {
        delays.emplace_back(lengths[i]);
        keep[i] = power2(-9.965784284662087 * lengths[i] / (seconds * rate));
    }
    for (int length : {241, 389, 557, 263, 421, 523}) smear.emplace_back(length);
    Delay before_left(samples(0.014)), before_right(samples(0.017));
    return around(dry, seconds * 2 + 0.5, [&](float l, float r, float& left, float& right) {
        std::array<float, 2> in{before_left.now(), before_right.now()};
        before_left.now() = l, before_right.now() = r;
        before_left.step(), before_right.step();
        for (int side = 0; side < 2; ++side)
            for (int k = 0; k < 3; ++k) {
                Delay& d = smear[side * 3 + k];
                const float old = d.now(), fresh = in[side] + 0.6f * old;
                d.now() = fresh;
                in[side] = old - 0.6f * fresh;
                d.step();
            }
        std::array<float, lines> v;
        float sum = 0;
        for (int i = 0; i < lines; ++i) v[i] = dark[i](delays[i].now() * keep[i]), sum += v[i];
        left = right = 0;
        for (int i = 0; i < lines; ++i) {
            (i % 2 ? right : left) += (i % 4 < 2 ? 0.5f : -0.5f) * v[i];
            delays[i].now() = in[i % 2] + v[i] - sum * 0.25f;  // each line hears all others
            delays[i].step();
        }
    });
}

Stereo echo(const Stereo& dry, double delay_seconds, double keep) {
    Delay one(samples(delay_seconds)), two(samples(delay_seconds));
    Filter dark_one(Filter::low, 2800, 0.6), dark_two(Filter::low, 2800, 0.6), thin(Filter::high, 220, 0.6);
    return around(dry, delay_seconds * 12, [&](float l, float r, float& left, float& right) {
        left = one.now(), right = two.now();
        one.now() = thin((l + r) * 0.5f) + dark_one(right * keep);
        two.now() = dark_two(left);
        one.step(), two.step();
    });
}

void cut_rumble(Stereo& s, double hertz) {
    Filter l(Filter::high, hertz), r(Filter::high, hertz);
    s = around(s, 2, [&](float a, float b, float& left, float& right) { left = l(a), right = r(b); });
}

void brighten(Stereo& s, double hertz, double part) {
    Filter l(Filter::high, hertz, 0.5), r(Filter::high, hertz, 0.5);
    const Stereo high = around(s, 0.5, [&](float a, float b, float& left, float& right) { left = l(a), right = r(b); });
    double all = 1e-12, above = 1e-12;
    for (std::size_t i = 0; i < s.size(); ++i) {
        all += s.left[i] * s.left[i] + s.right[i] * s.right[i];
        above += high.left[i] * high.left[i] + high.right[i] * high.right[i];
    }
    const double wish = std::sqrt(power2(part * 0.33219280948873626) * all / above);
    const float more = static_cast<float>(std::clamp(wish - 1, 0.0, 1.8));
    for (std::size_t i = 0; i < s.size(); ++i) s.left[i] += more * high.left[i], s.right[i] += more * high.right[i];
}

void limit(Stereo& s, double ceiling) {
    const int size = static_cast<int>(s.size()), half = std::min(240, size / 4);
    auto wrap = [&](int i) { return i < 0 ? i + size : i >= size ? i - size : i; };
    Mono wish(size), lowest(size);
    for (int i = 0; i < size; ++i) {
        const float loud = std::max(std::abs(s.left[i]), std::abs(s.right[i]));
        wish[i] = loud > ceiling ? static_cast<float>(ceiling / loud) : 1;
    }
    std::deque<int> near;  // places whose wish is the lowest of those that follow
    for (int i = -half; i < size + half; ++i) {
        while (!near.empty() && wish[wrap(near.back())] >= wish[wrap(i)]) near.pop_back();
        near.push_back(i);
        while (near.front() < i - 2 * half) near.pop_front();
        if (i >= half) lowest[i - half] = wish[wrap(near.front())];
    }
    double sum = 0;
    for (int i = -half; i <= half; ++i) sum += lowest[wrap(i)];
    for (int i = 0; i < size; ++i) {
        const float gain = static_cast<float>(std::min(1.0, sum / (2 * half + 1)));
        s.left[i] *= gain, s.right[i] *= gain;
        sum += lowest[wrap(i + half + 1)] - lowest[wrap(i - half)];
    }
}

Loudness loudness(const Stereo& s) {
    // The two filters of the standard, for 48 kHz.
    struct Step {
        double b0, b1, b2, a1, a2, x1 = 0, x2 = 0, y1 = 0, y2 = 0;
        double operator()(double x) {
            const double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
            x2 = x1, x1 = x, y2 = y1, y1 = y;
            return y;
        }
    };
    const std::size_t hop = rate / 10, hops = std::max<std::size_t>(4, (s.size() + hop - 1) / hop);
    std::vector<double> energy(hops);
    for (const Mono* side : {&s.left, &s.right}) {
        Step head{1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585};
        Step body{1, -2, 1, -1.99004745483398, 0.99007225036621};
        for (std::size_t i = 0; i < side->size(); ++i) {
            const double v = body(head((*side)[i]));
            energy[i / hop] += v * v / hop;
        }
    }
    auto level = [](double e) { return -0.691 + 3.010299956639812 * log2_of(std::max(e, 1e-12)); };
    std::vector<double> blocks;
    for (std::size_t i = 0; i + 4 <= hops; ++i)
        blocks.push_back((energy[i] + energy[i + 1] + energy[i + 2] + energy[i + 3]) / 4);
    auto mean_above = [&](double gate) {
        double sum = 0;
        int count = 0;
        for (double b : blocks)
            if (level(b) > gate) sum += b, ++count;
        return count ? sum / count : 1e-12;
    };
    const auto top = std::max_element(blocks.begin(), blocks.end());
    return {level(mean_above(level(mean_above(-70)) - 10)), level(*top),
            static_cast<double>(top - blocks.begin()) / 10};
}

Loudness loudness(const Mono& m) {  // heard from both sides, as the mixer plays it
    Stereo s;
    s.left = s.right = m;
    return loudness(s);
}

double peak(const Mono& m) {
    float top = 0;
    for (float v : m) top = std::max(top, std::abs(v));
    return top;
}
double peak(const Stereo& s) { return std::max(peak(s.left), peak(s.right)); }

}  // namespace sound
