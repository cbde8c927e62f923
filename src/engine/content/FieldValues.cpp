/*
 * Converts simple values, such as numbers, texts, vectors and colors, from and to JSON. The
 * ReadValue functions return nothing: a failure shows only in the reader's error count, which the
 * lists and maps of FieldValues.h compare before and after an item. Vectors and rectangles pass
 * through ReadNumbers and WriteNumbers, which treat them as rows of floats.
 */
#include "engine/content/FieldValues.h"

namespace engine {

void ReadValue(bool& value, const Json& json, FieldReader& reader) {
    if (json.GetKind() != Json::Kind::Bool) return reader.Error("wants true or false");
    value = json.AsBool();
}

void ReadValue(double& value, const Json& json, FieldReader& reader) {
    // JSON has no number for infinity, so files give it as a text.
    if (json.AsText() == "infinity")
        value = std::numeric_limits<double>::infinity();
    else if (json.IsNumber())
        value = json.AsDouble();
    else
        reader.Error("wants a number");
}

void ReadValue(float& value, const Json& json, FieldReader& reader) {
    if (json.IsNumber()) {
        value = json.AsFloat();
    } else if (json.AsText() == "infinity") {
        value = std::numeric_limits<float>::infinity();
    } else if (const float named = StyleNumber(json.AsText(), -1.0f); json.IsText() && named >= 0.0f) {
        // StyleNumber answers -1 for an unknown name, so only named numbers from 0 up are
        // accepted.
        value = named;
    } else {
        reader.Error("wants a number");
    }
}

void ReadValue(std::string& value, const Json& json, FieldReader& reader) {
    if (!json.IsText()) return reader.Error("wants a text");
    value = json.AsText();
}

bool ReadNumbers(float* numbers, size_t count, const Json& json, FieldReader& reader) {
    const auto& items = json.Items();
    bool fits = items.size() <= count && !items.empty();
    // All items are checked before the first one is stored, so [1, "x"] changes nothing.
    for (const Json& item : items) fits = fits && item.IsNumber();
    if (!fits) {
        reader.Error("wants a list of " + std::to_string(count) + " numbers");
        return false;
    }
    for (size_t i = 0; i < items.size(); i++) numbers[i] = items[i].AsFloat();
    return true;
}

Json WriteNumbers(const float* numbers, size_t count) {
    Json json = Json::NewArray();
    for (size_t i = 0; i < count; i++) json.Add(Json(numbers[i]));
    return json;
}

void ReadValue(Vector2& value, const Json& json, FieldReader& reader) {
    // Starts with the old numbers, because the list may be shorter: [5] turns (1, 2) into (5, 2).
    float numbers[2] = {value.x, value.y};
    if (ReadNumbers(numbers, 2, json, reader)) value = {numbers[0], numbers[1]};
}

void ReadValue(Vector3& value, const Json& json, FieldReader& reader) {
    float numbers[3] = {value.x, value.y, value.z};
    if (ReadNumbers(numbers, 3, json, reader)) value = {numbers[0], numbers[1], numbers[2]};
}

void ReadValue(Quaternion& value, const Json& json, FieldReader& reader) {
    // Missing angles are 0 here, not the old ones. [90] sets the first angle, while a plain 90
    // turns about z.
    float angles[3] = {};
    if (json.IsNumber())
        value = Quaternion::AboutZ(json.AsFloat());
    else if (json.Items().size() == 4)
        value = {json.Items()[0].AsFloat(), json.Items()[1].AsFloat(), json.Items()[2].AsFloat(),
                 json.Items()[3].AsFloat()};
    else if (ReadNumbers(angles, 3, json, reader))
        value = Quaternion::FromEuler({angles[0], angles[1], angles[2]});
}

void ReadValue(Color& value, const Json& json, FieldReader& reader) {
    // The style is asked first, so its names win over texts that TryParse would also accept.
    if (json.IsText() && (FindStyleColor(json.AsText(), value) || Color::TryParse(json.AsText(), value)))
        return;
    reader.Error("wants a color like \"#RRGGBB\" or one of the style's names");
}

void ReadValue(Rect& value, const Json& json, FieldReader& reader) {
    float numbers[4] = {value.x, value.y, value.width, value.height};
    if (ReadNumbers(numbers, 4, json, reader)) value = {numbers[0], numbers[1], numbers[2], numbers[3]};
}

int64_t ReadInteger(const Json& json, int64_t min, int64_t max, int64_t otherwise, FieldReader& reader) {
    // Both limits are allowed themselves. With 0 and 255, a 300 is refused and the caller gets
    // `otherwise`.
    if (json.IsInteger() && json.AsInteger() >= min && json.AsInteger() <= max) return json.AsInteger();
    reader.Error("wants a whole number from " + std::to_string(min) + " to " + std::to_string(max));
    return otherwise;
}

Json WriteValue(const Vector2& value, FieldWriter&) {
    // WriteNumbers walks on from x, so the floats have to lie one after the other in the order in
    // which ReadValue takes them.
    return WriteNumbers(&value.x, 2);
}
Json WriteValue(const Vector3& value, FieldWriter&) {
    return WriteNumbers(&value.x, 3);
}
Json WriteValue(const Quaternion& value, FieldWriter&) {
    // ReadValue takes four numbers as they are, without a detour through angles.
    return WriteNumbers(&value.x, 4);
}
Json WriteValue(const Color& value, FieldWriter&) {
    // The name of a style color isn't kept, only the color that it stood for.
    return Json("#" + value.ToHexWithAlpha());
}
Json WriteValue(const Rect& value, FieldWriter&) {
    return WriteNumbers(&value.x, 4);
}

}  // namespace engine
