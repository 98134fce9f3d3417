/*
 * Shows the party in a sheet: role buttons and duties in one half, member cards and the invite
 * rows in the other. open() builds a new sheet with its controls; update() then runs the rows in
 * each call, but redoes role and cards only when the revisions of king and company differ from
 * those in shown_. open() and on_fit clear shown_ to force that. The raw pointers lead to controls
 * of the current sheet, so update() returns before it touches them when no sheet is visible.
 */
#include "game/social/party_dialog.h"

#include <fmt/format.h>

#include <algorithm>

#include "game/social/chat_log.h"
#include "game/ui/button_margins.h"
#include "game/ui/labels.h"

namespace game {

// One of the party: who, in which role, and how much health is left. Or a place that is free.
class PartyDialog::MemberCard final : public engine::Control {
public:
    // A card made this way has an empty told_, by which draw() knows a free place.
    explicit MemberCard(const DesignTheme& theme) : theme_(theme) { expand({1, 0}); }
    MemberCard(const DesignTheme& theme, std::string_view name, std::string_view role, double health, double most,
               std::string_view away = {})
        : MemberCard(theme) {
        name_ = shown_line(name);
        role_ = engine::upper_case(role);
        health_ = away.empty() ? fmt::format("{:.0f}/{:.0f} HP", health, most) : std::string(away);
        // A maximum below 1 counts as 1, so nothing is divided by zero. Health 30 of 120 gives
        // 0.25; the clamp keeps the bar from outgrowing its track.
        share_ = std::clamp(health / std::max(1.0, most), 0.0, 1.0);
        told_ = fmt::format("{} · {}{}{}", name_, role_, role_.empty() ? "" : " · ", health_);
    }
    std::string_view text() const override { return told_; }

protected:
    double measure_width() const override { return theme_.points(112); }
    // Must match what draw() stacks up: 8 points, a line, 2, the bar's 6, 2, a line and 8 again.
    // That is two lines and 26 points, as twice 8 plus 10 is here.
    double measure_height(double) const override {
        return std::ceil(2 * (lettering().line_height() + theme_.points(8)) + theme_.points(10));
    }
    void draw(const engine::Painter& painter) const override {
        engine::Painter pen = painter;
        const Palette& colors = theme_.palette();
        const engine::Lettering letters = lettering();
        const double pad = theme_.points(8), width = size().x - 2 * pad, bar = theme_.points(6),
                     top = pad + letters.line_height() + theme_.points(2);
        theme_.box(colors.edge, colors.edge)->draw(pen, {0, 0, size().x, size().y});
        if (told_.empty())
            return letters.draw(
                pen, free,
                {std::round((size().x - letters.width(free)) / 2), std::round((size().y - letters.line_height()) / 2)},
                colors.disabled_text);
        // Measured first, as the name gets only what the role leaves: of a width of 200 with a
        // role of 60 and a pad of 8, 132 remain.
        const double role = letters.width(role_);
        letters.draw(pen, role_, {pad + width - role, pad}, colors.pink_ink);
        letters.draw(pen, letters.shorten(name_, width - role - pad), {pad, pad}, colors.ink);
        pen.rect({pad, top, width, bar}, colors.track);
        pen.rect({pad, top, std::round(width * share_), bar}, colors.pink);
        letters.draw(pen, health_, {pad, top + bar + theme_.points(2)}, colors.muted);
    }

private:
    static constexpr std::string_view free = "Free";
    const DesignTheme& theme_;
    std::string name_, role_, health_;
    double share_ = 0;
    std::string told_;
};

PartyDialog::PartyDialog(const Foreground& front, WorldLink world, const Company& company, const King& king,
                         std::function<void()> open_skills)
    : front_(front),
      world_(world),
      company_(company),
      policy_(king.policy()),
      king_(king.news()),
      open_skills_(std::move(open_skills)) {}

void PartyDialog::open() {
    if (!world_.ready() || !world_.king_supported())
        return front_.toasts.show("Party is not available on this server yet");
    // These point into the former sheet, which is about to be replaced. on_fit tests about_, so it
    // may run before the new label is there.
    roles_.clear();
    about_ = nullptr;
    sheet_ = front_.services.ui.add<Sheet>(
        front_.interface, SheetForm{.title = "PARTY", .icon = "party", .width = 880, .phone_width = 680});
    sheet_->on_fit = [this] {
        const bool roomy = sheet_->shape() == Sheet::Shape::desktop;
        sheet_->set_title(roomy ? "PARTY · maximum 3 players including you" : "PARTY · maximum 3");
        for (const Role& role : roles_) {
            role.button->restyle().font = front_.interface.theme.fonts().text;
            role.button->restyle().font_size =
                roomy ? front_.interface.theme.body_font() : front_.interface.theme.small_font();
            set_margins(*role.button, {4, 8, 4, 8});  // three have to fit side by side
            set_margins(*role.way, {4, 8, 4, 8});
            role.way->restyle().font = role.button->own_look()->font;  // it has many words
            role.way->restyle().font_size = role.button->own_look()->font_size;
        }
        if (about_) about_->set_visible(roomy);  // phones have less room
        // How many free cards there are depends on the shape, so the next update() has to build
        // them again.
        shown_.reset();
    };
    // The party stands beside what one can be in it: nobody has to scroll to invite a friend.
    engine::Grid& halves = sheet_->add_grid({.upright = 1, .sideways = 2, .desktop = 2});
    auto& body = halves.add<engine::Column>();
    auto& people = halves.add<engine::Column>();
    for (engine::Control* half : {&body, &people}) half->expand({1, 0});
    const auto add_text = [](engine::Control& column, std::string text) -> engine::Label& {
        auto& label = column.add<engine::Label>(std::move(text));
        label.set_wrap(true);
        return label;
    };
    about_ =
        &add_text(body, "Invite nearby friends. Teammates appear beside your avatar. Use Party chat to coordinate.");
    for (engine::Label* words :
         {about_, &add_text(body, "King Slime lives in the meadow: find it and fight in the world.")})
        set_tone(*words, Tone::quiet);

    role_ = &add_text(body, {});
    engine::Grid& grid = sheet_->add_grid({.upright = 3, .sideways = 3, .desktop = 3}, body);
    auto& duties = body.add<engine::Margin>();  // all in one place, so that nothing below moves
    no_duty_ = &add_text(duties, "Each role has a skill that helps all of you against the King.");
    set_tone(*no_duty_, Tone::quiet);
    for (const KingPolicy::Role& role : policy_.roles) {
        // The click keeps a reference to the policy's own entry, not to a copy, so policy_.roles
        // must stay as it is while the sheet lives.
        auto& button = grid.add<engine::Button>(role.label + " · " + in_words(role.skill),
                                                [this, &role] { rows_->ask("king_role", role.key); });
        set_picture(button, role.icon);
        button.set_icon_above(true);
        button.expand({1, 0});
        auto& duty = duties.add<engine::Column>();
        duty.set_keeps_room(true);
        add_text(duty, role.description);
        auto& way = duty.add<engine::Button>("Open Skills · put " + in_words(role.skill) + " in a slot", [this] {
            sheet_->hide();
            open_skills_();
        });
        // show_role() pairs this list with policy_.roles by index, so each role needs exactly one
        // entry here.
        roles_.push_back({&button, &duty, &way});
    }
    members_ = &sheet_->add_grid({.upright = 2, .sideways = 2, .desktop = 2}, people);  // names are long
    // Comes after the grid of cards, so that the rows are added below it. The rows of a former
    // sheet end here.
    rows_.emplace(*sheet_, people, world_, company_);
    shown_.reset();
    sheet_->open();
}

void PartyDialog::update(const Moment& now) {
    if (!sheet_ || !sheet_->visible()) return;
    rows_->update(now);
    const std::pair news{king_.revision(), company_.revision()};
    // An empty shown_ equals no pair, so the first update after a reset gets through.
    if (std::exchange(shown_, news) == news) return;
    show_role();
    show_members();
}

void PartyDialog::show_role() {
    const KingState& state = king_.state();
    // While this is null, no button is on and the general line shows in the duty's place. The loop
    // compares addresses, so it has to point into policy_.roles.
    const KingPolicy::Role* own = policy_.role(state.role);
    role_->set_text("Your role: " + (state.role.empty() ? "Choose below" : engine::upper_case(state.role)));
    no_duty_->set_visible(!own);
    for (std::size_t i = 0; i < roles_.size(); ++i) {
        roles_[i].button->set_on(&policy_.roles[i] == own);
        roles_[i].button->set_enabled(!state.role_is_fixed());
        roles_[i].duty->set_visible(&policy_.roles[i] == own);
    }
}

// Nothing moves when the party forms, where there is room for that.
void PartyDialog::show_members() {
    // Only a minimum: members beyond it still get a card, and free cards fill up the rest. One
    // member in a sideways sheet makes one card and one free place.
    const std::size_t places = sheet_->shape() == Sheet::Shape::sideways ? 2 : Company::most;
    members_->clear();
    const DesignTheme& theme = front_.interface.theme;
    const std::vector<KingState::Member>& present = king_.state().party;
    for (const KingState::Member& member : present)
        members_->add<MemberCard>(theme, member.name, member.role, member.health, member.max_health);
    // Matched by name: with Ana in the King's list, and Ana and Bo in the company, only Bo is
    // added here. Offline members come with a health of 0, so their bar is empty; an empty pastime
    // lets the card show the numbers.
    for (const Company::Member& member : company_.members())  // the King doesn't know who has just come, or is away
        if (std::ranges::count(present, member.name, &KingState::Member::name) == 0)
            members_->add<MemberCard>(theme, member.name, "", member.online ? member.health : 0, member.max_health,
                                      member.online ? member.pastime : "Offline");
    while (members_->children().size() < places) members_->add<MemberCard>(theme);
}

}  // namespace game
