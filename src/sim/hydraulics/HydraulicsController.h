#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "bridge/joints/BridgeSplitJoint.h"
#include "engine/scene/Ref.h"
#include "foundation/ScopedState.h"
#include "records/bridge/HydraulicsControllerProxy.h"

class BridgeJoint;
class HydraulicsPhase;
class Piston;

// What one HydraulicsPhase does to the player's bridge: which pistons it moves and which split joints it
// opens.
struct HydraulicsControllerPhase {
    engine::Ref<HydraulicsPhase> m_HydraulicsPhase;
    std::vector<engine::Ref<Piston>> m_Pistons;
    std::vector<BridgeSplitJoint> m_SplitJoints;
    bool m_DisableNewAdditions = false;  // pistons and joints that are built later don't take part

    HydraulicsControllerPhase(HydraulicsPhase* phase, const std::vector<Piston*>& pistons,
                              const std::vector<BridgeJoint*>& joints);

    bool AffectsPiston(const Piston* piston) const;
    bool AffectsSplitJoint(const BridgeJoint* joint) const;
    void AddSplitJoint(BridgeJoint* joint, SplitJointState state);
    void SetStateForJoint(const BridgeJoint* joint, SplitJointState state);
    SplitJointState GetStateForJoint(const BridgeJoint* joint) const;
    void RemoveSplitJoint(const BridgeJoint* joint);
    void RemoveAllSplitJoints();
    void FixupSplitJointState();  // joints without edges at part C open completely, never a single part
};

// Stores which pistons and split joints of the bridge take part in which phase of the level. This is saved
// with the bridge. During a run, the physics' HydraulicController moves them. A call for a phase that has no
// entry in m_ControllerPhases does nothing.
class HydraulicsController {
  public:
    using Phase = const HydraulicsPhase*;

    static inline LevelScoped<std::vector<HydraulicsControllerPhase>> m_ControllerPhases{};

    static void AddPhase(HydraulicsPhase* phase, const std::vector<Piston*>& pistons,
                         const std::vector<BridgeJoint*>& joints);
    static void RemovePhase(Phase phase);
    static void Reset();       // removes all pistons and joints from the phases
    static void DestroyAll();  // removes the phases' entries
    static HydraulicsControllerPhase* FindControllerPhaseWithHydraulicsPhase(Phase phase);

    static bool PhaseAffectsPiston(Phase phase, const Piston* piston);
    static std::vector<engine::Ref<Piston>> GetPistonsForPhase(Phase phase);
    static void AddAllPistonsToPhase(Phase phase);
    static void RemoveAllPistonsFromPhase(Phase phase);
    static void TogglePiston(Phase phase, Piston* piston);
    static void AddPistonToHydraulicsPhase(Phase phase, Piston* piston);
    static void AddPistonToAllPhasesAcceptingNewAdditions(Piston* piston);
    static void RemovePistonFromAllPhases(const Piston* piston);

    static bool PhaseAffectsSplitJoint(Phase phase, const BridgeJoint* joint);
    static std::vector<BridgeSplitJoint> GetSplitJointsForPhase(Phase phase);
    static void AddAllSplitJointsToPhase(Phase phase);
    static void AddSplitJointToPhase(BridgeJoint* joint, Phase phase);
    static void RemoveAllSplitJointsFromPhase(Phase phase);
    static void RemoveSplitJointFromPhase(const BridgeJoint* joint, Phase phase);
    static void ToggleSplitJoint(Phase phase, BridgeJoint* joint);
    static void AddSplitJointToAllPhasesAcceptingNewAdditions(BridgeJoint* joint);
    static void RemoveSplitJointFromAllPhases(const BridgeJoint* joint);
    static void RemoveJointFromAllPhases(const BridgeJoint* joint);  // only the first of several entries
    static SplitJointState GetSplitJointStateForPhase(Phase phase, const BridgeJoint* joint);
    static void SetSplitJointStateForPhase(Phase phase, const BridgeJoint* joint, SplitJointState state);
    static void CopySplitJointState(const BridgeJoint* source, const BridgeJoint* destination);
    static void FixupSplitJointStateInAllPhases();

    static void EnableNewAdditionsFromPhase(Phase phase);
    static void DisableNewAdditionsFromPhase(Phase phase);
    static void SaveDisableNewAdditionsState();
    static void RestoreDisableNewAdditionsState();
    static void OnLayoutLoaded();

    static HydraulicsControllerProxy Serialize();
    static void Deserialize(int32_t version, const HydraulicsControllerProxy* proxy);

  private:
    // By the phases' guids. Keeps the setting during a run.
    static inline LevelScoped<std::map<std::string, bool>> m_DisableNewAdditionsMap{};
};
