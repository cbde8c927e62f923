/*
 * Reads and writes text keys as plain strings, and looks them up only on reading.
 */
#include "engine/text/TextKey.h"

#include "engine/content/FieldValues.h"
#include "engine/text/Texts.h"

namespace engine {

void ReadValue(TextKey& key, const Json& json, FieldReader& reader) {
    // Without the cast, this overload would call itself endlessly.
    ReadValue(static_cast<std::string&>(key), json, reader);
    if (json.IsText() && !key.empty() && !Texts::Has(key)) reader.Error("knows no text '" + key + "'");
}

Json WriteValue(const TextKey& key, FieldWriter&) {
    return Json(static_cast<const std::string&>(key));
}

}  // namespace engine
