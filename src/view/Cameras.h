#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "engine/scene/Component.h"

class AsyncCapture;
class CameraDummy;
class PIP_Camera;
namespace engine {
class Camera;
class PostProcessing;
struct PostProcessingProfile;
class Sky;
}  // namespace engine

// The single object that holds the game's cameras. The view is the main camera's pose and orthographic size.
// The background, foreground and last cameras share it, and draw over the main camera's image in this order.
// Each game state decides which layers each camera draws.
class Cameras : public engine::Component {
    FIELDS(Cameras)
    using Effects = std::shared_ptr<const engine::PostProcessingProfile>;

    static inline engine::Ref<Cameras> m_Instance;
    static inline engine::Ref<AsyncCapture> m_AsyncCapture;
    static inline engine::Ref<engine::PostProcessing> m_ThemePostProcessingBehavior;
    static inline engine::Ref<engine::PostProcessing> m_ThemePostProcessingBehavior_Replay;
    static inline engine::Ref<engine::PostProcessing> m_DesaturatePostProcessingBehavior;

    engine::Ref<engine::Camera> m_Main, m_Background, m_Foreground, m_RenderLast, m_Replay;
    engine::Ref<engine::Camera> m_BridgePreview, m_WorkshopPreview;
    engine::Ref<PIP_Camera> m_PIP_Camera;
    engine::Ref<engine::Sky> m_GradientSky;
    Effects m_DesaturatePostProcessingProfile;

    void Created() override;
    void Update() override;

    // These return null before the Cameras object exists. All functions below need it, unless they say
    // otherwise.
    static engine::Camera* MainCamera() { return Get(&Cameras::m_Main); }
    static engine::Camera* BackgroundCamera() { return Get(&Cameras::m_Background); }
    static engine::Camera* ForegroundCamera() { return Get(&Cameras::m_Foreground); }
    static engine::Camera* RenderLastCamera() { return Get(&Cameras::m_RenderLast); }
    static engine::Camera* ReplayCamera() { return Get(&Cameras::m_Replay); }
    static engine::Camera* BridgePreviewCamera() { return Get(&Cameras::m_BridgePreview); }
    static engine::Camera* WorkshopPreviewCamera() { return Get(&Cameras::m_WorkshopPreview); }
    static float GetOrthographicSize();  // 0 before the Cameras object exists
    static void UpdatePIPCamera();

    static void Init();
    static engine::Transform& MainTransform();
    static void SetOrthographicSize(float orthographicSize);
    static void SetCullingMasks(uint32_t main, uint32_t background, uint32_t foreground);
    static CameraDummy& CreateCameraDummy(std::string_view name);

    // Anti-aliasing and post-processing, in CamerasEffects.cpp.
    static void TurnOnMSAA();
    static void TurnOffMSAA();
    static void EnableDesaturationPostFX();
    static void DisableDesaturationPostFX();
    static void EnableThemePostProcessing(const Effects& profile);
    static void SetThemePostProcessingProfile(const Effects& profile);  // doesn't switch the effects on
    static void DisableThemePostProcessing();
    static void ApplyGraphicsPrefsToAllPostFX();
    static void ApplyGraphicsPrefsToPostFX(const engine::PostProcessing& component);

    static void EnableReplayCamera();
    static void DisableReplayCamera();
    static void StartRecording();
    static void AbortRecording();
    static void PauseRecording();
    static void ResumeRecording();
    static bool IsRecordingReplay();

  private:
    static engine::Camera* Get(engine::Ref<engine::Camera> Cameras::*camera) {
        return m_Instance ? (m_Instance.Get()->*camera).Get() : nullptr;
    }
};
