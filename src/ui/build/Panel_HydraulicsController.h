#pragma once

#include "engine/scene/Ref.h"

class HydraulicsPhase;
namespace engine {
class SceneObject;
}

// Where the player says which pistons and split joints a phase moves.
class Panel_HydraulicsController {
  public:
    static inline engine::Ref<engine::SceneObject> m_Panel;
    static inline engine::Ref<HydraulicsPhase> m_SelectedPhase;

    static bool IsOpen();
    static void Close();
    static HydraulicsPhase* GetSelectedPhase();
};
