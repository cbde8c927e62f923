/*
 * Reads a set of layers from a JSON list of names or numbers, and writes it as numbers.
 */
#include "engine/scene/LayerMask.h"

#include "engine/content/Content.h"
#include "engine/core/Json.h"

namespace engine {

void ReadValue(LayerMask& mask, const Json& json, FieldReader& reader) {
    if (!json.IsArray()) return reader.Error("wants a list of layers");
    // Clears the default of all layers, so an empty list gives an empty mask; layers 0 and 3 give
    // 1 + 8 = 9.
    mask.bits = 0;
    for (const Json& item : json.Items()) {
        const int layer = item.IsInteger() ? static_cast<int>(item.AsInteger()) : LayerNumber(item.AsText());
        if (layer >= 0 && layer < 32)
            mask.bits |= 1u << layer;
        else
            reader.Error("knows no such layer");
    }
}

Json WriteValue(const LayerMask& mask, FieldWriter&) {
    Json json = Json::NewArray();
    for (int layer = 0; layer < 32; layer++)
        if (mask.Has(layer)) json.Add(Json(layer));
    return json;
}

}  // namespace engine
