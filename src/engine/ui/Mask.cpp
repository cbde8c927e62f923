#include "engine/ui/Mask.h"

#include <algorithm>

#include "engine/FieldValues.h"
#include "engine/ui/Element.h"

namespace engine {

void Mask::Change(Look& look) const {
    const Rect own = GetElement().PixelRect();
    if (!look.clip) {
        look.clip = own;
        return;
    }
    const Vector2 low(std::max(own.x, look.clip->x), std::max(own.y, look.clip->y));
    const Vector2 high(std::min(own.Max().x, look.clip->Max().x), std::min(own.Max().y, look.clip->Max().y));
    look.clip = Rect::FromCorners(low, {std::max(low.x, high.x), std::max(low.y, high.y)});
}

void CanvasGroup::Change(Look& look) const {
    look.alpha *= m_Alpha;
    look.takesHits = look.takesHits && m_TakesHits;
}

FIELDS_OF_DERIVED(Mask, Widget)
FIELDS_OF_DERIVED(CanvasGroup, Widget, m_Alpha, m_IsInteractable, m_TakesHits)

}  // namespace engine
