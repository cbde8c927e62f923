#pragma once

#include "engine/scene/Component.h"

namespace engine {

// Marks a control that deletes something for good. On a phone, layouts keep all other controls at least a
// fingertip away from it.
class DestructiveControl : public Component {
    FIELDS(DestructiveControl)
  public:
    void Enabled() override;
    void Disabled() override;

    static bool IsIn(const SceneObject& tree);  // whether there is an active one in the tree
};

}  // namespace engine
