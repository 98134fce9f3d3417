#pragma once
// The people in a fight: what they have left, what they are doing, and what is done to them. Whoever is in the world is
// one of them, whether they fight or not.
#include "game/fighting/fight_book.h"
#include "local_world/outfits.h"
#include "local_world/rules/mobs.h"
#include "local_world/rules/movement.h"
#include "local_world/short_lived.h"

namespace local_world {

struct Gear {  // as the inventory says
    std::string weapon;
    bool mounted = false;
    int attack_power = 0, defence = 0;  // per cent
};

// What an enemy does to a person.
struct Wound {
    std::string by;
    Point from;
    int damage = 0;
    bool knocks_down = false;
    std::string skill;
    bool gel = false;  // holds the feet
};

// What somebody has done and still feels, also in their next connection: nobody is rested for coming anew.
struct Exertion {
    double stamina = 0, energy = 0;
    std::int64_t burst_until = 0, stagger_until = 0, spent_at = 0, fought_at = 0, dash_at = 0, settled_at = 0;
    std::int64_t busy_until = 0;  // with the last blow of the connection before
};

struct Fighter : Exertion {
    std::string actor;
    std::int64_t account = 0;
    Gear gear;
    std::int64_t experience = 0, victories = 0;
    int level = 1;
    double health = 0, max_health = 0, mana = 0;

    struct Action {
        game::Strike strike;
        std::uint32_t seq = 0;
        std::string verb;
        std::int64_t started_at = 0, end_at = 0, hit_at = 0, freeze_until = 0;
        float yaw = 0;
        bool struck = false;           // it has reached its active time
        std::vector<std::string> hit;  // whom
    };
    std::optional<Action> action;  // the last one, also when it is over
    struct Press {
        std::string verb;
        float yaw = 0;
    };
    std::optional<Press> waiting;  // starts when the action ends
    struct Flight {
        game::Strike strike;
        std::string skill;
        Patch path;  // all of its way
        float speed = 0, travelled = 0;
        int damage = 0;
        std::int64_t launched_at = 0;
        std::vector<std::string> hit;
    };
    std::vector<Flight> flights;

    bool guard = false;
    std::int64_t recover_at = 0, safe_until = 0, hurt_until = 0, fell_at = 0, told_at = 0;
    std::int64_t shielded_until = 0;
    double shield = 0;  // the share of a blow that it keeps off
    struct Blow {       // has landed, but the player may not have seen it yet
        Patch patch;
        Wound wound;
        std::int64_t judged_at = 0;
    };
    std::vector<Blow> blows;
    std::uint32_t sequence = 0;
    std::optional<Point> checkpoint;  // where it gets up again; nothing: where everyone does
    bool untold = false;              // something that the tables don't know yet
    struct Strength {
        double health = 0, mana = 0, stamina = 0;
        bool operator==(const Strength&) const = default;
    } told;  // what the tables know

    bool alive() const { return health > 0; }
    Strength strength() const { return {health, mana, stamina}; }
    bool is_player() const { return account > 0; }  // the others are the world's own
    Condition condition() const { return {account, health, mana, experience, victories}; }
};

class Fighters {
public:
    struct Data {
        Point revival;
        std::int64_t safe_msec = 0, calm_msec = 0;  // after a revival; after the last blow, before health returns
        double health = 0, health_a_level = 0, health_back = 0, damage_a_level = 0;  // shares but the first two
        double experience = 0, experience_power = 0;                                 // for the first level
        int last_level = 0;

        std::int64_t experience_after(int level) const;  // to the next one
        int level_of(std::int64_t experience) const;
        static engine::Result<Data> load(const engine::Package& package);
    };

    struct Rulebook {  // what stays as it is while the world runs
        const Ground& ground;
        const game::FightBook& fights;
        const Data& people;
    };

    Fighters(World& world, Store& store, Movement& movement, CombatEvents& events, Mobs& mobs, const Rulebook& rules);

    void enter(const std::string& actor, std::int64_t account, Condition condition = {});  // as it was saved
    void equip(const std::string& actor, const Gear& gear);
    void leave(const std::string& actor);
    const Point& revival() const { return data_.revival; }  // where the fallen are again, on the meadow
    void save();                                            // what they have left and learned

    Fighter* find(const std::string& actor);
    Fighter* find(std::int64_t account);
    const Fighter* find(std::int64_t account) const { return const_cast<Fighters*>(this)->find(account); }
    // Nobody rides in rooms: neither in through a door, nor inside.
    bool indoors(const Fighter& fighter) const { return !ground_.holds(place_of(fighter)); }
    Result<void> may_go_in(const Fighter& fighter) const;
    Result<void> may_mount(const Fighter& fighter) const;
    const Point& place_of(const Fighter& fighter) const;
    template <class Visit>
    void each(Visit visit) {
        for (auto& [actor, fighter] : fighters_) visit(fighter);
    }

    Result<void> press(Fighter& fighter, const Fighter::Press& press);
    void set_level(Fighter& fighter, int level);

    bool wound(Fighter& fighter, const Wound& wound);  // false: it didn't touch
    // By a blow on the ground where the fighter stands. A player who is far away sees it late: whose answer still
    // leaves that ground in time is not hit.
    bool wound(Fighter& fighter, const Wound& wound, const Patch& patch);
    void heal(Fighter& fighter, double health, double mana, const std::string& by);
    void reward(Fighter& fighter, std::int64_t experience);
    void reward(std::int64_t account, std::int64_t experience);  // also who isn't here
    struct Progress {
        int level = 1;
        std::int64_t experience = 0;
    };
    Progress progress(std::int64_t account) const;  // also of who isn't here
    double most_mana() const { return book_.resources().mana; }
    void move(Fighter& fighter, const Point& place, std::optional<float> looks = {});  // by the world; a yaw
    void revives_at(Fighter& fighter, const std::optional<Point>& place);              // nothing: where everyone does
    bool can_be_struck(const Fighter& fighter) const;
    bool is_away(const Fighter& fighter) const { return movement_.is_away(fighter.actor); }
    // The state as the tables tell it, for replies that carry it.
    engine::Json state_of(const Fighter& fighter) const;

    // Skills "king:…" are somebody else's business.
    using PartySkill = std::function<Result<void>(Fighter&, const std::string& skill)>;
    void on_party_skill(PartySkill use) { party_skill_ = std::move(use); }

    engine::Signal<Fighter&> fell;
    engine::Signal<Fighter&> changed;  // its health, mana or place, for those who show them

private:
    std::int64_t free_at(const Fighter& fighter, std::string_view verb) const;
    Result<void> begin(Fighter& fighter, const Fighter::Press& press, std::int64_t at);
    Result<void> burst(Fighter& fighter);
    void settle(Fighter& fighter);  // what time has given back and taken
    void break_guard(Fighter& fighter);
    void hold(const Fighter& fighter, std::int64_t until);  // it can't walk, as soon as its game knows
    std::int64_t lateness(const Fighter& fighter) const;
    std::int64_t known_at(const Fighter& fighter) const;  // what happens to it now, by its game
    void beat(Fighter& fighter);
    bool stands_on(const Fighter& fighter, const Patch& patch) const;  // what sweeps it hits nobody above
    void judge_blows(Fighter& fighter);
    void strike(Fighter& fighter);
    void fly(Fighter& fighter);
    void land(Fighter& fighter, const Patch& patch, const game::Strike& strike, int damage, const std::string& skill,
              std::vector<std::string>& already);
    void revive(Fighter& fighter);
    void keep(const Condition& condition);  // of somebody who isn't here
    Result<std::optional<Condition>> condition(std::int64_t account) const;
    void tell(Fighter& fighter);
    void tell(Fighter& fighter, std::string state);  // as everyone sees it
    int damage_of(const Fighter& fighter, const game::Strike& strike) const;

    World& world_;
    Store& store_;
    Movement& movement_;
    CombatEvents& events_;
    Mobs& mobs_;
    const Ground& ground_;
    const game::FightBook& book_;
    const Data& data_;
    PartySkill party_skill_;
    std::map<std::string, Fighter> fighters_;                  // by actor
    ShortLived<std::int64_t, Exertion> exertions_{60 * 1000};  // of those who have left, by account
    std::map<std::int64_t, Condition> unsaved_;                // of those who aren't here: it couldn't be written yet
    engine::Connections connections_;
};

}  // namespace local_world
