#pragma once

#include "engine/render/SpriteRenderer.h"
#include "engine/scene/SceneObject.h"

// Helpers for optional parts of a template: all of them accept null and then do nothing.
inline void Show(engine::SceneObject* part, bool shown) {
    if (part) part->SetActive(shown);
}

inline void Show(engine::Component* part, bool shown) {
    if (part) part->SetEnabled(shown);
}

inline bool IsShown(const engine::SceneObject* part) {
    return part && part->IsActiveInTree();
}

inline void Tint(engine::SpriteRenderer* sprite, engine::Color color) {
    if (sprite) sprite->m_Color = color;
}
