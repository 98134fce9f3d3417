#pragma once
// JSON documents. They keep their order, and reading one never throws.
// Game code turns a document into a struct once (JsonReader) and never digs in JSON afterwards.
#include <cstdint>
#include <memory>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/base/result.h"

namespace engine {

using Json = nlohmann::ordered_json;

Result<Json> parse_json(std::string_view text);

enum class JsonStyle { compact, sorted, indented };  // sorted: compact, with the keys of each object in order
std::string write_json(const Json& value, JsonStyle style = JsonStyle::compact);

// Lenient reading of what others send: nothing where the kind is another.
const Json* find(const Json& object, std::string_view key);
std::optional<double> as_number(const Json& value);         // finite
std::optional<std::int64_t> as_integer(const Json& value);  // a whole real counts
const std::string* as_text(const Json& value);

double number_or(const Json& object, std::string_view key, double fallback);
std::int64_t integer_or(const Json& object, std::string_view key, std::int64_t fallback);
bool bool_or(const Json& object, std::string_view key, bool fallback);
std::string text_or(const Json& object, std::string_view key, std::string_view fallback = "");

// Strict reading of our own documents. What is missing or of another kind reads as zero or empty, and the
// first such place is kept with its path:
//     JsonReader read(json, "camera.json");
//     Camera camera{.pitch = read["pitch"].number(), .focus = read["focus"].vec3()};
//     return read.done(camera);
class JsonReader {
public:
    JsonReader(const Json& value, std::string name);  // the value has to outlive it
    JsonReader(Json&&, std::string) = delete;

    JsonReader operator[](std::string_view key) const;  // a member that must be there
    JsonReader operator[](std::size_t index) const;
    bool has(std::string_view key) const;
    std::size_t size() const;  // of a list or an object
    const std::string& key() const { return key_; }
    std::vector<JsonReader> items() const;    // of a list
    std::vector<JsonReader> members() const;  // of an object, each with its key()

    double number() const;
    std::int64_t integer() const;
    bool boolean() const;
    std::string text() const;
    std::vector<double> numbers(std::size_t count) const;  // a list of exactly so many
    std::vector<std::string> texts() const;                // a list of any length
    Vec2 vec2() const;                                     // [x, y]
    Vec3 vec3() const;                                     // [x, y, z]
    Rect rect() const;                                     // [x, y, width, height]
    Color color() const;                                   // "rrggbb" or "rrggbbaa", with "#" or without
    const Json& json() const { return *value_; }

    void refuse(std::string_view reason) const;  // for rules beyond kinds
    Result<void> done() const;
    template <class T>
    Result<T> done(T value) const {
        if (!problem_->empty()) return Error{*problem_};
        return value;
    }

private:
    JsonReader(const Json* value, const JsonReader& parent, std::string path, std::string key);
    void expect(bool holds, std::string_view kind) const;

    const Json* value_;
    std::string path_, key_;
    std::shared_ptr<std::string> problem_;
};

}  // namespace engine
