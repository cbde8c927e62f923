#pragma once

#include "engine/scene/Component.h"

namespace engine {
class SpriteRenderer;
}

// A handle with which a point of a ramp's curve is dragged in the editor.
class SplineControlPoint : public engine::Component {
    FIELDS(SplineControlPoint)
    engine::Ref<engine::SpriteRenderer> m_SpriteRenderer;

    void Select();
    void DeSelect();
};
