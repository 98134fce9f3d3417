#include "game/net/refusal.h"

#include <algorithm>

namespace game {

namespace {

// The world tells its reasons as sentences. These mean that strength is missing.
constexpr std::string_view exhaustion[] = {"Out of breath", "Not enough mana"};

bool tells_of_exhaustion(std::string_view text) {
    return std::ranges::any_of(exhaustion, [text](std::string_view words) { return text.find(words) != text.npos; });
}

}  // namespace

Refusal::Refusal(std::string reducer, std::string why)
    : call(std::move(reducer)), text(std::move(why)), exhausted(tells_of_exhaustion(text)) {}

}  // namespace game
