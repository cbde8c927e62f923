#include "online/workshop/WorkshopPreview.h"

#include <algorithm>
#include <utility>

#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Sky.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "game/GameSettings.h"
#include "level/Blueprint.h"
#include "sim/water/WaterBlocks.h"
#include "view/Cameras.h"
#include "view/PointsOfView.h"

namespace {

// Framed anew, since the level may have been edited all over. The player's own view stays as it is.
PointOfView BuildViewOfLevel() {
    const engine::Vector3 playersPivot = PointsOfView::m_Pivot;
    const engine::Vector3 pivot =
        PointsOfView::CalculatePivot() + engine::Vector3(0.0f, GameSettings::PivotOffsetY());
    PointOfView view(PointOfViewType::BUILD, pivot, 0.0f, 0.0f, true);
    view.FrameObjects();
    PointsOfView::m_Pivot = playersPivot;
    return view;
}

void AimAtLevel(engine::Camera& camera) {
    const PointOfView view = BuildViewOfLevel();
    // What a wider screen shows at its sides must be in the picture too. It gains sky for that, not ground.
    const float size = view.m_OrthographicsSize * std::max(1.0f, engine::Screen::Shape() / camera.Aspect());
    camera.m_OrthographicSize = size;
    camera.GetTransform().SetPositionAndRotation(
        view.m_Pos + engine::Vector3(0.0f, size - view.m_OrthographicsSize), view.m_Rot);
}

}  // namespace

void WorkshopPreview::Init() {
    engine::Camera& camera = *Cameras::WorkshopPreviewCamera();
    m_PreviewTexture2D = std::make_shared<engine::Texture>(PREVIEW_IMAGE_WIDTH, PREVIEW_IMAGE_HEIGHT);
    camera.target = m_PreviewTexture2D;
    camera.Object().SetActive(false);
}

void WorkshopPreview::Create() {
    engine::Camera& camera = *Cameras::WorkshopPreviewCamera();
    if (!camera.target || !m_PreviewTexture2D) Init();
    camera.Object().SetActive(true);
    AimAtLevel(camera);
    Blueprint::ManualUpdate();
    WaterBlocks::RebuildMesh();  // the editor shows no water, and lets it fall behind

    engine::Sky& sky = *Cameras::m_Instance->m_GradientSky;
    const bool hadSky = std::exchange(sky.m_IsDrawn, true);
    camera.DrawNow();
    sky.m_IsDrawn = hadSky;

    m_PreviewBytes = m_PreviewTexture2D->ToPng();
    camera.Object().SetActive(false);
}
