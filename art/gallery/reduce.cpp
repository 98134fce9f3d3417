#include "art/gallery/reduce.h"

#include <algorithm>
#include <array>
#include <map>

namespace art::gallery {
namespace {

using Colour = std::array<int, 3>;

Colour parts(std::uint32_t c) {
    return {static_cast<int>(c >> 16 & 255), static_cast<int>(c >> 8 & 255), static_cast<int>(c & 255)};
}

struct Counted {
    Colour colour;
    long count;
};

// Colours that will become one.
struct Group {
    std::vector<Counted> members;

    long count() const {
        long sum = 0;
        for (const Counted& m : members) sum += m.count;
        return sum;
    }
    int widest() const {
        int best = 0, width = -1;
        for (std::size_t channel = 0; channel < 3; channel++) {
            const int w = range(channel);
            if (w > width) width = w, best = static_cast<int>(channel);
        }
        return best;
    }
    int range(std::size_t channel) const {
        int low = 255, high = 0;
        for (const Counted& m : members)
            low = std::min(low, m.colour[channel]), high = std::max(high, m.colour[channel]);
        return high - low;
    }
    // How much is lost by making them one: wide groups hurt more than often used ones.
    double loss() const {
        const double width = range(static_cast<std::size_t>(widest()));
        return members.size() < 2 ? 0 : width * width * static_cast<double>(count() + 40);
    }
    Colour mean() const {
        std::array<long, 3> sum{};
        for (const Counted& m : members)
            for (std::size_t i = 0; i < 3; i++) sum[i] += m.colour[i] * m.count;
        const long n = count();
        return {static_cast<int>((sum[0] + n / 2) / n), static_cast<int>((sum[1] + n / 2) / n),
                static_cast<int>((sum[2] + n / 2) / n)};
    }
};

// In the middle of its widest channel.
Group split(Group& group) {
    const auto channel = static_cast<std::size_t>(group.widest());
    int low = 255, high = 0;
    for (const Counted& m : group.members)
        low = std::min(low, m.colour[channel]), high = std::max(high, m.colour[channel]);
    const auto cut = std::stable_partition(group.members.begin(), group.members.end(),
                                           [&](const Counted& m) { return m.colour[channel] <= (low + high) / 2; });
    Group rest{{cut, group.members.end()}};
    group.members.erase(cut, group.members.end());
    return rest;
}

}  // namespace

Picture reduced(const Picture& picture, std::size_t colours) {
    std::map<std::uint32_t, long> counts;
    for (const std::uint32_t c : picture.cells) counts[c]++;
    if (counts.size() <= colours) return picture;

    std::vector<Group> groups(1);
    for (auto [c, count] : counts) groups[0].members.push_back({parts(c), count});
    while (groups.size() < colours) {
        const auto worst = std::max_element(groups.begin(), groups.end(),
                                            [](const Group& a, const Group& b) { return a.loss() < b.loss(); });
        Group rest = split(*worst);
        groups.push_back(std::move(rest));
    }

    std::map<Colour, std::uint32_t> replacement;
    for (const Group& group : groups) {
        const Colour mean = group.mean();
        const std::uint32_t c = opaque(static_cast<std::uint32_t>(mean[0] << 16 | mean[1] << 8 | mean[2]));
        for (const Counted& m : group.members) replacement[m.colour] = c;
    }
    Picture out = picture;
    for (std::uint32_t& c : out.cells) c = replacement.at(parts(c));
    return out;
}

}  // namespace art::gallery
