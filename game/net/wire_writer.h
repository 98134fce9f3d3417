#pragma once
// Writes values to the wire as their type describes them. After the first failure it writes no more.
#include <initializer_list>
#include <string>
#include <variant>

#include "engine/base/bytes.h"
#include "game/net/wire_type.h"

namespace game {

// One value to write. U64 also takes decimal text, 128- and 256-bit numbers take hexadecimal text;
// lists and nested records come as JSON.
using WireInput =
    std::variant<std::monostate, bool, std::int64_t, double, std::string_view, engine::ByteView, const engine::Json*>;

struct WireField {
    std::string_view name;
    WireInput value;
};
using WireFields = std::initializer_list<WireField>;

class WireWriter {
public:
    explicit WireWriter(engine::Bytes& out) : out_(out) { out_.clear(); }

    void write(const WireType& type, const WireInput& value);
    void write(const WireType& product, WireFields fields);
    void write_variant(const WireType& sum, std::string_view tag, WireFields fields);

    bool valid() const { return failure_.empty(); }
    const std::string& failure() const { return failure_; }
    engine::Result<void> done() const;

private:
    void fail(std::string_view text, std::string_view detail = "");
    template <class T>
    void put(T value);
    void put_sized(engine::ByteView bytes);
    void write_boolean(const WireInput& value);
    void write_integer(int size, const WireInput& value);
    void write_u64_text(std::string_view digits);
    void write_wide(std::size_t size, const WireInput& value);
    void write_bytes(const WireInput& value);
    void write_json(const WireType& type, const engine::Json& value);
    const WireType* begin_variant(const WireType& sum, std::string_view tag);

    engine::Bytes& out_;
    std::string failure_;
};

}  // namespace game
