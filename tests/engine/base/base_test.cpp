#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/base/digest.h"
#include "engine/base/epoch.h"
#include "engine/base/json.h"
#include "engine/base/json_text.h"
#include "engine/base/signal.h"

namespace engine {
namespace {

TEST(Digest, MatchesKnownValuesAcrossBlockEdges) {
    EXPECT_EQ(sha256_hex("abc"), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(sha256_hex(""), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
    std::string million(1'000'000, 'a');
    Sha256 pieces;
    for (std::size_t at = 0, step = 1; at < million.size(); at += step, step = step * 3 % 191 + 1)
        pieces.add(std::string_view(million).substr(at, step));
    EXPECT_EQ(to_hex(pieces.finish()), "cdc76e5c9914fb9281a1c7e284d73e67f1809a48a497200e046d39ccc7112cd0");
}

TEST(Digest, TextForms) {
    EXPECT_EQ(from_hex("00Ff10"), (Bytes{0, 255, 16}));
    EXPECT_EQ(from_hex("0g"), std::nullopt);
    EXPECT_EQ(from_hex("abc"), std::nullopt);
    EXPECT_EQ(percent_encode("a b/é~"), "a%20b%2F%C3%A9~");
}

TEST(JsonText, KeepsOrderAndNumbers) {
    std::string text = R"({"b":1,"a":[0.1,24.0,-3,1e300],"c":{"z":null,"y":"é"}})";
    auto parsed = parse_json(text);
    ASSERT_TRUE(parsed);
    EXPECT_EQ(write_json(*parsed), R"({"b":1,"a":[0.1,24.0,-3,1e+300],"c":{"z":null,"y":"é"}})");
    EXPECT_EQ(write_json(*parsed, JsonStyle::sorted), R"({"a":[0.1,24.0,-3,1e+300],"b":1,"c":{"y":"é","z":null}})");
    EXPECT_EQ(write_json(*parse_json(R"({"a":1,"b":{"a":2},"c":[],"a":3,"b":4,"a":5})")), R"({"a":5,"b":4,"c":[]})")
        << "of a repeated key the last value counts";
}

TEST(JsonText, TakesTimeForItsSizeOnly) {  // minutes, if each key were compared with all others
    std::string text = "{";
    for (int i = 0; i < 300'000; ++i) text += fmt::format("\"{}\":{},", i, i);
    text.back() = '}';
    const auto parsed = parse_json(text);
    ASSERT_TRUE(parsed);
    EXPECT_EQ(parsed->size(), 300'000u);
}

TEST(JsonText, RefusesWithoutHarm) {
    for (std::string text : {"", "{", "[1,]", "nul", "\"\\u12\"", "{\"a\":1}x", "\xff"})
        EXPECT_FALSE(parse_json(text)) << text;
    EXPECT_FALSE(parse_json(std::string(100'000, '[')));
    EXPECT_EQ(write_json(Json("a\xff")), "\"a\xef\xbf\xbd\"");
}

TEST(JsonInPlace, FindsWhatIsThereAndNothingElse) {
    const std::string said = R"( {"a":-1.5e1, "list":[{"b":7},[],"x" , null], "a":{"b":2.0,"":true},"t":"é\"\u00e9"} )";
    JsonText text("[1,2,3,4,5,6,7,8,9]");
    text.read(said);  // in the memory of the last one
    const JsonValue all = text.root();
    EXPECT_EQ(all["a"]["b"].integer(), 2) << "of a repeated key the last value counts";
    EXPECT_EQ(all["a"][""].boolean(), true);
    EXPECT_EQ(all["t"].text(), "é\"é");
    EXPECT_FALSE(all["b"]) << "only inside of others";
    EXPECT_FALSE(all["t"].number() || all["a"].text() || all["a"]["b"].boolean() || all["list"]["b"]);
    std::string kinds;
    for (const JsonValue each : all["list"]) kinds += each.is_object() ? 'o' : each.is_list() ? 'l' : '-';
    EXPECT_EQ(kinds, "ol--");
    for (const JsonValue none : all["list"].begin().operator*()["b"]) ADD_FAILURE() << none.integer().value_or(0);
}

TEST(JsonInPlace, ReadsNumbersAsTheDocumentsDo) {
    for (const char* number : {"0", "-0.1", "1735786324123.4567", "9223372036854775807", "9223372036854775808", "1e30",
                               "24.0", "-1e-7", "1e999", "\"1\"", "null", "true"}) {
        const JsonText text(number);
        const auto document = parse_json(number);
        EXPECT_EQ(text.root().number(), document ? as_number(*document) : std::nullopt) << number;
        EXPECT_EQ(text.root().integer(), document ? as_integer(*document) : std::nullopt) << number;
    }
}

TEST(JsonInPlace, BrokenTextsHoldNothing) {
    const std::string whole = R"({"a":[1,{"b":"c\\"}],"d":false})";
    ASSERT_TRUE(JsonText(whole).root());
    for (std::size_t size = 0; size < whole.size(); ++size)
        EXPECT_FALSE(JsonText(std::string_view(whole).substr(0, size)).root()) << size;
    for (const char* broken : {"{\"a\":1}x", "[1,]", "{1:2}", "[1}", "nul", "\"\\", "0x10"})
        EXPECT_FALSE(JsonText(broken).root()) << broken;
    EXPECT_FALSE(JsonText(std::string(100'000, '[')).root());
}

TEST(JsonReading, WholeRealsAreIntegers) {
    EXPECT_EQ(as_integer(24.0), 24);
    EXPECT_EQ(as_integer(24.5), std::nullopt);
    EXPECT_EQ(as_integer(1e30), std::nullopt);
    EXPECT_EQ(as_integer(UINT64_MAX), std::nullopt);
    EXPECT_EQ(as_integer("24"), std::nullopt);
}

TEST(JsonReading, NamesTheFirstThingThatIsWrong) {
    Json document = *parse_json(R"({"camera":{"pitch":30,"focus":[1,2,"x"]},"name":7})");
    JsonReader good(document, "view.json");
    EXPECT_EQ(good["camera"]["pitch"].number(), 30);
    EXPECT_TRUE(good.done());

    struct Case {
        std::function<void(const JsonReader&)> read;
        std::string problem;
    };
    for (const Case& c : std::vector<Case>{
             {[](auto& r) { r["camera"]["roll"].number(); }, "view.json.camera.roll: is missing"},
             {[](auto& r) { r["name"].text(); }, "view.json.name: isn't a text"},
             {[](auto& r) { r["camera"]["focus"].numbers(3); }, "view.json.camera.focus[2]: isn't a number"},
             {[](auto& r) { r["camera"]["focus"].numbers(2); }, "view.json.camera.focus: isn't a list of 2 numbers"},
             {[](auto& r) { r["name"].items(), r["gone"].text(); }, "view.json.name: isn't a list"},
         }) {
        JsonReader reader(document, "view.json");
        c.read(reader);
        auto done = reader.done();
        ASSERT_FALSE(done);
        EXPECT_EQ(done.error(), c.problem);
    }
}

TEST(SignalTest, SurvivesWhatListenersDo) {
    auto signal = std::make_unique<Signal<int>>();
    std::vector<std::string> heard;
    Connection first, second, late;
    first = signal->connect([&](int n) {
        heard.push_back("first " + std::to_string(n));
        first.disconnect();
        second.disconnect();
        late = signal->connect([&](int m) {
            heard.push_back("late " + std::to_string(m));
            signal.reset();
        });
    });
    second = signal->connect([&](int) { heard.push_back("second"); });
    signal->emit(1);
    signal->emit(2);
    EXPECT_EQ(heard, (std::vector<std::string>{"first 1", "late 2"}));
    EXPECT_EQ(signal, nullptr);
}

TEST(EpochTest, GuardSeesAnyOfItsEpochsAdvance) {
    Epoch connection, account;
    Guard guard(connection, account);
    EXPECT_TRUE(guard.holds());
    account.advance();
    EXPECT_FALSE(guard.holds());
}

}  // namespace
}  // namespace engine
