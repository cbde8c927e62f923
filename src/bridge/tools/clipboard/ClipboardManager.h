#pragma once

#include <vector>

#include "bridge/tools/clipboard/PastePlan.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "foundation/Lives.h"
#include "records/bridge/BridgeMaterialType.h"

class BridgeEdge;
class BridgeJoint;
class ClipboardEdge;
class ClipboardJoint;
namespace engine {
class SceneObject;
}

// A floating copy of pieces of the bridge. The player drags, turns and mirrors it, and stamps it into the
// bridge as often as wanted.
class ClipboardManager {
  public:
    static constexpr float CONTINUOUS_ROTATION_DELAY_SECONDS = 0.3f;
    static constexpr float ROTATION_DEGREES_PER_SECOND = 45.0f;

    // Its pose is that of the whole copy.
    static inline engine::Ref<engine::SceneObject> m_ClipboardContainer;
    static inline OfLevel<std::vector<engine::Ref<ClipboardJoint>>> m_Joints{};
    static inline OfLevel<std::vector<engine::Ref<ClipboardEdge>>> m_Edges{};
    static inline OfLevel<engine::Vector2> m_OffsetFromPointer{};  // pixels
    static inline OfLevel<float> m_TimeRotateHeldDown{0.0f};
    static inline OfLevel<float> m_AccumulatedRotation{0.0f};  // parts of a degree not yet turned
    static inline OfLevel<bool> m_IsRotating{false};  // a press began on one of the panel's rotate buttons
    static inline OfLevel<bool> m_IgnoreNextPaste{false};
    static inline OfLevel<PastePlan> m_Plan{};  // of this frame

    static void Init();
    static void UpdateManual();
    static bool ReadyToPaste() { return !m_Joints.empty() || !m_Edges.empty(); }
    static void ClearClipboard();
    static void AddJoint(engine::Vector2 relativePos, BridgeJoint& source);
    static void AddEdge(engine::Vector2 relativePos, float angle, float length, BridgeEdge& source);
    static const std::vector<engine::Ref<ClipboardJoint>>& GetJoints() { return m_Joints; }
    static const std::vector<engine::Ref<ClipboardEdge>>& GetEdges() { return m_Edges; }
    static ClipboardJoint* FindClipboardJointMatchingSourceJoint(const BridgeJoint* source);  // the first

    static bool SetContainerPosition(engine::Vector3 pos);  // false when it stood there already
    static void ShiftContainerPosition(engine::Vector2 shift);
    static void StartRotate(float degrees);
    static float Rotate(float degrees);  // gives the new angle
    static float GetRotationDegrees();   // 0 up to 360
    static void FlipHorizontal();
    static void FlipVertical();
    static bool IsFlippedHorizontally();
    // Snaps the copy onto a joint that is near, and finds out anew what a paste would do.
    static void AlignClipboardAnchors();
    static void UpdatePlan();  // and the marks that show it

    static void OnPasteButton() { Paste(); }
    static void Paste();
    static void IgnoreNextPaste() { m_IgnoreNextPaste = true; }
    static void MaybePaste() {}  // only the button pastes
    static bool HasMaterialToPasteEdge(BridgeMaterialType material);
    static bool CanAffordToPasteEdge(const BridgeJoint& a, const BridgeJoint& b, BridgeMaterialType material);

  private:
    static void UpdatePosition();
    static void SnapToNearestJoint(float reach);
    static std::vector<BridgeJoint*> PasteJoints();  // gives those that are new
    static std::vector<BridgeEdge*> PasteEdges();
    static void MaybeRotate();
    static void RotateByHeldButton();
    static void ContinuousRotate(float direction);
    static void ContinuousRotateLeft() { ContinuousRotate(1.0f); }
    static void ContinuousRotateRight() { ContinuousRotate(-1.0f); }
};
