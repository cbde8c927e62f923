/*
 * Keeps one handle at the pointer from the press of the left button to its release. The handles
 * are looked up anew in the object tree for each press and each drawing, so objects that are added
 * or tagged later take part too.
 */
#include "dev/geometry/DraggableHandles.h"

#include "dev/SceneViewer.h"
#include "dev/drawing/DebugColors.h"
#include "engine/content/FieldValues.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"

FIELDS_OF(DraggableHandles)

namespace {

template <class Visit>
void ForEachHandle(engine::SceneObject& object, const Visit& visit) {
    if (object.tag == "Handle") visit(object);
    for (engine::SceneObject* child : object.Children()) ForEachHandle(*child, visit);
}

}  // namespace

void DraggableHandles::Update() {
    const engine::Vector2 pointer = SceneViewer::PointerInWorld();
    if (!engine::Input::IsMouseHeld(0)) m_DraggedHandle = nullptr;
    if (engine::Input::MouseWentDown(0)) {
        // Both the picking radius and the best distance so far: a press 0.3 or farther from all
        // handles picks nothing.
        float closest = 0.3f;
        ForEachHandle(Object(), [&](engine::SceneObject& handle) {
            const float distance = (handle.transform.Position().XY() - pointer).Length();
            if (distance >= closest) return;
            closest = distance;
            m_DraggedHandle = &handle;
        });
    }
    // Also runs in the frame of the press, so the handle's center jumps to the pointer at once.
    if (m_DraggedHandle) m_DraggedHandle->transform.SetPosition(pointer);
}

void DraggableHandles::OnDrawGizmos() {
    using namespace KeloPhysics::Viewers;
    GlDrawer::SetColor(Colors::Yellow);
    ForEachHandle(Object(), [](engine::SceneObject& handle) {
        GlDrawer::DrawWireSquareXY(handle.transform.Position(), {0.12f, 0.12f});
    });
}
