#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/math/Rect.h"
#include "engine/math/Vector3.h"
#include "foundation/Lives.h"
#include "records/bridge/BridgeMaterialType.h"

class BridgeJoint;
class PistonSlider;
class TutorialHints;
struct Binding;
struct CampaignLevel;
struct ProfileProxy;
struct TutorialStage;

enum class GameToolModeType : int32_t;
enum class TutorialType { Basic, Hydraulics };

// The two guided levels. Each is a row of stages (tutorial/TutorialScripts.cpp): a stage shows what to do,
// lets the player do nothing else, and waits until it is done.
class CampaignTutorial {
  public:
    static inline std::string m_LevelId = "ffffff";
    static inline OfLevel<TutorialType> m_TutorialType{TutorialType::Basic};
    static inline OfLevel<int> m_CurrentStage{-1};

    static void Init() {}
    // Nothing changes when its layout can't be loaded.
    static void Load(TutorialType type);
    static void LoadNextStage();
    static void UpdateManual();
    static void LateUpdateManual();
    static void DidExitSim();
    static void OnDisable();        // takes away all that the stages have put up
    static void RestoreSettings();  // the player's four switches, unless they are back already
    static void StoreSwitchesOfPlayer(ProfileProxy& settings);  // for a file, which may outlive the game
    static void PauseTweens();
    static void ResumeTweens();

    static TutorialType GetTutorialType() { return m_TutorialType; }
    static void SetLevelToLoadOnComplete(const CampaignLevel* level) { m_LevelToLoadOnComplete = level; }
    static const CampaignLevel* GetLevelToLoadOnComplete() { return m_LevelToLoadOnComplete; }
    static TutorialHints* Hints();  // none outside a tutorial

    // What the player may do depends on the stage: tutorial/TutorialGates.cpp.
    static bool IsRunning();
    static bool BindingIsBlocked(const Binding& binding);
    static bool KeepsTool(GameToolModeType tool);  // its button can't switch it off
    static bool BlockGroupSelect();
    static bool BlockJointEdgeSelection();
    static bool BlockMoveAction();
    static bool BlockMoveJoint(const BridgeJoint* joint);
    static bool CanUseJoint(const BridgeJoint* joint);  // for anything at all
    static bool ShouldBlockPIP();
    static bool CanPlaceJoint(const BridgeJoint* startJoint, engine::Vector3 placementPos);
    // Where an edge that is drawn from the start ends when it is let go close to the dot that is asked for.
    static engine::Vector2 SnapToGhost(engine::Vector2 start, engine::Vector2 end);
    static engine::Vector2 SnapToGhost(engine::Vector2 movedJoint);  // the same for a joint that is dragged
    static bool CanSplitJoint(const BridgeJoint* joint);
    static bool CanShowPistonSlider(const PistonSlider* slider);
    static bool ForceShowPistonSlider(const PistonSlider* slider);
    static void MaybeAdjustSelectionRect(engine::Rect& rect);
    static void CreatedNewEdge(const BridgeJoint* jointA, const BridgeJoint* jointB, BridgeMaterialType);

  private:
    struct Switches {
        bool grid, stress, autoTriangulate, autoDraw;
    };

    static const TutorialStage& Stage();  // before the first and after the last, one that allows nothing
    static void FrameViews();
    static void SetSwitches(const Switches& switches);

    static inline OfLevel<const CampaignLevel*> m_LevelToLoadOnComplete{nullptr};
    static inline std::optional<Switches> m_SwitchesAtStart;
    static inline OfLevel<bool> m_CancelPlacementOnLateUpdate{false};
    static inline int64_t m_FrameOfLoad = -1;
};
