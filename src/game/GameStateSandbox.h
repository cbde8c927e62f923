#pragma once

#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "foundation/GameState.h"
#include "foundation/Lives.h"
#include "view/PointOfView.h"

class SandboxItem;
namespace engine {
class ParticleSystem;
}

// The mode around the level editor: its blueprint look, its view, and the upload that follows a test run.
class GameStateSandbox {
  public:
    static inline bool m_CameraInTransition = false;
    // After a test run the view turns back to where it was.
    static inline OfLevel<bool> m_RestoreCamera{false};
    static inline PointOfView m_ViewBesideMenu;             // as the editor has framed its level
    static inline OfEditorVisit<float> m_WayToGlide{0.0f};  // of the view, to the right
    static inline engine::Ref<engine::ParticleSystem> m_ErrorParticleSystem;

    static void Enter(GameState prevState);
    static void Exit(GameState nextState);
    static void UpdateManual();
    static void LateUpdateManual();
    static void FixedUpdateManual() {}  // time stands still in the editor
    static void OnLayoutLoaded() { m_RestoreCamera = false; }
    static bool AllowedToPanCameraWithMouse();

    static void DoActionsRegardlessOfTransition();
    static void SubdueBridge();  // it is no matter of the editor's
    static void DoActionsWhenTransitionCompleted();
    static void SetCameraCullingMasks();
    static void SetAmbientLightingColor();
    static void SetCameraBackgroundColor();
    static void FrameLevelBesideMenu();
    // It may stand behind the menu that has opened for it, or outside the picture: then the view glides
    // aside.
    static void GlideTo(const SandboxItem& item);
    static void UpdateSandboxMenu();
    static void MaybeSubmitWorkshopLevel();

    // It pulses over the first vehicle, joint or edge that stands where none may be.
    static engine::ParticleSystem* InstantiateErrorFX();
    static void MaybePlayErrorEffectAtPosition(engine::Vector3 pos);
    static void StopErrorFX();
};
