#pragma once

#include "engine/scene/Component.h"

namespace KeloPhysics {
class World;
}
namespace Kelo::Physics {
class HydraulicController;
}

// The root component of the running game. It receives the engine's calls for each frame, and passes them on
// to the GameManager.
class Main : public engine::Component {
    FIELDS(Main)
    static inline engine::Ref<Main> m_Instance;

    // If the scene doesn't set m_World or m_HydraulicController, the first one below this object is used.
    engine::Ref<KeloPhysics::World> m_World;
    engine::Ref<Kelo::Physics::HydraulicController> m_HydraulicController;
    engine::Ref<engine::SceneObject> m_GameUI;  // template of the whole interface

    void Created() override;
    void Started() override;
    void FixedUpdate() override;
    void Update() override;
    void LateUpdate() override;
};
