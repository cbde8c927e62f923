#pragma once

#include "engine/scene/Component.h"

namespace engine {
class MeshRenderer;
}

// Sets the place of a renderer in the drawing order; see Material::m_RenderQueue.
class RenderQ : public engine::Component {
    FIELDS(RenderQ)
    // Changes the renderer's own copy of its material. Does nothing if the renderer is null.
    void ManualStart(engine::MeshRenderer* renderer) const;

    int m_RenderQueueValue = 0;
};
