// Effects that remember what was heard a while ago.
#include <algorithm>

#include "engine/sound/level.h"
#include "engine/sound/processors.h"

namespace engine {
namespace {

constexpr int crossing = 480;  // frames in which one place of the memory gives way to another

class Memory {
public:
    explicit Memory(std::size_t frames) : stereo_(2 * frames), mask_(frames - 1) {}  // a power of two
    void add(float left, float right) {
        float* frame = &stereo_[2 * (end_++ & mask_)];
        frame[0] = left, frame[1] = right;
    }
    const float* ago(std::size_t frames) const { return &stereo_[2 * ((end_ - frames) & mask_)]; }  // 1: the last one

private:
    std::vector<float> stereo_;
    const std::size_t mask_;
    std::size_t end_ = 0;
};

class EchoProcessor final : public Processor {
public:
    void change(const Effect& settings) override {
        const auto& to = std::get<Echo>(settings);
        wanted_ = static_cast<std::size_t>(std::clamp(to.seconds, 0.001, 2.0) * sound_rate);
        level_ = gain_of(to.level_db);
        feedback_ = std::min(0.95f, gain_of(to.feedback_db));
    }

    void process(float* stereo, int frames) override {
        for (; frames > 0; --frames, stereo += 2) {
            if (left_ == 0 && wanted_ != place_) next_ = wanted_, left_ = crossing;
            const float share = static_cast<float>(left_) / crossing;
            const float *old = memory_.ago(place_), *now = memory_.ago(next_);
            const float left = old[0] * share + now[0] * (1 - share), right = old[1] * share + now[1] * (1 - share);
            if (left_ > 0 && --left_ == 0) place_ = next_;
            memory_.add(settled(stereo[0] + left * feedback_), settled(stereo[1] + right * feedback_));
            stereo[0] += left * level_;
            stereo[1] += right * level_;
        }
    }

private:
    Memory memory_{1 << 17};
    std::size_t place_ = 1, next_ = 1, wanted_ = 1;
    int left_ = 0;  // of the crossing
    float level_ = 0, feedback_ = 0;
};

// Reads its memory faster or slower than it is written. Before the place runs into either end it moves to one where the
// wave looks alike, so that neither a gap nor a beat is heard.
class PitchShiftProcessor final : public Processor {
public:
    void change(const Effect& settings) override {
        factor_ = std::clamp(std::get<PitchShift>(settings).factor, 0.5, 2.0);
    }

    void process(float* stereo, int frames) override {
        if (factor_ == 1 && left_ == 0 && behind_ == 1) {  // never shifted yet
            for (; frames > 0; --frames, stereo += 2) memory_.add(stereo[0], stereo[1]);
            return;
        }
        for (; frames > 0; --frames, stereo += 2) {
            memory_.add(stereo[0], stereo[1]);
            behind_ += 1 - factor_;
            old_behind_ += 1 - factor_;
            const bool near = factor_ > 1 && behind_ < nearest;
            if (left_ == 0 && (near || behind_ > farthest)) {
                old_behind_ = std::max(1.0, behind_);
                behind_ = find_alike(near ? behind_ + shortest_move : behind_ - shortest_move - search);
                left_ = crossing;
            }
            const float share = static_cast<float>(left_) / crossing;
            for (int side = 0; side < 2; ++side) {
                stereo[side] = read(behind_, side) * (1 - share);
                if (left_ > 0) stereo[side] += read(old_behind_, side) * share;
            }
            if (left_ > 0) --left_;
        }
    }

private:
    static constexpr int nearest = crossing + 8, shortest_move = 1000, search = 1000, farthest = 3000;

    float read(double behind, int side) const {
        behind = std::max(1.0, behind);  // nobody knows what comes next
        const auto whole = static_cast<std::size_t>(behind);
        const float share = static_cast<float>(behind - static_cast<double>(whole));
        return memory_.ago(whole)[side] * (1 - share) + memory_.ago(whole + 1)[side] * share;
    }

    // Among the places from here on, the one whose wave is most like that at the current place.
    double find_alike(double first) const {
        double best = first;
        float best_likeness = -1e9f;
        const auto look = [&](double from, double to, double step, int samples, int apart) {
            for (double place = from; place <= to; place += step) {
                float product = 0, power = 1e-9f;
                for (int i = 0; i < samples; ++i) {
                    const float here = sum(old_behind_ + i * apart), there = sum(place + i * apart);
                    product += here * there;
                    power += there * there;
                }
                const float likeness = product / std::sqrt(power);
                if (likeness > best_likeness) best_likeness = likeness, best = place;
            }
        };
        look(first, first + search, 8, 64, 8);
        best_likeness = -1e9f;
        look(best - 8, best + 8, 1, 128, 4);
        return best;
    }
    float sum(double behind) const {
        const float* frame = memory_.ago(static_cast<std::size_t>(behind));
        return frame[0] + frame[1];
    }

    Memory memory_{1 << 13};
    double factor_ = 1;
    double behind_ = 1, old_behind_ = 1;  // frames
    int left_ = 0;
};

}  // namespace

std::unique_ptr<Processor> processor_for(const Echo&) { return std::make_unique<EchoProcessor>(); }
std::unique_ptr<Processor> processor_for(const PitchShift&) { return std::make_unique<PitchShiftProcessor>(); }

}  // namespace engine
