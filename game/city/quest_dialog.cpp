#include "game/city/quest_dialog.h"

#include <fmt/format.h>

#include "engine/ui/ui.h"

namespace game {

void QuestDialog::open(const QuestGiver& giver) {
    if (inquiry_ && inquiry_->busy()) return;
    giver_ = &giver;
    inquiry_.reset();
    sheet_ = ui_.add<Sheet>(interface_, SheetForm{.title = giver.name + " · " + giver.role,
                                                  .icon = "quest",
                                                  .corner = {1, 0.5},  // one sees who speaks
                                                  .apart = {-32, 0}});
    engine::Column& body = sheet_->body();
    set_tone(body.add<engine::Label>(giver.title), Tone::news);
    words_ = &add_words(body, "");
    auto& progress = body.add<engine::Row>(12);
    bar_ = &progress.add<engine::ProgressBar>(static_cast<double>(giver.target));
    bar_->set_shows_percent(false);
    bar_->expand({1, 0});
    bar_->align(engine::Align::fill, engine::Align::center);
    count_ = &progress.add<engine::Label>();
    add_words(body, "Reward: " + giver.reward, Tone::quiet);
    action_ = &body.add<engine::Button>("", [this] { act(); });
    inquiry_.emplace(world_, *sheet_, sheet_->line());
    list_failed_ = false;
    show();
    sheet_->open();
    tasks_.start(ask("list"));
}

void QuestDialog::act() {
    const QuestLog::Stage stage = log_.stage(*giver_);
    tasks_.start(ask(list_failed_                        ? "list"  // never takes anything by an old answer
                     : stage == QuestLog::Stage::offered ? "accept"
                     : stage == QuestLog::Stage::done    ? "complete"
                                                         : "list"));
}

engine::Task<> QuestDialog::ask(std::string_view action) {
    engine::Json question = {{"action", action}, {"actorId", world_.actor_id()}, {"npcId", giver_->id}};
    const auto answer = co_await inquiry_->ask("/api/quests", std::move(question), "Checking your quest…");
    list_failed_ = !answer && (list_failed_ || action == "list");
    if (answer) log_.take(*answer);
    show();
    if (!answer || action != "complete") co_return;
    sheet_->hide();
    if (on_reward) on_reward();
    won.emit({.title = "Thank you", .line = giver_->title + " · " + giver_->reward});
}

void QuestDialog::show() {
    const QuestLog::Row* row = log_.row(*giver_);
    const std::int64_t progress = row ? row->progress : 0;
    bar_->set_value(static_cast<double>(progress));
    count_->set_text(fmt::format("{} / {}", progress, giver_->target));
    const QuestLog::Stage stage = log_.stage(*giver_);
    words_->set_text(stage == QuestLog::Stage::rewarded ? giver_->thanks : giver_->description);
    action_->set_enabled(list_failed_ || stage != QuestLog::Stage::rewarded);
    action_->set_text(list_failed_                          ? "Retry"
                      : stage == QuestLog::Stage::offered   ? "Accept quest"
                      : stage == QuestLog::Stage::under_way ? "Check progress"
                      : stage == QuestLog::Stage::done      ? "Receive reward"
                                                            : "Completed");
    set_purpose(*action_, list_failed_ || stage == QuestLog::Stage::under_way ? Purpose::refresh : Purpose::confirm);
    if (list_failed_ || stage == QuestLog::Stage::offered || stage == QuestLog::Stage::done)
        sheet_->lead_with(*action_);
    else
        sheet_->lead_out();
}

}  // namespace game
