/*
 * Holds a value or an Error and tells them apart by which one is stored. Both convert implicitly,
 * so a function can return either directly; callers test the result before they read it, since
 * reading the wrong side fails a check.
 */
#pragma once
// An expected failure is a value: either what was asked for, or one text that says what is wrong.
#include <optional>
#include <string>
#include <utility>
#include <variant>

#include "engine/base/check.h"

namespace engine {

struct Error {
    std::string text;
};

template <class T = void>
class [[nodiscard]] Result {
public:
    Result(T value) : state_(std::in_place_index<0>, std::move(value)) {}
    Result(Error error) : state_(std::in_place_index<1>, std::move(error)) {}

    explicit operator bool() const { return state_.index() == 0; }
    const std::string& error() const {
        check(!*this, "only a failure has an error text");
        return std::get<1>(state_).text;
    }

    T& operator*() & { return value(); }
    // The cast lets const and non-const access share value(), which itself changes nothing.
    const T& operator*() const& { return const_cast<Result*>(this)->value(); }
    T&& operator*() && { return std::move(value()); }
    T* operator->() { return &value(); }
    const T* operator->() const { return &const_cast<Result*>(this)->value(); }

private:
    T& value() {
        // The message is built only on failure: on success error() would fail its own check.
        if (!*this) check(false, "a failure has no value: " + error());
        return std::get<0>(state_);
    }

    std::variant<T, Error> state_;
};

template <>
class [[nodiscard]] Result<void> {
public:
    Result() = default;
    Result(Error error) : error_(std::move(error)) {}

    explicit operator bool() const { return !error_; }
    const std::string& error() const {
        check(error_.has_value(), "only a failure has an error text");
        return error_->text;
    }

private:
    // Empty means success, so a default-constructed result is one.
    std::optional<Error> error_;
};

}  // namespace engine
