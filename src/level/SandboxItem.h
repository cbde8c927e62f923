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

// Makes an object of the level editable: SandboxItem is the component by which the editor picks, outlines,
// labels, moves and copies an object. What differs between kinds of objects is done by the kind's own
// component on the same object (Vehicle, Rock, Ramp ...).
class SandboxItem : public engine::Component {
    FIELDS(SandboxItem)
    // Factors for the width of outlines while the player builds; in the editor the factor is 1.
    static constexpr float DEFAULT_BUILD_MODE_OUTLINE_WIDTH = 0.2f;
    static constexpr float DEFAULT_BUILD_MODE_DASHED_OUTLINE_WIDTH = 0.15f;
    // Limits of the numbers in the editor's panels, for kinds of objects without limits of their own. Lengths
    // are in units of the world, times in seconds.
    static constexpr float MIN_X = -250.0f, MAX_X = 250.0f;
    static constexpr float MIN_Y = -250.0f, MAX_Y = 250.0f;
    static constexpr float MAX_HEIGHT = 300.0f;
    static constexpr float MAX_TIME_DELAY = 300.0f;
    static constexpr float MIN_NORMALIZED_SCALE = 0.01f;
    static constexpr float MAX_NORMALIZED_SCALE_XY = 10.0f;
    static constexpr float MAX_NORMALIZED_SCALE_Z = 2.0f;

    SandboxItemType m_Type{};
    // A selection box selects the object if it touches one of these. The label floats above the first. If the
    // template lists none, Created adds the object's own collider.
    std::vector<engine::Ref<engine::Collider>> m_Colliders;
    std::shared_ptr<const engine::Picture> m_Sprite;  // the object's icon in the timelines
    engine::Ref<SandboxItemLabel> m_Label;
    // Identifies the object in undo's snapshots, also after it was deleted and has come back. Not saved to
    // files. That of an anchor is the joint's own.
    std::string m_UndoGuid;
    engine::Vector3 m_OffsetFromPointer;  // from pointer to object, in pixels, when a drag starts
    engine::Ref<engine::SceneObject> m_OriginalParent;  // SandboxItems::RemoveItem restores it
    int m_OriginalLayer = 0;
    bool m_Desaturated = false;
    std::vector<engine::Ref<engine::Line>> m_Outlines;

    void Created() override;
    void Enabled() override;
    void Started() override;
    void Disabled() override;
    void Destroyed() override;

    // What the object covers. Empty for stages of the hydraulics and restarts, which have no place.
    engine::Box Bounds() const;

    void UpdateManual();      // updates the outlines
    void LateUpdateManual();  // updates the label

    // Outlines, in SandboxItemOutlines.cpp. They are destroyed with the item and visible while its object is
    // active.
    engine::Line* CreateOutline(std::shared_ptr<const engine::Texture> texture, float lineWidth, int layer);
    // Returns the outline with this index, drawn as a chalk line. Creates it at the first call.
    engine::Line& ChalkOutline(int layer, size_t index = 0);
    void UpdateOutlineFromBounds(engine::Line& line, const engine::Box& bounds);
    // Draws the line through the corners of `spline`. Those with a local y above `yThreshold` rise by
    // `yOffset`.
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
    engine::Color GetOutlineColor() const;  // also tells in the editor whether a frame is about to select it
    float GetOutlineZ() const;
    float GetDefaultBuildModeWidth() const;
    void UpdateOutline();
    void UpdateWidth();
    void UpdateColor();
    void UpdateOcclusion();

    void SetFloatingTextToDefaultPosition();
    void DisableFloatingText();
    std::string GetTextMeshString() const;  // the label's text

    // Editing, in SandboxItemEditing.cpp.
    // Setters for the numbers in the editor's panels. Each clamps its value and updates what depends on it,
    // such as anchors and collision shapes. SetPosX returns false and moves nothing if a bank would pass the
    // other one.
    [[nodiscard]] bool SetPosX(float x);
    void SetPosY(float y);
    void SetRotationDegrees(float degrees);
    void SetScaleX(float scale) { SetAxisScale(&engine::Vector3::x, scale, MAX_NORMALIZED_SCALE_XY); }
    void SetScaleY(float scale) { SetAxisScale(&engine::Vector3::y, scale, MAX_NORMALIZED_SCALE_XY); }
    void SetScaleZ(float scale) { SetAxisScale(&engine::Vector3::z, scale, MAX_NORMALIZED_SCALE_Z); }
    void SetTimeDelay(float seconds);

    // Moving, selecting and copying in the editor.
    void SetOffsetFromPointer(engine::Vector2 mouseScreenPos);
    void SetHeightAddedRelvativetoPointer(engine::Vector2 mouseScreenPos);  // for terrain and water
    // SnapPosToGrid and RoundToNearestGridSquare only round while the grid is shown. Vehicles and flags end
    // up slightly above the grid's lines, so that they stand on a road that is built along them.
    engine::Vector3 SnapPosToGrid(engine::Vector3 worldPos) const;
    float RoundToNearestGridSquare(float f) const;
    // Whether a drag may put the item there: anchors keep a distance from each other.
    bool TargetPosIsValid(engine::Vector3 pos) const;
    bool IsLocked() const;                              // the author can lock the place of terrain and water
    bool OverlapsRect(const engine::Rect& rect) const;  // `rect` is in world coordinates
    void Desaturate();  // while the player points at another vehicle, see SandboxItemUtils.h
    void UnDesaturate();
    SandboxItem* TryDuplicate();  // returns null for kinds that can't be copied
    // Has to be called when the item has been let go. It stays there, except that a vehicle is lifted out of
    // the ground. One that the player has dropped alone also goes down onto ground that is just below it.
    void FinalizeMovement(bool isDroppedAlone = false);
    // True for vehicles, flags and checkpoints. They move up and down with the ground below them.
    bool BelongsOnGround() const;
    bool Floats() const;  // true for boats on the surface of water
    // Adapts the bridge after an anchor has moved: deletes edges that have become too long, and turns a joint
    // on which the anchor was dropped into the anchor. Also deletes edges for all anchors that a custom shape
    // carries; CoincidentJoints replaces those when the edit ends. The next three functions are its steps.
    void FinalizeAnchors();
    void FinalizeAnchorMovement(BridgeJoint& anchor);
    void UpdateBridgeAfterAnchorTranslation(BridgeJoint& anchor);
    void MaybeReplaceJointWithAnchor();
    void UpdatePolygonShapes();  // has to be called whenever the item has moved or changed its size
    void SetParent();            // moves the object below the one that contains the whole level

  private:
    void MoveTo(engine::Vector3 pos);
    void SetAxisScale(float engine::Vector3::*axis, float scale, float max);
    bool BelongsOnRoad() const;
    void ResetOutline(engine::Line& line) const;

    std::vector<float> m_OutlineLineWidths;
    int m_OriginalOutlineLayer = 0;
};
