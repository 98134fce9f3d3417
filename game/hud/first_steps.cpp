#include "game/hud/first_steps.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

namespace game {
namespace {

constexpr char greeted_file[] = "greeted-v1.json";  // who was the last to be
constexpr char full_star[] = "The star is full. Press it.";
constexpr double patience = 5;           // seconds
constexpr double first_step = 1;         // metres
constexpr std::int64_t experienced = 4;  // a level

}  // namespace

void FirstSteps::update(const Moment& now, const Inventory* owned) {
    if (now.occupied || !owned || owned->progress.level >= experienced) return;
    const auto say = [this](bool& known, std::string_view hint) {
        if (!std::exchange(known, true)) front_.toasts.show(std::string(hint));
    };
    const DesignTheme& theme = front_.interface.theme;
    const bool has_played = owned->progress.experience > 0;
    knows_walking_ |= has_played || chose_keys();
    if (!has_played && !std::exchange(greeted_, true)) greet();
    if (!knows_walking_ && stands_still(now))
        say(knows_walking_,
            theme.mobile() ? "Walk with the stick. Push it all the way to run."
                           : fmt::format("Walk with {} or the arrow keys. Shift makes you run.", theme.walking_keys()));
    if (quickbar_.can_heal()) say(knows_potions_, "Hurt? The red potion is for that.");
    const bool full = combat_.own().energy >= combat_.rules().book().burst().cost;
    if (full) say(knows_second_form_, full_star);
    if (std::exchange(star_is_full_, full) && !full) front_.toasts.take_back(full_star);  // it was pressed
}

// The plate calls everybody by that word.
void FirstSteps::greet() {
    engine::UserFiles& files = front_.services.user_files;
    const engine::Json self = {{"accountId", world_.account_id()}};
    if (const auto last = files.read_json(greeted_file); last && *last == self) return;
    front_.toasts.show("Fennel: Hello, Davoz. That's our word for people.");
    (void)files.write_json(greeted_file, self);  // else they are greeted again
}

bool FirstSteps::chose_keys() const {
    constexpr std::array walking{Action::left, Action::right, Action::up, Action::down, Action::run};
    return std::ranges::any_of(walking, [this](Action action) { return keys_.is_changed(action); });
}

bool FirstSteps::stands_still(const Moment& now) {
    if (!start_) start_ = now.self;
    knows_walking_ = (now.self - *start_).length() > first_step;
    waits_ += now.dt;
    return !knows_walking_ && waits_ > patience;
}

}  // namespace game
