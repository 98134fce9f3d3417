#include "game/city/passage.h"

namespace game {
namespace {

constexpr double patience = 0.7, most_patience = 6;  // seconds
constexpr char one_moment[] = "One moment…";

}  // namespace

void Passage::ask(std::string_view portal) {
    if (waited_ || !world_.ready()) return;
    live_.publish_now();
    if (world_.call_reducer("enter_portal", {{"portalId", portal}}) >= 0) waited_ = 0;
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

bool Passage::rides() const {
    const MountState* mount = live_.contact().mount(world_.actor_id());
    return mount && mount->mounted;
}

void Passage::update(double dt, bool reads) {
    const bool told = reads_for_ >= patience;
    reads_for_ = reads ? reads_for_ + dt : 0;
    if (reads_for_ >= patience)
        prompt_.say(one_moment);
    else if (told)
        prompt_.say({});
    if (!waited_) return;
    const double before = std::exchange(*waited_, *waited_ + dt);
    if (*waited_ >= most_patience)
        refuse("No answer. Try again.");
    else if (before < patience && *waited_ >= patience)
        prompt_.say(one_moment);
}

}  // namespace game
