/*
 * Reads and writes Vec2 by converting it to engine::Vector2 and calling the engine's functions for
 * that type.
 */
#include "physics/math/Vec2Fields.h"

#include "engine/content/FieldValues.h"

namespace Kelo::Math {

void ReadValue(Vec2& value, const engine::Json& json, engine::FieldReader& reader) {
    // Starts from the current value, so that the reader is handed it and not zeros.
    engine::Vector2 vector = value;
    engine::ReadValue(vector, json, reader);
    value = vector;
}

engine::Json WriteValue(const Vec2& value, engine::FieldWriter& writer) {
    return engine::WriteValue(engine::Vector2(value), writer);
}

}  // namespace Kelo::Math
