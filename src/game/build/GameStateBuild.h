#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/math/Color.h"
#include "engine/math/Vector2.h"
#include "engine/scene/Ref.h"
#include "foundation/GameState.h"
#include "foundation/ScopedState.h"
#include "records/bridge/BridgeEdgeProxy.h"
#include "sim/vehicles/CrashListener.h"

class BridgeEdge;
class BridgeJoint;
class BridgeSpringSlider;
struct CampaignLevel;
struct KeloTwitchAutoSave;
struct KeloTwitchSuggestion;
class PistonSlider;
class SandboxItem;
class ToolTip;
class Vehicle;
namespace engine {
class Line;
class SceneObject;
}  // namespace engine

// The game state BUILD, in which the player builds the bridge. Simulated time stands still. Input, hovering,
// looks and the box around the first break are in files of their own (GameStateBuildInput.cpp and so on).
class GameStateBuild {
  public:
    static constexpr engine::Color m_PillarTopColorInBuildMode = engine::Color::FromBytes(64, 64, 64);
    static constexpr engine::Color m_PillarColorInBuildMode = engine::Color::FromBytes(100, 100, 100);
    static constexpr float FIRSTBREAK_BOX_WIDTH = 1.0f;  // a factor for the width of the box's line
    static constexpr size_t MAX_FIRSTBREAK_RAYCAST_HITS = 4;
    static constexpr float HOVER_PERSIST_SECONDS = 1.5f;
    static constexpr float MIN_HOVER_SECONDS_TO_HIDE = 0.001f;

    static inline bool m_CameraInTransition = false;  // input is ignored meanwhile

    // What to do or show once after this state is entered. Set by the code that switches to it.
    static inline LevelScoped<bool> m_LoadNextLevelOnEnter{false};
    static inline LevelScoped<std::shared_ptr<KeloTwitchSuggestion>> m_LoadSuggestionOnEnter{};
    static inline LevelScoped<std::shared_ptr<KeloTwitchAutoSave>> m_LoadAutoSaveOnEnter{};
    static inline bool m_ShowHydroTutorialLaterPopup = false;
    static inline LevelScoped<bool> m_ShowLevelInfoPanelOnEnter{false};
    static inline LevelScoped<bool> m_ShowLevelTip{false};
    static inline const CampaignLevel* m_LastLevelInfoShown = nullptr;  // by ShowLevelInfoPanel

    // What is under the pointer.
    static inline LevelScoped<engine::Ref<BridgeEdge>> m_HoverEdge{};
    static inline LevelScoped<engine::Ref<BridgeSpringSlider>> m_HoverBridgeSpringSlider{};
    static inline LevelScoped<engine::Ref<PistonSlider>> m_HoverPistonSlider{};

    // The edge that broke first in the last run. A red box marks it.
    static inline RunScoped<std::optional<BridgeEdgeProxy>> m_FirstBreakEdgeProxy{};
    static inline RunScoped<engine::Ref<BridgeEdge>> m_FirstBreakEdge{};
    static inline RunScoped<BreakReason> m_FirstBreakReason{};
    // A split joint that didn't close in the last run. It is marked, too, and the text tells of it instead of
    // the edge, because everything that broke afterwards broke for that reason.
    static inline RunScoped<engine::Ref<BridgeJoint>> m_UnclosedJoint{};
    static inline engine::Ref<engine::Line> m_SelectionBox;
    static inline engine::Ref<ToolTip> m_FirstBreakToolTip;  // text at the box, until the player's next press

    // The next release of the select tool does nothing.
    static inline LevelScoped<bool> m_ignoreNextSelection{false};
    static inline int m_TouchCountPreviousFrame = 0;

    static void Enter(GameState prevState);
    static void Exit(GameState nextState);
    static void UpdateManual();
    static void LateUpdateManual();
    static void FixedUpdateManual();
    static void OnLayoutLoaded();
    static void UpdatePolygonShapes();

    static void EnableUI();
    static void ShowLevelInfoPanel();
    static void SetWaterProperties();
    static void SetOverrideColorsForBuildMode();

    static void ProcessInput();
    static void CancelDragWithoutRelease();
    static bool CanProcessBuildAction();
    static bool AllowedToPanCameraWithMouse();
    static bool VehicleHasHoverFocus(const Vehicle& vehicle);

    static bool FirstBreakHasBeenSet() { return m_FirstBreakEdgeProxy.has_value(); }
    static void SetFirstBreakEdge(const BridgeEdgeProxy& proxy, const BreakReason& reason = {}) {
        m_FirstBreakEdgeProxy = proxy;
        m_FirstBreakReason = reason;
    }
    static void ClearFirstBreakEdge();
    static void ClearFirstBreakAttachedToJoint(std::string_view jointGuid);
    static bool MaybeShowFirstBreakToolTip();

  private:
    static void HandleLoadRequests();
    static void EnterFromSandbox();
    static void EnterWithCamera();
    static void MaybeOpenLevelTip();
    static void DoActionsRegardlessOfTransition();
    static void DoActionsWhenTransitionCompleted();

    static void UpdateHoverItems();
    static bool HasHoverDelayPassed();  // on m_HoverSandboxItem
    static void UpdateHoverEdge();
    static void UpdateHoverSliders();
    static void UpdateHoverVisibility();
    static void DesaturateUnHoveredVehiclesFlagsAndCheckpoints();
    static void UnDesaturateAllVehiclesFlagsAndCheckpoints();

    static void ShowFirstBreak();
    static void CreateFirstBreakBox();
    static void UpdateFirstBreak();
    static void UpdateFirstBreakToolTip();
    static std::string DescribeFirstBreak();
    static std::string DescribeUnclosedJoint();
    static void DestroyFirstBreakBox();

    static inline LevelScoped<bool> m_RestoreCamera{false};
    // What is under the pointer while it is pressed, since when, and until when the others stay grey.
    static inline LevelScoped<engine::Ref<SandboxItem>> m_HoverSandboxItem{};
    static inline LevelScoped<float> m_HoverStartTime{0.0f};
    static inline LevelScoped<float> m_HoverPersistExpireTime{0.0f};
    static inline LevelScoped<float> m_HoverEdgeSeconds{0.0f};  // how long m_HoverEdge has stayed the same
};
