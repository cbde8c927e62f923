#include "ui/widgets/Veil.h"

#include <algorithm>
#include <utility>

#include "engine/content/Content.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Brush.h"

FIELDS_OF_DERIVED(Veil, engine::Image)

void Veil::Created() {
    engine::FindStyleColor("dim", m_Color);
}

// Returns how far the window is open that is furthest open, from the given one to that in front.
float Veil::Openness(size_t first) {
    float openness = 0.0f;
    bool isNeeded = false;
    for (size_t i = first; i < m_Shown.size(); i++) {
        engine::Look look;
        bool isClosing = false;
        for (const engine::SceneObject* object = &m_Shown[i]->Object(); object; object = object->Parent()) {
            const auto* animator = object->Get<engine::Animator>();
            if (!animator) continue;
            animator->Change(look);
            isClosing = isClosing || animator->IsClosing();
        }
        openness = std::max(openness, look.alpha);
        isNeeded = isNeeded || !isClosing;
    }
    if (first > 0) return openness;
    // While one window closes and another opens, the level stays as dark as it was.
    const int64_t frame = engine::Time::FrameCount();
    const bool goesOn = std::exchange(m_Frame, frame) >= frame - 1 && isNeeded;
    return m_SharedOpenness = goesOn ? std::max(m_SharedOpenness, openness) : openness;
}

// The veils in front already take some of the light, so this one takes only the rest.
float Veil::Shade() const {
    const auto place = static_cast<size_t>(std::ranges::find(m_Shown, this) - m_Shown.begin());
    return 1.0f - (1.0f - m_Color.a * Openness(place)) / (1.0f - m_Color.a * Openness(place + 1));
}

void Veil::Paint(const engine::Brush& brush, const engine::Rect& rect) const {
    engine::Brush own = brush;
    own.alpha = 1.0f;
    own.Fill(rect, m_Color.WithAlpha(Shade()));
}
