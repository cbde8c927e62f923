#pragma once

#include "engine/scene/Component.h"

namespace engine {

// What goes by the places that the layouts have given. It may still change its own element, and that is seen
// in the same frame.
class AfterLayout : public Component {
  public:
    void Enabled() override;
    void Disabled() override;

    virtual void LaidOut() = 0;
    static void CallAll();  // in the order in which they were switched on
};

}  // namespace engine
