#pragma once

#include <cstdint>
#include <deque>
#include <span>
#include <vector>

#include "bridge/tools/trace/ArcShape.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "foundation/ScopedState.h"
#include "records/bridge/BridgeMaterialType.h"

class ArcTracer;
class BridgeJoint;
namespace engine {
class ParticleSystem;
}

// Why a chain of edges ends before the arc does.
enum class TraceFailureReason : int32_t {
    UNKNOWN = 0,
    OUT_OF_MATERIAL = 1,
    OUT_OF_CASH = 2,
    INVALID_LOCATION = 3
};

// The trace tool. The player draws an arc from a joint, bends it, and has it filled with a chain of edges.
// The whole chain is created and recorded at once, but appears piece by piece.
class BridgeTrace {
  public:
    static constexpr float PLACEMENT_Z = -20.0f;
    static constexpr float FILL_STEP_SECONDS = 0.1f;
    static constexpr float FAILURE_REASON_DISPLAY_SECONDS = 3.0f;

    static inline ArcShape m_Shape = ArcShape::CURVED;
    static inline engine::Ref<ArcTracer> m_ArcTracer;
    static inline LevelScoped<bool> m_TracingFollowsMouse{false};  // an arc is being drawn
    static inline engine::Ref<engine::ParticleSystem> m_ErrorParticleSystem;

    static void Init(ArcShape shape);
    static void OnLayoutLoaded();
    static void UpdateManual();
    static void Hide();
    static void UnHide();

    static void TurnOnTracing() { m_TracingActive = true; }
    static void TurnOffTracing() { m_TracingActive = false; }  // keeps an arc that is already placed
    static bool IsTracingActive() { return m_TracingActive; }
    static bool IsTraceLinePlaced() { return m_TracingLocked; }
    static bool TracingFollowsMouse() { return m_TracingFollowsMouse; }
    static bool IsVisible();
    static bool IsLongEnoughToPlace();
    static bool TangentsLocked();
    static bool IsDraggingHandles();
    static void ClearDraggingHandles();
    static void SetShape(ArcShape shape);
    static void ClearTraceLine();

    // A click places the arc, a drag doesn't. So ProcessSoftButtonDown only notes where the press was, and
    // ProcessButtonUp calls ProcessButtonDown, which places the arc, if the pointer is still there.
    static void ProcessSoftButtonDown();
    static void ProcessButtonUp();
    static void ProcessButtonDown();
    static void AttachToJoint(const BridgeJoint* joint);
    static void DrawTraceToMousePosition();
    static void UpdatePlacementLine(engine::Vector3 start, engine::Vector3 end);
    static engine::Vector3 CalculatePlacementLineEndPos(engine::Vector3 start);
    static void DisablePlacementUI();

    // Filling the arc with edges, in BridgeTraceFill.cpp.
    static bool Fill(float maxEdgeLength);  // returns false if there is no arc, or no piece left for it
    static bool IsFilling() { return m_FillBuffer.size() > 1; }
    static void CancelFill();                // also takes away the explanation why the chain ends
    static void ShowWholeFill();             // call this before changing or saving the bridge during a fill
    static void CompleteFillingInstantly();  // for when the player leaves: without the explanation

  private:
    static void StartArcAt(BridgeJoint& joint);
    static void FollowPointer();

    static std::vector<engine::Vector3> CalculateFillPositions(float maxEdgeLength);
    static void FillUsingPositions(std::span<const engine::Vector3> positions);
    static void UpdateFill();
    static bool FillStepSilent();
    // Remembers an error at the end of the chain. It is shown once the whole chain has appeared.
    static void PlayErrorAtEndOfTrace(engine::Vector3 position, TraceFailureReason reason);
    static void DisplayMessageForFailure();

    static inline LevelScoped<bool> m_TracingActive{false};
    static inline LevelScoped<bool> m_TracingLocked{false};  // an arc is placed and can be filled
    static inline LevelScoped<engine::Ref<BridgeJoint>> m_StartJoint{};
    static inline LevelScoped<bool> m_ProcessClickOnNextButtonUp{false};
    static inline LevelScoped<engine::Vector2> m_MousePosWhenButtonDown{};
    static inline LevelScoped<engine::Vector2> m_LastMousePos{};

    // The joints of a chain that is still appearing. The first one is the last that is already visible.
    static inline LevelScoped<std::deque<engine::Ref<BridgeJoint>>> m_FillBuffer{};
    static inline LevelScoped<float> m_NextFillTimer{0.0f};
    static inline LevelScoped<BridgeMaterialType> m_FillMaterialType{BridgeMaterialType::INVALID};
    static inline LevelScoped<bool> m_PlayFillErrorFX{false};
    static inline LevelScoped<TraceFailureReason> m_FailureReason{TraceFailureReason::UNKNOWN};
};
