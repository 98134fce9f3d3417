#pragma once
// A thin hold on SQLite: statements are prepared once and their values always bound, never pasted into the text.
#include <sqlite3.h>

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/base/result.h"

namespace local_world {

class Sqlite {
public:
    // One row of an answer, valid during the call that gets it.
    class Row {
    public:
        explicit Row(sqlite3_stmt* statement) : statement_(statement) {}
        std::int64_t integer(int column) const { return sqlite3_column_int64(statement_, column); }
        double real(int column) const { return sqlite3_column_double(statement_, column); }
        std::string text(int column) const;  // empty for null

    private:
        sqlite3_stmt* statement_;
    };

    static engine::Result<Sqlite> open(const std::filesystem::path& file);

    engine::Result<void> script(const char* statements);

    // run("UPDATE t SET a = ? WHERE b = ?", a, b); each row of an answer goes to the visitor.
    template <class... Values>
    engine::Result<void> run(const char* sql, const Values&... values) {
        return rows(
            sql, [](const Row&) {}, values...);
    }
    template <class... Values>
    engine::Result<void> rows(const char* sql, const std::function<void(const Row&)>& visit, const Values&... values) {
        sqlite3_stmt* statement = prepare(sql);
        if (!statement) return problem();
        int index = 0;
        (bind(statement, ++index, values), ...);
        return step(statement, visit);
    }

    std::int64_t last_id() const { return sqlite3_last_insert_rowid(database_.get()); }

    // All of the body's changes, or none where it fails.
    engine::Result<void> together(const std::function<engine::Result<void>()>& body);

private:
    struct Close {
        void operator()(sqlite3* database) const { sqlite3_close_v2(database); }
        void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
    };

    sqlite3_stmt* prepare(const char* sql);
    engine::Result<void> step(sqlite3_stmt* statement, const std::function<void(const Row&)>& visit);
    engine::Error problem() const { return {sqlite3_errmsg(database_.get())}; }

    static void bind(sqlite3_stmt* statement, int index, std::int64_t value) {
        sqlite3_bind_int64(statement, index, value);
    }
    static void bind(sqlite3_stmt* statement, int index, double value) { sqlite3_bind_double(statement, index, value); }
    static void bind(sqlite3_stmt* statement, int index, std::string_view value) {
        sqlite3_bind_text(statement, index, value.data(), static_cast<int>(value.size()), SQLITE_TRANSIENT);
    }

    std::unique_ptr<sqlite3, Close> database_;
    std::unordered_map<std::string, std::unique_ptr<sqlite3_stmt, Close>> statements_;
};

}  // namespace local_world
