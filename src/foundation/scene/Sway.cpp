#include "foundation/scene/Sway.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"

FIELDS_OF(Sway, m_Axis, m_Degrees, m_Seconds, m_Spin)

void Sway::Created() {
    m_RestRotation = GetTransform().LocalRotation();
}

// At time scale 0, as during building, the part keeps its rest pose, so that it matches its outline.
void Sway::LateUpdate() {
    const float now = engine::Time::Scale() > 0.0f ? engine::Time::Now() : 0.0f;
    const float degrees = m_Degrees * engine::Sin(2.0f * engine::Pi * now / m_Seconds) + m_Spin * now;
    GetTransform().SetLocalRotation(m_RestRotation * engine::Quaternion::AngleAxis(degrees, m_Axis));
}
