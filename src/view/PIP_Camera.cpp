#include "view/PIP_Camera.h"

#include "engine/content/FieldValues.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/PostProcessing.h"
#include "foundation/utils/UtilsLayers.h"

FIELDS_OF(PIP_Camera, m_MainCamera, m_BGCamera, m_FGCamera, m_BorderCam, m_ThemePostProcessingBehavior)

void PIP_Camera::Created() {
    using namespace Utils;
    constexpr uint32_t Scenery = SCENEGEO_LAYER_MASK | SCENEGEOSTATIC_LAYER_MASK |
                                 CUSTOM_SHAPE_PIN_LAYER_MASK | TERRAIN_LAYER_MASK | WATER_LAYER_MASK |
                                 SKY_LAYER_MASK;
    m_MainCamera->m_CullingMask = {Scenery};
    m_BGCamera->m_CullingMask = {OUTLINE_LAYER_MASK};
    m_FGCamera->m_CullingMask = {~(Scenery | OUTLINE_LAYER_MASK | BRIDGE_PREVIEW_LAYER_MASK)};
    SetAllCamsActive(false);
}

void PIP_Camera::SetAllCamsActive(bool isActive) {
    for (engine::Camera* camera : {m_MainCamera, m_BGCamera, m_FGCamera, m_BorderCam})
        camera->SetEnabled(isActive);
}

void PIP_Camera::SetOrthographicSize(float orthoSize) {
    for (engine::Camera* camera : {m_MainCamera, m_BGCamera, m_FGCamera})
        camera->m_OrthographicSize = orthoSize;
}

void PIP_Camera::SetThemePostProcessingProfile(
    const std::shared_ptr<const engine::PostProcessingProfile>& profile) {
    m_ThemePostProcessingBehavior->m_Profile = profile;
}

engine::Vector2 PIP_Camera::GetPipCenterScreenPos() const {
    return Scale(m_MainCamera->m_Viewport.Center(), engine::Screen::Size());
}
