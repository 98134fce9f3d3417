#pragma once
// How slimes live: they hop about, notice who strikes them or comes too near, threaten, strike and rest. Everything
// they do shows on the ground before it hurts, and few threaten the same player at a time.
#include "engine/base/random.h"
#include "local_world/rules/fighters.h"

namespace local_world {

class Slimes {
public:
    struct Attack {
        float angle = 0, reach = 0;  // of the ground it strikes: degrees, metres
        float charge = 0;            // metres it storms ahead as it strikes
        int damage = 0;
        bool knocks_down = false;
        std::int64_t warning_msec = 0, rest_msec = 0, again_msec = 0;  // again: from the strike to the next warning
    };
    struct Kind {
        std::string name;
        int health = 0, poise = 0;
        float body = 0;  // metres, radius
        Spoils spoils;
        std::vector<Attack> attacks;  // in turn
        float notices_at = 0;         // metres; 0: only when it or a neighbour is struck
        double flees_below = 0;       // a share of its health; once in a life
        bool stands = false;          // no blow drives it back
    };
    struct Home {
        std::string kind;  // the pictures that show it
        Point place;
    };
    struct Data {
        std::map<std::string, Kind> kinds;
        std::vector<Home> homes;

        static engine::Result<Data> load(const engine::Package& package);
    };
    struct Haunt {  // how those live who aren't of the meadow
        const Ground* ground = nullptr;
        float notices_at = 0;  // metres
        int threats = 1;       // how many of them may threaten the same player
    };

    Slimes(World& world, Mobs& mobs, Fighters& fighters, const Ground& ground, const Data& data, engine::Random random);

    // A visitor, who doesn't come back once it has fallen. Neither may be called while somebody is being struck.
    const Mob& add(std::string id, const Home& home, const Haunt& haunt, double health_factor);
    void remove(const Mob& mob);

    void rise(Mob& mob);  // at home, whatever was; a visitor too
    struct Glance {
        std::string_view mood;
        int damage = 0;              // of its next strike
        std::int64_t reborn_at = 0;  // 0: it lives, or doesn't come back
    };
    std::optional<Glance> glance(const Mob& mob) const;  // nothing: it is no slime of these

private:
    enum class Mood { calm, hunting, warning, resting, fleeing, dead };
    struct Slime {
        Mob* mob = nullptr;
        const Kind* kind = nullptr;
        Point home;
        Haunt haunt;
        bool reborn = true;
        struct Life {
            Mood mood = Mood::calm;
            std::int64_t until = 0;                    // of this mood, where it ends by itself
            std::int64_t hops_at = 0, strikes_at = 0;  // not before
            std::string prey;                          // an actor
            std::optional<Hop> hop;
            Patch aim;
            std::size_t strikes = 0;    // begun so far
            std::int64_t dazed_at = 0;  // the last time that its poise went and it knows of
            bool has_fled = false;
        } life;

        const Attack& attack() const { return kind->attacks[life.strikes % kind->attacks.size()]; }
    };
    struct Person {
        Fighter* fighter = nullptr;
        Point place;
    };

    Slime& settle(std::string id, const Home& home, const Haunt& haunt, int health);
    void beat();
    void live(Slime& slime);
    void move(Slime& slime);
    void idle(Slime& slime);
    void hunt(Slime& slime, const Person& prey);
    void flee(Slime& slime, const Person& from);
    void warn(Slime& slime, const Person& prey);
    void strike(Slime& slime);
    void go_home(Slime& slime);
    void begin_anew(Slime& slime);  // at home, as if nothing had been
    void notice(Slime& slime, const std::string& actor);
    void was_struck(const Mob& mob, const Blow& blow);
    void drive_back(Slime& slime, float yaw, float metres);
    void has_died(const Mob& mob);

    const Person* prey_of(const Slime& slime) const;
    const Person* person(const std::string& actor) const;
    bool is_anyone_near(const Point& place, float metres) const;
    int threats_to(const std::string& actor) const;
    bool is_free(const Slime& slime, const Point& place) const;
    bool jump(Slime& slime, float yaw, float metres, std::int64_t still_msec);

    World& world_;
    Mobs& mobs_;
    Fighters& fighters_;
    const Data& data_;
    engine::Random random_;
    std::vector<Slime> slimes_;
    std::vector<Person> people_;  // as this beat finds them, by actor
    engine::Connections connections_;
};

}  // namespace local_world
