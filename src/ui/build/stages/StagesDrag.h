#pragma once

#include "engine/math/Vector2.h"

namespace engine {
struct TypeInfo;
}
class Panel_Stages;

// Lets the player drag the stages of a Panel_Stages when their window is too small to show all of them.
class StagesDrag {
  public:
    // A drag can start anywhere on a panel of the type `panel`.
    void ProcessInput(const Panel_Stages& stages, const engine::TypeInfo& panel);
    void ProcessCameraPan(Panel_Stages& stages) const;
    void Cancel() { m_AllowedToPan = false; }

  private:
    engine::Vector2 m_PanOffset;
    bool m_AllowedToPan = false;
};
