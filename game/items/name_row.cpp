#include "game/items/name_row.h"

#include "game/net/world_connection.h"
#include "game/ui/purpose.h"

namespace game {

using engine::Json;

namespace {

constexpr char policy_file[] = "ports/player-qol-v1/policy-v1.json";

}  // namespace

engine::Result<NamingPolicy> NamingPolicy::load(const engine::Package& package) {
    return engine::read_document(package, policy_file, [](const engine::JsonReader& json) {
        return NamingPolicy{json["naming"]["endpoint"].text(),
                            static_cast<std::size_t>(json["naming"]["maxLength"].integer())};
    });
}

NameRow::NameRow(WorldConnection& connection, const NamingPolicy& policy)
    : Box(Axis::along), connection_(connection), policy_(policy) {
    auto& row = add<engine::Row>();
    row_ = &row;
    caption_ = &row.add<engine::Label>("NAME");
    set_tone(*caption_, Tone::heading);
    caption_->align(engine::Align::start, engine::Align::center);
    name_ = &row.add<engine::LineEdit>("Character name");
    name_->expand({1, 0});
    name_->set_max_length(policy.max_length);
    name_->set_read_only(true);
    save_ = &row.add<engine::Button>("Save", [this] { tasks_.start(save_name()); });
    set_leading(set_purpose(*save_, Purpose::confirm));
    save_->set_enabled(false);
    name_->on_submit = [this] { save_->press(); };
    name_->on_change = [this] { show_save(); };
    hint_ = &add<engine::Label>();
    hint_->set_wrap(true);
    hint_->expand({1, 0});
    hint_->align(engine::Align::fill, engine::Align::center);
    inquiry_.emplace(connection, row, *hint_);
    tasks_.start(load_name());
}

void NameRow::fit(Room room) {
    constexpr double longest_name = 290;
    room_ = room;
    set_axis(room == Room::wide ? Axis::across : Axis::along);
    row_->set_axis(room == Room::little ? Axis::along : Axis::across);
    caption_->set_visible(room >= Room::usual);
    name_->set_minimum_size({room == Room::wide ? longest_name : 0, 0});
    show_save();
}

// Where there is little room, the button takes that of the hint as soon as there is something to save.
void NameRow::show_save() {
    const bool little = room_ == Room::little, edited = name_->text() != current_name_;
    save_->set_visible(!little || edited);
    if (little && edited) hint_->set_visible(false);
}

engine::Task<> NameRow::load_name() {
    const engine::Guard session(connection_.session_epoch());
    Json question = {{"action", "read"}};
    const auto answer = co_await inquiry_->ask(policy_.endpoint, std::move(question), "Checking your name…");
    if (!answer || !session.holds()) co_return;
    const bool registered = engine::bool_or(*answer, "registered", false);
    current_name_ = engine::text_or(*answer, "name");
    name_->set_text(current_name_);
    name_->set_read_only(!registered);
    save_->set_enabled(registered);
    show_save();
    say(*hint_,
        registered ? "3–18 letters, digits or underscores. Names are unique."
                   : "Register an account to choose a unique name.",
        Tone::quiet);
}

engine::Task<> NameRow::save_name() {
    const engine::Guard session(connection_.session_epoch());
    Json wish = {{"action", "rename"}, {"name", name_->text()}, {"expectedName", current_name_}};
    const auto answer = co_await inquiry_->ask(policy_.endpoint, std::move(wish), "Saving name…");
    if (!answer || !session.holds()) co_return;
    current_name_ = engine::text_or(*answer, "name");
    name_->set_text(current_name_);
    show_save();
    say(*hint_, "Name saved.", Tone::news);
    // Everybody learns the new name when the character comes back.
    if (engine::bool_or(*answer, "changed", false)) connection_.reenter_world("Character name updated");
}

}  // namespace game
