#pragma once

#include <string>

#include "engine/math/Rect.h"
#include "engine/math/Vector3.h"
#include "records/bridge/BridgeMaterialType.h"

class BridgeJoint;
class PistonSlider;
struct Binding;
struct CampaignLevel;

enum class TutorialType { Basic, Hydraulics };

// The guided first levels. They have no stages yet, so none can be loaded.
class CampaignTutorial {
  public:
    static inline std::string m_LevelId = "ffffff";

    static std::string GetLayoutFilename(TutorialType type);
    static bool IsShipped(TutorialType type);  // one whose layout is missing is offered nowhere

    static void Init() {}
    static void Load(TutorialType) {}
    static void UpdateManual() {}
    static void LateUpdateManual() {}
    static void DidExitSim() {}
    static void RestoreSettings() {}
    static void SetLevelToLoadOnComplete(const CampaignLevel* level) { m_LevelToLoadOnComplete = level; }
    static const CampaignLevel* GetLevelToLoadOnComplete() { return m_LevelToLoadOnComplete; }

    // What the player may do there depends on the stage.
    static bool IsRunning();
    static bool BindingIsBlocked(const Binding&) { return false; }
    static bool BlockGroupSelect() { return IsRunning(); }
    static bool BlockJointEdgeSelection() { return IsRunning(); }
    static bool BlockMoveAction() { return IsRunning(); }
    static bool BlockMoveJoint(const BridgeJoint*) { return false; }
    static bool ShouldBlockPIP() { return false; }
    static bool CanPlaceJoint(const BridgeJoint*, engine::Vector3) { return false; }
    static bool CanSplitJoint(const BridgeJoint*) { return false; }
    static bool CanShowPistonSlider(const PistonSlider*) { return !IsRunning(); }
    static bool ForceShowPistonSlider(const PistonSlider*) { return false; }
    static void MaybeAdjustSelectionRect(engine::Rect&) {}
    static void CreatedNewEdge(const BridgeJoint*, const BridgeJoint*, BridgeMaterialType) {}

  private:
    static inline const CampaignLevel* m_LevelToLoadOnComplete = nullptr;
};
