/*
 * Offers invites to accept and people to invite as a column of buttons that hold still. Each
 * update() asks choices() what is possible now, matches that with the places that show something
 * already, lets a place that lost its choice rest, and gives what is left to free or new places. A
 * click goes through press() to ask(), which sends the action to the world; a refusal comes back
 * later through refused_ into the sheet's line. Places are added but not removed, as their buttons
 * find them by index.
 */
#include "game/social/party_rows.h"

#include <algorithm>
#include <cmath>

#include "game/live/player_columns.h"
#include "game/ui/button_margins.h"

namespace game {
namespace {

constexpr std::string_view reducer = "social_action_v_1";
constexpr double arm_length = 5;      // metres: who stands this near can be invited
constexpr double second_click = 0.6;  // seconds after the first
// Both the number of places made at first and the limit on people offered as near; incoming
// invites can add more places.
constexpr std::size_t most_people = 3;
constexpr std::string_view loners[] = {"vossk:", "companion:"};  // those who play music or stroll, and never join

}  // namespace

PartyRows::PartyRows(Sheet& sheet, engine::Control& part, WorldLink world, const Company& company)
    : sheet_(sheet),
      world_(world),
      company_(company),
      people_(part.add<engine::Column>()),
      leave_(sheet.add_button(
          "Leave party", [this] { ask("leave_party"); }, "Leave")) {
    set_purpose(leave_, Purpose::leave);
    for (std::size_t i = 0; i < most_people; ++i) add_place();
    // Holds a handle, not the sheet itself, so a refusal that arrives after the sheet is gone is
    // dropped.
    refused_ = world.command_error().connect([shown = engine::Handle(sheet)](const Refusal& refusal) {
        if (shown && shown->visible() && refusal.call == reducer) shown->say(refusal.text, Tone::warning);
    });
}

void PartyRows::add_place() {
    const std::size_t place = places_.size();
    // Keeps the index, since places_ may move its entries as it grows, and reads the choice at the
    // time of the click.
    auto& button = people_.add<engine::Button>("", [this, place] { press(places_[place].choice); });
    button.expand({1, 0});
    set_margins(button, {6, 8, 6, 8});  // names are long
    button.set_visible(false);
    button.set_keeps_room(true);
    places_.push_back({&button, {}});
}

// Whoever has a place keeps it, and nobody else has it at once: the pointer may still mean the last one.
void PartyRows::update(const Moment& now) {
    std::vector<Choice> free = choices(now.place.global(now.self));
    // Takes out what it returns, so no choice can land in two places.
    const auto take = [&free](const auto& fits) -> std::optional<Choice> {
        const auto found = std::ranges::find_if(free, fits);
        if (found == free.end()) return {};
        Choice taken = std::move(*found);
        free.erase(found);
        return taken;
    };
    std::vector<std::optional<Choice>> kept;
    for (const Place& place : places_)
        kept.push_back(take([&](const Choice& choice) { return choice == place.choice; }));
    // Runs once all exact matches are out. Somebody whose button said Invite and who now invites
    // the player keeps the place, which turns to Accept.
    for (std::size_t i = 0; i < places_.size(); ++i) {
        const std::string& name = places_[i].choice.name;
        if (!kept[i] && !name.empty()) kept[i] = take([&](const Choice& choice) { return choice.name == name; });
    }
    std::size_t resting = 0;
    for (std::size_t i = 0; i < places_.size(); ++i) {
        Place& place = places_[i];
        // A place that has just lost its choice rests for 0.6 seconds. With a dt of 0.25 the next
        // two frames leave 0.35 and 0.1; the third drops below 0, and the place may be filled.
        place.rests = kept[i] ? 0 : place.choice.name.empty() ? place.rests - now.dt : second_click;
        if (place.rests > 0)
            ++resting;
        else if (!kept[i])
            kept[i] = take([](const Choice&) { return true; });
    }
    // As many choices as there are resting places wait for those; only the others get new ones.
    // With three left over and one place at rest, two are added. kept has to grow along with
    // places_.
    for (; free.size() > resting; free.erase(free.begin())) {
        add_place();
        kept.emplace_back(std::move(free.front()));
    }
    for (std::size_t i = 0; i < places_.size(); ++i) show(places_[i], kept[i].value_or(Choice()));

    const std::size_t members = company_.party().size();
    leave_.set_enabled(members > 0);
    const bool news = std::exchange(members_, members) != members;
    const std::string_view before = std::exchange(hint_, hint()), said = sheet_.line().text();
    // A message such as who was asked stays: the hint replaces it only when the party's size
    // changes, the line is empty, or the line still shows the former hint.
    if (news || said.empty() || (said == before && before != hint_)) sheet_.say(std::string(hint_), Tone::quiet);
}

// Never empty, or what lies below would move.
std::string_view PartyRows::hint() const {
    if (members_ >= Company::most) return "Your party is full.";
    if (members_ + 1 == Company::most) return "One more can join you.";
    const bool offers = std::ranges::any_of(places_, [](const Place& place) { return !place.choice.name.empty(); });
    return offers ? "Pick who comes along." : "Walk up to somebody to invite them.";
}

void PartyRows::show(Place& place, Choice choice) {
    if (choice == place.choice) return;
    place.choice = std::move(choice);
    const auto& [name, target, accepts] = place.choice;
    engine::Button& button = *place.button;
    button.set_visible(!name.empty());
    const char* rest = sheet_.shape() == Sheet::Shape::desktop ? "'s invite" : "";  // elsewhere it has no room
    button.set_text(accepts ? "Accept " + short_name(name) + rest : "Invite " + short_name(name));
    set_purpose(button, accepts ? Purpose::confirm : Purpose::add);
    set_leading(button, accepts);
    if (accepts && !sheet_.leads()) sheet_.lead_with(button);
}

void PartyRows::press(const Choice& choice) {
    if (choice.accepts)
        ask("accept", choice.target);
    else if (ask("invite_party", choice.target))
        sheet_.say("You asked " + choice.name + " to join you.");
}

// What makes sense now, the most wanted first.
std::vector<PartyRows::Choice> PartyRows::choices(engine::Vec3 position) const {
    std::vector<Choice> choices;
    for (const Company::Request& request : company_.requests())
        if (request.incoming && request.kind == "party") choices.push_back({request.name, request.id, true});
    if (company_.party().size() < Company::most) add_people_near(choices, position);
    return choices;
}

// The nearest ones. Who is offered stays so while that makes sense, as people stroll about.
void PartyRows::add_people_near(std::vector<Choice>& choices, engine::Vec3 position) const {
    const std::vector<std::string>& party = company_.party();
    struct Person {
        double rank;  // by distance; below 0: offered already
        Choice choice;
    };
    std::vector<Person> near;
    const Table& players = world_.tables()["world_players"];
    const PlayerColumns column(players);
    for (const Row& player : players) {
        // Height is left out. 3 metres along x and 4 along z make 5, which is still near enough.
        const double away = std::hypot(player.number(column.x) - position.x, player.number(column.z) - position.z);
        const std::string_view actor = player.text(column.actor), name = player.text(column.name);
        if (away > arm_length || actor == world_.actor_id() ||
            std::ranges::any_of(loners, [&](std::string_view kind) { return actor.starts_with(kind); }) ||
            std::ranges::count(party, name) > 0 || std::ranges::count(choices, name, &Choice::name) > 0)
            continue;
        // Rank -1 puts those already offered ahead of a newcomer at 1 metre, even from 4 metres
        // away, so the cut to three doesn't swap them.
        const bool shown = std::ranges::any_of(places_, [&](const Place& p) { return p.choice.target == actor; });
        near.push_back({shown ? -1 : away, {std::string(name), std::string(actor)}});
    }
    std::ranges::stable_sort(near, {}, &Person::rank);
    for (std::size_t i = 0; i < std::min(near.size(), most_people); ++i) choices.push_back(std::move(near[i].choice));
}

// True means only that the call went out; whether the world refuses shows later, through refused_.
bool PartyRows::ask(std::string_view action, std::string_view target) {
    const std::string_view nothing;
    const int request = world_.call_reducer(
        reducer, {{"action", action}, {"target", target}, {"payload", nothing}, {"revision", std::int64_t{0}}});
    if (request < 0) sheet_.say("The world doesn't answer. Try again.", Tone::warning);
    return request >= 0;
}

}  // namespace game
