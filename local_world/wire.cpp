#include "local_world/wire.h"

#include <bit>
#include <cstring>

#include "engine/base/digest.h"

namespace local_world {

void WireWriter::f32(float value) { u32(std::bit_cast<std::uint32_t>(value)); }
void WireWriter::f64(double value) { u64(std::bit_cast<std::uint64_t>(value)); }

void WireWriter::text(std::string_view value) { bytes(engine::as_bytes(value)); }

void WireWriter::bytes(ByteView value) {
    u32(static_cast<std::uint32_t>(value.size()));
    raw(value);
}

void WireWriter::raw(std::span<const ByteView> values, std::size_t size) {
    std::size_t at = out_.size();
    out_.resize(at + size);
    for (const ByteView value : values) {
        std::memcpy(out_.data() + at, value.data(), value.size());
        at += value.size();
    }
}

bool WireReader::boolean() {
    const std::uint8_t value = u8();
    if (value > 1) refuse();
    return value == 1;
}

float WireReader::f32() { return std::bit_cast<float>(u32()); }
double WireReader::f64() { return std::bit_cast<double>(u64()); }

std::string WireReader::text() { return std::string(engine::text_view(bytes())); }

ByteView WireReader::bytes() {
    const std::uint32_t size = u32();
    return raw(size);
}

ByteView WireReader::raw(std::size_t size) {
    if (!ok_ || size > left_.size()) {
        ok_ = false;
        return {};
    }
    const ByteView taken = left_.first(size);
    left_ = left_.subspan(size);
    return taken;
}

std::string wide_text(ByteView number) { return engine::to_hex(Bytes(number.rbegin(), number.rend())); }

}  // namespace local_world
