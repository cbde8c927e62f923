#pragma once

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

class ArcTracer;
namespace engine {
class Element;
class Line;
struct SplinePoint;
}  // namespace engine

// One end of the arc, with the handle that the player drags to bend the arc there.
class ArcTracerHandle : public engine::Component, public engine::DragListener {
    FIELDS(ArcTracerHandle)

    engine::Ref<engine::SceneObject> handleSprite;  // a child at the tip of the handle
    engine::Ref<engine::Line> handleLine;
    bool handleIn = false;  // true at B, the last point of the curve; false at A
    engine::Ref<ArcTracer> arcTracer;
    float abDistance = 0.0f;  // from A to B; limits the handle's length

    void Created() override;
    void DragStarted(engine::PointerEvent& event) override;
    void Dragged(engine::PointerEvent& event) override { MoveHandleEvent(event); }
    void DragEnded(engine::PointerEvent& event) override;
    float DragThreshold() const override { return 0.0f; }

    engine::Vector2 GetEndPoint() const;
    void SetEndPoint(engine::Vector2 point);
    engine::Vector2 GetHandlePosition() const;  // relative to the end point
    engine::Vector2 GetHandlePositionWorld() const { return GetEndPoint() + GetHandlePosition(); }
    void MoveHandleTo(engine::Vector2 pos, bool worldPos);  // false: relative to the end point
    // Subtracts `delta`, which leads from the pointer to the handle, and returns it.
    engine::Vector2 MoveHandleBy(engine::Vector2 delta);
    void MoveHandleEvent(engine::PointerEvent& event);
    void SetABDistance(float distance) { abDistance = distance; }
    void CapHandleLength();

    void SetHandleVisible(bool visible);
    bool IsHandleEnabled() const;
    bool IsCoveredBy(const engine::Element& element) const;
    void UpdateLine();

  private:
    engine::SplinePoint& ControlPoint() const;
    engine::Vector3& Tangent() const;
};
