#pragma once

#include "engine/scene/Component.h"

// For a scrolling list: shows m_Above while there is more of the list above, and m_Below while there is more
// below.
class ScrollArrows : public engine::Component {
    FIELDS(ScrollArrows)
    engine::Ref<engine::SceneObject> m_Above, m_Below;

    void LateUpdate() override;
};
