#pragma once

#include "engine/scene/Component.h"

namespace engine {

// Beside a control that takes something away for good. On a phone, nothing else that is pressed stands nearer
// to it than a fingertip is wide.
class CantBeUndone : public Component {
    FIELDS(CantBeUndone)
  public:
    void Enabled() override;
    void Disabled() override;

    static bool IsIn(const SceneObject& tree);  // at or below it, and seen
};

}  // namespace engine
