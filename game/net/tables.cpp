/*
 * Stores each row as its wire bytes, linked twice: in a list by arrival for iteration, and in hash
 * buckets for deletion, because a deleted row is named by its full content. A batch goes through
 * split(), which checks it and notes where columns begin, then through the memory limit, and then
 * into the table. The starts live in inserted_ and deleted_, so no other split() into the same one
 * may come between a batch's split and its use.
 */
#include "game/net/tables.h"

#include <algorithm>
#include <cstring>

#include "engine/base/check.h"

namespace game {

using engine::ByteView;
using engine::Error;
using engine::Result;

namespace {

// Thousands of times what a full world holds: a server that goes on and on may not fill the player's memory.
constexpr std::size_t most_memory = 128u << 20;
constexpr std::size_t most_spare_rows = 256;  // of a table

// insert() adds by this measure and erase_first_equal() subtracts by it, so both must count alike
// or memory_ drifts. A row of 3 columns and 20 bytes counts sizeof(Row) + 32.
std::size_t memory_of(std::size_t row_bytes, std::size_t columns) {
    return sizeof(Row) + columns * sizeof(std::uint32_t) + row_bytes;
}

// Rows are compared by their bytes: what is equal on the wire is equal in every column.
bool same_bytes(ByteView a, ByteView b) { return engine::text_view(a) == engine::text_view(b); }
std::size_t digest_of(ByteView row) { return std::hash<std::string_view>()(engine::text_view(row)); }

Column column_of(const WireType& row, std::string_view name) {
    const int index = row.index_of(name);
    engine::check(index >= 0, "the protocol describes every column that is read");
    return {index};
}

}  // namespace

// Copies the row into one block, with starts counted from the row instead of the batch: 100, 104,
// 112 become 0, 4, 12. A reused row gets new fields here except for its links and documents, which
// insert(), index() and erase_first_equal() look after.
void Row::assign(const WireType& type, ByteView bytes, const std::uint32_t* column_starts, std::size_t digest,
                 std::uint64_t arrival) {
    type_ = &type, digest_ = digest, arrival_ = arrival;
    const std::size_t columns = type.members.size();
    storage_.resize(columns * 4 + bytes.size());
    for (std::size_t i = 0; i < columns; ++i) {
        const std::uint32_t start = column_starts[i] - column_starts[0];
        std::memcpy(&storage_[i * 4], &start, 4);
    }
    std::memcpy(&storage_[columns * 4], bytes.data(), bytes.size());
}

std::uint32_t Row::start_of(std::size_t column) const {
    std::uint32_t start;
    std::memcpy(&start, &storage_[column * 4], 4);
    return start;
}

ByteView Row::bytes() const { return ByteView(storage_).subspan(type_->members.size() * 4); }

// The view runs from the column to the end of the row, not of the column; the type tells how much
// of it is read.
WireValue Row::value(Column column) const {
    const auto index = static_cast<std::size_t>(column.index);
    return {type_->members[index].type, bytes().subspan(start_of(index))};
}

WireValue Row::operator[](std::string_view column) const { return value(column_of(*type_, column)); }

engine::JsonValue Row::document(Column column) const {
    auto read = std::ranges::find(documents_, column.index, &Document::column);
    if (read != documents_.end()) return read->json.root();
    // No entry for this column yet: one left from the row that had this memory before is taken
    // over first, and the list grows only if there is none.
    read = std::ranges::find(documents_, -1, &Document::column);
    if (read == documents_.end()) read = documents_.emplace(read);
    read->column = column.index;
    read->json.read(text(column));
    return read->json.root();
}

engine::JsonValue Row::document(std::string_view column) const { return document(column_of(*type_, column)); }

Column Table::column(std::string_view name) const { return column_of(type_, name); }

const Row* Table::find(Column column, std::string_view text) const {
    for (const Row& row : *this)
        if (row.text(column) == text) return &row;
    return nullptr;
}

// Notes one start per column and then the row's end. Two rows of a u32 and a u64 give 0, 4, 12,
// 12, 16, 24, so each row takes columns + 1 entries, the stride by which insert() and erase()
// step.
Result<void> Table::split(ByteView rows, Starts& starts) const {
    starts.clear();
    WireReader reader(rows);
    while (!reader.at_end()) {
        const std::size_t begin = reader.position();
        for (const WireType::Member& column : type_.members) {
            starts.push_back(static_cast<std::uint32_t>(reader.position()));
            if (!reader.skip(column.type)) return Error{"Invalid table data: " + reader.failure()};
        }
        // A row that takes no bytes would leave the reader where it is, and the loop would never
        // end.
        if (reader.position() == begin) return Error{"Invalid table data: Row without content"};
        starts.push_back(static_cast<std::uint32_t>(reader.position()));
    }
    return {};
}

std::size_t Table::memory_for(ByteView rows, const Starts& starts) const {
    const std::size_t columns = type_.members.size(), count = starts.size() / (columns + 1);
    return count * memory_of(0, columns) + rows.size();
}

void Table::insert(ByteView rows, const Starts& starts) {
    memory_ += memory_for(rows, starts);
    const std::size_t columns = type_.members.size();
    for (std::size_t at = 0; at < starts.size(); at += columns + 1) {
        const ByteView bytes = rows.subspan(starts[at], starts[at + columns] - starts[at]);
        Row* row = spare_.empty() ? new Row : spare_.back().release();
        if (!spare_.empty()) spare_.pop_back();
        row->assign(type_, bytes, &starts[at], digest_of(bytes), ++arrivals_);
        row->previous_ = last_;
        row->next_ = nullptr;
        (last_ ? last_->next_ : first_) = row;
        last_ = row;
        // The row is in the list by now, so grow_index() files it with the others; index() on top
        // would link it twice.
        if (++size_ > buckets_.size())
            grow_index();
        else
            index(row);
    }
    ++revision_;
}

void Table::erase(ByteView rows, const Starts& starts) {
    const std::size_t columns = type_.members.size();
    for (std::size_t at = 0; at < starts.size(); at += columns + 1)
        erase_first_equal(rows.subspan(starts[at], starts[at + columns] - starts[at]));
    ++revision_;
}

// Equal rows stand in their bucket in the order of their arrival, so the first one met is the first one stored.
void Table::erase_first_equal(ByteView bytes) {
    if (buckets_.empty()) return;
    const std::size_t digest = digest_of(bytes);
    Bucket& home = bucket(digest);
    Row* before = nullptr;
    Row* row = home.first;
    while (row && (row->digest_ != digest || !same_bytes(row->bytes(), bytes))) {
        before = row;
        row = row->next_in_bucket_;
    }
    if (!row) return;

    (before ? before->next_in_bucket_ : home.first) = row->next_in_bucket_;
    if (home.last == row) home.last = before;
    (row->previous_ ? row->previous_->next_ : first_) = row->next_;
    (row->next_ ? row->next_->previous_ : last_) = row->previous_;
    memory_ -= memory_of(row->bytes().size(), type_.members.size());
    --size_;
    for (Row::Document& read : row->documents_) read.column = -1;
    spare_.emplace_back(row);
    if (spare_.size() > most_spare_rows) spare_.pop_back();
}

// arrivals_ runs on, so that a Mirror cannot take a new row for an old one with the same number.
void Table::clear() {
    for (Row* row = first_; row;) delete std::exchange(row, row->next_);
    first_ = last_ = nullptr;
    buckets_.clear();
    spare_.clear();
    if (size_ > 0) ++revision_;
    size_ = memory_ = 0;
}

void Table::index(Row* row) {
    Bucket& home = bucket(row->digest_);
    row->next_in_bucket_ = nullptr;
    (home.last ? home.last->next_in_bucket_ : home.first) = row;
    home.last = row;
}

// Sizes go 16, 32, 64: bucket() masks the digest with size - 1, which works only for powers of
// two. The 17th row brings 32 buckets. Filing the rows anew in list order keeps equal ones in
// order of arrival.
void Table::grow_index() {
    buckets_.assign(std::max<std::size_t>(16, buckets_.size() * 2), {});
    for (Row* row = first_; row; row = row->next_) index(row);
}

// Each Table keeps a reference to its type, so row_types must outlive this object.
Tables::Tables(const std::map<std::string, WireType, std::less<>>& row_types) {
    for (const auto& [name, type] : row_types) tables_.try_emplace(name, type);
}

const Table& Tables::operator[](std::string_view name) const {
    const auto table = tables_.find(name);
    engine::check(table != tables_.end(), "the protocol describes every table that is read");
    return table->second;
}

Result<Table*> Tables::find(std::string_view name) {
    const auto table = tables_.find(name);
    if (table == tables_.end()) return Error{"Unknown table " + std::string(name)};
    return &table->second;
}

Result<void> Tables::add_rows(std::string_view name, ByteView rows) {
    auto table = find(name);
    if (!table) return Error{table.error()};
    if (auto read = (*table)->split(rows, inserted_); !read) return read;
    return insert(**table, rows);
}

// Adds the new rows to what all tables hold, so the limit is on the sum; it is tested before the
// new rows go in.
Result<void> Tables::insert(Table& table, ByteView rows) {
    std::size_t memory = table.memory_for(rows, inserted_);
    for (const auto& [name, each] : tables_) memory += each.memory_;
    if (memory > most_memory) return Error{"Invalid table data: Too many rows"};
    table.insert(rows, inserted_);
    return {};
}

Result<void> Tables::apply(const WireValue& transaction_update) {
    Result<void> outcome;
    // An error does not stop the walk: later groups are still applied, and only the first error is
    // kept.
    const auto keep_first = [&](Result<void> next) {
        if (outcome) outcome = std::move(next);
    };
    transaction_update["querySets"].each([&](const WireValue& query_set) {
        query_set["tables"].each([&](const WireValue& changed) {
            auto table = find(changed["tableName"].text());
            if (!table) return keep_first(Error{table.error()});
            changed["rows"].each([&](const WireValue& group) { keep_first(apply_group(**table, group)); });
        });
    });
    return outcome;
}

Result<void> Tables::apply_group(Table& table, const WireValue& group) {
    const WireValue content = group.content();
    if (group.tag() == "EventTable") {  // holds the events of its latest update only
        const ByteView events = content["events"]["rowsData"].bytes();
        if (auto read = table.split(events, inserted_); !read) return read;
        table.clear();
        return insert(table, events);
    }
    const ByteView deletes = content["deletes"]["rowsData"].bytes(), inserts = content["inserts"]["rowsData"].bytes();
    // Both halves are read before either is applied, so unreadable inserts leave the deletes
    // undone too.
    if (auto read = table.split(deletes, deleted_); !read) return read;
    if (auto read = table.split(inserts, inserted_); !read) return read;
    // Deletes go first, so that their memory no longer counts against the limit and their rows can
    // be reused for the inserts.
    table.erase(deletes, deleted_);
    return insert(table, inserts);
}

void Tables::clear() {
    for (auto& [name, table] : tables_) table.clear();
}

}  // namespace game
