/*
 * Finds which IPv4 address of this machine others nearby can reach. networks() lists interfaces
 * through getifaddrs; the short choose_address adds the text of /proc/net/route and hands both to
 * the long one. That one asks the system nothing, so its answer depends on its arguments alone.
 */
#include "local_world/networks.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>

#include <filesystem>
#include <fstream>
#include <limits>
#include <sstream>

namespace local_world {

using engine::Error;
using engine::Result;

std::vector<Network> networks() {
    std::vector<Network> found;
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return found;
    for (const ifaddrs* each = all; each; each = each->ifa_next) {
        // An interface without an address has a null ifa_addr, so this is tested before its
        // family.
        if (!each->ifa_addr || each->ifa_addr->sa_family != AF_INET) continue;
        std::array<char, INET_ADDRSTRLEN> address{};
        inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(each->ifa_addr)->sin_addr, address.data(),
                  address.size());
        std::error_code error;
        // Linux shows tun_flags only for tun and tap devices; this finds tap devices, which lack
        // the point-to-point flag. The error code keeps exists() from throwing.
        const bool nearby = !(each->ifa_flags & (IFF_LOOPBACK | IFF_POINTOPOINT)) &&
                            !std::filesystem::exists(fmt::format("/sys/class/net/{}/tun_flags", each->ifa_name), error);
        found.push_back({each->ifa_name, address.data(), nearby});
    }
    freeifaddrs(all);
    return found;
}

Result<std::string> choose_address(const std::vector<Network>& networks, const std::string& routes,
                                   std::string_view named) {
    std::string others;
    for (const Network& each : networks) {
        if (each.address == named) return each.address;
        if (each.card == "lo") continue;
        others += fmt::format("{}{} ({})", others.empty() ? " --friends takes one of these: " : ", ", each.address,
                              each.card);
    }
    if (!named.empty()) return Error{fmt::format("This machine doesn't have the address {}.{}", named, others)};

    const Network* best = nullptr;
    unsigned long least = std::numeric_limits<unsigned long>::max();
    std::istringstream lines(routes);
    for (std::string line; std::getline(lines, line);) {
        std::istringstream fields(line);
        std::string card, to, gateway, flags, references, uses, mask;
        unsigned long metric = 0;
        fields >> card >> to >> gateway >> flags >> references >> uses >> metric >> mask;
        // A default route has destination and mask 00000000. The heading line drops out because
        // "Metric" is no number. Of metrics 600, 100 and 100, the first 100 wins.
        if (!fields || to != "00000000" || mask != to || metric >= least) continue;
        const auto own =
            std::ranges::find_if(networks, [&](const Network& each) { return each.card == card && each.nearby; });
        // Skipped before `least` changes, so a tunnel's low metric can't shut out a real network.
        if (own == networks.end()) continue;
        best = &*own;
        least = metric;
    }
    if (best) return best->address;
    return Error{"This machine is in no network that others share." + others};
}

Result<std::string> choose_address(std::string_view named) {
    std::ostringstream routes;
    routes << std::ifstream("/proc/net/route").rdbuf();
    return choose_address(networks(), routes.str(), named);
}

}  // namespace local_world
