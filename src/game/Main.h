#pragma once

#include "engine/scene/Component.h"

namespace KeloPhysics {
class World;
}
namespace Kelo::Physics {
class HydraulicController;
}

// The root of the running game: the frame loop reaches all managers through this one component.
class Main : public engine::Component {
    FIELDS(Main)
    static inline engine::Ref<Main> m_Instance;

    // Left out, these two are the first of their kind below.
    engine::Ref<KeloPhysics::World> m_World;
    engine::Ref<Kelo::Physics::HydraulicController> m_HydraulicController;
    engine::Ref<engine::SceneObject> m_GameUI;  // template

    void Created() override;
    void Started() override;
    void FixedUpdate() override;
    void Update() override;
    void LateUpdate() override;
};
