#pragma once
// What can be done to the sound of a bus. Plain settings here; the mixer holds what each remembers.
#include <array>
#include <memory>
#include <variant>

namespace engine {

// Holds down what is louder than the threshold.
struct Compressor {
    double threshold_db = 0, ratio = 4;
    double attack = 0.001, release = 0.25;  // seconds
};

using Effect = std::variant<Compressor>;

// The working half of an effect: made on the main thread, used by the mixer.
class Processor {
public:
    virtual ~Processor() = default;
    virtual void change(const Effect& settings) = 0;      // of the same kind
    virtual void process(float* stereo, int frames) = 0;  // in place
};

std::unique_ptr<Processor> make_processor(const Effect& settings);

}  // namespace engine
