/*
 * Writes stereo samples as 16-bit PCM behind a 44-byte WAV head, lowest byte first on any machine.
 */
#include "engine/sound/recording.h"

#include <cmath>
#include <cstdint>
#include <fstream>

#include "engine/sound/level.h"

namespace engine {

Result<void> save_recording(const std::vector<float>& stereo, const std::filesystem::path& file) {
    std::ofstream out(file, std::ios::binary | std::ios::trunc);
    const auto put = [&out](std::uint32_t number, int bytes) {
        for (; bytes > 0; --bytes, number >>= 8) out.put(static_cast<char>(number));
    };
    // Two bytes a sample: 1000 floats give 2000 here, and 2036 in the RIFF field, which leaves out
    // the first 8 bytes.
    const auto size = static_cast<std::uint32_t>(2 * stereo.size());
    out << "RIFF", put(36 + size, 4), out << "WAVEfmt ", put(16, 4), put(1, 2), put(2, 2);
    put(sound_rate, 4), put(4 * sound_rate, 4), put(4, 2), put(16, 2), out << "data", put(size, 4);
    for (const float sample : stereo) put(static_cast<std::uint32_t>(std::lround(sample * 32767)), 2);
    // Closing flushes what is still buffered, so the stream's state is looked at only after it.
    out.close();
    if (!out) return Error{file.string() + " can't be written"};
    return {};
}

}  // namespace engine
