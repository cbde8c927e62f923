#include "ui/widgets/ScreenDuck.h"

#include <algorithm>
#include <utility>

#include "engine/content/Content.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Brush.h"

FIELDS_OF_DERIVED(ScreenDuck, engine::Image)

void ScreenDuck::Created() {
    engine::FindStyleColor("dim", m_Color);
}

// Returns how far the most open window is open, among number `first` and those in front of it.
float ScreenDuck::MaxOpenness(size_t first) {
    float openness = 0.0f;
    bool isNeeded = false;
    for (size_t i = first; i < m_Shown.size(); i++) {
        engine::Look look;
        bool isClosing = false;
        for (const engine::SceneObject* object = &m_Shown[i]->Object(); object; object = object->Parent()) {
            const auto* animator = object->Get<engine::Animator>();
            if (!animator) continue;
            animator->ModifyLook(look);
            isClosing = isClosing || animator->IsClosing();
        }
        openness = std::max(openness, look.alpha);
        isNeeded = isNeeded || !isClosing;
    }
    if (first > 0) return openness;
    // While one window closes and another opens, the level stays as dark as it was.
    const int64_t frame = engine::Time::FrameCount();
    const bool continues = std::exchange(m_Frame, frame) >= frame - 1 && isNeeded;
    return m_SharedOpenness = continues ? std::max(m_SharedOpenness, openness) : openness;
}

// Those in front already darken the screen, so this one only adds what is missing.
float ScreenDuck::GetOpacity() const {
    const auto index = static_cast<size_t>(std::ranges::find(m_Shown, this) - m_Shown.begin());
    return 1.0f - (1.0f - m_Color.a * MaxOpenness(index)) / (1.0f - m_Color.a * MaxOpenness(index + 1));
}

void ScreenDuck::Paint(const engine::Brush& brush, const engine::Rect& rect) const {
    engine::Brush own = brush;
    own.alpha = 1.0f;
    own.Fill(rect, m_Color.WithAlpha(GetOpacity()));
}
