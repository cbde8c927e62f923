/*
 * Sets the marker's scale to the current orthographic size divided by m_CameraSize, within the
 * limits: by default, 25 gives 2.5, and 5 gives 0.5, which is raised to 1.
 */
#include "bridge/tools/ScaleWithZoom.h"

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"
#include "view/Cameras.h"

FIELDS_OF(ScaleWithZoom, m_CameraSize, m_MinScale, m_MaxScale)

void ScaleWithZoom::LateUpdate() {
    if (!Cameras::MainCamera()) return;
    const float scale = engine::Clamp(Cameras::GetOrthographicSize() / m_CameraSize, m_MinScale, m_MaxScale);
    GetTransform().SetLocalScale({scale, scale, 1.0f});
}
