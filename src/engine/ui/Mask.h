#pragma once

#include "engine/ui/Widget.h"

namespace engine {

// Clips everything below its object to its own rectangle. Outside of that, nothing is visible or can be hit
// by the pointer.
class Mask : public Widget {
    FIELDS(Mask)
  public:
    void ModifyLook(Look& look) const override;
};

}  // namespace engine
