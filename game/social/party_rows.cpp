#include "game/social/party_rows.h"

#include <algorithm>
#include <cmath>

#include "game/live/player_columns.h"

namespace game {
namespace {

constexpr std::string_view reducer = "social_action_v_1";
constexpr double arm_length = 5;  // metres: who stands this near can be invited
constexpr std::size_t most_people = 3;
constexpr std::string_view loners[] = {"vossk:", "companion:"};  // those who play music or stroll, and never join

}  // namespace

PartyRows::PartyRows(Sheet& sheet, WorldConnection& connection, const Company& company)
    : sheet_(sheet),
      connection_(connection),
      company_(company),
      invites_(sheet.body().add<engine::Column>()),
      people_(sheet.add_grid({.upright = 1, .sideways = 2, .desktop = 2})),
      hint_(sheet.body().add<engine::Label>("Walk up to somebody to invite them.")),
      leave_(sheet.add_button("Leave party", [this] { ask("leave_party"); })) {
    hint_.set_wrap(true);
    set_tone(hint_, Tone::quiet);
    invites_.set_visible(false);
    people_.set_visible(false);
    leave_.set_visible(false);
    refused_ = connection.command_error.connect([this](const std::string& problem) {
        if (sheet_.visible() && problem.starts_with(reducer))
            sheet_.say(problem.substr(std::min(problem.size(), reducer.size() + 2)), Tone::warning);
    });
}

void PartyRows::update(engine::Vec3 position) {
    const auto show = [](engine::Control& rows, std::vector<Choice>& shown, std::vector<Choice> now, const auto& add) {
        if (shown == now) return;  // a button never vanishes under a finger for nothing
        shown = std::move(now);
        rows.clear();
        for (const Choice& choice : shown) add(choice);
        rows.set_visible(!shown.empty());
    };
    show(invites_, invites_shown_, invites(), [this](const Choice& invite) {
        const char* rest = sheet_.shape() == Sheet::Shape::upright ? "" : "'s invite";  // there it would be cut off
        invites_
            .add<engine::Button>("Accept " + short_name(invite.name) + rest,
                                 [this, id = invite.target] { ask("accept", id); })
            .set_mark("leads");
    });
    show(people_, people_shown_, people_near(position), [this](const Choice& person) {
        auto& button = people_.add<engine::Button>("Invite " + short_name(person.name), [this, person] {
            if (ask("invite_party", person.target)) sheet_.say("You asked " + person.name + " to join you.");
        });
        button.expand({1, 0});
    });
    hint_.set_visible(people_shown_.empty() && company_.party().size() < Company::most);
    leave_.set_visible(!company_.party().empty());
    leave_.set_text(sheet_.shape() == Sheet::Shape::sideways ? "Leave" : "Leave party");
    if (std::exchange(members_, company_.party().size()) != company_.party().size()) sheet_.say({});  // the answer
}

std::vector<PartyRows::Choice> PartyRows::invites() const {
    std::vector<Choice> invites;
    for (const Company::Request& request : company_.requests())
        if (request.incoming && request.kind == "party") invites.push_back({request.id, request.name});
    return invites;
}

// The nearest ones. Who is offered stays so while that makes sense, as people stroll about.
std::vector<PartyRows::Choice> PartyRows::people_near(engine::Vec3 position) const {
    const std::vector<std::string>& party = company_.party();
    if (party.size() >= Company::most) return {};
    struct Person {
        double rank;  // by distance; below 0: offered already
        Choice choice;
    };
    std::vector<Person> near;
    const Table& players = connection_.tables()["world_players"];
    const PlayerColumns column(players);
    for (const Row& player : players) {
        const double away = std::hypot(player.number(column.x) - position.x, player.number(column.z) - position.z);
        const std::string_view actor = player.text(column.actor), name = player.text(column.name);
        if (away > arm_length || actor == connection_.actor_id() ||
            std::ranges::any_of(loners, [&](std::string_view kind) { return actor.starts_with(kind); }) ||
            std::ranges::count(party, name) > 0 || std::ranges::count(invites_shown_, name, &Choice::name) > 0)
            continue;
        const auto shown = std::ranges::find(people_shown_, actor, &Choice::target);
        near.push_back({shown == people_shown_.end() ? away : double(shown - people_shown_.end()),
                        {std::string(actor), std::string(name)}});
    }
    std::ranges::sort(near, {}, &Person::rank);
    std::vector<Choice> people;
    for (std::size_t i = 0; i < std::min(near.size(), most_people); ++i) people.push_back(std::move(near[i].choice));
    return people;
}

bool PartyRows::ask(std::string_view action, std::string_view target) {
    const std::string_view nothing;
    const int request = connection_.call_reducer(
        reducer, {{"action", action}, {"target", target}, {"payload", nothing}, {"revision", std::int64_t{0}}});
    if (request < 0) sheet_.say("The world doesn't answer. Try again.", Tone::warning);
    return request >= 0;
}

}  // namespace game
