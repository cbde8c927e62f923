#pragma once

#include "engine/math/Box.h"
#include "engine/math/Rect.h"
#include "engine/scene/Ref.h"

namespace engine {
class Line;
class SceneObject;
class SpriteRenderer;
}  // namespace engine

// The rectangle that the player drags around pieces of the bridge, or around level objects in the editor.
class GroupSelect {
  public:
    static void Start(engine::Vector2 cursorScreenPos);
    static void Update(engine::Vector2 cursorScreenPos);
    static void Cancel();
    static void OnLayoutLoaded();

    static bool IsActive();  // being dragged, and larger than a click
    static engine::Rect GetRect();
    static bool OverlapsSelectionRect(const engine::Box& bounds);

  private:
    // Its position is the corner where the drag began, its scale the size of the rectangle: positive to the
    // right and down.
    static inline engine::Ref<engine::SceneObject> m_SelectionBox;
    static inline engine::Ref<engine::SpriteRenderer> m_SelectionBoxSpriteRenderer;
    static inline engine::Ref<engine::Line> m_SelectionBoxOutline;
};
