/*
 * Writes the number only when it differs from the last one. The first call writes even a 0, since
 * the optional starts empty.
 */
#include "ui/build/bars/MaterialLimit.h"

#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"

void MaterialLimit::Set(int limit) {
    if (std::exchange(m_LastSetLimit, limit) != limit) m_Text->SetText(std::to_string(limit));
}

FIELDS_OF(MaterialLimit, m_Text)
