#pragma once

#include "engine/math/Vector2.h"

namespace engine {
struct TypeInfo;
}
class Panel_Stages;

// The player drags a level's stages about where their window is too small for them.
class StagesDrag {
  public:
    // A drag begins anywhere on a panel of this type.
    void ProcessInput(const Panel_Stages& stages, const engine::TypeInfo& panel);
    void ProcessCameraPan(Panel_Stages& stages) const;
    void Cancel() { m_AllowedToPan = false; }

  private:
    engine::Vector2 m_PanOffset;
    bool m_AllowedToPan = false;
};
