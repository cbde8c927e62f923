#include "engine/ui/Animator.h"

#include <algorithm>
#include <vector>

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/core/Time.h"
#include "engine/ui/Element.h"

namespace engine {

FIELDS_OF_DERIVED(Animator, Widget, m_OpenTime, m_CloseTime, m_From, m_ClosedScale)

bool* Animator::Flag(std::string_view flag) {
    if (flag == "visible") return &m_IsVisible;
    if (flag == "instant") return &m_IsInstant;
    LogWarning("An animator has no flag '" + std::string(flag) + "'");
    return nullptr;
}

void Animator::SetBool(std::string_view flag, bool value) {
    bool* found = Flag(flag);
    if (!found || *found == value) return;
    *found = value;
    // A window that is closed in the frame in which it was opened also counts as closing, because its
    // listeners wait for the end of that.
    if (found == &m_IsVisible) m_IsClosing = !value;
}

bool Animator::GetBool(std::string_view flag) const {
    const bool* found = const_cast<Animator*>(this)->Flag(flag);
    return found && *found;
}

void Animator::Enabled() {
    ApplyOpenness();
    // If the object was hidden and shown again within a frame, the earlier callback ends here.
    CallEveryFrame(this, [this, show = ++m_ShowCount] {
        if (!IsActiveAndEnabled() || show != m_ShowCount) return false;
        // Opening uses the clock that shortens long frames, so that the motion is visible on a slow machine,
        // too. Closing uses real time, because a closing window only keeps the player waiting.
        Advance(m_IsVisible ? Time::UnscaledFrameTime() : Time::RealFrameTime());
        return true;
    });
}

// A window that is shown again opens from its closed state.
void Animator::Disabled() {
    m_IsVisible = m_IsInstant = m_IsClosing = false;
    m_Openness = 0.0f;
    ApplyOpenness();
}

void Animator::Advance(float seconds) {
    const float time = m_IsVisible ? m_OpenTime : m_CloseTime;
    const float step = m_IsInstant || time <= 0.0f ? 1.0f : seconds / time;
    m_Openness = std::clamp(m_Openness + (m_IsVisible ? step : -step), 0.0f, 1.0f);
    ApplyOpenness();
    if (!m_IsClosing || m_Openness > 0.0f) return;
    m_IsClosing = false;
    std::vector<Ref<Component>> components(Object().Components().begin(), Object().Components().end());
    for (const Ref<Component>& component : components)
        if (auto* listener = component ? dynamic_cast<AnimatorListener*>(component.Get()) : nullptr)
            listener->OnAnimationEventTransitionedOut();
}

void Animator::ApplyOpenness() {
    const float eased = Ease(Easing::Out, m_Openness);
    Element& element = GetElement();
    const Vector2 offset = m_From * (1.0f - eased);
    if (!(offset == m_AppliedOffset)) element.SetPosition(element.Position() + offset - m_AppliedOffset);
    m_AppliedOffset = offset;
    const float scale = m_ClosedScale + (1.0f - m_ClosedScale) * eased;
    GetTransform().SetLocalScale({scale, scale, 1.0f});
}

void Animator::ModifyLook(Look& look) const {
    look.alpha *= Ease(Easing::Out, m_Openness);
}

}  // namespace engine
