#pragma once
// Random tokens, and what is kept of tokens and passwords: never the secret itself.
#include <string>
#include <string_view>

#include "engine/base/bytes.h"

namespace local_world {

void fill_random(std::span<std::uint8_t> bytes);  // from the system, not to be guessed
std::string random_token();                       // 256 bits as 64 hexadecimal digits
std::string random_digits(int count);
bool is_hexadecimal(std::string_view text, std::size_t digits);  // as tokens and the numbers of requests are
std::string random_uuid();                                       // 36 characters

bool same_secret(std::string_view a, std::string_view b);  // takes as long wherever they differ

struct PasswordCost {
    int log2_n = 15;  // 32 MB and about a tenth of a second
};
// Slow on purpose: call them on a worker thread.
std::string hash_password(std::string_view password, PasswordCost cost);
bool password_matches(std::string_view password, std::string_view hash);

}  // namespace local_world
