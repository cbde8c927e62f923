#include "sim/vehicles/parts/VehicleShadow.h"

#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/render/MeshRenderer.h"

using engine::Vector3;

FIELDS_OF(VehicleShadow, m_Front, m_Back, m_Width)

namespace {

float RadiusOfWheel(const engine::SceneObject& wheel) {
    return wheel.transform.LocalScale().y;
}

// The lowest point of a wheel in the body's space: at y = 0, or higher when the springs are compressed.
Vector3 BottomOf(const engine::SceneObject& wheel) {
    return wheel.transform.LocalPosition() - Vector3(0.0f, RadiusOfWheel(wheel));
}

}  // namespace

void VehicleShadow::Created() {
    m_FullAlpha = std::exchange(Object().Get<engine::MeshRenderer>()->OwnMaterial().m_Color.a, 0.0f);
}

void VehicleShadow::LateUpdate() {
    constexpr float MinSag = 0.008f, FadeSeconds = 0.15f, Lift = 0.03f;
    const Vector3 front = BottomOf(*m_Front), back = BottomOf(*m_Back), axis = front - back;
    GetTransform().SetLocalPosition((front + back) * 0.5f + Vector3(0.0f, Lift));
    GetTransform().SetLocalRotation(
        engine::Quaternion::AboutZ(engine::Atan2(axis.y, axis.x) * engine::RadiansToDegrees));
    // The shadow reaches beyond both wheels.
    GetTransform().SetLocalScale({axis.Length() * 1.2f + 3.5f * RadiusOfWheel(*m_Front), 1.0f, m_Width});

    // In the air the springs are relaxed, and there is no shadow.
    const bool carriesWeight = front.y > MinSag;
    m_Strength = engine::MoveTowards(m_Strength, carriesWeight ? 1.0f : 0.0f,
                                     engine::Time::UnscaledFrameTime() / FadeSeconds);
    Object().Get<engine::MeshRenderer>()->OwnMaterial().m_Color.a = m_FullAlpha * m_Strength;
}
