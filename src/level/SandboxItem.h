#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/math/Box.h"
#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/scene/Component.h"
#include "records/level/SandboxItemType.h"

class BridgeJoint;
class SandboxItemLabel;
class TerrainIsland;
namespace engine {
class Collider;
class Line;
class PolygonCollider2D;
class SplineCurve;
class Texture;
struct Picture;
}  // namespace engine

// The editor's handle on an object of the level: whatever can be picked, outlined, labelled, moved or copied
// carries one. What differs from kind to kind is passed on to the kind's own component.
class SandboxItem : public engine::Component {
    FIELDS(SandboxItem)
    // How much of an outline's width is left outside the editor.
    static constexpr float DEFAULT_BUILD_MODE_OUTLINE_WIDTH = 0.2f;
    static constexpr float DEFAULT_BUILD_MODE_DASHED_OUTLINE_WIDTH = 0.15f;
    // The limits of what can be typed in, wherever a kind has none of its own.
    static constexpr float MIN_X = -250.0f, MAX_X = 250.0f;
    static constexpr float MIN_Y = -250.0f, MAX_Y = 250.0f;
    static constexpr float MAX_HEIGHT = 300.0f;
    static constexpr float MAX_TIME_DELAY = 300.0f;
    static constexpr float MIN_NORMALIZED_SCALE = 0.01f;
    static constexpr float MAX_NORMALIZED_SCALE_XY = 10.0f;
    static constexpr float MAX_NORMALIZED_SCALE_Z = 2.0f;

    SandboxItemType m_Type{};
    // The label floats above the first. Left empty, it is the object's own collider.
    std::vector<engine::Ref<engine::Collider>> m_Colliders;
    std::shared_ptr<const engine::Picture> m_Sprite;  // stands for the object in the timelines
    engine::Ref<SandboxItemLabel> m_Label;
    std::string m_UndoGuid;               // the same through all of undo's snapshots; never in a file
    engine::Vector3 m_OffsetFromPointer;  // pixels, during a drag
    engine::Vector3 m_PlaceBeforeDrag;
    engine::Ref<engine::SceneObject> m_OriginalParent;
    int m_OriginalLayer = 0;
    bool m_Desaturated = false;
    std::vector<engine::Ref<engine::Line>> m_Outlines;

    void Created() override;
    void Enabled() override;
    void Started() override;
    void Disabled() override;
    void Destroyed() override;

    void UpdateManual();      // outlines
    void LateUpdateManual();  // the label

    // Outlines. They live as long as the item, and show while its object is active.
    engine::Line* CreateOutline(std::shared_ptr<const engine::Texture> texture, float lineWidth, int layer);
    // The outline of this number, made in the interface's chalk when it is first asked for.
    engine::Line& ChalkOutline(int layer, size_t number = 0);
    void UpdateOutlineFromBounds(engine::Line& line, const engine::Box& bounds);
    // Through the spline's points as they are now; those above the threshold are raised by the offset.
    void UpdateOutlinePointsFromSpline(engine::Line& line, const engine::SplineCurve& spline,
                                       float yOffset = 0.0f, float yThreshold = 0.0f);
    void UpdateOutlinePoints(engine::Line& line, std::span<const engine::Vector3> pointsInWorld);
    void UpdateOutlinePointsFromPolygonCollider2D(engine::Line& line,
                                                  const engine::PolygonCollider2D& collider);
    void EnableOutline();
    void DisableOutline();
    void DestroyOutline();
    bool OutlineIsCreated() const { return !m_Outlines.empty(); }
    static engine::Color GetOutlineColor(bool selected, bool hover);
    float GetOutlineZ() const;
    float GetDefaultBuildModeWidth() const;
    void UpdateOutline();
    void UpdateWidth();
    void UpdateColor();
    void UpdateOcclusion();

    void SetFloatingTextToDefaultPosition();
    void DisableFloatingText();
    std::string GetTextMeshString() const;

    // What can be typed in for objects of many kinds. Each keeps its limits and takes along what follows from
    // it; what only one kind has, that kind sets in the same way.
    // Both are false for a bank that would pass the other one, and for an anchor too close to another.
    [[nodiscard]] bool SetPosX(float x);
    bool SetPosY(float y);
    void SetRotationDegrees(float degrees);
    void SetScaleX(float scale) { SetAxisScale(&engine::Vector3::x, scale, MAX_NORMALIZED_SCALE_XY); }
    void SetScaleY(float scale) { SetAxisScale(&engine::Vector3::y, scale, MAX_NORMALIZED_SCALE_XY); }
    void SetScaleZ(float scale) { SetAxisScale(&engine::Vector3::z, scale, MAX_NORMALIZED_SCALE_Z); }
    void SetTimeDelay(float seconds);

    // Editing.
    void SetOffsetFromPointer(engine::Vector2 mouseScreenPos);
    void SetHeightAddedRelvativetoPointer(engine::Vector2 mouseScreenPos);
    // Both leave wheels and flags standing on a road that lies on the grid.
    engine::Vector3 SnapPosToGrid(engine::Vector3 worldPos) const;
    float RoundToNearestGridSquare(float f) const;
    bool TargetPosIsValid(engine::Vector3 pos) const;
    bool IsLocked() const;
    bool OverlapsRect(const engine::Rect& rect) const;
    void Desaturate();
    void UnDesaturate();
    SandboxItem* TryDuplicate();  // none for what cannot be copied
    void FinalizeMovement();
    // Of vehicles, flags and checkpoints: they stand on the ground, and rise with it.
    bool StandsOnGround() const;
    bool IsIn(const TerrainIsland& ground) const;
    void FindRoom();         // above it, and for boats on the water
    void FinalizeAnchors();  // of the one that it is, or of those that it carries
    void FinalizeAnchorMovement(BridgeJoint& anchor);
    void UpdateBridgeAfterAnchorTranslation(BridgeJoint& anchor);
    void MaybeReplaceJointWithAnchor();
    void UpdatePolygonShapes();
    void SetParent();  // under the level's container

  private:
    bool MoveTo(engine::Vector3 pos);
    void SetAxisScale(float engine::Vector3::*axis, float scale, float most);
    bool StandsOnRoad() const;
    void StartOutline(engine::Line& line) const;

    std::vector<float> m_OutlineLineWidths;
    int m_OriginalOutlineLayer = 0;
};
