#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

// Gets the names of an enumeration's members from the compiler, so there is no list to maintain. This works
// for the values 0 to 63. The enumeration must have a fixed underlying type, as every enum class has, because
// other enumerations can't hold all these values.
namespace engine {

template <class Enum, Enum Value>
constexpr std::string_view EnumMemberName() {
    std::string_view text = __PRETTY_FUNCTION__;
    text = text.substr(text.find("Value = ") + 8);
    text = text.substr(0, text.find_first_of(";]"));
    // A value without a name is written as a cast: (Enum)17.
    if (text.starts_with('(')) return {};
    const size_t colon = text.rfind(':');
    return colon == std::string_view::npos ? text : text.substr(colon + 1);
}

template <class Enum>
inline constexpr auto EnumMemberNames = []<size_t... Values>(std::index_sequence<Values...>) {
    return std::array<std::string_view, sizeof...(Values)>{EnumMemberName<Enum, Enum{Values}>()...};
}
(std::make_index_sequence<64>());

// Returns the number if the value has no name.
template <class Enum>
std::string NameOf(Enum value) {
    const auto number = static_cast<int64_t>(value);
    if (number >= 0 && number < 64 && !EnumMemberNames<Enum>[number].empty())
        return std::string(EnumMemberNames<Enum>[number]);
    return std::to_string(number);
}

template <class Enum>
std::optional<Enum> EnumFromName(std::string_view name) {
    for (size_t i = 0; i < EnumMemberNames<Enum>.size(); i++)
        if (!name.empty() && EnumMemberNames<Enum>[i] == name) return static_cast<Enum>(i);
    return std::nullopt;
}

}  // namespace engine
