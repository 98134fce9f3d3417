#pragma once
// King Slime roams his clearing and harms nobody until he is struck. Then he threatens one after the other who is in it
// or strikes him; who watches him finds the moments in which he can be hurt. Who has done their part in the last half
// minute makes him stronger, and is paid when he falls.
#include "local_world/rules/loot.h"
#include "local_world/rules/parties.h"
#include "local_world/rules/realm.h"
#include "local_world/rules/slimes.h"

namespace local_world {

class King {
public:
    struct Cast {
        float range = 0, angle = 360;  // metres, degrees
        int damage = 0;
        std::int64_t warning_msec = 0, rest_msec = 0;
    };
    struct Data {
        std::string id;
        int health = 0;
        float body = 0;
        std::map<std::string, Cast> casts;
        std::map<std::string, std::string> skills;  // by role
        std::vector<Point> clearings;
        double growth = 0, growth_by_companion = 0;  // shares of his health, for each opponent beyond the first player
        int experience = 0;
        std::vector<std::pair<std::string, int>> items;

        static engine::Result<Data> load(const engine::Package& package);
    };

    King(const Realm& realm, Loot& loot, const Ground& ground, const Data& data, engine::Random random);

    const Mob& mob() const { return mob_; }
    void rise();  // in the next clearing, whatever was
    struct Glance {
        std::string_view phase;
        std::size_t opponents = 0;
        std::int64_t reborn_at = 0;  // 0: he lives
    };
    Glance glance() const;

private:
    enum class Phase { idle, awake, angry, furious, dead };
    struct Threat {  // a cast that shows on the ground
        std::string skill;
        Patch patch;
        std::int64_t began_at = 0, lands_at = 0;
    };

    void beat();
    void fight();
    void threaten(const std::string& skill, const Fighter& target);
    void land();
    void feast();
    void open(std::int64_t msec);  // for that long he is hurt more
    void calm_down();
    void was_struck(const Blow& blow);
    void note(std::int64_t account, double deed);  // it fights him
    bool does_their_part(std::int64_t account) const;
    void grow();
    void has_fallen();
    void pay(std::int64_t account);  // for his fall, once, as soon as they are here
    void hop_towards(const Point& place, float metres);
    void be(Phase phase);

    Result<void> choose_role(Visitor& visitor, const std::string& role);
    Result<void> use(Fighter& fighter, const std::string& skill);
    void tell();
    std::vector<Fighter*> near(float metres) const;  // who stand on their feet
    std::vector<Fighter*> prey() const;              // whom he fights
    Fighter& target(const std::vector<Fighter*>& prey);
    bool fights() const { return phase_ != Phase::idle && phase_ != Phase::dead; }

    World& world_;
    Mobs& mobs_;
    Fighters& fighters_;
    Parties& parties_;
    Loot& loot_;
    const Ground& ground_;
    const Data& data_;
    engine::Random random_;

    Mob& mob_;
    std::size_t clearing_ = 0;
    Phase phase_ = Phase::idle;
    std::optional<Hop> hop_;
    std::optional<Threat> threat_;
    std::size_t casts_ = 0;          // since he was struck first
    bool again_ = false;             // the second of two spits
    std::size_t broken_feasts_ = 0;  // in this fight
    std::int64_t began_at_ = 0, rests_until_ = 0, vulnerable_until_ = 0, alone_since_ = 0, reborn_at_ = 0;
    std::int64_t provoked_until_ = 0;
    std::string provoked_by_, after_;  // actors; the latter: whom he fights now
    struct Opponent {
        std::int64_t fought_at = 0;
        double done = 0;           // of late
        std::int64_t paid_at = 0;  // for his fall
        bool knows = false;        // of it: who comes back later isn't told again
    };
    std::map<std::int64_t, Opponent> opponents_;  // by account
    std::map<std::int64_t, std::string> roles_;
    std::map<std::int64_t, std::int64_t> skills_ready_at_;
    std::int64_t tells_at_ = 0;
    engine::Connections connections_;
};

}  // namespace local_world
