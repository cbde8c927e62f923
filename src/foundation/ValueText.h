#pragma once

#include <iterator>
#include <string>
#include <string_view>
#include <type_traits>

// Turns a value into text, so that tests can tell whether static state has changed. Different values give
// different texts, except for pointers (only null or not) and types without a text form.
template <class T>
std::string ValueText(const T& value) {
    if constexpr (std::is_enum_v<T>) {
        return std::to_string(static_cast<std::underlying_type_t<T>>(value));
    } else if constexpr (std::is_arithmetic_v<T>) {
        return std::to_string(value);
    } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
        return '"' + std::string(std::string_view(value)) + '"';
    } else if constexpr (requires { value.first, value.second; }) {
        return ValueText(value.first) + ": " + ValueText(value.second);
    } else if constexpr (requires { std::begin(value); }) {
        std::string text;
        for (const auto& each : value) text += (text.empty() ? "" : ", ") + ValueText(each);
        return '[' + text + ']';
    } else if constexpr (requires { value.SerializeBinary(); }) {
        return ValueText(value.SerializeBinary());
    } else if constexpr (requires { value.x, value.y; }) {
        return '(' + std::to_string(value.x) + ", " + std::to_string(value.y) + ')';
    } else if constexpr (requires { value.has_value(); }) {
        return value ? ValueText(*value) : "none";
    } else if constexpr (requires { static_cast<bool>(value); }) {
        return value ? "some" : "none";
    } else {
        return "a record";
    }
}
