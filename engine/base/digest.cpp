/*
 * Computes SHA-256 digests piece by piece, and turns bytes into hex, hex into bytes and text into
 * its percent-encoded form. Input goes through Sha256::add, which cuts it into blocks of 64 bytes
 * and hands full ones to mix. Between calls state_ holds the running result, size_ the number of
 * bytes so far and pending_ the unfinished block. finish pads through the same add, which changes
 * that state, so it has to come last. The text functions keep no state.
 */
#include "engine/base/digest.h"

#include <algorithm>
#include <bit>
#include <cstring>

#ifndef __EMSCRIPTEN__
#define OPENSSL_SUPPRESS_DEPRECATED  // the newer interface asks for memory for each digest
#include <openssl/sha.h>
#endif

namespace engine {
namespace {

#ifdef __EMSCRIPTEN__

constexpr std::array<std::uint32_t, 64> round_constants = {
    0x428a2f98, 0x71374491, 0xb5c0fbcf, 0xe9b5dba5, 0x3956c25b, 0x59f111f1, 0x923f82a4, 0xab1c5ed5,
    0xd807aa98, 0x12835b01, 0x243185be, 0x550c7dc3, 0x72be5d74, 0x80deb1fe, 0x9bdc06a7, 0xc19bf174,
    0xe49b69c1, 0xefbe4786, 0x0fc19dc6, 0x240ca1cc, 0x2de92c6f, 0x4a7484aa, 0x5cb0a9dc, 0x76f988da,
    0x983e5152, 0xa831c66d, 0xb00327c8, 0xbf597fc7, 0xc6e00bf3, 0xd5a79147, 0x06ca6351, 0x14292967,
    0x27b70a85, 0x2e1b2138, 0x4d2c6dfc, 0x53380d13, 0x650a7354, 0x766a0abb, 0x81c2c92e, 0x92722c85,
    0xa2bfe8a1, 0xa81a664b, 0xc24b8b70, 0xc76c51a3, 0xd192e819, 0xd6990624, 0xf40e3585, 0x106aa070,
    0x19a4c116, 0x1e376c08, 0x2748774c, 0x34b0bcb5, 0x391c0cb3, 0x4ed8aa4a, 0x5b9cca4f, 0x682e6ff3,
    0x748f82ee, 0x78a5636f, 0x84c87814, 0x8cc70208, 0x90befffa, 0xa4506ceb, 0xbef9a3f7, 0xc67178f2};

std::uint32_t big_endian(const std::uint8_t* p) {
    return std::uint32_t{p[0]} << 24 | std::uint32_t{p[1]} << 16 | std::uint32_t{p[2]} << 8 | p[3];
}

void mix_block(std::array<std::uint32_t, 8>& state, const std::uint8_t* data) {
    std::array<std::uint32_t, 64> w;
    for (std::size_t i = 0; i < 16; ++i) w[i] = big_endian(data + i * 4);
    for (std::size_t i = 16; i < 64; ++i) {
        std::uint32_t low = std::rotr(w[i - 15], 7) ^ std::rotr(w[i - 15], 18) ^ w[i - 15] >> 3;
        std::uint32_t high = std::rotr(w[i - 2], 17) ^ std::rotr(w[i - 2], 19) ^ w[i - 2] >> 10;
        w[i] = w[i - 16] + low + w[i - 7] + high;
    }
    auto [a, b, c, d, e, f, g, h] = state;
    for (std::size_t i = 0; i < 64; ++i) {
        std::uint32_t one = h + (std::rotr(e, 6) ^ std::rotr(e, 11) ^ std::rotr(e, 25)) + ((e & f) ^ (~e & g)) +
                            round_constants[i] + w[i];
        std::uint32_t two = (std::rotr(a, 2) ^ std::rotr(a, 13) ^ std::rotr(a, 22)) + ((a & b) ^ (a & c) ^ (b & c));
        // The order matters: each letter takes its neighbour's old value before the neighbour is
        // overwritten, and e needs d before d becomes c.
        h = g, g = f, f = e, e = d + one, d = c, c = b, b = a, a = one + two;
    }
    // The words from before the rounds are added to those after them, so the result of a block
    // depends on the blocks before it.
    const std::array<std::uint32_t, 8> mixed = {a, b, c, d, e, f, g, h};
    for (std::size_t i = 0; i < 8; ++i) state[i] += mixed[i];
}

#endif

int hex_value(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    return -1;
}

}  // namespace

// OpenSSL's knows the processor's own instructions for it. A page has no such library.
void Sha256::mix(const std::uint8_t* blocks, std::size_t count) {
#ifdef __EMSCRIPTEN__
    for (; count > 0; --count, blocks += 64) mix_block(state_, blocks);
#else
    // The zeroed context has no bytes waiting, so SHA256_Update works through whole blocks at once
    // and h then holds the new state. The library's closing step is left out, since finish pads
    // for both branches.
    SHA256_CTX context{};
    std::ranges::copy(state_, context.h);
    SHA256_Update(&context, blocks, 64 * count);
    std::ranges::copy(context.h, state_.begin());
#endif
}

void Sha256::add(ByteView bytes) {
    while (!bytes.empty()) {
        std::size_t held = size_ % 64;
        // Whole blocks are hashed where they lie, but only while nothing is pending, or bytes
        // would be taken out of order. Of 200 bytes added to a fresh object, 192 go to mix as 3
        // blocks and 8 are copied to pending_.
        if (held == 0 && bytes.size() >= 64) {
            const std::size_t whole = bytes.size() / 64 * 64;
            mix(bytes.data(), whole / 64);
            size_ += whole;
            bytes = bytes.subspan(whole);
            continue;
        }
        std::size_t taken = std::min(64 - held, bytes.size());
        std::memcpy(pending_.data() + held, bytes.data(), taken);
        size_ += taken;
        bytes = bytes.subspan(taken);
        if (size_ % 64 == 0) mix(pending_.data(), 1);
    }
}

std::array<std::uint8_t, 32> Sha256::finish() {
    // Taken before the padding, because add counts the padding in size_ as well.
    std::uint64_t bits = size_ * 8;
    // The tail needs at least 9 bytes, 0x80 and a length of 8, and must end on the edge of a
    // block. With 55 bytes held it has 64 - 55 = 9; with 56 it has 128 - 56 = 72 and fills one
    // block more.
    Bytes tail((size_ % 64 < 56 ? 64 : 128) - size_ % 64);
    tail[0] = 0x80;
    for (std::size_t i = 0; i < 8; ++i) tail[tail.size() - 1 - i] = static_cast<std::uint8_t>(bits >> i * 8);
    add(tail);
    std::array<std::uint8_t, 32> out;
    // The highest byte of each word comes first: byte 5 is state_[1] shifted right by 16.
    for (std::size_t i = 0; i < 32; ++i) out[i] = static_cast<std::uint8_t>(state_[i / 4] >> (24 - i % 4 * 8));
    return out;
}

std::string sha256_hex(ByteView bytes) {
    Sha256 digest;
    digest.add(bytes);
    return to_hex(digest.finish());
}

std::string to_hex(ByteView bytes) {
    constexpr char digits[] = "0123456789abcdef";
    std::string text;
    text.reserve(bytes.size() * 2);
    for (std::uint8_t b : bytes) {
        text += digits[b >> 4];
        text += digits[b & 15];
    }
    return text;
}

// Empty text gives empty bytes, not nullopt. An odd length or a single wrong character refuses the
// whole text.
std::optional<Bytes> from_hex(std::string_view text) {
    if (text.size() % 2) return std::nullopt;
    Bytes bytes;
    bytes.reserve(text.size() / 2);
    for (std::size_t i = 0; i < text.size(); i += 2) {
        int high = hex_value(text[i]), low = hex_value(text[i + 1]);
        if (high < 0 || low < 0) return std::nullopt;
        bytes.push_back(static_cast<std::uint8_t>(high << 4 | low));
    }
    return bytes;
}

std::string percent_encode(std::string_view text) {
    constexpr char digits[] = "0123456789ABCDEF";
    std::string out;
    for (char c : text) {
        bool plain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') ||
                     std::string_view("-._~").find(c) != std::string_view::npos;
        // Unsigned before the shift, as char may be signed and would then give a negative index.
        // The UTF-8 bytes C3 A9 become "%C3%A9".
        auto byte = static_cast<std::uint8_t>(c);
        if (plain) {
            out += c;
        } else {
            out += '%';
            out += digits[byte >> 4];
            out += digits[byte & 15];
        }
    }
    return out;
}

}  // namespace engine
