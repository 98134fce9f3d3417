#pragma once
// A tool's one line of news. What it says is told apart by shape first and by colour second, and it never moves:
// without words it is empty.
//     line_->say(StateLine::State::unsaved, "Unsaved changes");
#include "game/ui/interface.h"

namespace game {

class StateLine final : public engine::Control {
public:
    enum class State : std::uint8_t { good, unsaved, busy, stale, failed };

    // On a ground of its own it stands out in a large tool; without one it takes less room.
    explicit StateLine(const Interface& interface, bool on_ground = true);
    void say(State state, std::string text);
    State state() const { return state_; }
    std::string_view text() const override { return words_->text(); }

    static engine::Color color(State state);
    static void draw_sign(engine::Painter painter, State state, engine::Vec2 at);  // 18 × 18 pixels

protected:
    double measure_width() const override { return 0; }
    double measure_height(double width) const override;
    void arrange() override;
    void draw(const engine::Painter& painter) const override;

private:
    const Interface& interface_;
    const bool on_ground_;
    const engine::Insets margins_;  // of the words
    State state_ = State::good;
    engine::Label* words_;
};

}  // namespace game
