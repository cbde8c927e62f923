#pragma once

#include <array>
#include <span>
#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "foundation/ScopedState.h"
#include "records/bridge/BridgeMaterialType.h"
#include "records/bridge/BridgeSaveData.h"

class BridgeEdge;
namespace engine {
class SceneObject;
}

// The player's bridge. Loads, clears, simulates and restores the bridge as a whole, by calling the
// registries of its parts (joints, edges, pistons, springs) in a fixed order.
class Bridge {
  public:
    static constexpr int NUM_SIMULATION_SPEEDS = 5;
    static constexpr int DEFAULT_SIMULATION_SPEED_INDEX = 2;
    static constexpr std::array<float, NUM_SIMULATION_SPEEDS> m_SimulationSpeeds{0.2f, 0.5f, 1.0f, 2.0f,
                                                                                 3.0f};

    static inline BridgeMaterialType m_BuildMaterialType = BridgeMaterialType::ROAD;
    static inline RunScoped<bool> m_Simulating{false};
    // Outside a run, draws the vehicles' collision shapes as debug lines.
    static inline bool m_DebugVehicleShapes = false;
    static inline int m_SimulationSpeedIndex = DEFAULT_SIMULATION_SPEED_INDEX;
    // The bridge as it was when the player started the last run.
    static inline LevelScoped<BridgeSaveData> m_BridgeRestore{};

    static void Init();
    static void InitSimulationSpeed();
    static float GetTimeScaleForSimulation();
    static void SetTimeScaleForSimulation();
    static void SetPitchForSimulation();
    static bool IsSimulating() { return m_Simulating; }
    static bool IsSimulationPaused();

    static void Clear();
    static void CancelSelection();
    static void ClearAndLoad(const BridgeSaveData& bridgeSaveData);
    // Returns false and logs a warning if the bytes hold no complete bridge; the current bridge then stays.
    static bool ClearAndLoadBinary(std::span<const uint8_t> bytes);
    static void PostLoadCheatDetection();
    // Repairs the bridge after its anchors may have been moved: joints that hang on moved anchors follow them
    // (CarriedJoints), and edges at an anchor that are too long by then are deleted.
    static void Sanitize();

    static void UpdateManual();
    static void FixedUpdateManual();
    static void StoreStateBeforeSimulation();  // for RevertToStateBeforeSimulation
    static void StartSimulation();
    static void EndSimulation();  // the bridge stays as the run has left it
    static void RevertToStateBeforeSimulation();
    static void Rebuild(const BridgeSaveData& bridge);  // replaces all but the level's anchors

    static void ProcessBuildAction();
    static void ProcessSelectAction();
    static void InitPreviousErasePos(engine::Vector2 mouseScreenPos);
    static void Erase(engine::Vector2 mouseScreenPos);
    // Shows what Erase would delete if the finger were lifted now, without having moved.
    static void HighlightUnderEraser(engine::Vector2 mouseScreenPos);

    static void HideAllUI();
    static void UnHideAllUI();
    static void RefreshZoomDependentVisibility();
    static const engine::SceneObject* GetPrefabFromBridgeMaterial(BridgeMaterialType material);

    // Hiding the bridge and showing it again edge by edge, in BridgeReveal.cpp.
    static void Hide();
    static void Reveal(float intervalSeconds);  // from left to right
    static void UpdateReveal();
    static void HideMeshes(engine::SceneObject& object, bool hide);
    static void HideSkinnedMeshes(engine::SceneObject& object, bool hide);

  private:
    static void SelectUnderEraser(engine::Vector2 screenPos, bool isTap);

    // The edges that Reveal shows one after the other: the index of the next one, when it appears (on the
    // clock Time::UnscaledNow), and the seconds between two edges.
    static inline LevelScoped<std::vector<engine::Ref<BridgeEdge>>> m_RevealEdges{};
    static inline LevelScoped<size_t> m_NextRevealIndex{0};
    static inline LevelScoped<float> m_NextRevealTime{0.0f};
    static inline LevelScoped<float> m_RevealInterval{0.0f};
    // Where the eraser was in the last frame, in world space: Erase deletes what lies between there and the
    // pointer.
    static inline LevelScoped<engine::Vector3> m_PreviousErasePos{};
};
