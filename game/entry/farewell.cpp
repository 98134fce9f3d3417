#include "game/entry/farewell.h"

#include <fmt/format.h>

#include "engine/ui/ui.h"

namespace game {

void Farewell::follow(WorldConnection& connection) {
    heard_.clear();
    heard_.push_back(connection.account_changed.connect([this](const SessionProfile& profile) { hear(profile); }));
    heard_.push_back(connection.recovery_changed.connect([this, &connection] { meet(connection); }));
}

// Somebody else is signed in, or the guest has an address now, or the session is over.
void Farewell::hear(const SessionProfile& profile) {
    if (!profile.guest() || (!profile.id.empty() && profile.id != id_)) forget();
}

void Farewell::meet(const WorldConnection& connection) {
    const SessionProfile& profile = connection.session_profile();
    if (!connection.character_ready() || !profile.guest()) return;
    const Table& players = connection.tables()["world_players"];
    id_ = profile.id;
    name_ = players.find(players.column("actorId"), connection.actor_id())->text(players.column("name"));
}

engine::Task<bool> Farewell::agrees(std::string_view go) {
    const bool again = answer_ && go == go_;
    answer(again);
    if (again) co_return false;  // who asked first goes
    if (name_.empty()) co_return true;
    go_ = go;
    const engine::Pending<bool> answered = answer_.emplace(services_.scheduler);
    ask();
    co_return co_await answered;
}

// The answers stand below each other: names are long.
void Farewell::ask() {
    question_ = services_.ui.add<Sheet>(
        interface_, SheetForm{.title = name_, .icon = "character", .width = 400, .closer = "Cancel"});
    question_->on_close_request = [this] { answer(false); };
    auto& column = question_->body().add<engine::Column>(interface_.theme.points(12));
    auto& words = column.add<engine::Label>(
        fmt::format("{} is a guest. Without an email address this character can't come back.", name_));
    words.set_wrap(true);
    auto& keeps = column.add<engine::Button>(fmt::format("Keep {}", name_), [this] { keep(); });
    set_leading(set_purpose(keeps, Purpose::confirm));
    auto& go = column.add<engine::Button>(fmt::format("{} all the same", go_), [this] { answer(true); });
    set_purpose(go, Purpose::leave);
    question_->open();
}

void Farewell::answer(bool agreed) {
    if (!answer_) return;
    question_->hide();
    std::exchange(answer_, {})->resolve(agreed);
}

void Farewell::keep() {
    answer(false);
    keeps_ = true;
    if (engine::Page* page = services_.host.page()) page->call("BrackenfoldBoot.keep", engine::Json::array({name_}));
    leave_();
}

}  // namespace game
