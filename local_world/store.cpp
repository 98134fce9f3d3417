#include "local_world/store.h"

namespace local_world {

using engine::Error;
using engine::Result;
using Row = Sqlite::Row;

namespace {

constexpr const char* schema = R"(
PRAGMA journal_mode = WAL;
PRAGMA synchronous = NORMAL;
PRAGMA foreign_keys = ON;
CREATE TABLE IF NOT EXISTS accounts (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    email TEXT UNIQUE COLLATE NOCASE,
    password TEXT,
    role TEXT NOT NULL,
    created_at INTEGER NOT NULL
);
CREATE TABLE IF NOT EXISTS sessions (
    digest TEXT PRIMARY KEY,
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    expires_at INTEGER NOT NULL
) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS sessions_of_account ON sessions (account);
CREATE TABLE IF NOT EXISTS characters (
    account INTEGER PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
    name TEXT NOT NULL UNIQUE COLLATE NOCASE,
    x REAL NOT NULL, y REAL NOT NULL, z REAL NOT NULL,
    rotation REAL NOT NULL,
    mounted INTEGER NOT NULL
);
CREATE TABLE IF NOT EXISTS items (
    id TEXT PRIMARY KEY,
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    kind TEXT NOT NULL,
    equipped INTEGER NOT NULL,
    quantity INTEGER NOT NULL,
    created_at INTEGER NOT NULL
) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS items_of_account ON items (account);
CREATE TABLE IF NOT EXISTS conditions (
    account INTEGER PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
    health REAL NOT NULL, mana REAL NOT NULL,
    experience INTEGER NOT NULL,
    victories INTEGER NOT NULL
);
CREATE TABLE IF NOT EXISTS quests (
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    quest TEXT NOT NULL,
    progress INTEGER NOT NULL,
    completed_at INTEGER NOT NULL,
    PRIMARY KEY (account, quest)
) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS skill_layouts (
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    profile TEXT NOT NULL,
    slots TEXT NOT NULL,
    tutorial_seen INTEGER NOT NULL,
    revision INTEGER NOT NULL,
    PRIMARY KEY (account, profile)
) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS documents (
    name TEXT PRIMARY KEY,
    content TEXT NOT NULL
) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS commands (
    number INTEGER PRIMARY KEY,
    account INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
    command TEXT NOT NULL
);
CREATE INDEX IF NOT EXISTS commands_of_account ON commands (account);
CREATE TABLE IF NOT EXISTS grants (
    request TEXT PRIMARY KEY,
    recipient INTEGER NOT NULL,
    name TEXT NOT NULL,
    kind TEXT NOT NULL,
    quantity INTEGER NOT NULL
) WITHOUT ROWID;
)";

// What is left of a name for whoever reads it in passing. The index goes by the same text.
#define AS_READ(name) "replace(replace(replace(replace(lower(" name "), '_', ''), '0', 'o'), '1', 'l'), 'i', 'l')"

// Changes of tables that older files have already; `PRAGMA user_version` counts those that were made.
constexpr const char* changes[] = {
    "ALTER TABLE items ADD COLUMN rarity TEXT NOT NULL DEFAULT ''; PRAGMA user_version = 1",
    "CREATE TABLE days (date INTEGER PRIMARY KEY);"
    "ALTER TABLE sessions ADD COLUMN day INTEGER NOT NULL DEFAULT 0;"
    "CREATE INDEX sessions_by_day ON sessions (day); PRAGMA user_version = 2",
    "ALTER TABLE items ADD COLUMN bound INTEGER NOT NULL DEFAULT 0; PRAGMA user_version = 3",
    // The day a guest came on, until it's known whether there is anything to remember.
    "ALTER TABLE accounts ADD COLUMN new_on INTEGER;"
    "CREATE INDEX new_accounts ON accounts (new_on) WHERE new_on IS NOT NULL; PRAGMA user_version = 4",
    "CREATE INDEX names_as_read ON characters (" AS_READ("name") "); PRAGMA user_version = 5"};

Result<void> bring_up_to_date(Sqlite& database) {
    std::size_t made = 0;
    Result<void> done =
        database.rows("PRAGMA user_version", [&](const Row& row) { made = static_cast<std::size_t>(row.integer(0)); });
    for (std::size_t change = made; done && change < std::size(changes); ++change)
        done = database.together([&] { return database.script(changes[change]); });
    return done;
}

Character character_in(const Row& row) {
    const auto real = [&row](int column) { return static_cast<float>(row.real(column)); };
    return {row.integer(0), row.text(1), {real(2), real(3), real(4)}, real(5), row.integer(6) != 0};
}

}  // namespace

Result<Store> Store::open(const std::filesystem::path& file, std::int64_t now) {
    Result<Sqlite> database = Sqlite::open(file);
    if (!database) return Error{database.error()};
    Result<void> ready = database->script(schema);
    if (ready) ready = bring_up_to_date(*database);
    if (!ready) return Error{fmt::format("{}: {}", file.string(), ready.error())};
    // What a killed world left beside the file. It counts from there, too, where the disk is full.
    static_cast<void>(database->script("PRAGMA wal_checkpoint(TRUNCATE)"));
    Store store(std::move(*database));
    if (const auto counted = store.count_day(now); !counted)
        return Error{fmt::format("{}: {}", file.string(), counted.error())};
    return store;
}

Result<void> Store::count_day(std::int64_t now) {
    constexpr std::int64_t day_msec = 24 * 3'600'000;
    const std::int64_t today = now / day_msec;
    if (today == today_) return {};
    Result<void> done = database_.run("INSERT OR IGNORE INTO days VALUES (?)", today);
    if (done) done = database_.rows("SELECT count(*) FROM days", [this](const Row& row) { days_ = row.integer(0); });
    if (done) today_ = today;
    return done;
}

Result<void> Store::forget_unused(std::int64_t now) {
    std::string digest;
    std::int64_t account = 0;
    Result<void> done = count_day(now);
    if (done)
        done = database_.rows(
            "SELECT digest, account FROM sessions WHERE day <= ? ORDER BY day LIMIT 1",
            [&](const Row& row) {
                digest = row.text(0);
                account = row.integer(1);
            },
            days_ - remembered_days);
    if (!done || !account) return done;
    return database_.together([&]() -> Result<void> {
        const Result<void> ended = database_.run("DELETE FROM sessions WHERE digest = ?", digest);
        if (!ended) return ended;
        return database_.run(
            "DELETE FROM accounts WHERE id = ? AND email IS NULL AND "
            "NOT EXISTS (SELECT * FROM sessions WHERE account = accounts.id)",
            account);
    });
}

Result<void> Store::forget_passers_by() {
    constexpr std::int64_t at_once = 10;  // with each beat, and without holding it up
    const std::int64_t day = days_ - 2;
    std::vector<std::int64_t> accounts;
    const Result<void> found = database_.rows(
        "SELECT id FROM accounts WHERE new_on <= ? ORDER BY new_on LIMIT ?",
        [&](const Row& row) { accounts.push_back(row.integer(0)); }, day, at_once);
    if (!found || accounts.empty()) return found;
    return database_.together([&]() -> Result<void> {
        Result<void> done;
        for (const std::int64_t account : accounts) {
            done = database_.run(
                "DELETE FROM accounts WHERE id = ? AND email IS NULL AND "
                "NOT EXISTS (SELECT * FROM conditions WHERE account = accounts.id) AND "
                "NOT EXISTS (SELECT * FROM sessions WHERE account = accounts.id AND day > ?)",
                account, day);
            if (done) done = database_.run("UPDATE accounts SET new_on = NULL WHERE id = ?", account);
            if (!done) return done;
        }
        return done;
    });
}

Result<std::int64_t> Store::create_guest(const Character& character, const std::vector<Item>& items, std::int64_t now) {
    std::int64_t id = 0;
    const Result<void> created = database_.together([&]() -> Result<void> {
        Result<void> done =
            database_.run("INSERT INTO accounts (role, created_at, new_on) VALUES ('guest', ?, ?)", now, days_);
        id = database_.last_id();
        const Point& place = character.place;
        if (done)
            done = database_.run("INSERT INTO characters VALUES (?, ?, ?, ?, ?, ?, 0)", id, character.name,
                                 double{place.x}, double{place.y}, double{place.z}, double{character.rotation});
        for (const Item& item : items)
            if (done)
                done = database_.run("INSERT INTO items VALUES (?, ?, ?, ?, ?, ?, ?, ?)", item.id, id, item.kind,
                                     std::int64_t{item.equipped}, item.quantity, now, item.rarity, item.bound);
        return done;
    });
    if (!created) return Error{created.error()};
    return id;
}

Result<Account> Store::account(std::int64_t id) {
    Account account;
    const Result<void> read = database_.rows(
        "SELECT id, email, role FROM accounts WHERE id = ?",
        [&](const Row& row) {
            account = {row.integer(0), row.text(1), row.text(2)};
        },
        id);
    if (!read) return Error{read.error()};
    if (!account.id) return Error{"No such account"};
    return account;
}

Result<bool> Store::is_stranger(std::int64_t account) {
    constexpr std::int64_t at_home = 10;  // victories: a few minutes of a player, but hours for who makes a thousand
    bool stranger = true;
    const Result<void> read = database_.rows(
        "SELECT email IS NULL AND NOT EXISTS (SELECT * FROM conditions WHERE account = id AND victories >= ?) "
        "FROM accounts WHERE id = ?",
        [&](const Row& row) { stranger = row.integer(0) != 0; }, at_home, account);
    if (!read) return Error{read.error()};
    return stranger;
}

Result<std::optional<Login>> Store::login(std::string_view email) {
    std::optional<Login> login;
    const Result<void> read = database_.rows(
        "SELECT id, password FROM accounts WHERE email = ?",
        [&](const Row& row) {
            login = Login{row.integer(0), row.text(1)};
        },
        email);
    if (!read) return Error{read.error()};
    return login;
}

Result<void> Store::set_login(std::int64_t account, std::string_view email, std::string_view password_hash) {
    return database_.run(
        "UPDATE accounts SET email = ?, password = ?, role = iif(role = 'guest', 'player', role) WHERE id = ?", email,
        password_hash, account);
}

Result<void> Store::put_session(std::string_view digest, const Session& session) {
    return database_.run("INSERT OR REPLACE INTO sessions VALUES (?, ?, ?, ?)", digest, session.account,
                         session.expires_at, days_);
}

Result<std::optional<Session>> Store::session(std::string_view digest) {
    std::optional<Session> session;
    const Result<void> read = database_.rows(
        "SELECT account, expires_at FROM sessions WHERE digest = ?",
        [&](const Row& row) {
            session = Session{row.integer(0), row.integer(1)};
        },
        digest);
    if (!read) return Error{read.error()};
    return session;
}

Result<void> Store::end_session(std::string_view digest) {
    return database_.run("UPDATE sessions SET expires_at = 0 WHERE digest = ?", digest);
}

Result<void> Store::end_sessions_of(std::int64_t account) {
    return database_.run("DELETE FROM sessions WHERE account = ?", account);
}

Result<Character> Store::character(std::int64_t account) {
    Character character;
    const Result<void> read = database_.rows(
        "SELECT account, name, x, y, z, rotation, mounted FROM characters WHERE account = ?",
        [&](const Row& row) { character = character_in(row); }, account);
    if (!read) return Error{read.error()};
    if (!character.account) return Error{"No such character"};
    return character;
}

Result<std::vector<Character>> Store::find_characters(std::string_view name, std::int64_t account,
                                                      std::string_view after, std::int64_t most) {
    std::vector<Character> characters;
    const Result<void> read = database_.rows(
        "SELECT account, name, x, y, z, rotation, mounted FROM characters "
        "WHERE (instr(lower(name), lower(?)) > 0 OR account = ?) AND name > ? ORDER BY name LIMIT ?",
        [&](const Row& row) { characters.push_back(character_in(row)); }, name, account, after, most);
    if (!read) return Error{read.error()};
    return characters;
}

Result<void> Store::save_places(const std::vector<Character>& characters) {
    return database_.together([&]() -> Result<void> {
        for (const Character& character : characters) {
            const Point& place = character.place;
            const auto done = database_.run("UPDATE characters SET x = ?, y = ?, z = ?, rotation = ? WHERE account = ?",
                                            double{place.x}, double{place.y}, double{place.z},
                                            double{character.rotation}, character.account);
            if (!done) return done;
        }
        return {};
    });
}

Result<void> Store::set_mounted(std::int64_t account, bool mounted) {
    return database_.run("UPDATE characters SET mounted = ? WHERE account = ?", std::int64_t{mounted}, account);
}

Result<void> Store::rename(std::int64_t account, std::string_view name) {
    return database_.run("UPDATE characters SET name = ? WHERE account = ?", name, account);
}

Result<bool> Store::is_mistakable(std::string_view name, std::int64_t account, const std::vector<std::string>& others) {
    bool found = false;
    const auto see = [&found](const Row& row) { found = found || row.integer(0) != 0; };
    Result<void> read =
        database_.rows("SELECT count(*) FROM characters WHERE " AS_READ("name") " = " AS_READ("?") " AND account != ?",
                       see, name, account);
    for (const std::string& other : others)
        if (read) read = database_.rows("SELECT " AS_READ("?") " = " AS_READ("?"), see, name, other);
    if (!read) return Error{read.error()};
    return found;
}

Result<std::optional<Condition>> Store::condition(std::int64_t account) {
    std::optional<Condition> condition;
    const Result<void> read = database_.rows(
        "SELECT account, health, mana, experience, victories FROM conditions WHERE account = ?",
        [&](const Row& row) {
            condition = Condition{row.integer(0), row.real(1), row.real(2), row.integer(3), row.integer(4)};
        },
        account);
    if (!read) return Error{read.error()};
    return condition;
}

Result<void> Store::save_conditions(const std::vector<Condition>& conditions) {
    return database_.together([&]() -> Result<void> {
        for (const Condition& each : conditions) {
            const auto done = database_.run("INSERT OR REPLACE INTO conditions VALUES (?, ?, ?, ?, ?)", each.account,
                                            each.health, each.mana, each.experience, each.victories);
            if (!done) return done;
        }
        return {};
    });
}

Result<std::vector<Item>> Store::items(std::int64_t account) {
    std::vector<Item> items;
    const Result<void> read = database_.rows(
        "SELECT id, kind, equipped, quantity, created_at, rarity, bound FROM items WHERE account = ? "
        "ORDER BY created_at, id",
        [&](const Row& row) {
            items.push_back({row.text(0), row.text(1), row.integer(2) != 0, row.integer(3), row.integer(4), row.text(5),
                             row.integer(6)});
        },
        account);
    if (!read) return Error{read.error()};
    return items;
}

Result<void> Store::put_item(std::int64_t account, const Item& item) {
    if (item.quantity <= 0) return database_.run("DELETE FROM items WHERE id = ? AND account = ?", item.id, account);
    return database_.run("INSERT OR REPLACE INTO items VALUES (?, ?, ?, ?, ?, ?, ?, ?)", item.id, account, item.kind,
                         std::int64_t{item.equipped}, item.quantity, item.created_at, item.rarity, item.bound);
}

Result<bool> Store::has_done(std::int64_t account, std::string_view command) {
    bool done = false;
    const Result<void> read = database_.rows(
        "SELECT 1 FROM commands WHERE account = ? AND command = ?", [&](const Row&) { done = true; }, account, command);
    if (!read) return Error{read.error()};
    return done;
}

Result<void> Store::put_done(std::int64_t account, std::string_view command) {
    constexpr std::int64_t remembered = 100;
    return database_.together([&]() -> Result<void> {
        const auto put = database_.run("INSERT INTO commands (account, command) VALUES (?, ?)", account, command);
        if (!put) return put;
        return database_.run(
            "DELETE FROM commands WHERE number IN "
            "(SELECT number FROM commands WHERE account = ? ORDER BY number DESC LIMIT -1 OFFSET ?)",
            account, remembered);
    });
}

Result<void> Store::save_equipped(std::int64_t account, const std::vector<Item>& items) {
    return database_.together([&]() -> Result<void> {
        for (const Item& item : items) {
            const auto done = database_.run("UPDATE items SET equipped = ? WHERE id = ? AND account = ?",
                                            std::int64_t{item.equipped}, item.id, account);
            if (!done) return done;
        }
        return {};
    });
}

Result<std::optional<Grant>> Store::grant(std::string_view request) {
    std::optional<Grant> grant;
    const Result<void> read = database_.rows(
        "SELECT request, recipient, name, kind, quantity FROM grants WHERE request = ?",
        [&](const Row& row) {
            grant = Grant{row.text(0), row.integer(1), row.text(2), row.text(3), row.integer(4)};
        },
        request);
    if (!read) return Error{read.error()};
    return grant;
}

Result<void> Store::put_grant(const Grant& grant) {
    return database_.run("INSERT INTO grants VALUES (?, ?, ?, ?, ?)", grant.request, grant.recipient, grant.name,
                         grant.kind, grant.quantity);
}

Result<SkillLayout> Store::skill_layout(std::int64_t account, std::string_view profile) {
    SkillLayout layout;
    const Result<void> read = database_.rows(
        "SELECT slots, tutorial_seen, revision FROM skill_layouts WHERE account = ? AND profile = ?",
        [&](const Row& row) {
            layout = {row.text(0), row.integer(1) != 0, row.integer(2)};
        },
        account, profile);
    if (!read) return Error{read.error()};
    return layout;
}

Result<void> Store::put_skill_layout(std::int64_t account, std::string_view profile, const SkillLayout& layout) {
    return database_.run("INSERT OR REPLACE INTO skill_layouts VALUES (?, ?, ?, ?, ?)", account, profile, layout.slots,
                         std::int64_t{layout.tutorial_seen}, layout.revision);
}

Result<std::vector<QuestProgress>> Store::quests(std::int64_t account) {
    std::vector<QuestProgress> quests;
    const Result<void> read = database_.rows(
        "SELECT quest, progress, completed_at FROM quests WHERE account = ?",
        [&](const Row& row) {
            quests.push_back({row.text(0), row.integer(1), row.integer(2)});
        },
        account);
    if (!read) return Error{read.error()};
    return quests;
}

Result<void> Store::accept_quest(std::int64_t account, std::string_view quest) {
    return database_.run("INSERT OR IGNORE INTO quests VALUES (?, ?, 0, 0)", account, quest);
}

Result<void> Store::count_for_quest(std::int64_t account, std::string_view quest, std::int64_t target) {
    return database_.run("UPDATE quests SET progress = progress + 1 WHERE account = ? AND quest = ? AND progress < ?",
                         account, quest, target);
}

Result<void> Store::complete_quest(std::int64_t account, std::string_view quest, std::int64_t now) {
    return database_.run("UPDATE quests SET completed_at = ? WHERE account = ? AND quest = ?", now, account, quest);
}

Result<engine::Json> Store::document(std::string_view name) {
    Result<engine::Json> content = engine::Json();
    const Result<void> read = database_.rows(
        "SELECT content FROM documents WHERE name = ?",
        [&](const Row& row) { content = engine::parse_json(row.text(0)); }, name);
    if (!read) return Error{read.error()};
    return content;
}

Result<void> Store::put_document(std::string_view name, const engine::Json& content) {
    return database_.run("INSERT OR REPLACE INTO documents VALUES (?, ?)", name, engine::write_json(content));
}

}  // namespace local_world
