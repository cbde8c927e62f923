#pragma once

#include "engine/render/SpriteRenderer.h"
#include "engine/scene/SceneObject.h"

// Helpers for optional parts of a template: all of them accept null and then do nothing.
inline void SetVisible(engine::SceneObject* part, bool visible) {
    if (part) part->SetActive(visible);
}

inline void SetVisible(engine::Component* part, bool visible) {
    if (part) part->SetEnabled(visible);
}

inline bool IsVisible(const engine::SceneObject* part) {
    return part && part->IsActiveInTree();
}

inline void Tint(engine::SpriteRenderer* sprite, engine::Color color) {
    if (sprite) sprite->m_Color = color;
}
