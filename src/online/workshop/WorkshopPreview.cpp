#include "online/workshop/WorkshopPreview.h"

#include <algorithm>

#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "foundation/GameSettings.h"
#include "level/Blueprint.h"
#include "view/Cameras.h"
#include "view/PointsOfView.h"

namespace {

// The view is computed again, because the level may have been edited since it was loaded. The player's own
// view stays unchanged.
PointOfView BuildViewOfLevel() {
    const engine::Vector3 pivot =
        PointsOfView::CalculatePivot() + engine::Vector3(0.0f, GameSettings::PivotOffsetY());
    PointOfView view(PointOfViewType::BUILD, pivot, 0.0f, 0.0f, true);
    view.FrameObjects();
    return view;
}

void AimAtLevel(engine::Camera& camera) {
    const PointOfView view = BuildViewOfLevel();
    // A wide screen shows more at its sides than fits into the picture, so zoom out to include that.
    camera.m_OrthographicSize =
        view.m_OrthographicsSize * std::max(1.0f, engine::Screen::Aspect() / camera.Aspect());
    camera.GetTransform().SetPositionAndRotation(view.m_Pos, view.m_Rot);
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
    camera.m_BackgroundColor = Cameras::MainCamera()->m_BackgroundColor;
    Blueprint::ManualUpdate();
    camera.DrawNow();
    m_PreviewBytes = m_PreviewTexture2D->ToPng();
    camera.Object().SetActive(false);
}
