#pragma once
// One world to a state folder. Whoever holds the lock writes the world's address beside it, for programs that come
// later: they use that world, and one of them takes over when it ends.
#include <filesystem>
#include <string>

#include "engine/base/result.h"

namespace local_world {

class StateLock {
public:
    static engine::Result<StateLock> open(const std::filesystem::path& state);
    StateLock(StateLock&& other) noexcept : file_(std::exchange(other.file_, -1)) {}
    StateLock& operator=(StateLock&&) = delete;
    ~StateLock();

    bool take();                                                         // false while somebody else has it
    void wait();                                                         // until it is ours
    void publish(std::string_view address, std::string_view link = "");  // link: for friends in the network
    std::string address() const;                                         // empty until the holder has published it
    std::string link() const;                                            // empty while the world isn't open to friends

private:
    explicit StateLock(int file) : file_(file) {}
    std::string published() const;  // the address, and a line with the link where there is one

    int file_;
};

}  // namespace local_world
