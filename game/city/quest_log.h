#pragma once
// What the people of the city want of the player, and how far that is. The world counts and rewards; here is what it
// said last.
#include "engine/files/files.h"
#include "game/net/world_link.h"

namespace game {

struct QuestGiver {
    std::string id, name, role;
    engine::Color tint;
    engine::Vec2 place;             // in the starting area
    std::vector<std::string> worn;  // kinds of clothes, in order
    std::string weapon;
    std::string quest, title, description, reward;
    std::string thanks;       // which says who has something to do next
    std::int64_t target = 0;  // so much is to be done
};

struct CityRules {
    double talks_within = 0;  // metres
    std::vector<QuestGiver> givers;

    static engine::Result<CityRules> load(const engine::Package& package);
};

class QuestLog {
public:
    enum class Stage : std::uint8_t { offered, under_way, done, rewarded };
    struct Row {
        std::int64_t progress = 0;
        bool rewarded = false;
    };

    QuestLog(WorldLink world, const std::vector<QuestGiver>& givers) : world_(world), givers_(givers) {
        heard_ = world_.status_changed().connect([this](const WorldStatus&) {
            if (world_.ready() && !known_ && !asking_) refresh();
        });
    }

    void refresh();  // asks the world, unless it is about to answer or doesn't know the player yet
    void take(const engine::Json& reply);

    bool known() const { return known_; }  // the world has told once
    const Row* row(const QuestGiver& giver) const;
    Stage stage(const QuestGiver& giver) const;

    engine::Signal<const QuestGiver&> progressed;

private:
    engine::Task<> ask();

    const WorldLink world_;
    const std::vector<QuestGiver>& givers_;
    std::map<std::string, Row, std::less<>> rows_;  // by quest; none: not accepted
    bool known_ = false, asking_ = false, again_ = false;
    engine::Epoch told_;
    engine::Connection heard_;
    engine::Tasks tasks_;
};

}  // namespace game
