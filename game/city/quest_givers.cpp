#include "game/city/quest_givers.h"

#include <fmt/format.h>

#include <cmath>

#include "game/view/writing_scale.h"

namespace game {

using engine::Vec2;

namespace {

constexpr double read_meters = 18;  // from there on one can read their names
constexpr double sign_gap = 4;      // logical pixels
constexpr double letter_size = 18;

}  // namespace

QuestGivers::QuestGivers(const Foreground& front, const CityRules& rules, std::shared_ptr<Wardrobe> wardrobe,
                         WorldLink world)
    : rules_(rules),
      prompt_(front.prompt),
      log_(world, rules.givers),
      dialog_(front.services.ui, front.interface, world, log_),
      letters_{front.interface.theme.fonts().text, letter_size, front.interface.theme.palette().edge, 2},
      name_ink_(front.interface.theme.palette().ink),
      role_ink_(front.interface.theme.palette().pink_ink),
      offered_(front.interface.icons.texture("quest", 16)),
      done_(front.interface.icons.texture("quest_done", 16)) {
    for (const QuestGiver& giver : rules.givers) {
        markers_.push_back({"npc", giver.place});
        people_.push_back({giver, "Talk to " + giver.name + " [E]", Avatar(wardrobe)});
    }
    heard_ = log_.progressed.connect([this, &toasts = front.toasts](const QuestGiver& giver) {
        const bool done = log_.stage(giver) == QuestLog::Stage::done;
        toasts.show(fmt::format("{} · {} / {}{}", giver.title, log_.row(giver)->progress, giver.target,
                                done ? ". " + giver.name + " is waiting." : ""));
    });
}

void QuestGivers::take(const Inventory& inventory) {
    const std::pair now(inventory.progress.level, inventory.progress.experience);
    if (std::exchange(learnt_, now) != now || !log_.known()) log_.refresh();
}

bool QuestGivers::waits(const Person& person) const {
    if (!log_.known()) return false;
    const QuestLog::Stage stage = log_.stage(person.about);
    return stage == QuestLog::Stage::offered || stage == QuestLog::Stage::done;
}

const QuestGivers::Person* QuestGivers::nearest(Vec2 self) const {
    const Person* nearest = nullptr;
    double best = rules_.talks_within;
    for (const Person& person : people_) {
        const double away = (person.about.place - self).length();
        if (!person.avatar.picture() || away > best) continue;
        best = away;
        nearest = &person;
    }
    return nearest;
}

// Reading clothes takes a while, so only one is dressed in a frame. They stand still.
void QuestGivers::dress_next() {
    for (Person& person : people_) {
        if (person.avatar.picture()) continue;
        if (!person.avatar.set_loadout({.armor = person.about.worn, .weapon = person.about.weapon})) continue;
        return person.avatar.present({});
    }
}

void QuestGivers::update(const Moment& now, Enemies enemies) {
    if (!now.place.outdoors()) return;
    for (std::size_t i = 0; i < people_.size(); ++i) markers_[i].kind = waits(people_[i]) ? "quest" : "npc";
    dress_next();
    const Person* near = nearest(now.self);
    if (!near || enemies.engaged) return;
    const bool gives = log_.stage(near->about) == QuestLog::Stage::done;
    prompt_.offer({.text = near->invitation,
                   .take = [this, near] { dialog_.open(near->about); },
                   .by_key = gives || !enemies.hunts,
                   .gives = gives});
}

void QuestGivers::draw(const engine::Painter& painter, const Moment& now, Captions& captions) const {
    if (!now.place.outdoors()) return;
    const double scale = writing_scale(now.screen);
    engine::Lettering letters = letters_;
    letters.scale = scale;
    for (const Person& giver : people_) {
        const QuestGiver& about = giver.about;
        const double away = (about.place - now.self).length();
        if (!giver.avatar.picture() || away > read_meters) continue;
        const engine::Rect person = now.person(now.place.global(about.place));
        const auto& sign = log_.stage(about) == QuestLog::Stage::done ? done_ : offered_;
        const bool signs = waits(giver) && sign;
        const double over = signs ? sign->size.y + sign_gap : 0;  // nor does anybody else write there
        const auto place = [&](Vec2 size) {
            return captions.place({.id = std::hash<std::string>()(about.id),
                                   .away = away,
                                   .figure = person,
                                   .size = size * scale,
                                   .sinks = false});  // there one is asked to talk
        };
        const auto named =
            place({std::max(letters.width(about.role), letters.width(about.name)), over + 2 * letters.line_height()});
        const auto spot = named || !signs ? named : place({sign->size.x, over});
        if (!spot) continue;
        engine::Painter pen = painter.at(now.person_order(now.place.global(about.place)) + 1)
                                  .transformed(engine::Transform::translation({std::round(person.center().x),
                                                                               std::round(spot->y + over * scale)}) *
                                               engine::Transform::scaling(scale));
        if (named) {
            const auto write = [&](const std::string& line, double y, engine::Color ink) {
                letters.draw(pen, line, {-std::floor(letters.width(line) / 2), y}, ink);
            };
            write(about.name, 0, name_ink_);
            write(about.role, letters.line_height(), role_ink_);
        }
        if (signs) pen.region(sign->texture, sign->source, {-sign->size.x / 2, -over, sign->size.x, sign->size.y});
    }
}

}  // namespace game
