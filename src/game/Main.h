#pragma once

#include "engine/scene/Component.h"

namespace KeloPhysics {
class World;
}

// The root of the running game. It holds what there is one of.
class Main : public engine::Component {
    FIELDS(Main)
    static inline engine::Ref<Main> m_Instance;

    engine::Ref<KeloPhysics::World> m_World;

    void Created() override;
};
