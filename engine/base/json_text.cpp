/*
 * Reads JSON without building a document. JsonText::read walks the text once and lists a part for
 * each value, container before contents, with its key, its piece of the text and the number of
 * parts it spans. Keys and pieces are views, so the text has to outlive them. JsonValue turns a
 * piece into a number, bool or string only when asked, and answers nothing where the kind is
 * another.
 */
#include "engine/base/json_text.h"

#include <charconv>
#include <cmath>
#include <cstdlib>

#include "engine/base/json.h"

namespace engine {
namespace {

constexpr int deepest_nesting = 200;
constexpr std::string_view number_signs = "+-.0123456789Ee";

}  // namespace

JsonValue JsonValue::operator[](std::string_view key) const {
    JsonValue found;  // the last of that name
    if (is_object())
        for (const JsonValue member : *this)
            if (member.part_->key == key) found = member;
    return found;
}

std::optional<double> JsonValue::number() const {
    // The first character keeps out words and quoted texts, among them "inf" and "nan", which
    // strtod would take.
    if (!part_ || number_signs.find(part_->text.front()) == std::string_view::npos) return {};
    static thread_local std::string digits;  // kept for its memory
    // strtod needs a closing zero, which a view into the middle of the text doesn't have.
    digits = part_->text;
    char* end = nullptr;
    const double number = std::strtod(digits.c_str(), &end);
    return *end == 0 && std::isfinite(number) ? std::optional(number) : std::nullopt;
}

std::optional<std::int64_t> JsonValue::integer() const {
    if (!part_) return {};
    std::int64_t whole = 0;
    const char* const end = part_->text.data() + part_->text.size();
    // Plain digits are read exactly, without the rounding of a double. "1e3" stops at the e and
    // goes on as a real, giving 1000; 9223372036854775808 overflows here and is refused below as
    // 2^63.
    if (const auto read = std::from_chars(part_->text.data(), end, whole); read.ptr == end && read.ec == std::errc())
        return whole;
    const auto real = number();
    if (!real || *real != std::floor(*real) || std::abs(*real) >= 0x1p63) return {};
    return static_cast<std::int64_t>(*real);
}

std::optional<bool> JsonValue::boolean() const {
    if (!part_ || (part_->text != "true" && part_->text != "false")) return {};
    return part_->text == "true";
}

std::optional<std::string> JsonValue::text() const {
    if (!part_ || part_->text.front() != '"') return {};
    if (part_->text.find('\\') == std::string_view::npos)
        return std::string(part_->text.substr(1, part_->text.size() - 2));
    // Only a text with escapes needs the full parser, which gets this one piece, quotes included.
    const auto plain = parse_json(part_->text);
    return plain ? std::optional(plain->get<std::string>()) : std::nullopt;
}

double number_or(const JsonValue& object, std::string_view key, double fallback) {
    return object[key].number().value_or(fallback);
}

std::int64_t integer_or(const JsonValue& object, std::string_view key, std::int64_t fallback) {
    return object[key].integer().value_or(fallback);
}

bool bool_or(const JsonValue& object, std::string_view key, bool fallback) {
    return object[key].boolean().value_or(fallback);
}

std::string text_or(const JsonValue& object, std::string_view key, std::string_view fallback) {
    auto text = object[key].text();
    return text ? *std::move(text) : std::string(fallback);
}

void JsonText::read(std::string_view text) {
    parts_.clear();
    left_ = text;
    const bool whole = read_value({}, 0);
    skip_space();
    // A broken text, or one with more after its value, leaves no parts, so half a document is
    // never seen.
    if (!whole || !left_.empty()) parts_.clear();
}

void JsonText::skip_space() { left_.remove_prefix(std::min(left_.find_first_not_of(" \t\r\n"), left_.size())); }

bool JsonText::next_is(char wanted) {
    skip_space();
    if (!left_.starts_with(wanted)) return false;
    left_.remove_prefix(1);
    return true;
}

bool JsonText::read_value(std::string_view key, int depth) {
    skip_space();
    const std::string_view from_here = left_;
    // An index, not a reference, as reading the contents grows parts_ and may move it.
    const std::size_t part = parts_.size();
    parts_.push_back({key, {}, 1});
    if (next_is('{') || next_is('[')) {
        if (depth == deepest_nesting || !read_inner(from_here.front() == '{' ? '}' : ']', depth + 1)) return false;
    } else if (left_.starts_with('"')) {
        if (!quoted()) return false;
    } else {
        // Takes a run of such characters without checking their order: "1-2" becomes a part, and
        // number() then answers nothing, since strtod stops before the end.
        std::size_t size = std::min(left_.find_first_not_of(number_signs), left_.size());
        for (const std::string_view word : {"true", "false", "null"})
            if (left_.starts_with(word)) size = word.size();
        if (size == 0) return false;
        left_.remove_prefix(size);
    }
    parts_[part].text = from_here.substr(0, from_here.size() - left_.size());
    // For [1, 2] the list is part 0 with a count of 3, itself and two numbers, each with a count
    // of 1.
    parts_[part].count = static_cast<std::uint32_t>(parts_.size() - part);
    return true;
}

bool JsonText::read_inner(char end, int depth) {
    // The empty container has to be caught first, as the loop wants a value each time. So "[1,]"
    // fails: after the comma read_value finds none.
    if (next_is(end)) return true;
    do {
        std::string_view key;
        if (end == '}') {
            skip_space();
            const auto name = quoted();
            if (!name || !next_is(':')) return false;
            key = *name;
        }
        if (!read_value(key, depth)) return false;
    } while (next_is(','));
    return next_is(end);
}

std::optional<std::string_view> JsonText::quoted() {
    if (!left_.starts_with('"')) return {};
    // A backslash takes the next character with it, so \" doesn't end the text. If the input ends
    // right after a backslash, end runs past the size, which the check below covers.
    std::size_t end = 1;
    while (end < left_.size() && left_[end] != '"') end += left_[end] == '\\' ? 2 : 1;
    if (end >= left_.size()) return {};
    // Escapes stay as they're written, and keys are compared in this form.
    const std::string_view inside = left_.substr(1, end - 1);
    left_.remove_prefix(end + 1);
    return inside;
}

}  // namespace engine
