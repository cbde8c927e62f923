#pragma once

#include <string>
#include <string_view>

#include "engine/core/Json.h"

// Writes a JSON tree as XML: <object>, <list>, <text> and <value> elements, each with its key in the
// attribute "name".
std::string ToXml(std::string_view name, const engine::Json& json);
// Reads what ToXml has written, and returns an object with one member: the root element under its name.
// Throws std::runtime_error on any other XML.
engine::Json FromXml(std::string_view text);
