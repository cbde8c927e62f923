#pragma once

#include "engine/content/FieldReader.h"
#include "physics/math/Vec2.h"

namespace engine {
class Json;
}

// Reads and writes Vec2 in content files. Include this where FIELDS_OF lists a field of that type.
namespace Kelo::Math {

void ReadValue(Vec2& value, const engine::Json& json, engine::FieldReader& reader);
engine::Json WriteValue(const Vec2& value, engine::FieldWriter& writer);

}  // namespace Kelo::Math
