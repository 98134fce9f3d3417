#include "local_world/state_lock.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/file.h>
#include <unistd.h>

#include <array>
#include <cerrno>

#include "local_world/report.h"

namespace local_world {

engine::Result<StateLock> StateLock::open(const std::filesystem::path& state) {
    std::error_code error;
    std::filesystem::create_directories(state, error);
    const int file = ::open((state / "address").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (file < 0) return engine::Error{fmt::format("{}: this folder can't be used", state.string())};
    return StateLock(file);
}

StateLock::~StateLock() {
    if (file_ >= 0) close(file_);
}

bool StateLock::take() {
    if (flock(file_, LOCK_EX | LOCK_NB) != 0) return false;
    publish({});
    return true;
}

void StateLock::wait() {
    while (flock(file_, LOCK_EX) != 0 && errno == EINTR) {
    }
    publish({});
}

void StateLock::publish(std::string_view address, std::string_view link) {
    const std::string text = fmt::format("{}{}{}", address, link.empty() ? "" : "\n", link);
    if (ftruncate(file_, 0) != 0 || pwrite(file_, text.data(), text.size(), 0) != ssize_t(text.size()))
        report("others on this machine won't find this world");
}

std::string StateLock::published() const {
    std::array<char, 300> text;
    const ssize_t size = pread(file_, text.data(), text.size(), 0);
    return {text.data(), static_cast<std::size_t>(std::max<ssize_t>(size, 0))};
}

std::string StateLock::address() const {
    const std::string text = published();
    return text.substr(0, text.find('\n'));
}

std::string StateLock::link() const {
    const std::string text = published();
    const std::size_t end = text.find('\n');
    return end == std::string::npos ? "" : text.substr(end + 1);
}

}  // namespace local_world
