/*
 * Applies the component's queue number to the material of the renderer that the caller passes.
 */
#include "foundation/scene/RenderQ.h"

#include "engine/content/FieldValues.h"
#include "engine/render/MeshRenderer.h"

FIELDS_OF(RenderQ, m_RenderQueueValue)

void RenderQ::ManualStart(engine::MeshRenderer* renderer) const {
    if (renderer) renderer->OwnMaterial().m_RenderQueue = m_RenderQueueValue;
}
