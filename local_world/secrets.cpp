/*
 * Makes random tokens, digits and UUIDs, and turns passwords into salted scrypt hashes that can be
 * checked later. What is random here comes from fill_random(). hash_password() and
 * password_matches() share derive() and the layout of the text, which carries its own cost and
 * salt, so hashes of different costs can be kept side by side.
 */
#include "local_world/secrets.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <charconv>

#include "engine/base/check.h"
#include "engine/base/digest.h"

namespace local_world {
namespace {

constexpr std::uint64_t block_size = 8, lanes = 1;
constexpr std::size_t salt_size = 16, key_size = 32;

std::string derive(std::string_view password, engine::ByteView salt, int log2_n) {
    std::array<std::uint8_t, key_size> key{};
    const std::uint64_t n = std::uint64_t{1} << log2_n;
    // scrypt needs 128 * n * block_size bytes for its table, and the limit is twice that: at a
    // cost of 15, 64 MiB for a table of 32. OpenSSL's default limit of 32 MiB would refuse this
    // cost, since a little more is needed beside the table.
    const bool derived = EVP_PBE_scrypt(password.data(), password.size(), salt.data(), salt.size(), n, block_size,
                                        lanes, 256 * n * block_size, key.data(), key.size()) == 1;
    engine::check(derived, "a password can be hashed");
    return engine::to_hex(key);
}

}  // namespace

void fill_random(std::span<std::uint8_t> bytes) {
    engine::check(RAND_bytes(bytes.data(), static_cast<int>(bytes.size())) == 1, "the system gives random bytes");
}

std::string random_token() {
    std::array<std::uint8_t, 32> bytes{};
    fill_random(bytes);
    return engine::to_hex(bytes);
}

bool is_hexadecimal(std::string_view text, std::size_t digits) {
    return text.size() == digits && text.find_first_not_of("0123456789abcdef") == std::string_view::npos;
}

std::string random_digits(int count) {
    std::string digits;
    while (static_cast<int>(digits.size()) < count) {
        std::uint8_t byte = 0;
        fill_random({&byte, 1});
        // Below 250 each digit stands for 25 bytes. With 250 to 255 let in, 0 to 5 would come up
        // more often than 6 to 9.
        if (byte < 250) digits += static_cast<char>('0' + byte % 10);
    }
    return digits;
}

std::string random_uuid() {
    std::array<std::uint8_t, 16> bytes{};
    fill_random(bytes);
    // The marks of a random UUID: version 4 in the upper half of this byte, so that 0xab becomes
    // 0x4b, and the variant in the top two bits of byte 8.
    bytes[6] = static_cast<std::uint8_t>((bytes[6] & 0x0f) | 0x40);
    bytes[8] = static_cast<std::uint8_t>((bytes[8] & 0x3f) | 0x80);
    const std::string hex = engine::to_hex(bytes);
    const std::string_view text = hex;
    return fmt::format("{}-{}-{}-{}-{}", text.substr(0, 8), text.substr(8, 4), text.substr(12, 4), text.substr(16, 4),
                       text.substr(20));
}

bool same_secret(std::string_view a, std::string_view b) {
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

// "scrypt$15$<salt>$<key>"
std::string hash_password(std::string_view password, PasswordCost cost) {
    std::array<std::uint8_t, salt_size> salt{};
    fill_random(salt);
    return fmt::format("scrypt${}${}${}", cost.log2_n, engine::to_hex(salt), derive(password, salt, cost.log2_n));
}

bool password_matches(std::string_view password, std::string_view hash) {
    constexpr std::string_view name = "scrypt$";
    if (!hash.starts_with(name)) return false;
    hash.remove_prefix(name.size());
    int log2_n = 0;
    const auto [end, error] = std::from_chars(hash.data(), hash.data() + hash.size(), log2_n);
    // Checked before derive() shifts by it and claims the memory: 20 already means a table of 1
    // GiB.
    if (error != std::errc{} || log2_n < 1 || log2_n > 20) return false;
    hash.remove_prefix(static_cast<std::size_t>(end - hash.data()));
    // Two dollar signs, 32 digits of salt and 64 of key make 98 characters. The fixed offsets
    // below rely on it.
    if (hash.size() != 2 + 2 * (salt_size + key_size)) return false;
    const auto salt = engine::from_hex(hash.substr(1, 2 * salt_size));
    return salt && same_secret(derive(password, *salt, log2_n), hash.substr(2 + 2 * salt_size));
}

}  // namespace local_world
