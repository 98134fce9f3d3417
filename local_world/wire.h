#pragma once
// The local world's own form of the wire: little-endian numbers, texts and byte arrays with a 32-bit length.
// The game has another implementation; neither knows the other, so a mistake in one cannot hide in both.
#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/bytes.h"

namespace local_world {

using engine::Bytes;
using engine::ByteView;

class WireWriter {
public:
    WireWriter() = default;
    explicit WireWriter(Bytes memory) : out_(std::move(memory)) { out_.clear(); }

    void u8(std::uint8_t value) { out_.push_back(value); }
    void boolean(bool value) { u8(value ? 1 : 0); }
    void u16(std::uint16_t value) { number(value); }
    void u32(std::uint32_t value) { number(value); }
    void u64(std::uint64_t value) { number(value); }
    void i64(std::int64_t value) { number(static_cast<std::uint64_t>(value)); }
    void f32(float value);
    void f64(double value);
    void text(std::string_view value);
    void bytes(ByteView value);  // with their length
    void raw(ByteView value) { out_.insert(out_.end(), value.begin(), value.end()); }
    void raw(std::span<const ByteView> values, std::size_t size);  // of all together

    // A 32-bit number that is counted up while what it counts is written: where it stands.
    std::size_t count() {
        u32(0);
        return out_.size() - sizeof(std::uint32_t);
    }
    void count_up(std::size_t at) {
        while (++out_[at++] == 0) {
        }
    }

    const Bytes& written() const { return out_; }
    Bytes take() { return std::move(out_); }

private:
    template <class T>
    void number(T value) {
        for (std::size_t i = 0; i < sizeof value; ++i) out_.push_back(static_cast<std::uint8_t>(value >> (8 * i)));
    }

    Bytes out_;
};

// Reads what a stranger sent: past the end everything is zero or empty, and ok() is false from then on.
class WireReader {
public:
    explicit WireReader(ByteView bytes) : left_(bytes) {}

    std::uint8_t u8() { return number<std::uint8_t>(); }
    bool boolean();
    std::uint16_t u16() { return number<std::uint16_t>(); }
    std::uint32_t u32() { return number<std::uint32_t>(); }
    std::uint64_t u64() { return number<std::uint64_t>(); }
    std::int64_t i64() { return static_cast<std::int64_t>(u64()); }
    float f32();
    double f64();
    std::string text();
    ByteView bytes();
    ByteView raw(std::size_t size);

    void refuse() { ok_ = false; }
    bool ok() const { return ok_; }
    bool done() const { return ok_ && left_.empty(); }  // everything was read, nothing is left

private:
    template <class T>
    T number() {
        T value = 0;
        const ByteView from = raw(sizeof value);
        for (std::size_t i = 0; i < from.size(); ++i)
            value = static_cast<T>(value | static_cast<T>(from[i]) << (8 * i));
        return value;
    }

    ByteView left_;
    bool ok_ = true;
};

// A 128- or 256-bit number travels with its lowest byte first and is written down with its highest first.
template <std::size_t size>
using WideNumber = std::array<std::uint8_t, size>;
std::string wide_text(ByteView number);

}  // namespace local_world
