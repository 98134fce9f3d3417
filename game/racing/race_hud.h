#pragma once
// What lies on the glass during a race: how it goes, the clock, the map, and pedals for fingers and mouse.
#include "engine/ui/label.h"
#include "engine/ui/lettering.h"
#include "game/racing/pedals.h"
#include "game/racing/race_match.h"
#include "game/ui/glass_button.h"
#include "game/ui/hud_layer.h"
#include "game/ui/interface.h"

namespace game {

class RaceHud {
public:
    RaceHud(engine::Ui& ui, const Interface& interface, const Course& course, std::function<void()> recover,
            std::function<void()> leave);

    void show(bool shown);  // the pedals once the match has told where the own car stands
    void lay_out(const HudSpace& space);
    // The own car is there once the match has told where it stands.
    void update(const RaceMatch& match, const std::optional<Car>& own);
    void draw(engine::Painter painter, const RaceMatch& match, const std::optional<Car>& own) const;
    std::optional<Pedal> pedal_at(engine::Vec2 point) const;  // of the screen

    void set_leaving(bool leaving);

private:
    engine::Vec2 on_map(engine::Vec2 place) const;
    void place_clock();
    void name_leaving();
    void show_score(const RaceState& state, const Car& own);
    void show_clock(const RaceMatch& match);
    void light_pedals(const RaceMatch& match, const Car& own);
    void note_results(const RaceState& state);
    engine::Lettering letters(const engine::FontRef& font, double size) const;
    void draw_motor(engine::Painter& painter, double rpm) const;
    void draw_map(engine::Painter& painter, const RaceMatch& match, const Car& own) const;
    engine::Rect results_area() const;
    void draw_results(engine::Painter& painter) const;

    const Interface& interface_;
    const Course& course_;
    HudLayer layer_;
    engine::Label &status_, &score_, &timer_;
    GlassButton& pedal(Pedal which) const { return *pedals_[static_cast<std::size_t>(which)]; }
    std::array<GlassButton*, pedal_count> pedals_{};
    GlassButton &recover_, &leave_;
    HudSpace space_;
    engine::Rect plate_, map_;
    double pedals_top_ = 0;
    std::vector<engine::Vec2> track_;  // on the map
    bool leaving_ = false;

    struct Score {
        int place = 0, racers = 0, speed = 0, lap = 0;
        bool operator==(const Score&) const = default;
    };
    Score shown_;
    std::int64_t told_at_ = 0;  // the service's time of what is shown
    double moved_at_ = 0;       // by the clock of the match
    struct Row {                // of the results
        std::string name;
        bool bot, self;
        std::string_view unfinished;  // empty: the race is done
    };
    std::vector<Row> results_;  // by place; empty while one drives
};

}  // namespace game
