#pragma once

#include "engine/scene/Ref.h"

namespace engine {
class SceneObject;
}
class EventUnit;
class HydraulicsPhase;

// While its window is open, the player chooses which pistons and split joints a hydraulics phase moves, and
// the bridge can't be changed otherwise. Panel_HydraulicsController is that window and inherits this; any
// code may ask.
class HydraulicsControllerWindow {
  public:
    static bool IsOpen();
    static HydraulicsPhase* PhaseBeingEdited();  // null while the window is closed
    static HydraulicsPhase* GetSelectedPhase();

  protected:
    static inline engine::Ref<engine::SceneObject> m_Window;
    static inline engine::Ref<EventUnit> m_SelectedPhase;  // the icon of the selected phase in the window
};
