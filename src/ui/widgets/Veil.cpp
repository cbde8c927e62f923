#include "ui/widgets/Veil.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Animator.h"

FIELDS_OF_DERIVED(Veil, engine::Graphic)
FIELDS_OF_DERIVED(SharedVeil, engine::CanvasGroup)

void SharedVeil::LateUpdate() {
    const engine::SceneObject* window = nullptr;
    float openness = 0.0f;
    bool isNeeded = false;
    for (const Veil* veil : Veil::m_Shown) {
        for (window = &veil->Object(); window->Parent() != Object().Parent();) window = window->Parent();
        const auto* animator = window->Get<engine::Animator>();
        engine::Look look;
        if (animator) animator->Change(look);
        openness = std::max(openness, look.alpha);
        isNeeded = isNeeded || !animator || !animator->IsClosing();
    }
    // While one window closes and another opens, it stays as dark as it was.
    m_Alpha = isNeeded ? std::max(m_Alpha, openness) : openness;
    if (!window) return;
    const size_t place = window->PlaceAmongSiblings();
    Object().SetPlaceAmongSiblings(Object().PlaceAmongSiblings() < place ? place - 1 : place);
}
