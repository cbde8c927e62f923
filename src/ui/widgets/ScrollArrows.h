#pragma once

#include "engine/scene/Component.h"

// On a list: shows one thing while there is more of it above, and another while there is more below.
class ScrollArrows : public engine::Component {
    FIELDS(ScrollArrows)
    engine::Ref<engine::SceneObject> m_Above, m_Below;

    void LateUpdate() override;
};
