/*
 * Moves tagged objects with the mouse: a press picks the nearest handle within reach, which then
 * follows the pointer in each update until the button is released.
 */
#include "dev/geometry/DragHandles.h"

#include "dev/SceneViewer.h"
#include "dev/drawing/DebugLook.h"
#include "engine/content/FieldValues.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"

FIELDS_OF(DragHandles)

namespace {

// Visits the object itself and then everything below it, also handles inside other handles.
template <class Visit>
void ForEachHandle(engine::SceneObject& object, const Visit& visit) {
    if (object.tag == "Handle") visit(object);
    for (engine::SceneObject* child : object.Children()) ForEachHandle(*child, visit);
}

}  // namespace

void DragHandles::Update() {
    const engine::Vector2 pointer = SceneViewer::PointerInWorld();
    if (!engine::Input::IsMouseHeld(0)) m_Held = nullptr;
    if (engine::Input::MouseWentDown(0)) {
        // Shrinks with each closer handle, so with handles at 0.2 and 0.1 the second wins; at
        // equal distance the first one visited stays.
        float reach = 0.3f;
        ForEachHandle(Object(), [&](engine::SceneObject& handle) {
            const float distance = (handle.transform.Position().XY() - pointer).Length();
            if (distance >= reach) return;
            reach = distance;
            m_Held = &handle;
        });
    }
    if (m_Held) m_Held->transform.SetPosition(pointer);
}

void DragHandles::OnDrawGizmos() {
    using namespace KeloPhysics::Viewers;
    GlDrawer::SetColor(Colors::Yellow);
    ForEachHandle(Object(), [](engine::SceneObject& handle) {
        GlDrawer::DrawWireSquareXY(handle.transform.Position(), {0.12f, 0.12f});
    });
}
