/*
 * Limits drawing to the pixel rectangle of the element, within any clip that is already set.
 */
#include "engine/ui/Mask.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/ui/Element.h"

namespace engine {

FIELDS_OF_DERIVED(Mask, Widget)

void Mask::ModifyLook(Look& look) const {
    const Rect own = GetElement().PixelRect();
    if (!look.clip) {
        look.clip = own;
        return;
    }
    const Vector2 low(std::max(own.x, look.clip->x), std::max(own.y, look.clip->y));
    const Vector2 high(std::min(own.Max().x, look.clip->Max().x), std::min(own.Max().y, look.clip->Max().y));
    // Without an overlap, `high` would lie below `low`; the maximum makes the clip empty instead.
    look.clip = Rect::FromCorners(low, {std::max(low.x, high.x), std::max(low.y, high.y)});
}

}  // namespace engine
