// Damaged messages are read or refused, never more. For a longer run: --gtest_shuffle --gtest_repeat=1000
#include <gtest/gtest.h>

#include "engine/base/random.h"
#include "game/net/protocol.h"
#include "game/net/tables.h"
#include "game/net/wire_writer.h"
#include "tests/support/hex_fixture.h"

namespace game {
namespace {

using engine::Bytes;
using engine::Random;

// Makes one to four random edits. The loop also ends once the bytes run out, because an empty
// vector has no position to choose from.
void damage(Bytes& bytes, Random& random) {
    for (auto times = random.integer(1, 4); times > 0 && !bytes.empty(); --times) {
        // Looked up anew each round, since an erase or insert invalidates older iterators.
        const auto at = bytes.begin() + random.integer(0, static_cast<std::int64_t>(bytes.size()) - 1);
        const auto value = static_cast<std::uint8_t>(random.next());
        switch (random.integer(0, 3)) {
            case 0:
                *at = value;
                break;
            // The cast wraps around, so 255 + 2 becomes 1. A step of 0 is possible too, so some
            // messages stay whole.
            case 1:
                *at = static_cast<std::uint8_t>(*at + random.integer(-2, 2));
                break;
            case 2:
                bytes.erase(at);
                break;
            default:
                bytes.insert(at, value);
        }
    }
}

// Turns each cell of each table into JSON and drops the result: the check is that damaged rows can
// still be read through.
void read_everything(const Tables& tables, const Protocol& protocol) {
    for (const auto& [name, type] : protocol.tables) {
        const Table& table = tables[name];
        for (const Row& row : table)
            for (const WireType::Member& column : type.members) row.value(table.column(column.name)).json();
    }
}

TEST(FuzzTest, DamagedMessagesAreReadOrRefused) {
    const Protocol protocol = *Protocol::load(engine::FolderPackage({"data"}));
    // Without --gtest_shuffle this seed is 0, so plain runs repeat the same damage; shuffling
    // gives each repeat another seed.
    Random random(static_cast<std::uint64_t>(testing::UnitTest::GetInstance()->random_seed()));
    int readable = 0;
    for (const char* file : {"initial_connection.hex", "reducer_changed.hex", "reducer_refused.hex",
                             "subscribe_applied.hex", "transaction_update.hex", "subscription_error.hex"}) {
        const Bytes sound = hex_fixture(file);
        // Shared by all 500 rounds of a file, so accepted damage piles up in the rows.
        Tables tables(protocol.tables);
        for (int i = 0; i < 500; ++i) {
            // The first byte of the fixture is left off before decoding.
            Bytes bytes(sound.begin() + 1, sound.end());
            damage(bytes, random);
            const auto message = decode(bytes, protocol.server);
            if (!message) continue;
            ++readable;
            const engine::Json value = message->json();
            Bytes again;
            WireWriter writer(again);
            writer.write(protocol.server, &value);
            EXPECT_EQ(again, bytes) << "what was read is written the same";

            const WireValue content = message->content();
            // A refusal by the tables is as good as success here, hence the dropped results.
            if (message->tag() == "TransactionUpdate") (void)tables.apply(content);
            if (message->tag() == "SubscribeApplied")
                content["rows"]["tables"].each([&](const WireValue& rows) {
                    (void)tables.add_rows(rows["table"].text(), rows["rows"]["rowsData"].bytes());
                });
        }
        read_everything(tables, protocol);
    }
    // Without this the test would also pass if decode refused everything.
    EXPECT_GT(readable, 0);
}

}  // namespace
}  // namespace game
