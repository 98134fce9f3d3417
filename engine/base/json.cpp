/*
 * Parses and writes JSON, and reads values from it in two ways. Parsing feeds the events of the
 * library's reader to DocumentBuilder, which keeps finished values on one stack and folds them
 * into their container when it closes. The lenient functions build on find and the as_ functions,
 * and answer with nothing or a fallback where a value doesn't fit. JsonReader goes on with a zero
 * or default value instead and notes the first problem in a string that it shares with the readers
 * made from it, so done() has to be asked after the reading.
 */
#include "engine/base/json.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <span>
#include <utility>

#include "engine/base/digest.h"

namespace engine {
namespace {

// 200 containers may be open at once; the 201st ends the parse with an error.
constexpr std::size_t deepest_nesting = 200;

// A null value for readers of absent members to point at, so that a chain of [] goes on without a
// null pointer.
const Json nothing;

// Builds a document as it is read, in the time that its size asks for. (The library's own way looks through all keys
// of an object at each new one.)
class DocumentBuilder {
public:
    DocumentBuilder() {
        values_.reserve(usual_size);
        sorted_.reserve(usual_size);
    }
    Result<Json> read(std::string_view text) {
        // The builder is used again, and a read that failed leaves values and open containers
        // behind.
        values_.clear();
        open_.clear();
        problem_ = "not valid JSON";
        if (!Json::sax_parse(text, this)) return Error{problem_};
        // When the outermost value is complete, it's the only one left in values_.
        return std::move(values_.front().second);
    }

    bool null() { return add(nullptr); }
    bool boolean(bool value) { return add(value); }
    bool number_integer(std::int64_t value) { return add(value); }
    bool number_unsigned(std::uint64_t value) { return add(value); }
    bool number_float(double value, const std::string&) { return add(value); }
    // Texts are copied: the reader goes on in the memory of the last one.
    bool string(const std::string& value) { return add(value); }
    bool binary(Json::binary_t&) { return false; }
    bool key(const std::string& name) {
        key_ = name;
        return true;
    }
    bool start_array(std::size_t) { return open(); }
    bool start_object(std::size_t) { return open(); }
    // For {"a":[1,2]}, the object opens, then the list with "a" as its own key. 1 and 2 are put on
    // values_, moved into the list here, and close puts the list in their place under "a".
    bool end_array() {
        Json::array_t list;
        list.reserve(inner().size());
        for (Member& item : inner()) list.push_back(std::move(item.second));
        return close(std::move(list));
    }
    bool end_object() {
        merge_repeated_keys();
        Json::object_t object;
        object.reserve(inner().size());
        // emplace_back appends without a search for the key, which is right only because the merge
        // has left one live value for each key. The emptied doubles are marked as discarded and
        // skipped.
        for (Member& member : inner())
            if (!member.second.is_discarded()) object.emplace_back(std::move(member.first), std::move(member.second));
        return close(std::move(object));
    }
    bool parse_error(std::size_t, const std::string&, const Json::exception&) { return false; }

private:
    static constexpr std::size_t usual_size = 64;  // of what a server says
    using Member = std::pair<std::string, Json>;
    struct Container {
        std::string key;    // its own
        std::size_t first;  // of its values
    };

    // Valid only until values_ grows or shrinks.
    std::span<Member> inner() { return std::span(values_).subspan(open_.back().first); }
    bool add(Json value) {
        values_.emplace_back(std::move(key_), std::move(value));
        return true;
    }
    bool open() {
        if (open_.size() == deepest_nesting) {
            problem_ = "nested too deep";
            return false;
        }
        // The key moves into the container, since the keys of its members are going to overwrite
        // key_.
        open_.push_back({std::move(key_), values_.size()});
        return true;
    }
    // The value has to be built already, as the resize drops the members it was made from. key_
    // gets the container's own key back before add, which uses it for the new value.
    bool close(Json value) {
        key_ = std::move(open_.back().key);
        values_.resize(open_.back().first);
        open_.pop_back();
        return add(std::move(value));
    }

    // The last value counts, in the place of the first.
    void merge_repeated_keys() {
        sorted_.clear();
        for (Member& member : inner()) sorted_.push_back(&member);
        // Equal keys are ordered by address, which is the order of reading, as the pointers go
        // into one vector. Without that the last value couldn't be told from the earlier ones.
        std::sort(sorted_.begin(), sorted_.end(), [](const Member* a, const Member* b) {
            const int order = a->first.compare(b->first);
            return order < 0 || (order == 0 && a < b);
        });
        // first marks the earliest member of a run of equal keys. {"a":1,"b":2,"a":3} is sorted to
        // a, a, b: the first "a" takes the 3, the second is discarded, and the result is
        // {"a":3,"b":2}.
        for (std::size_t first = 0, i = 1; i < sorted_.size(); ++i) {
            if (sorted_[i]->first == sorted_[first]->first)
                sorted_[first]->second = std::exchange(sorted_[i]->second, Json::value_t::discarded);
            else
                first = i;
        }
    }

    const char* problem_ = "";
    std::vector<Member> values_;  // of all open containers, the innermost last
    std::vector<Container> open_;
    std::string key_;
    std::vector<Member*> sorted_;  // kept for its memory
};

}  // namespace

Result<Json> parse_json(std::string_view text) {
    constexpr std::size_t short_text = 4096;  // as servers send them all the time
    // One builder for each thread keeps its memory for short texts. A longer text gets a builder
    // of its own, so that its memory is freed afterwards.
    static thread_local DocumentBuilder kept;
    return text.size() <= short_text ? kept.read(text) : DocumentBuilder().read(text);
}

std::string write_json(const Json& value, JsonStyle style) {
    constexpr auto mend = Json::error_handler_t::replace;  // of text that isn't UTF-8
    // The plain nlohmann::json holds its objects in a sorted map, so converting the document puts
    // the keys in order, at the price of a copy.
    if (style == JsonStyle::sorted)
        return nlohmann::json(value).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
    return value.dump(style == JsonStyle::indented ? 1 : -1, style == JsonStyle::indented ? '\t' : ' ', false, mend);
}

// Goes through the members one by one. The pointer leads into the object and holds only as long as
// that isn't changed.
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
    // Has to come first: unsigned numbers count as integers for the library too, and one above
    // INT64_MAX would wrap to a negative in get.
    if (value.is_number_unsigned() && value.get<std::uint64_t>() > INT64_MAX) return std::nullopt;
    if (value.is_number_integer()) return value.get<std::int64_t>();
    auto number = as_number(value);
    // 3.0 passes as 3, while 3.5 is refused. 0x1p63 is the first real above the range, and casting
    // it would be undefined.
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

// Only the first problem is kept. Later ones often follow from it, as when a member of a missing
// object is read.
void JsonReader::refuse(std::string_view reason) const {
    if (problem_->empty()) *problem_ = fmt::format("{}: {}", path_, reason);
}

void JsonReader::expect(bool holds, std::string_view kind) const {
    // Null counts as missing, whether it's written in the document or stands for an absent member.
    // A text where a number should be gives "camera.json.pitch: isn't a number".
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
    // The list returned has exactly count entries even then, so vec2, vec3 and rect can index it
    // unchecked. [1] read as three numbers notes the problem and gives 1, 0, 0.
    if (!value_->is_array() || value_->size() != count) expect(false, fmt::format("a list of {} numbers", count));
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
    // If the value was no text, text() has noted that already and an empty string arrives here; it
    // gives no bytes, and the refusal below changes nothing.
    const auto bytes = from_hex(std::string_view(written).substr(written.starts_with('#') ? 1 : 0));
    if (!bytes || (bytes->size() != 3 && bytes->size() != 4)) {
        refuse("isn't a colour");
        // The default colour, opaque white, not zeros.
        return {};
    }
    // "#ff8000" gives 1, 128 / 255 and 0, with alpha 1 as there's no fourth byte.
    const auto part = [&](std::size_t i) { return static_cast<float>((*bytes)[i]) / 255; };
    return {part(0), part(1), part(2), bytes->size() == 4 ? part(3) : 1};
}

Result<void> JsonReader::done() const {
    if (!problem_->empty()) return Error{*problem_};
    return {};
}

}  // namespace engine
