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

// Makes a level object editable: an object with this component can be picked, outlined, labelled, moved and
// copied. Whatever differs between kinds of objects is left to the kind's own component, such as Rock.
class SandboxItem : public engine::Component {
    FIELDS(SandboxItem)
    // Outside the editor, outlines are thinner by these factors.
    static constexpr float DEFAULT_BUILD_MODE_OUTLINE_WIDTH = 0.2f;
    static constexpr float DEFAULT_BUILD_MODE_DASHED_OUTLINE_WIDTH = 0.15f;
    // Limits of the values that can be typed in, for kinds of objects without limits of their own.
    static constexpr float MIN_X = -250.0f, MAX_X = 250.0f;
    static constexpr float MIN_Y = -250.0f, MAX_Y = 250.0f;
    static constexpr float MAX_HEIGHT = 300.0f;
    static constexpr float MAX_TIME_DELAY = 300.0f;
    static constexpr float MIN_NORMALIZED_SCALE = 0.01f;
    static constexpr float MAX_NORMALIZED_SCALE_XY = 10.0f;
    static constexpr float MAX_NORMALIZED_SCALE_Z = 2.0f;

    SandboxItemType m_Type{};
    // What a selection frame has to touch. The label floats above the first collider. If the list is left
    // empty, the object's own collider is used.
    std::vector<engine::Ref<engine::Collider>> m_Colliders;
    std::shared_ptr<const engine::Picture> m_Sprite;  // the object's icon in the timelines
    engine::Ref<SandboxItemLabel> m_Label;
    std::string m_UndoGuid;               // identifies the object in all undo steps; never saved
    engine::Vector3 m_OffsetFromPointer;  // in pixels, set when a drag begins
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

    // Outlines. The lines live as long as the item, and are visible while its object is active.
    engine::Line* CreateOutline(std::shared_ptr<const engine::Texture> texture, float lineWidth, int layer);
    // Returns the outline line with this number, drawn like chalk. Makes the line if it doesn't exist yet.
    engine::Line& ChalkOutline(int layer, size_t number = 0);
    void UpdateOutlineFromBounds(engine::Line& line, const engine::Box& bounds);
    // Sets the line to the current points of the spline. Points above yThreshold are raised by yOffset; both
    // are in the spline's local space.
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

    // Setters for the number fields that many kinds of objects share. Each clamps to its limits and updates
    // what depends on the value. Values that only one kind has are set by that kind's component. SetPosX and
    // SetPosY return false and change nothing if a bank would pass the other bank, or an anchor would come
    // too close to another anchor.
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
    // Both put vehicles and flags a little above the grid, so that they stand on a road that is built along
    // the grid.
    engine::Vector3 SnapPosToGrid(engine::Vector3 worldPos) const;
    float RoundToNearestGridSquare(float f) const;
    bool TargetPosIsValid(engine::Vector3 pos) const;
    bool IsLocked() const;
    bool OverlapsRect(const engine::Rect& rect) const;
    void Desaturate();
    void UnDesaturate();
    SandboxItem* TryDuplicate();  // null if objects of this kind can't be copied
    void FinalizeMovement();
    // True for vehicles, flags and checkpoints. They rise and sink with the ground below them.
    bool StandsOnGround() const;
    bool IsIn(const TerrainIsland& ground) const;
    void FindRoom();         // moves the object out of the ground, or a boat onto the water
    void FinalizeAnchors();  // for an anchor, or for all anchors of a custom shape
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
