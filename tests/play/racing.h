#pragma once
// Racing in the whole game: the way to the lobby, and somebody who drives with keys or thumbs.
#include "engine/app/stage.h"
#include "engine/ui/ui.h"
#include "game/racing/racing_scene.h"
#include "game/world/world_room.h"
#include "tests/play/whole_game.h"

namespace test {

class Racing : public WholeGame {
protected:
    using WholeGame::WholeGame;

    enum class Hands { keys, thumbs };

    // One who looks at the road ahead, as people do.
    class Driver {
    public:
        Driver(Program& driven, const game::Course& course, Hands hands)
            : program_(driven), course_(course), hands_(hands) {}

        const game::RaceMatch* match() const {
            const auto* scene = dynamic_cast<game::RacingScene*>(program_.application.services().stage.current());
            return scene ? scene->match() : nullptr;
        }
        bool races() const { return match() && match()->playing(); }
        bool arrived() const { return match() && match()->state() && match()->state()->over_for_self(); }

        void join() {
            program_.reach_world();
            queue();
        }
        void queue() {
            press("Menu");
            press("Racing");
            program_.player.wait_for("Join online race", 30);
            press("Join online race");
        }
        void press(std::string_view control) {
            hands_ == Hands::keys ? program_.player.click(control) : program_.player.touch(control);
        }
        void steer() {  // for this frame
            const std::optional<game::Car> car = match()->own_car();
            if (!car || arrived()) return let_go();
            const engine::Vec2 to = course_.node(course_.nearest(car->place) + 3 + int(car->forward / 7)) - car->place,
                               nose = car->ahead();
            const double turning = car->forward / 2.55 * std::tan(car->steering),  // radians a second
                aside = dot(to, {nose.y, -nose.x}) / to.length() - 0.12 * turning;
            hold(game::Pedal::throttle, car->forward < 20 || std::abs(aside) < 0.3);
            hold(game::Pedal::right, aside > 0.12);
            hold(game::Pedal::left, aside < -0.12);
            const double now = program_.clock.seconds();
            if (car->forward > 2 || !races()) moved_at_ = now;
            if (now - moved_at_ < 2) return;
            moved_at_ = now;
            press("Recover");
        }
        void hold(game::Pedal pedal, bool down) {
            if (std::exchange(held_[pedal], down) == down) return;
            constexpr engine::Key keys[] = {engine::Key::a, engine::Key::d, engine::Key::w};
            constexpr const char* names[] = {"LEFT", "RIGHT", "GO"};
            const auto which = static_cast<std::size_t>(pedal);
            engine::Player& player = program_.player;
            if (hands_ == Hands::keys)
                down ? player.press(keys[which]) : player.release(keys[which]);
            else if (const engine::Control* button = program_.application.services().ui.find(names[which]))
                down ? player.touch(int(which), button->global_rect().center()) : player.lift(int(which));
        }
        void let_go() {
            for (const game::Pedal pedal : {game::Pedal::left, game::Pedal::right, game::Pedal::throttle})
                hold(pedal, false);
        }
        bool back_in_world() {
            return program_.player.wait_until(
                [&] {
                    const auto* room = dynamic_cast<game::WorldRoom*>(program_.application.services().stage.current());
                    return room && room->did_spawn();
                },
                30);
        }

    private:
        Program& program_;
        const game::Course& course_;
        const Hands hands_;
        std::map<game::Pedal, bool> held_;
        double moved_at_ = 0;
    };

    const game::Course course = *game::Course::load(package, "ports/pixel-racing-v1/course-v1.json");
    Driver me{*running, course, Hands::keys};
};

}  // namespace test
