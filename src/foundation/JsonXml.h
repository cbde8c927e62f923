#pragma once

#include <string>
#include <string_view>

#include "engine/core/Json.h"

// The XML form of a JSON tree: <object>, <list>, <text> and <value> elements, each with its key as "name".
std::string ToXml(std::string_view name, const engine::Json& json);
// An object with the first element of the text under its name. Throws std::runtime_error on anything that
// ToXml doesn't write.
engine::Json FromXml(std::string_view text);
