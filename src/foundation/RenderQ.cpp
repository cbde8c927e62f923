/*
 * Hands the configured queue number to a renderer's own material when ManualStart is called.
 */
#include "foundation/RenderQ.h"

#include "engine/FieldValues.h"
#include "engine/MeshRenderer.h"

FIELDS_OF(RenderQ, m_RenderQueueValue)

void RenderQ::ManualStart(engine::MeshRenderer* renderer) const {
    if (renderer) renderer->OwnMaterial().m_RenderQueue = m_RenderQueueValue;
}
