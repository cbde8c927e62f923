#pragma once

#include <cstdint>
#include <string>

#include "engine/math/Rect.h"
#include "engine/math/Vector3.h"
#include "foundation/ScopedState.h"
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

// Runs the two guided levels. Each is a sequence of stages (tutorial/TutorialScripts.cpp): a stage shows what
// to do, blocks everything else, and waits until the player has done it.
class CampaignTutorial {
  public:
    static inline std::string m_LevelId = "ffffff";     // both tutorials have this id
    static inline LevelScoped<int> m_CurrentStage{-1};  // -1 before the first

    static void Init() {}  // nothing to prepare
    // Starts a tutorial, from the menu or out of another level. Changes nothing when its layout can't be
    // loaded.
    static void Load(TutorialType type);
    static void LoadNextStage();
    static void UpdateManual();
    static void LateUpdateManual();
    static void CreatedNewEdge(const BridgeJoint* jointA, const BridgeJoint* jointB, BridgeMaterialType);
    static void DidExitSim();
    static void OnDisable();  // ends the tutorial
    // Puts the player's own switches into settings that are about to be saved, in place of those of the
    // tutorial.
    static void StorePlayerSwitches(ProfileProxy& settings);
    static void PauseTweens();
    static void ResumeTweens();

    static TutorialType GetTutorialType() { return m_TutorialType; }
    static void SetLevelToLoadOnComplete(const CampaignLevel* level) { m_LevelToLoadOnComplete = level; }
    static const CampaignLevel* GetLevelToLoadOnComplete() { return m_LevelToLoadOnComplete; }
    static TutorialHints* Hints();  // null outside a tutorial

    // The game's tools ask these functions what the current stage allows (tutorial/TutorialPermissions.cpp).
    static bool IsRunning();
    static bool BindingIsBlocked(const Binding& binding);
    // True while the stage needs this tool, so that its button can't switch it off.
    static bool IsToolLocked(GameToolModeType tool);
    static bool BlockGroupSelect();
    static bool BlockJointEdgeSelection();
    static bool BlockMoveAction();
    static bool BlockMoveJoint(const BridgeJoint* joint);
    // False when the stage has no use for the joint at all.
    static bool CanUseJoint(const BridgeJoint* joint);
    static bool ShouldBlockPIP();
    static bool CanPlaceJoint(const BridgeJoint* startJoint, engine::Vector3 placementPos);
    // Returns where an edge that is drawn from `start` should end. That is the end of a ghost edge if `end`
    // is close to it, otherwise `end` itself.
    static engine::Vector2 SnapToGhost(engine::Vector2 start, engine::Vector2 end);
    // The same for a joint that is being moved, with the ghost joints.
    static engine::Vector2 SnapToGhost(engine::Vector2 movedJoint);
    static bool CanSplitJoint(const BridgeJoint* joint);
    static bool CanShowPistonSlider(const PistonSlider* slider);
    static bool ForceShowPistonSlider(const PistonSlider* slider);
    // Shrinks the frame in which the player selects pieces to those that the stage asks for.
    static void MaybeAdjustSelectionRect(engine::Rect& rect);

  private:
    // The current stage. Before the first and after the last one, an empty stage that allows nothing.
    static const TutorialStage& Stage();
    static void InitPointsOfView();
    static void RestoreSettings();

    static inline LevelScoped<TutorialType> m_TutorialType{TutorialType::Basic};
    static inline LevelScoped<const CampaignLevel*> m_LevelToLoadOnComplete{nullptr};
};
