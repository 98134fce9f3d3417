#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/net/protocol.h"
#include "game/net/tables.h"
#include "game/net/wire_reader.h"
#include "game/net/wire_writer.h"
#include "tests/support/hex_fixture.h"

namespace game {
namespace {

using engine::Bytes;
using engine::ByteView;
using engine::Json;

const Protocol& protocol() {
    static const Protocol loaded = *Protocol::load(engine::FolderPackage({"data"}));
    return loaded;
}

std::string hex(const Bytes& bytes) { return engine::to_hex(bytes); }

WireType type_of(const char* tag, Json value = {}) {
    Json description = Json::object();
    description["tag"] = tag;
    description["value"] = std::move(value);
    return WireType::read(description);
}

TEST(WireTest, ReadsTheMessagesOfTheWorld) {
    const struct {
        const char *file, *expected;
    } cases[] = {
        {"initial_connection.hex",
         R"({"tag":"InitialConnection","value":{"identity":{"__identity__":
            "000102030405060708090a0b0c0d0e0f101112131415161718191a1b1c1d1e1f"},
            "connectionId":{"__connection_id__":"a0a1a2a3a4a5a6a7a8a9aaabacadaeaf"}}})"},
        {"reducer_done.hex",
         R"({"tag":"ReducerResult","value":{"requestId":7,"result":{"tag":"OkEmpty","value":{}}}})"},
        {"reducer_failed.hex",
         R"({"tag":"ReducerResult","value":{"requestId":9,"result":{"tag":"InternalError","value":"oops"}}})"},
        {"subscription_error.hex", R"({"tag":"SubscriptionError","value":{"querySetId":{"id":3},"error":"not me!"}})"},
    };
    for (const auto& row : cases) {
        const Bytes frame = hex_fixture(row.file);
        const auto message = decode(ByteView(frame).subspan(1), protocol().server);
        ASSERT_TRUE(message) << row.file << ": " << message.error();
        EXPECT_EQ(message->json(), Json::parse(row.expected)) << row.file;
    }
}

TEST(WireTest, EveryShorterOrLongerMessageIsRefused) {
    for (const char* file : {"initial_connection.hex", "reducer_changed.hex", "reducer_refused.hex",
                             "subscribe_applied.hex", "transaction_update.hex", "subscription_error.hex"}) {
        const Bytes frame = hex_fixture(file);
        for (std::size_t size = 1; size < frame.size(); ++size) {
            const auto message = decode(ByteView(frame).subspan(1, size - 1), protocol().server);
            ASSERT_FALSE(message) << file << " cut at " << size;
            EXPECT_THAT(message.error(), testing::StartsWith("Truncated")) << file << " cut at " << size;
        }
        Bytes longer = frame;
        longer.push_back(0);
        EXPECT_EQ(decode(ByteView(longer).subspan(1), protocol().server).error(), "Trailing data") << file;
    }
}

TEST(WireTest, ValuesKeepTheirExactFormBothWays) {
    const Json bytes_type = {{"tag", "U8"}};
    const struct {
        WireType type;
        Json value;
        const char* wire;
    } cases[] = {
        {type_of("Bool"), true, "01"},
        {type_of("I8"), -2, "fe"},
        {type_of("U16"), 65535, "ffff"},
        {type_of("I32"), -2, "feffffff"},
        {type_of("U64"), 9223372036854775807, "ffffffffffffff7f"},
        {type_of("U64"), "9223372036854775808", "0000000000000080"},
        {type_of("U64"), "18446744073709551615", "ffffffffffffffff"},
        {type_of("F32"), 0.5, "0000003f"},
        {type_of("F64"), 0.1, "9a9999999999b93f"},
        {type_of("I128"), std::string(32, 'f'), "ffffffffffffffffffffffffffffffff"},
        {type_of("U128"), "000102030405060708090a0b0c0d0e0f", "0f0e0d0c0b0a09080706050403020100"},
        {type_of("String"), "€", "03000000e282ac"},
        {type_of("Array", bytes_type), Json::binary({1, 2}), "020000000102"},
        {type_of("Array", {{"tag", "U16"}}), {1, 2}, "0200000001000200"},
    };
    for (const auto& row : cases) {
        Bytes out;
        WireWriter writer(out);
        WireInput input = &row.value;
        if (row.value.is_boolean()) input = row.value.get<bool>();
        if (row.value.is_number()) input = row.value.get<double>();
        if (row.value.is_number_integer()) input = row.value.get<std::int64_t>();
        if (row.value.is_string()) input = std::string_view(row.value.get_ref<const std::string&>());
        if (row.value.is_binary()) input = ByteView(row.value.get_binary());
        writer.write(row.type, input);
        EXPECT_EQ(hex(out), row.wire) << row.type.tag << writer.failure();
        const auto back = decode(out, row.type);
        ASSERT_TRUE(back) << row.type.tag << ": " << back.error();
        EXPECT_EQ(back->json(), row.value) << row.type.tag;
    }
}

TEST(WireTest, TheFirstFailureIsNamed) {
    const WireType pair = type_of("Product", Json::parse(R"({"elements":[
        {"name":"a","algebraicType":{"tag":"U8"}},{"name":"b","algebraicType":{"tag":"Bool"}}]})"));
    const WireType choice =
        type_of("Sum", Json::parse(R"({"variants":[{"name":"only","algebraicType":{"tag":"U8"}}]})"));
    const struct {
        WireType type;
        const char *wire, *failure;
    } unreadable[] = {
        {type_of("Bool"), "02", "Invalid boolean"},
        {type_of("U32"), "000000", "Truncated number"},
        {type_of("U64"), "00000000000000", "Truncated BSATN data"},
        {type_of("String"), "0200000061", "Truncated BSATN data"},
        {type_of("Array", {{"tag", "U16"}}), "41420f00", "Oversized array"},       // 1,000,001
        {type_of("Array", {{"tag", "U16"}}), "40420f00", "Truncated number"},      // 1,000,000
        {type_of("Array", {{"tag", "U8"}}), "01000001", "Oversized byte buffer"},  // 16 MiB and one
        {type_of("Array", {{"tag", "U8"}}), "00000001", "Truncated BSATN data"},   // 16 MiB
        {choice, "0100", "Invalid variant"},
        {type_of("Reference"), "00", "Unsupported schema type Reference"},
        {pair, "010200", "Invalid boolean"},
    };
    for (const auto& row : unreadable)
        EXPECT_EQ(decode(*engine::from_hex(row.wire), row.type).error(), row.failure) << row.wire;

    const Json one_field = {{"a", 1}}, unknown = {{"tag", "other"}, {"value", 1}}, list = Json::array();
    const struct {
        WireType type;
        WireInput value;
        const char* failure;
    } unwritable[] = {
        {pair, &one_field, "Missing field b"},
        {pair, &list, "Invalid value"},
        {pair, std::string_view("text"), "Invalid value"},
        {choice, &unknown, "Unknown variant"},
        {type_of("Reference"), true, "Unsupported output type Reference"},
        {type_of("U64"), std::string_view(""), "Invalid unsigned integer"},
        {type_of("U64"), std::string_view("-1"), "Invalid unsigned integer"},
        {type_of("U64"), std::string_view("18446744073709551616"), "Unsigned integer overflow"},
        {type_of("U128"), std::string_view("000102030405060708090a0b0c0d0e0"), "Invalid wide integer"},
        {type_of("String"), WireInput(), "Invalid value"},
        {type_of("U8"), std::string_view("1"), "Invalid value"},
    };
    for (const auto& row : unwritable) {
        Bytes out;
        WireWriter writer(out);
        writer.write(row.type, row.value);
        writer.write(type_of("String"), WireInput());  // a later failure changes nothing
        EXPECT_EQ(writer.failure(), row.failure);
    }
}

struct TablesTest : testing::Test {
    Tables tables{protocol().tables};
    Bytes scratch;

    ByteView content(const Bytes& frame, const char* kind) {
        const auto message = decode(ByteView(frame).subspan(1), protocol().server);
        EXPECT_EQ(message->tag(), kind);
        return ByteView(frame).subspan(2);
    }
    Bytes tree(const char* id, double health) {
        Bytes row;
        WireWriter writer(row);
        writer.write(protocol().tables.at("world_trees"), {{"treeId", std::string_view(id)}, {"health", health}});
        return row;
    }
    std::string trees() {
        const Table& table = tables["world_trees"];
        std::string seen;
        for (const Row& row : table)
            seen += fmt::format("{}{} ", row.text(table.column("treeId")), row.number(table.column("health")));
        return seen;
    }
    engine::Result<void> change(const Bytes& inserts, const Bytes& deletes) {
        const Json update = {{"querySets",
                              {{{"tables",
                                 {{{"tableName", "world_trees"},
                                   {"rows",
                                    {{{"tag", "PersistentTable"},
                                      {"value",
                                       {{"inserts", {{"rowsData", Json::binary(inserts)}}},
                                        {"deletes", {{"rowsData", Json::binary(deletes)}}}}}}}}}}}}}}};
        WireWriter writer(scratch);
        const WireType& type = protocol().server.members[3].type;
        writer.write(type, &update);
        EXPECT_EQ(writer.failure(), "");
        return tables.apply(*decode(scratch, type));
    }
};

TEST_F(TablesTest, RowsComeFromTheWire) {
    const Bytes frame = hex_fixture("subscribe_applied.hex");
    const WireValue answer(protocol().server.members[2].type, content(frame, "SubscribeApplied"));
    answer["rows"]["tables"].each([&](const WireValue& rows) {
        ASSERT_TRUE(tables.add_rows(rows["table"].text(), rows["rows"]["rowsData"].bytes()));
    });
    const Table& chat = tables["world_chat"];
    ASSERT_EQ(chat.size(), 2u);
    EXPECT_EQ(chat.begin()->integer(chat.column("id")), 1);
    EXPECT_EQ(chat.begin()->text(chat.column("name")), "Ada");
    const Row* unnamed = chat.find(chat.column("name"), "");
    ASSERT_TRUE(unnamed);
    EXPECT_EQ(unnamed->value(chat.column("id")).json(), "18446744073709551615");
    EXPECT_EQ(unnamed->text(chat.column("text")), "€");

    const Bytes events = hex_fixture("transaction_update.hex");
    const WireValue update(protocol().server.members[3].type, content(events, "TransactionUpdate"));
    ASSERT_TRUE(tables.apply(update));
    ASSERT_TRUE(tables.apply(update));
    EXPECT_EQ(tables["world_guns"].size(), 2u) << "events replace those before";
}

TEST_F(TablesTest, ADeleteTakesTheFirstEqualRowAndComesBeforeTheInserts) {
    const auto join = [](std::initializer_list<Bytes> rows) {
        Bytes all;
        for (const Bytes& row : rows) all.insert(all.end(), row.begin(), row.end());
        return all;
    };
    ASSERT_TRUE(change(join({tree("a", 1), tree("b", 2), tree("a", 1), tree("c", 3)}), {}));
    EXPECT_EQ(trees(), "a1 b2 a1 c3 ");
    ASSERT_TRUE(change({}, tree("a", 1)));
    EXPECT_EQ(trees(), "b2 a1 c3 ");
    ASSERT_TRUE(change({}, tree("a", 2)));
    EXPECT_EQ(trees(), "b2 a1 c3 ") << "no row is equal in every column";
    ASSERT_TRUE(change(join({tree("b", 2), tree("d", 4)}), join({tree("b", 2), tree("a", 1), tree("a", 1)})));
    EXPECT_EQ(trees(), "c3 b2 d4 ");

    const std::uint64_t revision = tables["world_trees"].revision();
    Bytes half = tree("e", 5);
    half.pop_back();
    EXPECT_EQ(change(half, tree("c", 3)).error(), "Invalid table data: Truncated number");
    EXPECT_EQ(trees(), "c3 b2 d4 ") << "a batch that cannot be read changes nothing";
    EXPECT_EQ(tables["world_trees"].revision(), revision);
    EXPECT_EQ(tables.add_rows("world_moons", {}).error(), "Unknown table world_moons");
}

TEST_F(TablesTest, RowsWithoutEndAreRefusedBeforeTheyFillTheMemory) {
    const std::string megabytes(30u << 20, 'x');
    const Bytes row = tree(megabytes.c_str(), 1);
    engine::Result<void> added;
    int rows = 0;
    for (; added && rows < 20; ++rows) added = tables.add_rows("world_trees", row);
    EXPECT_EQ(added.error(), "Invalid table data: Too many rows");
    EXPECT_EQ(rows, 5);
    tables.clear();
    EXPECT_TRUE(tables.add_rows("world_trees", row));
}

TEST_F(TablesTest, StaysInStepWithAPlainListThroughManyChanges) {
    std::vector<std::pair<std::string, double>> expected;
    std::uint64_t seed = 1;
    const auto random = [&](std::uint64_t below) {
        seed = seed * 6364136223846793005 + 1442695040888963407;
        return (seed >> 33) % below;
    };
    for (int step = 0; step < 2000; ++step) {
        const std::string id(1, static_cast<char>('a' + random(20)));
        const double health = static_cast<double>(random(3));
        if (random(5) < 3) {
            ASSERT_TRUE(change(tree(id.c_str(), health), {}));
            expected.emplace_back(id, health);
        } else {
            ASSERT_TRUE(change({}, tree(id.c_str(), health)));
            const auto at = std::ranges::find(expected, std::pair(id, health));
            if (at != expected.end()) expected.erase(at);
        }
    }
    std::string seen;
    for (const auto& [id, health] : expected) seen += fmt::format("{}{} ", id, health);
    EXPECT_EQ(trees(), seen);
    EXPECT_EQ(tables["world_trees"].size(), expected.size());
}

}  // namespace
}  // namespace game
