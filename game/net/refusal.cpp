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

Refusal::Refusal(std::string call, std::string text)
    : call(std::move(call)), text(std::move(text)), exhausted(tells_of_exhaustion(this->text)) {}

}  // namespace game
