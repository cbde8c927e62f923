#pragma once

#include "engine/scene/Component.h"

namespace engine {
class SpriteRenderer;
}

// The handle by which one point of a ramp is dragged.
class SplineControlPoint : public engine::Component {
    FIELDS(SplineControlPoint)
    engine::Ref<engine::SpriteRenderer> m_SpriteRenderer;

    void Select();
    void DeSelect();
};
