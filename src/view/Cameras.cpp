/*
 * Keeps one Cameras object as the shared access point to the game's cameras, and changes their
 * zoom, layers and recording through static functions. Created() claims the instance and looks up
 * the effect and capture components on the cameras, so it has to run before the functions that use
 * them. Main, background, foreground, last and replay cameras get their zoom and far clip
 * together, because they must show the same view. The recording functions work on the AsyncCapture
 * found on the replay camera.
 */
#include "view/Cameras.h"

#include <array>

#include "engine/content/FieldValues.h"
#include "engine/render/Camera.h"
#include "engine/render/PostProcessing.h"
#include "engine/render/Sky.h"
#include "foundation/GameSettings.h"
#include "view/AsyncCapture.h"
#include "view/CameraDummy.h"
#include "view/CameraInterpolate.h"
#include "view/PIP_Camera.h"

using engine::Camera;

FIELDS_OF(Cameras, m_Main, m_Background, m_Foreground, m_RenderLast, m_Replay, m_BridgePreview,
          m_WorkshopPreview, m_PIP_Camera, m_GradientSky, m_DesaturatePostProcessingProfile)
FIELDS_OF(CameraDummy, m_OrthographicSize)

namespace {

// The pointers are handed out unchecked, so callers need the instance and these five cameras to
// exist.
std::array<Camera*, 5> CamerasWithSharedZoom() {
    const Cameras& rig = *Cameras::m_Instance;
    return {rig.m_Main, rig.m_Background, rig.m_Foreground, rig.m_RenderLast, rig.m_Replay};
}

template <class T>
T* GetOnCamera(const Camera* camera) {
    // A missing camera and a missing component both give null, so Created() can run with an
    // incomplete set.
    return camera ? camera->Object().Get<T>() : nullptr;
}

}  // namespace

void Cameras::Created() {
    // The first object to get here stays the instance; a later one leaves the static references
    // untouched.
    if (m_Instance) return;
    m_Instance = this;
    m_ThemePostProcessingBehavior = GetOnCamera<engine::PostProcessing>(m_RenderLast);
    m_ThemePostProcessingBehavior_Replay = GetOnCamera<engine::PostProcessing>(m_Replay);
    m_DesaturatePostProcessingBehavior = GetOnCamera<engine::PostProcessing>(m_Main);
    m_AsyncCapture = GetOnCamera<AsyncCapture>(m_Replay);
    if (m_DesaturatePostProcessingBehavior)
        m_DesaturatePostProcessingBehavior->m_Profile = m_DesaturatePostProcessingProfile;
    // This goes through m_Instance, which is why the instance is set at the top.
    if (m_Replay) DisableReplayCamera();
}

void Cameras::Update() {
    // A second Cameras object must not advance the interpolation again in the same frame.
    if (m_Instance == this) CameraInterpolate::UpdateManual();
}

void Cameras::Init() {
    for (Camera* camera : CamerasWithSharedZoom())
        camera->m_FarClip = 2.0f * GameSettings::CamDistFromPivot();
    TurnOnMSAA();
    DisableReplayCamera();
}

void Cameras::UpdatePIPCamera() {
    if (m_Instance && m_Instance->m_PIP_Camera) m_Instance->m_PIP_Camera->UpdateManual();
}

engine::Transform& Cameras::MainTransform() {
    return m_Instance->m_Main->GetTransform();
}

float Cameras::GetOrthographicSize() {
    const Camera* camera = MainCamera();
    return camera ? camera->m_OrthographicSize : 0.0f;
}

// With a size of 10, the five cameras get 10 and the magnifier gets 2.5.
void Cameras::SetOrthographicSize(float orthographicSize) {
    for (Camera* camera : CamerasWithSharedZoom()) camera->m_OrthographicSize = orthographicSize;
    // The magnifier is usually a quarter as high as the screen, so it shows the level at the same scale.
    m_Instance->m_PIP_Camera->SetOrthographicSize(0.25f * orthographicSize);
}

void Cameras::SetCullingMasks(uint32_t main, uint32_t background, uint32_t foreground) {
    m_Instance->m_Main->m_CullingMask = {main};
    m_Instance->m_Background->m_CullingMask = {background};
    m_Instance->m_Foreground->m_CullingMask = {foreground};
}

// Makes a new object on each call, and works without the Cameras instance.
CameraDummy& Cameras::CreateCameraDummy(std::string_view name) {
    return engine::SceneObject::Make(name).Add<CameraDummy>();
}

void Cameras::EnableReplayCamera() {
    engine::SceneObject& object = m_Instance->m_Replay->Object();
    object.SetActive(true);
    object.transform.SetLocalPosition({});
    object.transform.SetLocalRotation({});
}

void Cameras::DisableReplayCamera() {
    m_Instance->m_Replay->Object().SetActive(false);
}

void Cameras::StartRecording() {
    // Without an initialized capture the request is dropped, and the recording flag stays as it
    // was.
    if (!m_AsyncCapture->m_Initialized) return;
    m_AsyncCapture->Reset();
    m_AsyncCapture->m_IsRecording = true;
}

void Cameras::AbortRecording() {
    m_AsyncCapture->Reset();
    PauseRecording();
}

void Cameras::PauseRecording() {
    m_AsyncCapture->m_IsRecording = false;
}

// Unlike StartRecording(), this doesn't reset the capture, so a paused recording goes on.
void Cameras::ResumeRecording() {
    if (m_AsyncCapture->m_Initialized) m_AsyncCapture->m_IsRecording = true;
}

bool Cameras::IsRecordingReplay() {
    return m_AsyncCapture->m_IsRecording;
}
