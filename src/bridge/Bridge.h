#pragma once

#include <array>
#include <span>
#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "foundation/Lives.h"
#include "records/bridge/BridgeMaterialType.h"
#include "records/bridge/BridgeSaveData.h"

class BridgeEdge;
namespace engine {
class SceneObject;
}

// The hub of the player's bridge: loading, clearing, simulating and restoring it as a whole, always in the
// same order.
class Bridge {
  public:
    static constexpr int NUM_SIMULATION_SPEEDS = 5;
    static constexpr int DEFAULT_SIMULATION_SPEED_INDEX = 2;
    static constexpr std::array<float, NUM_SIMULATION_SPEEDS> m_SimulationSpeeds{0.2f, 0.5f, 1.0f, 2.0f,
                                                                                 3.0f};

    static inline BridgeMaterialType m_BuildMaterialType = BridgeMaterialType::ROAD;
    static inline OfRun<bool> m_Simulating{false};
    static inline bool m_DebugVehicleShapes = false;  // outside a run, the debug lines show them
    static inline int m_SimulationSpeedIndex = DEFAULT_SIMULATION_SPEED_INDEX;
    static inline OfLevel<BridgeSaveData> m_BridgeRestore{};  // as it was when the last run started
    static inline OfLevel<std::vector<engine::Ref<BridgeEdge>>> m_RevealEdges{};
    static inline OfLevel<size_t> m_NextRevealIndex{0};
    static inline OfLevel<float> m_NextRevealTime{0.0f};
    static inline OfLevel<float> m_RevealInterval{0.0f};
    static inline OfLevel<engine::Vector3> m_PreviousErasePos{};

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
    // False, with a warning, when the bytes hold no whole bridge; the present one then stays as it is.
    static bool ClearAndLoadBinary(std::span<const uint8_t> bytes);
    static void PostLoadCheatDetection();
    // However its anchors were moved: what hangs on them has come along, or is gone where it would be too
    // long.
    static void Sanitize();

    static void UpdateManual();
    static void FixedUpdateManual();
    static void StartSimulation();
    static void RevertToStateBeforeSimulation();
    static void Rebuild(const BridgeSaveData& bridge);  // on the anchors that are there, for good

    static void ProcessBuildAction();
    static void ProcessSelectAction();
    static void InitPreviousErasePos(engine::Vector2 mouseScreenPos);
    static void Erase(engine::Vector2 mouseScreenPos);

    static void HideAllUI();
    static void UnHideAllUI();
    static void RefreshZoomDependentVisibility();
    static const engine::SceneObject* GetPrefabFromBridgeMaterial(BridgeMaterialType material);

    static void Hide();
    static void Reveal(float intervalSeconds);  // from left to right
    static void UpdateReveal();
    static void HideMeshes(engine::SceneObject& object, bool hide);
    static void HideSkinnedMeshes(engine::SceneObject& object, bool hide);
};
