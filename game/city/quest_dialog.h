#pragma once
// Talking to somebody who has a quest. What it shows and offers follows from the world's last answer alone.
#include "engine/ui/slider.h"
#include "game/city/quest_log.h"
#include "game/hud/victory_band.h"
#include "game/ui/inquiry.h"
#include "game/ui/sheet.h"

namespace game {

class QuestDialog {
public:
    QuestDialog(engine::Ui& ui, const Interface& interface, WorldLink world, QuestLog& log)
        : ui_(ui), interface_(interface), world_(world), log_(log) {}

    void open(const QuestGiver& giver);  // not while an answer is awaited
    std::function<void()> on_reward;     // something came into the bag
    engine::Signal<const Victory&> won;  // with it

private:
    void act();
    engine::Task<> ask(std::string_view action);
    void show();

    engine::Ui& ui_;
    const Interface& interface_;
    const WorldLink world_;
    QuestLog& log_;

    const QuestGiver* giver_ = nullptr;
    engine::Owned<Sheet> sheet_;
    std::optional<Inquiry> inquiry_;
    engine::Label* words_ = nullptr;
    engine::ProgressBar* bar_ = nullptr;
    engine::Label* count_ = nullptr;
    engine::Button* action_ = nullptr;
    bool list_failed_ = false;  // nobody knows how far it is
    engine::Tasks tasks_;
};

}  // namespace game
