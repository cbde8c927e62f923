#pragma once

#include "engine/ui/Widget.h"

namespace engine {

// Shows what is below only inside its own rectangle, and lets it be hit only there.
class Mask : public Widget {
    FIELDS(Mask)
  public:
    void Change(Look& look) const override;
};

}  // namespace engine
