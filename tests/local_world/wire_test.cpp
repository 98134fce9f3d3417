// The local world's side of the wire, against the messages worked out by hand.
#include "local_world/messages.h"
#include "local_world/rows.h"
#include "tests/support/hex_fixture.h"

namespace local_world {
namespace {

TEST(LocalWire, WritesWhatTheWorldSays) {
    WideNumber<32> identity;
    WideNumber<16> connection;
    // The bytes run downwards, from 0x1f to 0 and from 0xaf to 0xa0. As the text begins with a0,
    // the last byte is written first: wide numbers lie with their lowest byte in front.
    for (std::size_t i = 0; i < 32; ++i) identity[i] = static_cast<std::uint8_t>(0x1f - i);
    for (std::size_t i = 0; i < 16; ++i) connection[i] = static_cast<std::uint8_t>(0xaf - i);
    EXPECT_EQ(wide_text(connection), "a0a1a2a3a4a5a6a7a8a9aaabacadaeaf");

    WireWriter chat, oak, old_oak, guns;
    ChatRow{1, "Ada", "!"}.write(chat);
    // Edge values: the largest id, an empty name, and a sign that is one character but three bytes
    // in UTF-8, so a length counted in characters would show.
    ChatRow{UINT64_MAX, "", "€"}.write(chat);
    oak.text("oak");
    oak.f32(75.5);
    old_oak.text("oak");
    old_oak.f32(100);
    FlagRow{"a1", true}.write(guns);
    FlagRow{"", false}.write(guns);
    const std::vector<TableRows> tables = {{"world_chat", chat.take()}};
    UpdateWriter changed = reducer_changed(10), happened = transaction_update();
    changed.begin_set();
    // A changed row travels as two rows, the new one with 75.5 and the old one with 100.
    changed.add("world_trees", {false, {oak.written()}, {old_oak.written()}});
    happened.begin_set();
    // The second call leaves the first set empty, so the fixture also covers a set without tables.
    happened.begin_set();
    happened.add("world_guns", {true, {guns.written()}, {}});

    const std::pair<std::string, Bytes> cases[] = {
        {"initial_connection.hex", initial_connection(identity, connection)},
        {"reducer_done.hex", reducer_done(7)},
        {"reducer_changed.hex", changed.take()},
        {"reducer_refused.hex", reducer_refused(8, "Too far")},
        {"reducer_failed.hex", reducer_failed(9, "oops")},
        {"subscribe_applied.hex", subscribe_applied(1, tables)},
        {"transaction_update.hex", happened.take()},
        {"subscription_error.hex", subscription_error(3, "not me!")},
    };
    // Whole messages are compared, so a wrong length or order anywhere fails, and the file name
    // tells which.
    for (const auto& [file, written] : cases) EXPECT_EQ(written, hex_fixture(file)) << file;
}

TEST(LocalWire, ReadsWhatAGameSaysAndNothingElse) {
    const auto call = read_game_message(hex_fixture("call_move_intent.hex"));
    ASSERT_TRUE(call);
    EXPECT_EQ(std::get<CallReducer>(*call).request, 2u);
    EXPECT_EQ(std::get<CallReducer>(*call).reducer, "move_intent");
    EXPECT_EQ(std::get<CallReducer>(*call).arguments.size(), 40u);
    const auto subscribe = read_game_message(hex_fixture("subscribe.hex"));
    ASSERT_TRUE(subscribe);
    EXPECT_EQ(std::get<Subscribe>(*subscribe).query_set, 2u);
    EXPECT_THAT(std::get<Subscribe>(*subscribe).queries, testing::ElementsAre("SELECT * FROM world_sluice_v1"));

    // Reading and writing back must give the very same bytes. Every shorter beginning, down to
    // nothing at all, must be refused, so the reader can't run past the end or take half a
    // message.
    for (const std::string file : {"call_move_intent.hex", "call_heartbeat.hex", "subscribe.hex"}) {
        const Bytes whole = hex_fixture(file);
        EXPECT_EQ(write_game_message(*read_game_message(whole)), whole) << file;
        for (std::size_t size = 0; size < whole.size(); ++size)
            EXPECT_FALSE(read_game_message(ByteView(whole).first(size))) << file << " cut at " << size;
        Bytes longer = whole, unknown = whole;
        longer.push_back(0);
        EXPECT_FALSE(read_game_message(longer)) << file << " with a byte too many";
        // The first byte tells the kind of message, and 2 is none that the reader knows.
        unknown[0] = 2;
        EXPECT_FALSE(read_game_message(unknown)) << file << " as an unknown message";
    }
    Bytes endless = hex_fixture("subscribe.hex");  // a count that promises more than there is costs nothing
    // Four bytes of 0xff make the count 4294967295. The reader has to find the bytes missing
    // rather than make room for that many queries.
    std::fill_n(endless.begin() + 9, 4, std::uint8_t{0xff});
    EXPECT_FALSE(read_game_message(endless));
}

}  // namespace
}  // namespace local_world
