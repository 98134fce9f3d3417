#pragma once
// The world's tables as this client sees them. They live as long as the connection: keep a reference to a Table and
// the Columns you need, and skip a table whose revision did not change.
//     for (const Row& player : players) draw(player.text(name), player.number(x));
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/json_text.h"
#include "game/net/wire_reader.h"

namespace game {

// The place of a column in its table's rows.
struct Column {
    int index = 0;
};

// A row keeps its wire bytes and where its columns begin in them. It stays where it is until it is deleted.
class Row {
public:
    double number(Column column) const { return value(column).number(); }
    std::int64_t integer(Column column) const { return value(column).integer(); }
    bool boolean(Column column) const { return value(column).boolean(); }
    std::string_view text(Column column) const { return value(column).text(); }
    WireValue value(Column column) const;
    WireValue operator[](std::string_view column) const;  // for everyday use; loops over many rows keep a Column

    // The JSON in a text column, read at the first call; nothing if it is none. Lives as long as the row.
    engine::JsonValue document(Column column) const;
    engine::JsonValue document(std::string_view column) const;

    std::uint64_t arrival() const { return arrival_; }  // later rows of a table have higher numbers

private:
    friend class Table;
    Row() = default;
    void assign(const WireType& type, engine::ByteView bytes, const std::uint32_t* column_starts, std::size_t digest,
                std::uint64_t arrival);

    std::uint32_t start_of(std::size_t column) const;
    engine::ByteView bytes() const;

    const WireType* type_ = nullptr;
    engine::Bytes storage_;  // the column starts, then the wire bytes
    std::size_t digest_ = 0;
    std::uint64_t arrival_ = 0;
    Row *previous_ = nullptr, *next_ = nullptr;  // in order of arrival
    Row* next_in_bucket_ = nullptr;
    struct Document {
        int column;  // -1: of a row that had this memory before
        engine::JsonText json;
    };
    mutable std::vector<Document> documents_;
};

class Table {
public:
    class Iterator {
    public:
        using value_type = Row;
        using difference_type = std::ptrdiff_t;
        using reference = const Row&;
        using pointer = const Row*;
        using iterator_category = std::forward_iterator_tag;

        explicit Iterator(const Row* row = nullptr) : row_(row) {}
        const Row& operator*() const { return *row_; }
        const Row* operator->() const { return row_; }
        Iterator& operator++() {
            row_ = row_->next_;
            return *this;
        }
        Iterator operator++(int) { return std::exchange(*this, Iterator(row_->next_)); }
        friend bool operator==(const Iterator&, const Iterator&) = default;

    private:
        const Row* row_;
    };

    explicit Table(const WireType& row_type) : type_(row_type) {}
    Table(const Table&) = delete;
    ~Table() { clear(); }

    Column column(std::string_view name) const;  // one that the protocol describes
    Iterator begin() const { return Iterator(first_); }
    Iterator end() const { return Iterator(); }
    std::size_t size() const { return size_; }
    bool empty() const { return size_ == 0; }
    std::uint64_t revision() const { return revision_; }  // rises whenever rows come or go

    const Row* find(Column column, std::string_view text) const;  // the first row with that text

private:
    friend class Tables;
    struct Bucket {
        Row *first = nullptr, *last = nullptr;
    };
    // Where the columns of every row of one batch begin, and after them where the row ends.
    using Starts = std::vector<std::uint32_t>;

    engine::Result<void> split(engine::ByteView rows, Starts& starts) const;
    std::size_t memory_for(engine::ByteView rows, const Starts& starts) const;
    void insert(engine::ByteView rows, const Starts& starts);
    void erase(engine::ByteView rows, const Starts& starts);
    void erase_first_equal(engine::ByteView row);
    void clear();

    void index(Row* row);
    void grow_index();
    Bucket& bucket(std::size_t digest) { return buckets_[digest & (buckets_.size() - 1)]; }

    const WireType& type_;
    Row *first_ = nullptr, *last_ = nullptr;
    std::vector<Bucket> buckets_;
    std::vector<std::unique_ptr<Row>> spare_;  // most updates put rows in the place of others: in their memory too
    std::size_t size_ = 0, memory_ = 0;
    std::uint64_t revision_ = 0, arrivals_ = 0;
};

class Tables {
public:
    explicit Tables(const std::map<std::string, WireType, std::less<>>& row_types);

    const Table& operator[](std::string_view name) const;  // one that the protocol describes

    // A batch that cannot be read changes nothing. Errors are what the player reads.
    engine::Result<void> add_rows(std::string_view table, engine::ByteView rows);
    // Applies what it can and gives the first error.
    engine::Result<void> apply(const WireValue& transaction_update);
    void clear();

private:
    engine::Result<Table*> find(std::string_view name);
    engine::Result<void> apply_group(Table& table, const WireValue& group);
    engine::Result<void> insert(Table& table, engine::ByteView rows);  // split into inserted_ before

    std::map<std::string, Table, std::less<>> tables_;
    Table::Starts inserted_, deleted_;  // kept for their memory
};

// What a table says, as structs: each made from its row by a constructor, once.
//     Mirror<Mob> mobs{"world_mobs"};
//     if (mobs.read(tables)) for (const Mob& mob : mobs) …
template <class T>
class Mirror {
public:
    explicit Mirror(std::string_view table) : table_(table) {}

    bool read(const Tables& tables) {  // true: there is news
        const Table& table = tables[table_];
        if (revision_ == table.revision()) return false;
        revision_ = table.revision();
        // Rows stand in the order of their arrival: what is left of the old ones comes first.
        auto row = table.begin();
        auto arrival = arrivals_.begin();
        std::erase_if(rows_, [&](const T&) {
            const bool stays = row != table.end() && row->arrival() == *arrival;
            ++arrival;
            if (stays) ++row;
            return !stays;
        });
        for (; row != table.end(); ++row) rows_.emplace_back(*row);
        arrivals_.clear();
        for (const Row& each : table) arrivals_.push_back(each.arrival());
        return true;
    }
    void clear() {  // until there is news
        rows_.clear();
        arrivals_.clear();
    }
    auto begin() const { return rows_.begin(); }
    auto end() const { return rows_.end(); }
    std::size_t size() const { return rows_.size(); }
    bool empty() const { return rows_.empty(); }

private:
    std::string_view table_;
    std::optional<std::uint64_t> revision_;
    std::vector<T> rows_;
    std::vector<std::uint64_t> arrivals_;  // of each
};

}  // namespace game
