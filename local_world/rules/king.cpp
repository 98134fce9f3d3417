#include "local_world/rules/king.h"

namespace local_world {

using engine::Json;

namespace {

constexpr float sight = 24;  // metres: for whoever is nearer he moves about
// Around the middle of his clearing: where he goes, whom he fights, and from where anybody can strike him.
constexpr float roams = 7, fights_within = 12, reach = 18;
constexpr float elbow_room = 0.5f;
constexpr double feeds_on_falls = 0.026, feast_a_second = 0.02;
constexpr double angry_below = 0.6, furious_below = 0.25;
constexpr double feasts_below[] = {0.6, 0.3};  // one after every third cast, until somebody breaks it
constexpr int calm = 1'000'000;                // poise that nobody breaks
constexpr int feast_poise = 55;  // for each who stands against him, two at least: alone one hardly breaks it
constexpr double open_damage = 1.5;
constexpr double angry_warning = 0.88, furious_rest = 0.6;  // shares of the usual times
constexpr double changes_target = 0.25;                     // how often he doesn't take the nearest
constexpr float crushes_within = 5;                         // metres

constexpr std::int64_t opponent_for_msec = 30'000;  // long enough to get up again and come back
constexpr double part = 50;                         // in that time: damage, or help worth as much
constexpr std::int64_t open_after_miss_msec = 3200, open_after_feast_msec = 5000;
constexpr std::int64_t resents_msec = 4000;  // a blow from outside his clearing
// Without anybody to fight; the latter while one who has struck him is on his feet, and perhaps on the way back.
constexpr std::int64_t gives_up_msec = 4000, waits_msec = 10'000;
constexpr std::int64_t longest_fight_msec = 8 * 60'000, reborn_msec = 3 * 60'000;
constexpr std::int64_t second_spit_msec = 350, news_msec = 250;
constexpr std::int64_t known_after_msec = 6000;  // his fall: whose line was cut before is known to be away by then

constexpr float provoke_less_damage = 0.3f, mend_share = 0.25f, mend_within = 10;
constexpr std::int64_t provoked_msec = 6000;
constexpr int break_damage = 25, break_poise = 25;
const std::map<std::string, std::int64_t> cooldowns = {{"provoke", 12'000}, {"mend", 10'000}, {"break", 14'000}};

constexpr const char* phases[] = {"idle", "awake", "angry", "furious", "dead"};

}  // namespace

engine::Result<King::Data> King::Data::load(const engine::Package& package) {
    engine::Documents documents(package);
    Data data;
    const auto real = [](const engine::JsonReader& value) { return static_cast<float>(value.number()); };
    documents.read("ports/king-slime-v1/policy-v1.json", [&](const engine::JsonReader& read) {
        const engine::JsonReader boss = read["boss"];
        data.id = boss["id"].text();
        data.health = static_cast<int>(boss["health"].integer());
        data.body = real(boss["bodyRadius"]);
        for (const engine::JsonReader& cast : boss["abilities"].members()) {
            data.casts[cast.key()].range = real(cast["range"]);
            if (cast.has("angleDegrees")) data.casts[cast.key()].angle = real(cast["angleDegrees"]);
        }
        for (const engine::JsonReader& role : read["roles"].members()) data.skills[role.key()] = role["skill"].text();
    });
    documents.read("local-world/fights.json", [&](const engine::JsonReader& read) {
        const engine::JsonReader king = read["king"];
        for (const engine::JsonReader& clearing : king["clearings"].items())
            data.clearings.push_back(meadow_place(read, clearing.vec2()));
        if (data.clearings.empty()) king["clearings"].refuse("is empty");
        for (const char* skill : {"gel_spit", "crown_crush", "royal_feast"}) {
            const engine::JsonReader cast = king["casts"][skill];
            if (!data.casts.contains(skill)) cast.refuse("is no ability of the King's policy");
            data.casts[skill].damage = static_cast<int>(cast["damage"].integer());
            data.casts[skill].warning_msec = cast["warningMs"].integer();
            data.casts[skill].rest_msec = cast["restMs"].integer();
        }
        data.growth = king["growth"]["player"].number();
        data.growth_by_companion = king["growth"]["companion"].number();
        data.experience = static_cast<int>(king["experience"].integer());
        for (const engine::JsonReader& item : king["items"].members())
            data.items.emplace_back(item.key(), static_cast<int>(item.integer()));
    });
    return documents.done(std::move(data));
}

King::King(const Realm& realm, Loot& loot, const Ground& ground, const Data& data, engine::Random random)
    : world_(realm.world),
      mobs_(realm.mobs),
      fighters_(realm.fighters),
      parties_(realm.parties),
      loot_(loot),
      ground_(ground),
      data_(data),
      random_(random),
      mob_(mobs_.add({.id = data.id,
                      .name = "King Slime",
                      .place = data.clearings.front(),
                      .body = data.body,
                      .max_health = data.health,
                      .max_poise = calm})) {
    parties_.on_action("king_role",
                       [this](Visitor& visitor, const std::string& role) { return choose_role(visitor, role); });
    fighters_.on_party_skill([this](Fighter& fighter, const std::string& skill) { return use(fighter, skill); });
    connections_.push_back(mobs_.was_struck.connect([this](Mob& mob, const Blow& blow) {
        if (&mob == &mob_) was_struck(blow);
    }));
    connections_.push_back(mobs_.fell.connect([this](Mob& mob) {
        if (&mob == &mob_) has_fallen();
    }));
    connections_.push_back(fighters_.fell.connect([this](Fighter& fighter) {
        if (!fights() || !does_their_part(fighter.account)) return;
        mob_.health = std::min(mob_.max_health, mob_.health + static_cast<int>(mob_.max_health * feeds_on_falls));
        mobs_.tell(mob_);
    }));
    connections_.push_back(world_.joined.connect([this](Visitor& visitor) {
        if (phase_ == Phase::dead) pay(visitor.account);  // whose line was cut as he fell
        std::erase_if(opponents_, [&](const auto& each) { return each.first == visitor.account && each.second.knows; });
        tells_at_ = 0;
    }));
    connections_.push_back(world_.left.connect([this](Visitor& visitor) { world_.tables.king.erase(visitor.actor); }));
    connections_.push_back(world_.beating.connect([this] {
        beat();
        if (world_.now() >= tells_at_) tell();
    }));
}

void King::be(Phase phase) {
    phase_ = phase;
    tells_at_ = 0;
}

std::vector<Fighter*> King::near(float metres) const {
    std::vector<Fighter*> near;
    fighters_.each([&](Fighter& fighter) {
        if (fighter.alive() && distance_between(fighters_.place_of(fighter), mob_.place) <= metres)
            near.push_back(&fighter);
    });
    return near;
}

void King::beat() {
    const std::int64_t now = world_.now();
    if (phase_ == Phase::dead) {
        for (auto& [account, opponent] : opponents_)
            if (const Fighter* fighter = fighters_.find(account); fighter && opponent.paid_at)
                opponent.knows |= now - opponent.paid_at > known_after_msec && !fighters_.is_away(*fighter);
        if (now >= reborn_at_) rise();
        return;
    }
    if (hop_) {
        mob_.place = hop_->at(now);
        if (now >= hop_->lands_at) hop_.reset();
        mobs_.tell(mob_);
    }
    if (fights()) return fight();
    if (hop_ || now < rests_until_ || near(sight).empty()) return;
    rests_until_ = now + random_.integer(2000, 5000);
    const Point& home = data_.clearings[clearing_];
    hop_towards(ahead(home, static_cast<float>(random_.between(-3.14, 3.14)), 3), 1.2f);
}

void King::rise() {
    clearing_ = (clearing_ + 1) % data_.clearings.size();
    mob_.place = data_.clearings[clearing_];
    calm_down();
    mobs_.rebirth(mob_);
}

King::Glance King::glance() const {
    return {phases[static_cast<std::size_t>(phase_)], fights() ? opponents_.size() : 0,
            phase_ == Phase::dead ? reborn_at_ : 0};
}

void King::hop_towards(const Point& place, float metres) {
    const std::int64_t now = world_.now();
    const float yaw = yaw_between(mob_.place, place);
    const Point to = ahead(mob_.place, yaw, std::min(metres, distance_between(mob_.place, place)));
    if (distance_between(to, data_.clearings[clearing_]) > roams || !ground_.is_free(to, data_.body)) return;
    bool is_taken = false;  // he sits on nobody
    fighters_.each([&](const Fighter& fighter) {
        is_taken |= distance_between(fighters_.place_of(fighter), to) < data_.body + elbow_room;
    });
    if (is_taken) return;
    mob_.rotation = yaw;
    mob_.hop_at = now;
    hop_ = Hop(mob_.place, to, now);
    mobs_.tell(mob_);
}

void King::was_struck(const Blow& blow) {
    const std::int64_t now = world_.now();
    if (phase_ == Phase::idle) {
        be(Phase::awake);
        began_at_ = now;
        rests_until_ = now + 1000;
        alone_since_ = 0;
    }
    if (const Fighter* striker = fighters_.find(mob_.attackers.back().actor))
        note(striker->account, blow.damage * mob_.damage_taken);
    std::erase_if(opponents_, [now](const auto& each) { return now - each.second.fought_at > opponent_for_msec; });
    if (mob_.alive()) grow();
}

// Half of what somebody does counts half a minute later.
void King::note(std::int64_t account, double deed) {
    Opponent& opponent = opponents_[account];
    const std::int64_t since = world_.now() - std::exchange(opponent.fought_at, world_.now());
    opponent.done = opponent.done * std::exp2(-static_cast<double>(since) / opponent_for_msec) + deed;
}

// Else a crowd that hardly fights could make him invincible for others, or be paid for their victory.
bool King::does_their_part(std::int64_t account) const {
    const auto opponent = opponents_.find(account);
    return opponent != opponents_.end() && opponent->second.done >= part;
}

// Or shrinks. The share of his health that is left stays as it is, so that nobody who comes or goes undoes the work of
// others.
void King::grow() {
    int players = 0, companions = 0;
    for (const auto& [account, opponent] : opponents_)
        if (does_their_part(account)) ++(account > 0 ? players : companions);
    const double times = 1 + data_.growth * std::max(0, players - 1) + data_.growth_by_companion * companions;
    const int most = static_cast<int>(std::lround(data_.health * times));
    if (most == mob_.max_health) return;
    const double left = static_cast<double>(mob_.health) / mob_.max_health;
    mob_.max_health = most;
    mob_.health = std::max(1, static_cast<int>(std::lround(left * most)));
    mobs_.tell(mob_);
}

void King::fight() {
    const std::int64_t now = world_.now();
    const std::vector<Fighter*> people = prey();
    if (!people.empty()) alone_since_ = 0;
    if (people.empty() && !alone_since_) alone_since_ = now;
    const bool awaited = std::ranges::any_of(opponents_, [this](const auto& each) {
        const Fighter* opponent = fighters_.find(each.first);
        return opponent && opponent->alive();
    });
    if ((alone_since_ && now - alone_since_ >= (awaited ? waits_msec : gives_up_msec)) ||
        now - began_at_ >= longest_fight_msec) {
        calm_down();
        return mobs_.heal(mob_);
    }
    const double left = static_cast<double>(mob_.health) / mob_.max_health;
    const Phase phase = left < furious_below ? Phase::furious : left < angry_below ? Phase::angry : Phase::awake;
    if (phase > phase_) be(phase);  // eating doesn't calm him
    if (vulnerable_until_ && now >= vulnerable_until_) {
        vulnerable_until_ = 0;
        mob_.damage_taken = 1;
    }
    if (threat_) {
        if (threat_->skill == "royal_feast") feast();
        if (threat_ && now >= threat_->lands_at) land();
        return;
    }
    if (people.empty() || hop_ || vulnerable_until_ || now < rests_until_) return;
    const Fighter& prey = target(people);
    after_ = prey.actor;
    const bool may_eat = casts_ % 3 == 0 && !again_ && broken_feasts_ < std::size(feasts_below);
    if (may_eat && left < feasts_below[broken_feasts_]) {
        const auto standing =
            std::ranges::count_if(people, [this](const Fighter* each) { return does_their_part(each->account); });
        mob_.poise = mob_.max_poise = feast_poise * std::max(2, static_cast<int>(standing));
        return threaten("royal_feast", prey);
    }
    const bool crushes = casts_ % 3 == 2;  // after two spits
    if (crushes && distance_between(fighters_.place_of(prey), mob_.place) > crushes_within) {
        rests_until_ = now + 600;
        hop_towards(fighters_.place_of(prey), 2);
        if (hop_) return;
    }
    threaten(crushes ? "crown_crush" : "gel_spit", prey);
}

// Where people get up again, and where they meet their first slimes, lies out of his reach.
std::vector<Fighter*> King::prey() const {
    const Point& middle = data_.clearings[clearing_];
    const std::int64_t now = world_.now();
    std::vector<Fighter*> prey;
    fighters_.each([&](Fighter& fighter) {
        if (!fighter.alive() || fighter.gear.mounted || fighters_.is_away(fighter)) return;
        const float away = distance_between(fighters_.place_of(fighter), middle);
        const auto blow = std::ranges::find(mob_.attackers, fighter.actor, &Mob::Attacker::actor);
        const bool strikes = (blow != mob_.attackers.end() && now - blow->last_at <= resents_msec) ||
                             (fighter.actor == provoked_by_ && now < provoked_until_);
        if (away <= (strikes ? reach : fights_within)) prey.push_back(&fighter);
    });
    return prey;
}

Fighter& King::target(const std::vector<Fighter*>& prey) {
    const auto tank = std::ranges::find(prey, provoked_by_, &Fighter::actor);
    if (tank != prey.end() && world_.now() < provoked_until_) return **tank;
    if (random_.unit() < changes_target)
        return *prey[static_cast<std::size_t>(random_.integer(0, static_cast<std::int64_t>(prey.size()) - 1))];
    return **std::ranges::min_element(prey, {}, [this](const Fighter* fighter) {
        return distance_between(fighters_.place_of(*fighter), mob_.place);
    });
}

void King::threaten(const std::string& skill, const Fighter& target) {
    const Cast& cast = data_.casts.at(skill);
    const Point& there = fighters_.place_of(target);
    const double share = phase_ >= Phase::angry && skill != "royal_feast" ? angry_warning : 1;
    mob_.rotation = yaw_between(mob_.place, there);
    threat_ = Threat{skill,
                     {skill == "gel_spit" ? there : mob_.place, mob_.rotation, cast.range, cast.angle, 0},
                     world_.now(),
                     world_.now() + std::lround(static_cast<double>(cast.warning_msec) * share)};
    mobs_.tell(mob_);
    if (cast.damage > 0) mob_.threat = threat_->patch;  // where he eats everyone should come closer
    tells_at_ = 0;
}

void King::land() {
    const std::int64_t now = world_.now();
    const Threat threat = *std::exchange(threat_, {});
    mob_.threat.reset();
    const Cast& cast = data_.casts.at(threat.skill);
    bool hit = false;
    if (cast.damage > 0)
        for (Fighter* fighter : near(sight)) {
            const Wound wound{.by = mob_.id,
                              .from = mob_.place,
                              .damage = cast.damage,
                              .knocks_down = threat.skill == "crown_crush",
                              .gel = threat.skill == "gel_spit"};
            if (!fighters_.wound(*fighter, wound, threat.patch)) continue;
            hit = true;
            if (opponents_.contains(fighter->account)) note(fighter->account, 0);
        }
    const double rest = static_cast<double>(cast.rest_msec) * (phase_ == Phase::furious ? furious_rest : 1);
    rests_until_ = now + std::lround(rest);
    if (threat.skill == "crown_crush" && !hit) open(open_after_miss_msec);
    if (threat.skill == "royal_feast") mob_.max_poise = mob_.poise = calm;
    if (threat.skill == "gel_spit" && phase_ >= Phase::angry && !std::exchange(again_, !again_))
        rests_until_ = now + second_spit_msec;
    else
        ++casts_;
    tells_at_ = 0;
}

// He eats and heals, until he loses his balance.
void King::feast() {
    if (mob_.broken_at >= threat_->began_at) {
        ++broken_feasts_;
        threat_.reset();
        mob_.threat.reset();
        mob_.max_poise = mob_.poise = calm;
        return open(open_after_feast_msec);
    }
    const int bite = static_cast<int>(std::lround(mob_.max_health * feast_a_second * beat_msec / 1000));
    mob_.health = std::min(mob_.max_health, mob_.health + bite);
    mobs_.tell(mob_);
}

void King::open(std::int64_t msec) {
    vulnerable_until_ = world_.now() + msec;
    rests_until_ = vulnerable_until_;
    mob_.damage_taken = open_damage;
    tells_at_ = 0;
}

void King::calm_down() {
    be(Phase::idle);
    threat_.reset();
    mob_.threat.reset();
    hop_.reset();
    opponents_.clear();
    casts_ = 0;
    broken_feasts_ = 0;
    again_ = false;
    vulnerable_until_ = alone_since_ = provoked_until_ = 0;
    mob_.max_health = data_.health;
    mob_.max_poise = calm;
    mob_.damage_taken = 1;
}

void King::has_fallen() {
    be(Phase::dead);
    threat_.reset();
    mob_.threat.reset();
    hop_.reset();
    reborn_at_ = world_.now() + reborn_msec;
    // Whose victory it is: the others aren't told to look for loot.
    std::erase_if(opponents_, [](const auto& each) { return each.first < 0 || each.second.done < part; });
    for (const auto& [account, opponent] : opponents_) pay(account);
}

void King::pay(std::int64_t account) {
    Fighter* fighter = fighters_.find(account);
    const auto opponent = opponents_.find(account);
    if (!fighter || opponent == opponents_.end() || opponent->second.paid_at) return;
    opponent->second.paid_at = world_.now();
    fighters_.reward(*fighter, data_.experience);
    if (const auto found = loot_.find(*fighter, "king")) loot_.give(*fighter, found->kind, found->rarity);
    for (const auto& [item, count] : data_.items) loot_.give(*fighter, item, "", count);
}

Result<void> King::choose_role(Visitor& visitor, const std::string& role) {
    if (!data_.skills.contains(role)) return Error{"Unknown role"};
    if (fights() && opponents_.contains(visitor.account)) return Error{"Change roles after the fight"};
    roles_[visitor.account] = role;
    tells_at_ = 0;
    return {};
}

Result<void> King::use(Fighter& fighter, const std::string& skill) {
    const std::int64_t now = world_.now();
    const auto role = roles_.find(fighter.account);
    if (role == roles_.end() || data_.skills.at(role->second) != skill) return Error{"Not here. Try another skill"};
    if (now < skills_ready_at_[fighter.account]) return Error{"Too early. Press a moment later"};
    const Point& place = fighters_.place_of(fighter);
    const float away = distance_between(place, mob_.place);
    double help = 0;
    if (skill != "mend" && (!mob_.alive() || away > fights_within)) return Error{"Keep this for the King"};
    if (skill == "break" && away > data_.body + 2.5f) return Error{"Come closer"};
    if (skill == "provoke") {
        provoked_by_ = after_ = fighter.actor;
        provoked_until_ = fighter.shielded_until = now + provoked_msec;
        if (!threat_ && !hop_) {
            mob_.rotation = yaw_between(mob_.place, place);
            mobs_.tell(mob_);
        }
        fighter.shield = provoke_less_damage;
        help = part / 2;
    } else if (skill == "break") {
        std::vector<std::string> already;
        mobs_.strike({fighter.actor,
                      "king-break",
                      {place, yaw_between(place, mob_.place), away, 30, 0},
                      break_damage,
                      break_poise},
                     already);
    } else {
        std::vector<std::string> party = parties_.companions_of(fighter.actor);
        if (party.empty()) party = {fighter.actor};
        for (const std::string& actor : party)
            if (Fighter* member = fighters_.find(actor);
                member && distance_between(fighters_.place_of(*member), place) <= mend_within) {
                const double before = member->health;
                fighters_.heal(*member, member->max_health * mend_share, 0, fighter.actor);
                help += member->health - before;
            }
    }
    if (fights() && away <= reach) note(fighter.account, help);
    skills_ready_at_[fighter.account] = now + cooldowns.at(skill);
    tells_at_ = 0;
    return {};
}

void King::tell() {
    tells_at_ = world_.now() + (fights() ? news_msec : 4 * news_msec);
    const auto point = [](const Point& place) { return Json{{"x", place.x}, {"z", place.z}}; };
    Json boss = {{"x", mob_.place.x},
                 {"z", mob_.place.z},
                 {"health", mob_.health},
                 {"maxHealth", mob_.max_health},
                 {"phase", phases[static_cast<std::size_t>(phase_)]},
                 {"life", mob_.life},
                 {"vulnerableUntil", vulnerable_until_}};
    const bool provoked = world_.now() < provoked_until_;
    if (const Fighter* after = fighters_.find(after_); after && after->alive() && (fights() || provoked)) {
        boss["after"] = after_;
        boss["calledAt"] = provoked && after_ == provoked_by_ ? provoked_until_ - provoked_msec : 0;
    }
    if (threat_)
        boss["cast"] = {{"skill", threat_->skill},
                        {"origin", point(mob_.place)},
                        {"marker", point(threat_->patch.from)},
                        {"direction", {{"x", std::sin(threat_->patch.yaw)}, {"z", std::cos(threat_->patch.yaw)}}},
                        {"startedAt", threat_->began_at},
                        {"activeAt", threat_->lands_at}};
    const auto role_of = [this](const Fighter& fighter) {
        if (!fighter.is_player()) return fighter.actor.substr(fighter.actor.find(':') + 1);  // "demo:tank"
        const auto found = roles_.find(fighter.account);
        return found == roles_.end() ? std::string() : found->second;
    };
    boss["mine"] = false;
    const std::string as_others_see_him = engine::write_json(boss);
    boss["mine"] = true;
    const std::string as_opponents_see_him = engine::write_json(boss);
    // Everyone has a row: it is put together from texts, for the sake of crowds.
    fighters_.each([&](Fighter& fighter) {
        if (!fighter.is_player()) return;
        Json party = Json::array();
        for (const std::string& actor : parties_.companions_of(fighter.actor))
            if (const Fighter* member = fighters_.find(actor))
                party.push_back({{"actorId", actor},
                                 {"name", world_.tables.players.find(actor)->name},
                                 {"role", role_of(*member)},
                                 {"health", std::ceil(member->health)},
                                 {"maxHealth", member->max_health}});
        const auto ready = skills_ready_at_.find(fighter.account);
        world_.tables.king.put(
            {{fighter.actor,
              fmt::format(R"({{"role":"{}","party":{},"cooldownUntil":{},"boss":{}}})", role_of(fighter),
                          engine::write_json(party), ready == skills_ready_at_.end() ? 0 : ready->second,
                          opponents_.contains(fighter.account) ? as_opponents_see_him : as_others_see_him)}});
    });
}

}  // namespace local_world
