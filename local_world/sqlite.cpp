#include "local_world/sqlite.h"

namespace local_world {

using engine::Error;
using engine::Result;

std::string Sqlite::Row::text(int column) const {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement_, column));
    return text ? std::string(text, static_cast<std::size_t>(sqlite3_column_bytes(statement_, column))) : std::string();
}

Result<Sqlite> Sqlite::open(const std::filesystem::path& file) {
    Sqlite opened;
    sqlite3* database = nullptr;
    const int code = sqlite3_open_v2(file.c_str(), &database, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr);
    opened.database_.reset(database);
    if (code != SQLITE_OK) return Error{fmt::format("{}: {}", file.string(), sqlite3_errstr(code))};
    sqlite3_busy_timeout(database, 2000);
    return opened;
}

Result<void> Sqlite::script(const char* statements) {
    if (sqlite3_exec(database_.get(), statements, nullptr, nullptr, nullptr) != SQLITE_OK) return problem();
    return {};
}

Result<void> Sqlite::together(const std::function<Result<void>()>& body) {
    if (sqlite3_get_autocommit(database_.get()) == 0) return body();  // part of a larger whole
    if (const auto begun = run("BEGIN IMMEDIATE"); !begun) return begun;
    Result<void> result = body();
    if (result) result = run("COMMIT");
    if (!result) static_cast<void>(run("ROLLBACK"));
    return result;
}

sqlite3_stmt* Sqlite::prepare(const char* sql) {
    auto& statement = statements_[sql];
    if (!statement) {
        sqlite3_stmt* prepared = nullptr;
        sqlite3_prepare_v3(database_.get(), sql, -1, SQLITE_PREPARE_PERSISTENT, &prepared, nullptr);
        statement.reset(prepared);
    }
    return statement.get();
}

Result<void> Sqlite::step(sqlite3_stmt* statement, const std::function<void(const Row&)>& visit) {
    int code = SQLITE_ROW;
    while ((code = sqlite3_step(statement)) == SQLITE_ROW) visit(Row(statement));
    Result<void> result;
    if (code != SQLITE_DONE) result = problem();
    sqlite3_reset(statement);
    sqlite3_clear_bindings(statement);
    return result;
}

}  // namespace local_world
