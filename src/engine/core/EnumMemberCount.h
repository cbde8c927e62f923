#pragma once

#include <algorithm>

#include "engine/core/EnumNames.h"

namespace engine {

// The number of members of an enumeration. A table with one entry for each member checks its length with it.
template <class Enum>
inline constexpr size_t EnumMemberCount = static_cast<size_t>(
    std::ranges::count_if(EnumMemberNames<Enum>, [](std::string_view name) { return !name.empty(); }));

}  // namespace engine
