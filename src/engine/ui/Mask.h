#pragma once

#include "engine/ui/Widget.h"

namespace engine {

// Shows what is below only inside its own rectangle, and lets it be hit only there.
class Mask : public Widget {
    FIELDS(Mask)
  public:
    void Change(Look& look) const override;
};

// Fades, or takes out of reach, everything below at once.
class CanvasGroup : public Widget {
    FIELDS(CanvasGroup)
  public:
    float m_Alpha = 1.0f;
    bool m_IsInteractable = true;
    bool m_TakesHits = true;

    void Change(Look& look) const override;
};

}  // namespace engine
