#pragma once
// What can be done to the sound of a bus. Plain settings here; the mixer holds what each remembers.
#include <array>
#include <memory>
#include <variant>
#include <vector>

namespace engine {

// Holds down what is louder than the threshold.
struct Compressor {
    double threshold_db = 0, ratio = 4;
    double attack = 0.001, release = 0.25;  // seconds
};

struct Equalizer {
    static constexpr std::array<double, 10> hertz = {31, 62, 125, 250, 500, 1000, 2000, 4000, 8000, 16000};
    std::array<double, 10> gain_db{};
};

struct LowPass {
    double hertz = 22000;
};
struct HighPass {
    double hertz = 20;
};

// Another pitch at the same speed.
struct PitchShift {
    double factor = 1;  // 0.5 to 2
};

// The sound again, after a while, and again as often as the feedback lets it.
struct Echo {
    double seconds = 0.35;  // at most 2
    double level_db = -80, feedback_db = -80;
};

// Changes nothing; Bus::spectrum tells what passed.
struct Analyser {
    int size = 512;  // frames, a power of two up to 4096: more tell pitches better apart, and later
};

using Effect = std::variant<Compressor, Equalizer, LowPass, HighPass, PitchShift, Echo, Analyser>;

// How loud each pitch is: 1 is a wave at full scale.
class Spectrum {
public:
    struct Sides {
        double left = 0, right = 0;
    };
    Spectrum() = default;                                 // silence
    explicit Spectrum(const std::vector<float>& stereo);  // as many frames as a power of two

    Sides loudest(double from_hertz, double to_hertz) const;

private:
    std::vector<Sides> bins_;
};

// The working half of an effect: made on the main thread, used by the mixer.
class Processor {
public:
    virtual ~Processor() = default;
    virtual void change(const Effect& settings) = 0;          // of the same kind
    virtual void process(float* stereo, int frames) = 0;      // in place
    virtual std::vector<float> recent() const { return {}; }  // on the main thread: what an analyser heard last
};

std::unique_ptr<Processor> make_processor(const Effect& settings);

}  // namespace engine
