#include "game/sluice/expedition_dialog.h"

#include <fmt/format.h>

#include "engine/base/utf8.h"
#include "engine/ui/ui.h"
#include "game/items/card_tile.h"
#include "game/live/player_columns.h"
#include "game/places/sluice_plan.h"

namespace game {
namespace {

// What everybody brings home, as the world pays it.
constexpr int hp_potions = 2, mana_potions = 1, experience = 120;

}  // namespace

void ExpeditionDialog::open(bool under_way, std::function<void()> enter) {
    rows_.reset();
    sheet_ = ui_.add<Sheet>(interface_,
                            SheetForm{.title = "SAKURA SLUICE · 1–3 adventurers", .icon = "party", .width = 760});
    engine::Grid& halves = sheet_->add_grid({.upright = 1, .sideways = 2, .desktop = 2});
    auto& about = halves.add<engine::Column>();
    auto& people = halves.add<engine::Column>();
    for (engine::Control* half : {&about, &people}) half->expand({1, 0});
    engine::Label& what =
        about.add<engine::Label>(fmt::format("Three slime packs. One Slime Foreman.\n"
                                             "Your own loot: {} HP + {} MP potion, an elemental stone and {} XP.\n"
                                             "Gather all friends beside this entrance, then enter together.",
                                             hp_potions, mana_potions, experience));
    what.set_wrap(true);
    party_ = &add_words(about, "", Tone::news);
    enter_ = &about.add<engine::Button>("", [this, go = std::move(enter)] {
        sheet_->hide();  // first: nobody travels while a dialog is open
        go();
    });
    sheet_->lead_with(*enter_);
    left_out_ = &add_words(about, "");
    say(*left_out_, "", Tone::warning);
    show_loot(people);
    rows_.emplace(*sheet_, people, world_, company_);
    refresh(under_way);
    sheet_->open();
}

// The same in pictures, for those who don't read the lines.
void ExpeditionDialog::show_loot(engine::Control& part) {
    const GearCards cards(items_.catalog, items_.cards);
    auto& row = part.add<engine::Flow>(8);
    for (const auto& [kind, count] :
         {std::pair{"hp_potion", hp_potions}, {"mana_potion", mana_potions}, {"stone_ember", 1}}) {
        const OwnedItem item{.kind = kind};
        row.add<CardTile>(items_, interface_.theme, cards, CardStack{&item, count}, nullptr)
            .set_pointer_use(engine::PointerUse::ignore);
    }
}

void ExpeditionDialog::update(const Moment& now, bool under_way) {
    if (!sheet_ || !sheet_->visible()) return;
    rows_->update(now);
    if (shown_ != std::pair(company_.revision(), under_way)) refresh(under_way);
    const std::string out = left_out(now.place.global(now.self));
    if (const std::string line = out.empty() ? "" : "Stays outside: " + out; line != left_out_->text())
        say(*left_out_, line, Tone::warning);
}

std::string ExpeditionDialog::left_out(engine::Vec3 position) const {
    const Table &players = world_.tables()["world_players"], &mounts = world_.tables()["world_mounts_v1"];
    const PlayerColumns column(players);
    std::string names;
    for (const Company::Member& member : company_.members()) {
        if (member.self || member.place.starts_with(SluicePlan::id)) continue;  // who has gone ahead waits there
        const Row* row = players.find(column.name, member.name);
        const Row* mount = row ? mounts.find(mounts.column("actorId"), row->text(column.actor)) : nullptr;
        const auto away = [&] {
            const engine::Vec3 place = column.position(*row);
            return std::hypot(place.x - position.x, place.z - position.z) > SluicePlan::comes_along;
        };
        const std::string why = !member.online                                      ? "offline"
                                : !member.pastime.empty()                           ? engine::lower_case(member.pastime)
                                : !row || away()                                    ? "too far away"
                                : member.health <= 0                                ? "down"
                                : mount && mount->boolean(mounts.column("mounted")) ? "riding"
                                                                                    : "";
        if (!why.empty()) names += (names.empty() ? "" : " / ") + member.name + " · " + why;
    }
    return names;
}

void ExpeditionDialog::refresh(bool under_way) {
    shown_ = {company_.revision(), under_way};
    const std::vector<std::string>& party = company_.party();
    std::string names;
    for (const std::string& name : party) names += (names.empty() ? "" : " / ") + name;
    party_->set_text("Party · " + (party.empty() ? "Solo — invite a nearby friend" : names));
    enter_->set_text(under_way ? "Rejoin your expedition" : party.size() > 1 ? "Enter together" : "Enter solo");
}

}  // namespace game
