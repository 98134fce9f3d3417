#pragma once
// Sound that comes piece by piece while it plays: one thread gives, another takes, and neither ever waits. Frames are
// stereo, at the mixer's rate.
#include <atomic>
#include <cstdint>
#include <vector>

namespace engine {

class Feed {
public:
    explicit Feed(int frames) : stereo_(2 * static_cast<std::size_t>(frames)), size_(frames) {}

    int waiting() const { return static_cast<int>(given_.load() - taken_.load()); }
    int room() const { return size_ - waiting(); }
    int give(const float* stereo, int frames);     // as many as there is room for
    int take(float* stereo, int frames);           // as many as wait
    void clear() { taken_.store(given_.load()); }  // by who takes

private:
    std::vector<float> stereo_;
    const int size_;
    std::atomic<std::int64_t> given_ = 0, taken_ = 0;
};

}  // namespace engine
