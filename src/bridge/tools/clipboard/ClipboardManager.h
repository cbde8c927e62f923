#pragma once

#include <vector>

#include "bridge/tools/clipboard/PastePlan.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "foundation/ScopedState.h"
#include "records/bridge/BridgeMaterialType.h"

class BridgeEdge;
class BridgeJoint;
class ClipboardEdge;
class ClipboardJoint;
namespace engine {
class SceneObject;
}

// The clipboard: a copy of selected joints and edges that floats over the bridge. The player drags, rotates
// and mirrors it, and pastes it into the bridge as often as wanted.
class ClipboardManager {
  public:
    static constexpr float CONTINUOUS_ROTATION_DELAY_SECONDS = 0.3f;
    static constexpr float ROTATION_DEGREES_PER_SECOND = 45.0f;

    // The parent of all pieces of the copy. To move, rotate or mirror the copy, change this object's
    // transform.
    static inline engine::Ref<engine::SceneObject> m_ClipboardContainer;
    static inline LevelScoped<PastePlan> m_Plan{};  // what a paste would do now

    static void Init();
    static void UpdateManual();
    static bool ReadyToPaste() { return !m_Joints.empty() || !m_Edges.empty(); }
    static void ClearClipboard();
    static void AddJoint(engine::Vector2 relativePos, BridgeJoint& source);
    static void AddEdge(engine::Vector2 relativePos, float angle, float length, BridgeEdge& source);
    static const std::vector<engine::Ref<ClipboardJoint>>& GetJoints() { return m_Joints; }
    static const std::vector<engine::Ref<ClipboardEdge>>& GetEdges() { return m_Edges; }
    // The copy of this joint, or null if it wasn't copied.
    static ClipboardJoint* FindClipboardJointMatchingSourceJoint(const BridgeJoint* source);

    static bool SetContainerPosition(engine::Vector3 pos);  // returns false if it was there already
    static void ShiftContainerPosition(engine::Vector2 shift);
    static void StartRotate(float degrees);
    static float Rotate(float degrees);  // returns the new angle
    static float GetRotationDegrees();   // from 0 to below 360
    static void FlipHorizontal();
    static void FlipVertical();
    static bool IsFlippedHorizontally();
    // Snaps the copy to a near joint of the bridge, and updates the plan.
    static void AlignClipboardAnchors();
    static void UpdatePlan();  // works out m_Plan and shows it on the copy

    // Pasting, in ClipboardManagerPaste.cpp.
    static void OnPasteButton() { Paste(); }
    static void Paste();
    static void IgnoreNextPaste() { m_IgnoreNextPaste = true; }
    static void MaybePaste() {}  // does nothing: only the panel's button pastes
    static bool HasMaterialToPasteEdge(BridgeMaterialType material);
    static bool CanAffordToPasteEdge(const BridgeJoint& a, const BridgeJoint& b, BridgeMaterialType material);

  private:
    static void UpdatePosition();
    static void SnapToNearestJoint(float reach);
    static std::vector<BridgeJoint*> PasteJoints();  // returns the new ones
    static std::vector<BridgeEdge*> PasteEdges();
    static void MaybeRotate();
    static void RotateByHeldButton();
    static void ContinuousRotate(float direction);
    static void ContinuousRotateLeft() { ContinuousRotate(1.0f); }
    static void ContinuousRotateRight() { ContinuousRotate(-1.0f); }

    static inline LevelScoped<std::vector<engine::Ref<ClipboardJoint>>> m_Joints{};
    static inline LevelScoped<std::vector<engine::Ref<ClipboardEdge>>> m_Edges{};
    static inline LevelScoped<engine::Vector2> m_OffsetFromPointer{};  // of the copy, in pixels
    static inline LevelScoped<bool> m_IsRotating{false};               // the panel's rotate button is held
    static inline LevelScoped<float> m_TimeRotateHeldDown{0.0f};
    // Fraction of a degree that is still to be rotated.
    static inline LevelScoped<float> m_AccumulatedRotation{0.0f};
    static inline LevelScoped<bool> m_IgnoreNextPaste{false};  // has no effect, see MaybePaste
};
