#pragma once

#include "engine/scene/Component.h"

namespace engine {
class MeshRenderer;
}

// Says when an object is drawn among others; see Material::m_RenderQueue.
class RenderQ : public engine::Component {
    FIELDS(RenderQ)
    // On the renderer's own copy of its material. Nothing happens without a renderer.
    void ManualStart(engine::MeshRenderer* renderer) const;

    int m_RenderQueueValue = 0;
};
