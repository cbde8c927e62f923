/*
 * Numbers component classes for Cast() and hands changes of a component's state to
 * ComponentLifecycle or the scene's queue.
 */
#include "engine/scene/Component.h"

#include "engine/scene/ComponentLifecycle.h"
#include "engine/scene/Scene.h"

namespace engine {

short Component::NextClassNumber() {
    static short count = 0;
    // Cast() uses the number as an index into MaxClasses entries, so 1023 is the highest.
    ASSERT(count + 1 < MaxClasses);
    return ++count;
}

Transform& Component::GetTransform() const {
    return m_Object->transform;
}

void Component::SetEnabled(bool enabled) {
    if (m_IsEnabled == enabled) return;
    m_IsEnabled = enabled;
    if (IsAlive() && m_Object) ComponentLifecycle::ApplyActiveState(*this);
}

void Component::Destroy() {
    Scene::QueueDestroy(*this);
}
void Component::DestroyNow() {
    ComponentLifecycle::DestroyNow(*this);
}

}  // namespace engine
