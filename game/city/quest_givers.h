#pragma once
// The people of the meadow who have something to do for the player: each stands in a place of its own, a name and a
// sign over the head, and can be talked to.
#include "game/avatar/avatar.h"
#include "game/city/quest_dialog.h"
#include "game/render/map_document.h"
#include "game/ui/foreground.h"
#include "game/view/captions.h"

namespace game {

class QuestGivers {
public:
    struct Person {
        const QuestGiver& about;
        std::string invitation;  // of the prompt
        Avatar avatar;
    };

    QuestGivers(const Foreground& front, const CityRules& rules, std::shared_ptr<Wardrobe> wardrobe, WorldLink world);

    void take(const Inventory& inventory);  // what one has learnt tells that something was done
    struct Enemies {
        bool engaged = false;  // nobody chats in a fight
        bool hunts = false;    // E strikes, unless somebody has a reward: the others have their button
    };
    void update(const Moment& now, Enemies enemies);
    void draw(const engine::Painter& painter, const Moment& now, Captions& captions) const;  // what is over them

    const std::vector<Person>& people() const { return people_; }
    std::span<const MapMarker> markers() const { return markers_; }
    QuestLog& log() { return log_; }
    QuestDialog& dialog() { return dialog_; }

private:
    void dress_next();
    bool waits(const Person& person) const;          // with something new, or a reward
    const Person* nearest(engine::Vec2 self) const;  // that hears the player

    const CityRules& rules_;
    Prompt& prompt_;
    QuestLog log_;
    QuestDialog dialog_;
    const engine::Lettering letters_;
    const engine::Color name_ink_, role_ink_;
    const std::optional<engine::Icon> offered_, done_;
    std::vector<Person> people_;
    std::vector<MapMarker> markers_;                               // one for each
    std::optional<std::pair<std::int64_t, std::int64_t>> learnt_;  // level, experience
    engine::Connection heard_;
};

}  // namespace game
