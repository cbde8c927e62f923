#include "engine/scene/Component.h"

#include "engine/scene/LifeCalls.h"
#include "engine/scene/Scene.h"

namespace engine {

Transform& Component::GetTransform() const {
    return m_Object->transform;
}

void Component::SetEnabled(bool enabled) {
    if (m_IsEnabled == enabled) return;
    m_IsEnabled = enabled;
    if (IsAlive() && m_Object) LifeCalls::Refresh(*this);
}

void Component::Destroy() {
    Scene::Doom(*this);
}
void Component::DestroyNow() {
    LifeCalls::DestroyNow(*this);
}

}  // namespace engine
