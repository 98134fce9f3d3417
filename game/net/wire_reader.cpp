/*
 * Reads binary values by walking a WireType alongside the bytes. WireReader::skip() checks a value
 * without building anything; WireValue then reads numbers, texts and fields straight from the same
 * bytes, without testing bounds again. So a WireValue may only stand on bytes that skip() has
 * passed for its type, as decode() sees to for a whole message, and those bytes must outlive it. A
 * value's view may run past its own end into what follows; the type tells where it stops.
 */
#include "game/net/wire_reader.h"

#include <bit>
#include <cstring>

#include "engine/base/check.h"
#include "engine/base/digest.h"

namespace game {

using engine::ByteView;
using engine::Json;
using Kind = WireType::Kind;

static_assert(std::endian::native == std::endian::little, "wire numbers are read as they lie");

namespace {

constexpr std::string_view truncated_number = "Truncated number", truncated_data = "Truncated BSATN data";

const WireType length_type{Kind::u32, "U32", {}};

template <class T>
T load(ByteView bytes) {
    T value;
    std::memcpy(&value, bytes.data(), sizeof value);
    return value;
}

}  // namespace

// Keeps the first failure, the one that explains the rest, and returns false so that a caller can
// end with it.
bool WireReader::fail(std::string_view text, std::string_view detail) {
    if (failure_.empty()) failure_.append(text).append(detail);
    return false;
}

// Subtracts instead of adding, so that a huge size cannot overflow the sum; the position moves
// only after the test. With 10 bytes, position 8 and size 4, 2 < 4 fails and the position stays.
bool WireReader::pass(std::size_t size, std::string_view text) {
    if (bytes_.size() - position_ < size) return fail(text);
    position_ += size;
    return true;
}

bool WireReader::pass_length(std::uint32_t& length) {
    if (!pass(4, truncated_number)) return false;
    length = load<std::uint32_t>(bytes_.subspan(position_ - 4));
    return true;
}

bool WireReader::skip(const WireType& type) {
    if (!failure_.empty()) return false;
    std::uint32_t length = 0;
    switch (type.kind) {
        case Kind::boolean:
            if (!pass(1, truncated_number)) return false;
            return bytes_[position_ - 1] <= 1 || fail("Invalid boolean");
        case Kind::u8:
        case Kind::i8:
            return pass(1, truncated_number);
        case Kind::u16:
        case Kind::i16:
            return pass(2, truncated_number);
        case Kind::u32:
        case Kind::i32:
        case Kind::f32:
            return pass(4, truncated_number);
        case Kind::i64:
        case Kind::f64:
            return pass(8, truncated_number);
        case Kind::u64:
            return pass(8, truncated_data);
        case Kind::wide16:
            return pass(16, truncated_data);
        case Kind::wide32:
            return pass(32, truncated_data);
        case Kind::text:
            return pass_length(length) && pass(length, truncated_data);
        case Kind::bytes:
            if (!pass_length(length)) return false;
            return length > MAX_BYTE_BUFFER ? fail("Oversized byte buffer") : pass(length, truncated_data);
        case Kind::list:
            if (!pass_length(length)) return false;
            // Elements can take no bytes, such as a product without fields, and then the end of
            // the data would not stop the loop; the limit does.
            if (length > MAX_ITEMS) return fail("Oversized array");
            for (; length > 0; --length)
                if (!skip(type.members[0].type)) return false;
            return true;
        case Kind::product:
            for (const WireType::Member& field : type.members)
                if (!skip(field.type)) return false;
            return true;
        case Kind::sum: {
            if (!pass(1, truncated_number)) return false;
            // The byte is the variant's place in members; tag() and content() index with it
            // untested because of the check that follows.
            const std::size_t variant = bytes_[position_ - 1];
            return variant < type.members.size() ? skip(type.members[variant].type) : fail("Invalid variant");
        }
        case Kind::unknown:
            break;
    }
    return fail("Unsupported schema type ", type.tag);
}

std::int64_t WireValue::integer() const {
    switch (type_->kind) {
        case Kind::boolean:
        case Kind::u8:
            return bytes_[0];
        case Kind::i8:
            return load<std::int8_t>(bytes_);
        case Kind::u16:
            return load<std::uint16_t>(bytes_);
        case Kind::i16:
            return load<std::int16_t>(bytes_);
        case Kind::u32:
            return load<std::uint32_t>(bytes_);
        case Kind::i32:
            return load<std::int32_t>(bytes_);
        case Kind::u64:
        case Kind::i64:
            // A u64 of 2^63 or more comes out negative; json() relies on that.
            return load<std::int64_t>(bytes_);
        default:
            engine::broken_promise("only a whole number is read as one", __FILE__, __LINE__);
    }
}

double WireValue::number() const {
    if (type_->kind == Kind::f32) return load<float>(bytes_);
    if (type_->kind == Kind::f64) return load<double>(bytes_);
    // A double holds every whole number exactly only up to 2^53: 9007199254740993 becomes
    // 9007199254740992.
    return static_cast<double>(integer());
}

ByteView WireValue::bytes() const {
    engine::check(type_->kind == Kind::bytes || type_->kind == Kind::text, "only texts and byte arrays have bytes");
    return bytes_.subspan(4, load<std::uint32_t>(bytes_));
}

std::string_view WireValue::text() const { return engine::text_view(bytes()); }

std::string WireValue::hex() const {
    engine::check(type_->kind == Kind::wide16 || type_->kind == Kind::wide32, "only wide numbers are written in hex");
    const std::size_t size = type_->kind == Kind::wide16 ? 16 : 32;
    // The wire has the lowest byte first and hex is written from the highest, so the bytes are
    // turned round. Counting back from rend() takes the first 16 or 32, whatever follows them: 01
    // and then fifteen 00 gives a text that ends in 01.
    return engine::to_hex(engine::Bytes(bytes_.rend() - static_cast<std::ptrdiff_t>(size), bytes_.rend()));
}

// Fields lie one after another without offsets, so the ones before are skipped at every lookup;
// keep the value if it is needed again.
WireValue WireValue::operator[](std::string_view field) const {
    WireReader reader(bytes_);
    for (const WireType::Member& member : type_->members) {
        if (member.name == field) return {member.type, bytes_.subspan(reader.position())};
        reader.skip(member.type);
    }
    engine::broken_promise("the protocol describes every field that is read", __FILE__, __LINE__);
}

std::string_view WireValue::tag() const {
    engine::check(type_->kind == Kind::sum, "only a sum has a tag");
    return type_->members[bytes_[0]].name;
}

WireValue WireValue::content() const {
    engine::check(type_->kind == Kind::sum, "only a sum has a variant");
    return {type_->members[bytes_[0]].type, bytes_.subspan(1)};
}

// Also moves the reader past the count, to the first element.
std::uint32_t WireValue::length(WireReader& reader) const {
    engine::check(type_->kind == Kind::list, "only a list has elements");
    reader.skip(length_type);
    return load<std::uint32_t>(bytes_);
}

Json WireValue::json() const {
    switch (type_->kind) {
        case Kind::boolean:
            return boolean();
        case Kind::f32:
        case Kind::f64:
            return number();
        case Kind::u64:
            // Past 9223372036854775807 the number is given as text, so 9223372036854775808 keeps
            // its digits and does not turn negative.
            if (integer() < 0) return std::to_string(load<std::uint64_t>(bytes_));
            return integer();
        case Kind::wide16:
        case Kind::wide32:
            return hex();
        case Kind::text:
            return std::string(text());
        case Kind::bytes:
            return Json::binary({bytes().begin(), bytes().end()});
        case Kind::list: {
            Json list = Json::array();
            each([&](const WireValue& element) { list.push_back(element.json()); });
            return list;
        }
        case Kind::product: {
            Json fields = Json::object();
            for (const WireType::Member& member : type_->members) fields[member.name] = (*this)[member.name].json();
            return fields;
        }
        case Kind::sum: {
            Json variant = Json::object();
            variant["tag"] = tag();
            variant["value"] = content().json();
            return variant;
        }
        // The remaining whole numbers; a type of kind unknown would break the promise in
        // integer(), but skip() refuses it before.
        default:
            return integer();
    }
}

engine::Result<WireValue> decode(ByteView bytes, const WireType& type) {
    WireReader reader(bytes);
    if (!reader.skip(type)) return engine::Error{reader.failure()};
    // Bytes left over are as wrong as bytes cut short: 5 bytes read as a u32 leave 1 and fail.
    if (!reader.at_end()) return engine::Error{"Trailing data"};
    return WireValue(type, bytes);
}

}  // namespace game
