#include "engine/base/json.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/base/digest.h"

namespace engine {
namespace {

constexpr int deepest_nesting = 200;

const Json nothing;

bool nests_too_deep(std::string_view text) {
    int depth = 0;
    bool quoted = false;
    for (std::size_t i = 0; i < text.size(); ++i) {
        char c = text[i];
        if (quoted) {
            if (c == '\\')
                ++i;
            else if (c == '"')
                quoted = false;
        } else if (c == '"') {
            quoted = true;
        } else if (c == '[' || c == '{') {
            if (++depth > deepest_nesting) return true;
        } else if (c == ']' || c == '}') {
            --depth;
        }
    }
    return false;
}

}  // namespace

Result<Json> parse_json(std::string_view text) {
    if (nests_too_deep(text)) return Error{"nested too deep"};
    Json value = Json::parse(text, nullptr, false);
    if (value.is_discarded()) return Error{"not valid JSON"};
    return value;
}

std::string write_json(const Json& value, JsonStyle style) {
    constexpr auto mend = Json::error_handler_t::replace;  // of text that isn't UTF-8
    if (style == JsonStyle::sorted)
        return nlohmann::json(value).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
    return value.dump(style == JsonStyle::indented ? 1 : -1, style == JsonStyle::indented ? '\t' : ' ', false, mend);
}

bool same_value(const Json& a, const Json& b) {
    if (a.is_object() && b.is_object()) {
        if (a.size() != b.size()) return false;
        for (const auto& [key, value] : a.items()) {
            const Json* other = find(b, key);
            if (!other || !same_value(value, *other)) return false;
        }
        return true;
    }
    if (a.is_array() && b.is_array())
        return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](auto& x, auto& y) { return same_value(x, y); });
    return a == b;
}

const Json* find(const Json& object, std::string_view key) {
    if (!object.is_object()) return nullptr;
    for (auto at = object.begin(); at != object.end(); ++at)
        if (at.key() == key) return &at.value();
    return nullptr;
}

std::optional<double> as_number(const Json& value) {
    if (!value.is_number()) return std::nullopt;
    double number = value.get<double>();
    return std::isfinite(number) ? std::optional(number) : std::nullopt;
}

std::optional<std::int64_t> as_integer(const Json& value) {
    if (value.is_number_unsigned() && value.get<std::uint64_t>() > INT64_MAX) return std::nullopt;
    if (value.is_number_integer()) return value.get<std::int64_t>();
    auto number = as_number(value);
    if (!number || *number != std::floor(*number) || std::abs(*number) >= 0x1p63) return std::nullopt;
    return static_cast<std::int64_t>(*number);
}

const std::string* as_text(const Json& value) { return value.get_ptr<const std::string*>(); }

double number_or(const Json& object, std::string_view key, double fallback) {
    const Json* value = find(object, key);
    return value ? as_number(*value).value_or(fallback) : fallback;
}

std::int64_t integer_or(const Json& object, std::string_view key, std::int64_t fallback) {
    const Json* value = find(object, key);
    return value ? as_integer(*value).value_or(fallback) : fallback;
}

bool bool_or(const Json& object, std::string_view key, bool fallback) {
    const Json* value = find(object, key);
    return value && value->is_boolean() ? value->get<bool>() : fallback;
}

std::string text_or(const Json& object, std::string_view key, std::string_view fallback) {
    const Json* value = find(object, key);
    const std::string* text = value ? as_text(*value) : nullptr;
    return text ? *text : std::string(fallback);
}

JsonReader::JsonReader(const Json& value, std::string name)
    : value_(&value), path_(std::move(name)), problem_(std::make_shared<std::string>()) {}

JsonReader::JsonReader(const Json* value, const JsonReader& parent, std::string path, std::string key)
    : value_(value), path_(std::move(path)), key_(std::move(key)), problem_(parent.problem_) {}

void JsonReader::refuse(std::string_view reason) const {
    if (problem_->empty()) *problem_ = fmt::format("{}: {}", path_, reason);
}

void JsonReader::expect(bool holds, std::string_view kind) const {
    if (!holds) refuse(value_->is_null() ? fmt::format("{} is missing", kind) : fmt::format("isn't {}", kind));
}

JsonReader JsonReader::operator[](std::string_view key) const {
    const Json* member = find(*value_, key);
    JsonReader reader(member ? member : &nothing, *this, fmt::format("{}.{}", path_, key), std::string(key));
    if (!member) reader.refuse("is missing");
    return reader;
}

JsonReader JsonReader::operator[](std::size_t index) const {
    bool there = value_->is_array() && index < value_->size();
    JsonReader reader(there ? &(*value_)[index] : &nothing, *this, fmt::format("{}[{}]", path_, index), "");
    if (!there) reader.refuse("is missing");
    return reader;
}

bool JsonReader::has(std::string_view key) const { return find(*value_, key) != nullptr; }

std::size_t JsonReader::size() const { return value_->is_structured() ? value_->size() : 0; }

std::vector<JsonReader> JsonReader::items() const {
    expect(value_->is_array(), "a list");
    std::vector<JsonReader> list;
    if (value_->is_array())
        for (std::size_t i = 0; i < value_->size(); ++i) list.push_back((*this)[i]);
    return list;
}

std::vector<JsonReader> JsonReader::members() const {
    expect(value_->is_object(), "an object");
    std::vector<JsonReader> list;
    if (value_->is_object())
        for (const auto& [key, value] : value_->items())
            list.push_back(JsonReader(&value, *this, fmt::format("{}.{}", path_, key), key));
    return list;
}

double JsonReader::number() const {
    auto number = as_number(*value_);
    expect(number.has_value(), "a number");
    return number.value_or(0);
}

std::int64_t JsonReader::integer() const {
    auto integer = as_integer(*value_);
    expect(integer.has_value(), "a whole number");
    return integer.value_or(0);
}

bool JsonReader::boolean() const {
    expect(value_->is_boolean(), "true or false");
    return value_->is_boolean() && value_->get<bool>();
}

std::string JsonReader::text() const {
    const std::string* text = as_text(*value_);
    expect(text != nullptr, "a text");
    return text ? *text : std::string();
}

std::vector<double> JsonReader::numbers(std::size_t count) const {
    expect(value_->is_array() && value_->size() == count, fmt::format("a list of {} numbers", count));
    std::vector<double> list;
    for (std::size_t i = 0; i < count; ++i)
        list.push_back(value_->is_array() && i < value_->size() ? (*this)[i].number() : 0);
    return list;
}

std::vector<std::string> JsonReader::texts() const {
    std::vector<std::string> list;
    for (const JsonReader& item : items()) list.push_back(item.text());
    return list;
}

Vec2 JsonReader::vec2() const {
    const std::vector<double> parts = numbers(2);
    return {parts[0], parts[1]};
}

Vec3 JsonReader::vec3() const {
    const std::vector<double> parts = numbers(3);
    return {parts[0], parts[1], parts[2]};
}

Rect JsonReader::rect() const {
    const std::vector<double> parts = numbers(4);
    return {parts[0], parts[1], parts[2], parts[3]};
}

Color JsonReader::color() const {
    const std::string written = text();
    const auto bytes = from_hex(std::string_view(written).substr(written.starts_with('#') ? 1 : 0));
    if (!bytes || (bytes->size() != 3 && bytes->size() != 4)) {
        refuse("isn't a colour");
        return {};
    }
    const auto part = [&](std::size_t i) { return static_cast<float>((*bytes)[i]) / 255; };
    return {part(0), part(1), part(2), bytes->size() == 4 ? part(3) : 1};
}

Result<void> JsonReader::done() const {
    if (!problem_->empty()) return Error{*problem_};
    return {};
}

}  // namespace engine
