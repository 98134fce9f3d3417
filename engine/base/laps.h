#pragma once
// Where the time of a frame goes, for programs that measure it. Whoever does some of a frame's work calls lap() after
// each part with its name; while nobody measures, that is one comparison.
#include <chrono>
#include <string_view>
#include <vector>

namespace engine {

class Laps {
public:
    struct Part {
        std::string_view name;  // a literal's
        double msec = 0;        // of all frames since the first begin()
    };

    void begin();  // of a frame that is measured
    void end() { running_ = false; }
    void lap(std::string_view name) {
        if (running_) note(name);
    }
    const std::vector<Part>& parts() const { return parts_; }

private:
    void note(std::string_view name);

    bool running_ = false;
    std::chrono::steady_clock::time_point last_;
    std::vector<Part> parts_;  // in the order in which they came first
};

}  // namespace engine
