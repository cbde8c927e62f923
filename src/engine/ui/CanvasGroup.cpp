/*
 * Narrows the look it is given: an alpha of 0.5 on 0.5 gives 0.25, and a false flag stays false.
 */
#include "engine/ui/CanvasGroup.h"

#include "engine/content/FieldValues.h"

namespace engine {

void CanvasGroup::ModifyLook(Look& look) const {
    look.alpha *= m_Alpha;
    look.takesHits = look.takesHits && m_TakesHits;
    look.isInteractable = look.isInteractable && m_IsInteractable;
}

FIELDS_OF_DERIVED(CanvasGroup, Widget, m_Alpha, m_IsInteractable, m_TakesHits)

}  // namespace engine
