#pragma once

#include "engine/scene/Component.h"

namespace engine {

// Base of components that depend on where the layouts have put other elements in this frame. They may still
// change their own element, and that is visible in the same frame.
class AfterLayout : public Component {
  public:
    void Enabled() override;
    void Disabled() override;

    virtual void LaidOut() = 0;
    static void CallAll();  // in the order in which they became active
};

}  // namespace engine
