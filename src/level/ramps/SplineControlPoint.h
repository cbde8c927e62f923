#pragma once

#include "engine/scene/Component.h"

namespace engine {
class SpriteRenderer;
}

// The handle of one control point of a ramp, which the player can drag in the editor.
class SplineControlPoint : public engine::Component {
    FIELDS(SplineControlPoint)
    engine::Ref<engine::SpriteRenderer> m_SpriteRenderer;

    void Select();
    void DeSelect();
};
