/*
 * Keeps one door for friends at the machine's current network address, and tells its link, or what
 * went wrong, whenever that text differs from the last one told. Repeated calls of look drive it:
 * they ask for the address, close a door that no longer fits it or has grown old, and open another
 * with certificates from a folder named after the address. The word and the port live in a small
 * file, which the constructor reads and a successful open writes again, so both outlast a restart.
 */
#include "local_world/friends.h"

#include <fstream>

#include "local_world/private_file.h"
#include "local_world/secrets.h"

namespace local_world {

using engine::Error;
using engine::Result;

namespace {

constexpr std::size_t word_digits = 32;  // 128 bits
constexpr std::uint16_t usual_port = 7443;
constexpr std::int64_t door_lasts = 100LL * 24 * 3600 * 1000;  // ms; its certificate holds for longer

}  // namespace

Friends::Friends(std::filesystem::path folder, FriendsSettings settings)
    : folder_(std::move(folder)), settings_(std::move(settings)) {
    std::ifstream(folder_ / "word-and-port") >> word_ >> port_;
    // A missing or damaged file leaves a word that fails this check; the new one is written down
    // by the next open.
    if (!is_hexadecimal(word_, word_digits)) word_ = random_token().substr(0, word_digits);
    if (port_ == 0) port_ = usual_port;
}

std::shared_ptr<Door> Friends::look(boost::asio::io_context& io, std::int64_t now) {
    const Result<std::string> address = settings_.address();
    if (!address) {
        if (!door_) tell(Error{address.error()});
        return nullptr;  // a network that has gone may come back, and the door is still there
    }
    if (door_ && address_ == *address && now - opened_at_ < door_lasts) return nullptr;
    // The old door goes first, so that its port is free again for the new one. If opening fails,
    // door_ stays null and the next look tries again.
    close();
    address_ = *address;
    const auto door = open(io, now);
    if (!door) {
        tell(Error{door.error()});
        return nullptr;
    }
    door_ = *door;
    opened_at_ = now;
    tell(door_->link());
    return door_;
}

Result<std::shared_ptr<Door>> Friends::open(boost::asio::io_context& io, std::int64_t now) {
    const std::filesystem::path own = folder_ / address_;  // whoever trusts its certificate finds it again there
    std::error_code error;
    std::filesystem::create_directories(own, error);
    const auto certificates = prepare_certificates(own, now, address_);
    if (!certificates) return Error{certificates.error()};
    const auto here = boost::asio::ip::make_address(address_);
    auto door = Door::open(io, {here, port_}, *certificates, word_);
    if (!door) door = Door::open(io, {here, 0}, *certificates, word_);  // something else has the port
    if (!door) return door;
    port_ = (*door)->port();
    const auto write = [&](std::FILE* file) { return std::fprintf(file, "%s %d\n", word_.c_str(), port_) > 0; };
    if (!write_private_file(folder_ / "word-and-port", write))
        return Error{fmt::format("{}: this folder can't be used", folder_.string())};
    return door;
}

void Friends::close() {
    if (door_) door_->acceptor.close();
    door_.reset();
}

void Friends::tell(const Result<std::string>& link) {
    const std::string& text = link ? *link : link.error();
    // The text is stored before it is told, so an error that comes back at each look is told once.
    if (text != std::exchange(told_, text)) settings_.tell(link);
}

}  // namespace local_world
