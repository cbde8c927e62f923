#pragma once

#include "engine/ui/Widget.h"

namespace engine {

// Changes everything below its object at once: how transparent it is, whether controls can be used, and
// whether the pointer hits anything.
class CanvasGroup : public Widget {
    FIELDS(CanvasGroup)
  public:
    float m_Alpha = 1.0f;
    bool m_IsInteractable = true;
    bool m_TakesHits = true;

    void ModifyLook(Look& look) const override;
};

}  // namespace engine
