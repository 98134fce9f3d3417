/*
 * Finds places for names, frame by frame. begin() turns what was gathered into the last frame's
 * and starts empty lists; then stands() notes figures and place() notes the names it accepts.
 * place() judges by the last frame's lists, so the order of calls between two begin() does not
 * matter.
 */
#include "game/view/captions.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Rect;

namespace {

constexpr double leeway = 6;  // screen pixels: a name that would have to go back at the next step stays where it is

bool meet(const Rect& a, const Rect& b) { return !a.intersection(b).empty(); }

}  // namespace

void Captions::begin(const Rect& own) {
    own_ = own;
    std::swap(seen_before_, seen_);
    seen_.clear();
    std::swap(before_, now_);
    now_.clear();
}

// The own figure counts for all names. Others count for names that yield, if they are large or
// their feet are at least as low on the screen as those of the named one.
bool Captions::covers_somebody(const Rect& place, const Caption& caption) const {
    const auto is_covered = [&](const Seen& other) {
        const bool counts = other.large || other.figure.bottom() >= caption.figure.bottom();
        return counts && other.id != caption.id && meet(other.figure, place);
    };
    return meet(own_, place) || (caption.yields && std::ranges::any_of(seen_before_, is_covered));
}

// At 7.2 and 7.9 metres both rank as 7, and the lower id wins; a name that doesn't yield has -1
// and goes before them. One that loses to a better name gets no place at all, not even below.
std::optional<Rect> Captions::place(const Caption& caption) {
    const Rect& figure = caption.figure;
    // Whole metres, or names would take turns with every step.
    const std::pair rank{caption.yields ? std::floor(caption.away) : -1, caption.id};
    const auto last =
        std::ranges::find(before_, caption.id, [](const Written& written) { return written.rank.second; });
    for (const bool below : {false, true}) {
        if (below && !caption.sinks) break;
        const Rect place{figure.center().x - caption.size.x / 2, below ? figure.bottom() : figure.y - caption.size.y,
                         caption.size.x, caption.size.y};
        const bool stays = last != before_.end() && last->below == below;
        if (covers_somebody(place.grown(stays ? 0 : leeway), caption)) continue;
        if (caption.yields && std::ranges::any_of(before_, [&](const Written& other) {
                return other.rank < rank && meet(other.place, place);
            }))
            return {};
        now_.push_back({place, rank, below});
        return place;
    }
    return {};
}

// Checks nothing, so it always yields a place: above the own figure as given to begin(), but
// centred on the caption's.
Rect Captions::over_player(const Caption& caption) const {
    return {caption.figure.center().x - caption.size.x / 2, own_.y - caption.size.y, caption.size.x, caption.size.y};
}

}  // namespace game
