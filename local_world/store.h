#pragma once
// What outlives a restart: accounts, sessions, characters and what they own. One SQLite file.
#include <optional>
#include <vector>

#include "engine/base/json.h"
#include "local_world/rows.h"
#include "local_world/sqlite.h"

namespace local_world {

struct Account {
    std::int64_t id = 0;
    std::string email;  // empty for a guest
    std::string role;   // "guest", "player", "game_master"

    bool registered() const { return !email.empty(); }
    bool game_master() const { return role == "game_master"; }
};

struct Login {
    std::int64_t account = 0;
    std::string password_hash;
};

struct Session {
    std::int64_t account = 0;
    std::int64_t expires_at = 0;  // ms
};

struct Character {
    std::int64_t account = 0;
    std::string name;
    Point place;
    float rotation = 0;
    bool mounted = false;
};

struct Item {
    std::string id, kind;
    bool equipped = false;
    std::int64_t quantity = 1;
    std::int64_t created_at = 0;
    std::string rarity;      // a tier; empty for what has none
    std::int64_t bound = 0;  // how many of them nobody else can get
};

// What a character has left and learned.
struct Condition {
    std::int64_t account = 0;
    double health = 0, mana = 0;
    std::int64_t experience = 0;
    std::int64_t victories = 0;  // enemies beaten, alone or with others
};

struct QuestProgress {
    std::string quest;
    std::int64_t progress = 0;
    std::int64_t completed_at = 0;  // ms; 0: not yet
};

struct SkillLayout {
    std::string slots = "[]";  // JSON, the game's business
    bool tutorial_seen = false;
    std::int64_t revision = 0;  // 0: never saved
};

struct Grant {            // by a game master
    std::string request;  // its number
    std::int64_t recipient = 0;
    std::string name;  // of the recipient, as it was then
    std::string kind;
    std::int64_t quantity = 0;
};

class Store {
public:
    static engine::Result<Store> open(const std::filesystem::path& file, std::int64_t now);

    // A guest with a character and its first belongings. Fails where the name is taken.
    engine::Result<std::int64_t> create_guest(const Character& character, const std::vector<Item>& items,
                                              std::int64_t now);
    engine::Result<Account> account(std::int64_t id);
    // A guest who has hardly played. There is no end to them: where others have a measure each, they share one.
    engine::Result<bool> is_stranger(std::int64_t account);
    engine::Result<std::optional<Login>> login(std::string_view email);
    // Fails where the address is taken.
    engine::Result<void> set_login(std::int64_t account, std::string_view email, std::string_view password_hash);

    // Sessions are known by the digest of their token. One that has ended or expired is kept for some time: a clock may
    // have been wrong.
    engine::Result<void> put_session(std::string_view digest, const Session& session);
    engine::Result<std::optional<Session>> session(std::string_view digest);
    engine::Result<void> end_session(std::string_view digest);
    engine::Result<void> end_sessions_of(std::int64_t account);
    // The longest unused session, if the world has run on so many days since, and with its last one a guest. Days are
    // counted, not compared: a clock that leaps by a year makes one day more.
    engine::Result<void> forget_unused(std::int64_t now);
    static constexpr std::int64_t remembered_days = 60;
    // A few guests who asked for a session the day before yesterday or earlier, and neither came into the world nor
    // asked again.
    engine::Result<void> forget_passers_by();

    engine::Result<Character> character(std::int64_t account);
    // By a part of the name, or by account; in the order of names, from the one after `after` on.
    engine::Result<std::vector<Character>> find_characters(std::string_view name, std::int64_t account,
                                                           std::string_view after, std::int64_t most);
    engine::Result<void> save_places(const std::vector<Character>& characters);
    engine::Result<void> set_mounted(std::int64_t account, bool mounted);
    engine::Result<void> rename(std::int64_t account, std::string_view name);
    // Whether anybody but this account, or one of those given, has a name that a reader could take for this one.
    engine::Result<bool> is_mistakable(std::string_view name, std::int64_t account,
                                       const std::vector<std::string>& others);

    engine::Result<std::optional<Condition>> condition(std::int64_t account);  // nothing for a newcomer
    engine::Result<void> save_conditions(const std::vector<Condition>& conditions);

    engine::Result<std::vector<Item>> items(std::int64_t account);
    engine::Result<void> put_item(std::int64_t account, const Item& item);  // none left: it goes
    // Commands that were carried out, so that none is again: to be kept together with what it changed.
    engine::Result<bool> has_done(std::int64_t account, std::string_view command);
    engine::Result<void> put_done(std::int64_t account, std::string_view command);
    engine::Result<void> save_equipped(std::int64_t account, const std::vector<Item>& items);

    engine::Result<std::optional<Grant>> grant(std::string_view request);
    engine::Result<void> put_grant(const Grant& grant);

    engine::Result<SkillLayout> skill_layout(std::int64_t account, std::string_view profile);
    engine::Result<void> put_skill_layout(std::int64_t account, std::string_view profile, const SkillLayout& layout);

    engine::Result<std::vector<QuestProgress>> quests(std::int64_t account);  // those that were accepted
    engine::Result<void> accept_quest(std::int64_t account, std::string_view quest);
    engine::Result<void> count_for_quest(std::int64_t account, std::string_view quest, std::int64_t target);
    engine::Result<void> complete_quest(std::int64_t account, std::string_view quest, std::int64_t now);

    // What a rule keeps as one piece; null where there is none yet.
    engine::Result<engine::Json> document(std::string_view name);
    engine::Result<void> put_document(std::string_view name, const engine::Json& content);

    // All that the body changes, or nothing where it fails: also after a crash.
    engine::Result<void> together(const std::function<engine::Result<void>()>& body) {
        return database_.together(body);
    }

private:
    explicit Store(Sqlite database) : database_(std::move(database)) {}

    engine::Result<void> count_day(std::int64_t now);

    Sqlite database_;
    std::int64_t today_ = 0, days_ = 0;  // the date; on how many this world ran so far
};

}  // namespace local_world
