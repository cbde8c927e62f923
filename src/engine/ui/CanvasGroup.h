#pragma once

#include "engine/ui/Widget.h"

namespace engine {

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
