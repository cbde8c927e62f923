#include "engine/scene/Component.h"

#include "engine/scene/LifeCalls.h"
#include "engine/scene/Scene.h"

namespace engine {

short Component::NextClassNumber() {
    static short count = 0;
    ASSERT(count + 1 < MostClasses);
    return ++count;
}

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
