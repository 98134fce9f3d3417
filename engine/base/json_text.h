#pragma once
// A JSON text that is read where it stands, for what a server says all the time and of which a few values count. It
// keeps places in the text, in memory that the next text takes over. Lenient like find() and its kin in json.h: what is
// missing or of another kind is nothing.
//     JsonText said(text);
//     const double health = said.root()["health"].number().value_or(100);
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Lives as long as its JsonText, and the text itself.
class JsonValue {
public:
    JsonValue() = default;  // nothing
    explicit operator bool() const { return part_ != nullptr; }
    bool is_object() const { return part_ && part_->text.front() == '{'; }
    bool is_list() const { return part_ && part_->text.front() == '['; }
    bool empty() const { return !part_ || part_->count == 1; }  // holds no others

    JsonValue operator[](std::string_view key) const;  // of an object
    std::optional<double> number() const;              // finite
    std::optional<std::int64_t> integer() const;       // a whole real counts
    std::optional<bool> boolean() const;
    std::optional<std::string> text() const;

    // Over what a list or an object holds.
    class Iterator;
    Iterator begin() const;
    Iterator end() const;

private:
    friend class JsonText;
    struct Part {
        std::string_view key, text;
        std::uint32_t count;  // of parts, with all that it holds: they follow
    };
    explicit JsonValue(const Part* part) : part_(part) {}

    const Part* part_ = nullptr;
};

class JsonValue::Iterator {
public:
    explicit Iterator(const Part* part) : part_(part) {}
    JsonValue operator*() const { return JsonValue(part_); }
    Iterator& operator++() {
        part_ += part_->count;
        return *this;
    }
    friend bool operator==(const Iterator&, const Iterator&) = default;

private:
    const Part* part_;
};

inline JsonValue::Iterator JsonValue::begin() const { return Iterator(part_ && !empty() ? part_ + 1 : nullptr); }
inline JsonValue::Iterator JsonValue::end() const { return Iterator(empty() ? nullptr : part_ + part_->count); }

double number_or(const JsonValue& object, std::string_view key, double fallback);
std::int64_t integer_or(const JsonValue& object, std::string_view key, std::int64_t fallback);
bool bool_or(const JsonValue& object, std::string_view key, bool fallback);
std::string text_or(const JsonValue& object, std::string_view key, std::string_view fallback = "");

class JsonText {
public:
    JsonText() = default;
    explicit JsonText(std::string_view text) { read(text); }
    void read(std::string_view text);  // one that is no JSON holds nothing
    JsonValue root() const { return parts_.empty() ? JsonValue() : JsonValue(parts_.data()); }

private:
    bool read_value(std::string_view key, int depth);
    bool read_inner(char end, int depth);
    std::optional<std::string_view> quoted();  // without its quotes
    bool next_is(char wanted);                 // and goes on behind it
    void skip_space();

    std::vector<JsonValue::Part> parts_;
    std::string_view left_;  // while it reads
};

}  // namespace engine
