/*
 * Names the fields that Graphic adds to those of Widget.
 */
#include "engine/ui/Graphic.h"

#include "engine/content/FieldValues.h"

namespace engine {

FIELDS_OF_DERIVED(Graphic, Widget, m_Color, m_TakesHits)

}  // namespace engine
