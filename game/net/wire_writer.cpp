#include "game/net/wire_writer.h"

#include <cstring>

#include "engine/base/digest.h"

namespace game {

using engine::ByteView;
using engine::Json;
using Kind = WireType::Kind;

namespace {

constexpr std::string_view wrong_kind = "Invalid value";

WireInput input_of(const Json& value) {
    if (value.is_boolean()) return value.get<bool>();
    if (value.is_number_integer()) return value.get<std::int64_t>();
    if (value.is_number()) return value.get<double>();
    if (value.is_string()) return std::string_view(value.get_ref<const std::string&>());
    if (value.is_binary()) return ByteView(value.get_binary());
    if (value.is_null()) return {};
    return &value;
}

}  // namespace

engine::Result<void> WireWriter::done() const {
    if (!valid()) return engine::Error{failure_};
    return {};
}

void WireWriter::fail(std::string_view text, std::string_view detail) {
    if (failure_.empty()) failure_.append(text).append(detail);
}

template <class T>
void WireWriter::put(T value) {
    std::uint8_t bytes[sizeof value];
    std::memcpy(bytes, &value, sizeof value);
    out_.insert(out_.end(), bytes, bytes + sizeof value);
}

void WireWriter::put_sized(ByteView bytes) {
    put(static_cast<std::uint32_t>(bytes.size()));
    out_.insert(out_.end(), bytes.begin(), bytes.end());
}

void WireWriter::write(const WireType& type, const WireInput& value) {
    if (!valid()) return;
    const auto* json = std::get_if<const Json*>(&value);
    switch (type.kind) {
        case Kind::boolean:
            return write_boolean(value);
        case Kind::u8:
        case Kind::i8:
            return write_integer(1, value);
        case Kind::u16:
        case Kind::i16:
            return write_integer(2, value);
        case Kind::u32:
        case Kind::i32:
            return write_integer(4, value);
        case Kind::u64:
            if (const auto* digits = std::get_if<std::string_view>(&value)) return write_u64_text(*digits);
            return write_integer(8, value);
        case Kind::i64:
            return write_integer(8, value);
        case Kind::f32:
        case Kind::f64: {
            const auto* whole = std::get_if<std::int64_t>(&value);
            const auto* real = std::get_if<double>(&value);
            if (!whole && !real) return fail(wrong_kind);
            const double number = real ? *real : static_cast<double>(*whole);
            return type.kind == Kind::f64 ? put(number) : put(static_cast<float>(number));
        }
        case Kind::wide16:
            return write_wide(16, value);
        case Kind::wide32:
            return write_wide(32, value);
        case Kind::text:
            if (const auto* text = std::get_if<std::string_view>(&value)) return put_sized(engine::as_bytes(*text));
            return fail(wrong_kind);
        case Kind::bytes:
            return write_bytes(value);
        case Kind::list:
        case Kind::product:
        case Kind::sum:
            return json ? write_json(type, **json) : fail(wrong_kind);
        case Kind::unknown:
            return fail("Unsupported output type ", type.tag);
    }
}

void WireWriter::write(const WireType& product, WireFields fields) {
    for (const WireType::Member& member : product.members) {
        const WireField* given = nullptr;
        for (const WireField& field : fields)
            if (field.name == member.name) given = &field;
        if (!given) return fail("Missing field ", member.name);
        write(member.type, given->value);
    }
}

void WireWriter::write_variant(const WireType& sum, std::string_view tag, WireFields fields) {
    if (const WireType* type = begin_variant(sum, tag)) write(*type, fields);
}

const WireType* WireWriter::begin_variant(const WireType& sum, std::string_view tag) {
    const int index = sum.index_of(tag);
    if (index < 0) {
        fail("Unknown variant");
        return nullptr;
    }
    put(static_cast<std::uint8_t>(index));
    return &sum.members[static_cast<std::size_t>(index)].type;
}

void WireWriter::write_json(const WireType& type, const Json& value) {
    if (type.kind == Kind::list) {
        if (!value.is_array()) return fail(wrong_kind);
        put(static_cast<std::uint32_t>(value.size()));
        for (const Json& element : value) write(type.members[0].type, input_of(element));
    } else if (type.kind == Kind::sum) {
        const Json* content = engine::find(value, "value");
        const WireType* variant = begin_variant(type, engine::text_or(value, "tag"));
        if (variant) write(*variant, content ? input_of(*content) : WireInput{});
    } else {
        if (!value.is_object()) return fail(wrong_kind);
        for (const WireType::Member& member : type.members) {
            const Json* field = engine::find(value, member.name);
            if (!field) return fail("Missing field ", member.name);
            write(member.type, input_of(*field));
        }
    }
}

void WireWriter::write_boolean(const WireInput& value) {  // any value: what is zero or empty counts as no
    struct {
        bool operator()(std::monostate) const { return false; }
        bool operator()(bool truth) const { return truth; }
        bool operator()(std::int64_t number) const { return number != 0; }
        bool operator()(double number) const { return number != 0; }
        bool operator()(std::string_view text) const { return !text.empty(); }
        bool operator()(ByteView bytes) const { return !bytes.empty(); }
        bool operator()(const Json* json) const { return !json->empty(); }
    } truth;
    put(static_cast<std::uint8_t>(std::visit(truth, value)));
}

void WireWriter::write_integer(int size, const WireInput& value) {
    std::int64_t number = 0;
    if (const auto* whole = std::get_if<std::int64_t>(&value))
        number = *whole;
    else if (const auto* real = std::get_if<double>(&value);
             real && *real == std::floor(*real) && std::abs(*real) < 0x1p63)
        number = static_cast<std::int64_t>(*real);
    else
        return fail(wrong_kind);
    for (int i = 0; i < size; ++i) out_.push_back(static_cast<std::uint8_t>(number >> (8 * i)));
}

void WireWriter::write_u64_text(std::string_view digits) {
    constexpr std::string_view invalid = "Invalid unsigned integer";
    if (digits.empty()) return fail(invalid);
    std::uint64_t number = 0;
    bool overflow = false;
    for (const char digit : digits) {
        if (digit < '0' || digit > '9') return fail(invalid);
        overflow |= __builtin_mul_overflow(number, std::uint64_t{10}, &number);
        overflow |= __builtin_add_overflow(number, static_cast<std::uint64_t>(digit - '0'), &number);
    }
    if (overflow) return fail("Unsigned integer overflow");
    put(number);
}

void WireWriter::write_wide(std::size_t size, const WireInput& value) {
    const auto* text = std::get_if<std::string_view>(&value);
    const auto bytes = text ? engine::from_hex(*text) : std::nullopt;
    if (!bytes || bytes->size() != size) return fail("Invalid wide integer");
    out_.insert(out_.end(), bytes->rbegin(), bytes->rend());
}

void WireWriter::write_bytes(const WireInput& value) {
    if (const auto* bytes = std::get_if<ByteView>(&value)) return put_sized(*bytes);
    const auto* json = std::get_if<const Json*>(&value);
    if (!json || !(*json)->is_array()) return fail(wrong_kind);
    put(static_cast<std::uint32_t>((*json)->size()));
    for (const Json& byte : **json) write_integer(1, input_of(byte));
}

}  // namespace game
