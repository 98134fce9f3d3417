#include "game/city/passage.h"

namespace game {
namespace {

constexpr double patience = 0.7, most_patience = 6;  // seconds

}  // namespace

void Passage::ask(std::string_view portal) {
    if (waited_ || !connection_.world_ready()) return;
    live_.publish_now();
    if (connection_.call_reducer("enter_portal", {{"portalId", portal}}) >= 0) waited_ = 0;
}

void Passage::refuse(std::string reason) {
    waited_.reset();
    prompt_.say(std::move(reason));
}

void Passage::arrive() {
    wanted_ = waited_.has_value();
    waited_.reset();
    prompt_.say({});
}

void Passage::update(double dt) {
    if (!waited_) return;
    const double before = std::exchange(*waited_, *waited_ + dt);
    if (*waited_ >= most_patience)
        refuse("No answer. Try again.");
    else if (before < patience && *waited_ >= patience)
        prompt_.say("One moment…");
}

}  // namespace game
