#pragma once

#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "foundation/GameState.h"
#include "foundation/ScopedState.h"
#include "view/PointOfView.h"

class SandboxItem;
namespace engine {
class ParticleSystem;
}

// The game state SANDBOX, the level editor. This class does what surrounds the editing itself (see
// level/editor/): the blueprint look, the camera, and the upload of a level after a test run.
class GameStateSandbox {
  public:
    static inline bool m_CameraInTransition = false;
    static inline PointOfView m_ViewBesideMenu;                    // as FrameLevelBesideMenu has set it
    static inline EditorScoped<engine::Vector2> m_RemainingPan{};  // in metres
    static inline engine::Ref<engine::ParticleSystem> m_ErrorParticleSystem;

    static void Enter(GameState prevState);
    static void Exit(GameState nextState);
    static void UpdateManual();
    static void LateUpdateManual();
    static void FixedUpdateManual() {}  // time stands still in the editor
    static void OnLayoutLoaded() { m_RestoreCamera = false; }
    static bool AllowedToPanCameraWithMouse();

    static void DoActionsRegardlessOfTransition();
    static void DesaturateBridge();  // greys out the bridge, which can't be edited here
    static void DoActionsWhenTransitionCompleted();
    static void SetCameraCullingMasks();
    static void SetAmbientLightingColor();
    static void SetCameraBackgroundColor();
    static void FrameLevelBesideMenu();
    // Moves the view sideways if the item is outside of it, or behind the menu that has opened for the item.
    static void PanTo(const SandboxItem& item);
    // For an item that the game has placed, maybe far from where the player looks. Also moves the view up or
    // down, if the middle of the item is behind a tray or out of sight.
    static void PanToNewItem(const SandboxItem& item);
    static void UpdateSandboxMenu();
    static void MaybeSubmitWorkshopLevel();

    // The effect that pulses over the first vehicle, joint or edge in a forbidden place.
    static engine::ParticleSystem* InstantiateErrorFX();
    static void MaybePlayErrorEffectAtPosition(engine::Vector3 pos);
    static void StopErrorFX();

  private:
    // Whether Enter restores the last view, as it does after a test run.
    static inline LevelScoped<bool> m_RestoreCamera{false};
};
