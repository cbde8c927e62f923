#pragma once

#include "engine/content/FieldReader.h"
#include "physics/math/Vec2.h"

namespace engine {
class Json;
}

// To be included by a .cpp that lists fields of the type Vec2 in FIELDS_OF.
namespace Kelo::Math {

void ReadValue(Vec2& value, const engine::Json& json, engine::FieldReader& reader);
engine::Json WriteValue(const Vec2& value, engine::FieldWriter& writer);

}  // namespace Kelo::Math
