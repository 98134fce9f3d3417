#include "game/radio/radio_tuner.h"

namespace game {
namespace {

constexpr double farthest_reach = 80;  // metres

}  // namespace

RadioTuner::RadioTuner(engine::Services& services, WorldConnection& connection, const Preferences& preferences,
                       const RadioMeter::Tuning& tuning, MapPlaylist& place)
    : services_(services),
      connection_(connection),
      preferences_(preferences),
      tuning_(tuning),
      place_(place),
      session_(connection.generation(), connection.session_epoch()) {}

bool RadioTuner::choose(Station station) {
    if (!station.actor.empty() && !(station.reach > 0 && station.reach <= farthest_reach)) return false;
    tune_out();
    station_ = std::move(station);
    return true;
}

double RadioTuner::gain() const {
    if (!connection_.world_ready()) return 0;
    if (station_.actor.empty()) return 1;
    const std::optional<double> away = distance_to ? distance_to(station_.actor) : std::nullopt;
    return away ? std::pow(std::max(0.0, 1 - *away / station_.reach), 2) : 0;
}

bool RadioTuner::tune_in() {
    if (tuned()) return true;
    if (gain() == 0) return false;
    radio_ = std::make_unique<Radio>(services_, connection_, preferences_, tuning_);
    place_.yield_to(&radio_->envelope());
    session_ = engine::Guard(connection_.generation(), connection_.session_epoch());
    return true;
}

void RadioTuner::tune_out() {
    if (!tuned()) return;
    place_.yield_to(nullptr);
    radio_.reset();
}

void RadioTuner::update(double dt) {
    if (!tuned()) return;
    const double gain = session_.holds() ? this->gain() : 0;
    if (gain > 0)
        radio_->update(dt, gain);
    else
        tune_out();
}

}  // namespace game
