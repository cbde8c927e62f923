/*
 * Turns debug lines into thin quads on the screen. The first component to be enabled registers a
 * single overlay callback, which asks each active drawer to paint itself. A drawer works on
 * GlDrawer's shared queue: it paints the lines that are already there, lets the gizmos append
 * theirs, paints those, and then cuts the queue back to its earlier length.
 */
#include "dev/drawing/GlDrawerComponent.h"

#include <span>

#include "dev/drawing/Gizmo.h"
#include "engine/content/FieldValues.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Painter.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "foundation/ColorEx.h"
#include "physics/math/GlDrawer.h"

namespace KeloPhysics::Viewers {

namespace {

constexpr int DebugLineOrder = -90;  // above the game's own lines, below the interface

void PaintDebugLine(engine::Painter& painter, engine::Vector2 from, engine::Vector2 to, engine::Color color,
                    float halfWidth) {
    // Vertices 0 and 1 lie on either side of `from`, 2 and 3 on either side of `to`; the two
    // triangles share the edge from 1 to 2.
    constexpr uint16_t Corners[] = {0, 1, 2, 2, 1, 3};
    // The direction turned by 90 degrees: a line from (0, 0) to (10, 0) with half width 0.9 gives
    // (0, 0.9), so the quad is 1.8 wide.
    const engine::Vector2 side = engine::Vector2(from.y - to.y, to.x - from.x).Normalized() * halfWidth;
    const engine::PaintVertex vertices[] = {
        {from - side, {}, color}, {from + side, {}, color}, {to - side, {}, color}, {to + side, {}, color}};
    painter.Triangles(nullptr, vertices, 4, Corners, 6);
}

// Without an outline, pale lines would be invisible on the paper on which bridges are built.
engine::Color OutlineColor(engine::Color line) {
    // White and yellow both give 1 and get an outline of 0.55 alpha, while pure red, green or blue
    // gives 0 and gets none.
    const float brightness = line.r * line.g;
    return {0.0f, 0.0f, 0.0f, 0.55f * brightness * brightness * line.a};
}

}  // namespace

FIELDS_OF(GlDrawerComponent, material, usePostRender, useGizmos, _autoClear)

void GlDrawerComponent::Enabled() {
    const auto paintAll = [](engine::Painter& painter) {
        for (const GlDrawerComponent* drawer : engine::Scene::FindAll<GlDrawerComponent>())
            if (drawer->IsActiveAndEnabled()) drawer->Paint(painter);
    };
    // Registered only once, because the painting covers all drawers.
    [[maybe_unused]] static const bool isPainted = (engine::AddOverlay(DebugLineOrder, paintAll), true);
}

void GlDrawerComponent::FixedUpdate() {
    // This drops the lines of all drawers, since they share one queue.
    if (_autoClear) GlDrawer::Clear();
}

void GlDrawerComponent::Paint(engine::Painter& painter) const {
    const auto* camera = Object().Get<engine::Camera>();
    if (!camera) return;
    const engine::Color tint = material ? material->m_Color : engine::Color::White();
    const auto paintFrom = [&](size_t first, engine::Vector3 offset) {
        // All outlines come before all colors, so that where two lines cross, neither outline
        // covers the other line.
        for (const bool isOutline : {true, false}) {
            for (const GlDrawer::Line& line : std::span(GlDrawer::Lines()).subspan(first)) {
                const engine::Color color = Common::Extension::ColorEx::Tint(line.color, tint);
                PaintDebugLine(painter, camera->WorldToScreen(line.from + offset).XY(),
                               camera->WorldToScreen(line.to + offset).XY(),
                               isOutline ? OutlineColor(color) : color, isOutline ? 1.8f : 0.9f);
            }
        }
    };
    // Queued lines are shifted by GlDrawer's offset, but gizmo lines are in the scene's
    // coordinates already and get none.
    if (usePostRender) paintFrom(0, GlDrawer::Offset());
    if (!useGizmos) return;
    const size_t queued = GlDrawer::Lines().size();
    for (Gizmo* gizmo : engine::Scene::FindAll<Gizmo>())
        if (gizmo->IsActiveAndEnabled()) gizmo->OnDrawGizmos();
    paintFrom(queued, {});
    // Without this, the gizmo lines would pile up from frame to frame while nothing else clears
    // the queue.
    GlDrawer::KeepFirstLines(queued);
}

}  // namespace KeloPhysics::Viewers
