#pragma once
// The makers of each effect's working half.
#include <cmath>

#include "engine/sound/effects.h"

namespace engine {

std::unique_ptr<Processor> processor_for(const Compressor& settings);
std::unique_ptr<Processor> processor_for(const Equalizer& settings);
std::unique_ptr<Processor> processor_for(const LowPass& settings);
std::unique_ptr<Processor> processor_for(const HighPass& settings);
std::unique_ptr<Processor> processor_for(const PitchShift& settings);
std::unique_ptr<Processor> processor_for(const Echo& settings);
std::unique_ptr<Processor> processor_for(const Analyser& settings);

// What fades out for ever becomes numbers so small that processors slow down on them.
inline float settled(float memory) { return std::abs(memory) < 1e-15f ? 0 : memory; }

}  // namespace engine
