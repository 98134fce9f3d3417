#pragma once
// How slimes live: they hop about, notice who strikes them or comes too near, threaten, strike and rest. Everything
// they do shows on the ground before it hurts, and a player is threatened by one of them at a time.
#include "engine/base/random.h"
#include "local_world/rules/fighters.h"

namespace local_world {

class Slimes {
public:
    struct Kind {
        std::string name;
        int health = 0, poise = 0, damage = 0;
        Spoils spoils;
        float angle = 0, reach = 0;                                    // of the ground it strikes: degrees, metres
        float charge = 0;                                              // metres it storms ahead as it strikes
        float notices_at = 0;                                          // metres; 0: only when struck
        std::int64_t warning_msec = 0, rest_msec = 0, again_msec = 0;  // again: from one strike to the next warning
        double flees_below = 0;                                        // a share of its health; once in a life
    };
    struct Home {
        std::string kind;
        Place place;
    };
    struct Data {
        std::map<std::string, Kind> kinds;  // by the pictures that show it
        std::vector<Home> homes;

        static engine::Result<Data> load(const engine::Package& package);
    };

    Slimes(World& world, Foes& foes, Fighters& fighters, const Ground& ground, const Data& data, engine::Random random);

private:
    enum class Mood { calm, hunting, warning, resting, fleeing, dead };
    struct Hop {
        Place from, to;
        std::int64_t leaves_at = 0, lands_at = 0;
    };
    struct Slime {
        Foe* foe = nullptr;
        const Kind* kind = nullptr;
        Place home;
        Mood mood = Mood::calm;
        std::int64_t until = 0;                    // of this mood, where it ends by itself
        std::int64_t hops_at = 0, strikes_at = 0;  // not before
        std::string prey;                          // an actor
        std::optional<Hop> hop;
        Patch aim;
        std::int64_t dazed_at = 0;  // the last time that its poise went and it knows of
        bool has_fled = false;
    };
    struct Person {
        Fighter* fighter = nullptr;
        Place place;
    };

    void beat();
    void live(Slime& slime);
    void move(Slime& slime);
    void idle(Slime& slime);
    void hunt(Slime& slime, const Person& prey);
    void flee(Slime& slime, const Person& from);
    void warn(Slime& slime, const Person& prey);
    void strike(Slime& slime);
    void go_home(Slime& slime);
    void sleep(Slime& slime);
    void notice(Slime& slime, const std::string& actor);
    void was_struck(const Foe& foe);
    void has_died(const Foe& foe);

    const Person* prey_of(const Slime& slime) const;
    const Person* person(const std::string& actor) const;
    float nearest_person(const Place& place) const;  // metres
    bool is_threatened(const std::string& actor) const;
    bool is_free(const Slime& slime, const Place& place) const;
    bool jump(Slime& slime, float yaw, float metres, std::int64_t still_msec);

    World& world_;
    Foes& foes_;
    Fighters& fighters_;
    const Ground& ground_;
    const Data& data_;
    engine::Random random_;
    std::vector<Slime> slimes_;
    std::vector<Person> people_;  // as this beat finds them
    engine::Connections connections_;
};

}  // namespace local_world
