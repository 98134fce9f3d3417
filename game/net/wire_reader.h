#pragma once
// Reads wire bytes. WireReader checks them against a type first; a WireValue then looks at checked bytes where they
// lie, so that a message costs no memory until something in it is kept.
#include <string>

#include "engine/base/bytes.h"
#include "game/net/wire_type.h"

namespace game {

class WireReader {
public:
    static constexpr std::uint32_t MAX_ITEMS = 1'000'000;         // of a list
    static constexpr std::uint32_t MAX_BYTE_BUFFER = 16'777'216;  // of a list of bytes

    explicit WireReader(engine::ByteView bytes) : bytes_(bytes) {}

    bool skip(const WireType& type);  // moves past one value; false once something was wrong
    std::size_t position() const { return position_; }
    bool at_end() const { return position_ == bytes_.size(); }
    const std::string& failure() const { return failure_; }  // of the first thing that was wrong

private:
    bool fail(std::string_view text, std::string_view detail = "");
    bool pass(std::size_t size, std::string_view text);
    bool pass_length(std::uint32_t& length);

    engine::ByteView bytes_;
    std::size_t position_ = 0;
    std::string failure_;
};

// A checked value. It doesn't outlive its bytes or its type.
class WireValue {
public:
    WireValue(const WireType& type, engine::ByteView bytes) : type_(&type), bytes_(bytes) {}

    // Numbers turn into each other; a U64 from 2^63 up reads as a negative integer here and exactly in json().
    std::int64_t integer() const;
    double number() const;
    bool boolean() const { return integer() != 0; }
    std::string_view text() const;  // as it came: possibly not UTF-8
    engine::ByteView bytes() const;
    std::string hex() const;  // of a 128- or 256-bit number, highest digit first

    WireValue operator[](std::string_view field) const;  // of a product that has it
    std::string_view tag() const;                        // of a sum
    WireValue content() const;                           // of a sum: what its variant carries

    template <class Visit>
    void each(Visit visit) const {  // of a list
        WireReader reader(bytes_);
        for (std::uint32_t left = length(reader); left > 0; --left) {
            const WireType& element = type_->members[0].type;
            visit(WireValue(element, bytes_.subspan(reader.position())));
            reader.skip(element);
        }
    }

    engine::Json json() const;

private:
    std::uint32_t length(WireReader& reader) const;

    const WireType* type_;
    engine::ByteView bytes_;  // from its first byte on; it ends where its type says
};

// One whole message.
engine::Result<WireValue> decode(engine::ByteView bytes, const WireType& type);

}  // namespace game
