/*
 * Builds a table of the enum's member names at compile time, with the enum value as index. KeyOf
 * looks names up in it, and the JSON functions use the same names in both directions.
 */
#include "ui/build/tooltips/ToolTipLocalizationKey.h"

#include <algorithm>

#include "engine/content/FieldReader.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Json.h"

namespace {

// The engine's own NameOf only covers enums with fewer members.
template <size_t... Values>
constexpr auto NamesOfKeys(std::index_sequence<Values...>) {
    return std::array{engine::EnumMemberName<ToolTipLocalizationKey, ToolTipLocalizationKey{Values}>()...};
}

// The named member has to be the last one, and the values have to run from 0 without gaps. A
// member added behind it would have no name here, and KeyOf would throw for it.
constexpr size_t KeyCount = static_cast<size_t>(ToolTipLocalizationKey::TOOLTIP_EDGE_BISECT_SELECTED) + 1;
constexpr auto KeyNames = NamesOfKeys(std::make_index_sequence<KeyCount>());

}  // namespace

std::string_view KeyOf(ToolTipLocalizationKey key) {
    return KeyNames.at(static_cast<size_t>(key));
}

void ReadValue(ToolTipLocalizationKey& value, const engine::Json& json, engine::FieldReader& reader) {
    const auto found = std::find(KeyNames.begin(), KeyNames.end(), json.AsText());
    // An unknown name is reported and leaves value as it was.
    if (found == KeyNames.end()) return reader.Error("knows no '" + json.AsText() + "'");
    value = static_cast<ToolTipLocalizationKey>(found - KeyNames.begin());
}

engine::Json WriteValue(const ToolTipLocalizationKey& value, engine::FieldWriter&) {
    return engine::Json(std::string(KeyOf(value)));
}
