#pragma once
// How the radio moves: bass, middle and air, each followed as quickly as it rises and let go slowly.
#include "engine/files/files.h"
#include "game/sound/envelope.h"

namespace game {

class RadioMeter {
public:
    struct Tuning {
        struct Band {
            double low = 0, high = 0;  // hertz
        };
        double rate = 0;  // measures a second
        int size = 0;     // frames in each
        std::array<Band, 3> bands;
        double smoothing = 0, quiet_db = 0, loud_db = 0, gamma = 1;
        double attack = 0, release = 0, pulse_decay = 0;  // seconds
        double least = 0;                                 // below it is nothing
        std::array<double, 3> weights{};                  // of the bands, in the energy
        double pulse_gain = 0;

        static engine::Result<Tuning> load(const engine::Package& package);
    };

    RadioMeter(engine::Bus& bus, const Tuning& tuning);
    ~RadioMeter() { bus_.remove(analyser_); }

    void update(double dt, bool playing);
    const Envelope& envelope() const { return envelope_; }

private:
    double level(const engine::Spectrum& spectrum, const Tuning::Band& band);

    engine::Bus& bus_;
    const Tuning tuning_;
    const int analyser_;
    double since_ = 0;  // seconds
    std::vector<double> bins_;
    std::array<double, 3> levels_{};
    Envelope envelope_;
};

}  // namespace game
