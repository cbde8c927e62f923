#include "online/workshop/WorkshopPreview.h"

#include <algorithm>

#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "game/GameSettings.h"
#include "game/GameStateManager.h"
#include "level/Blueprint.h"
#include "level/SandboxItems.h"
#include "level/themes/Theme.h"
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
    // What a wider screen shows at its sides must be in the picture too.
    const float size = view.m_OrthographicsSize * std::max(1.0f, engine::Screen::Shape() / camera.Aspect());
    camera.m_OrthographicSize = size;
    // No bottom bar hides the void below the banks here, so they stand on the picture's lower edge.
    camera.GetTransform().SetPositionAndRotation({view.m_Pos.x, std::max(view.m_Pos.y, size), view.m_Pos.z},
                                                 view.m_Rot);
}

// The editor shows outlines on a blueprint; for this one picture the level gets its meshes, sun and sky back.
// The camera doesn't see the bridge, which would give the solution away.
void DrawInColor(engine::Camera& camera) {
    Blueprint::ManualUpdate();
    Blueprint::DisableOutlines();
    WaterBlocks::RebuildMesh();
    Theme::EnableSimModeLighting();
    Theme::EnableSky();
    camera.DrawNow();
    Theme::DisableSky();
    Theme::EnableBuildModeLighting();
    if (GameStateManager::GetState() == GameState::SANDBOX) SandboxItems::EnableOutlines();
    Blueprint::ManualUpdate();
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
    const GameState state = GameStateManager::GetState();
    if (state == GameState::SANDBOX || state == GameState::BUILD)
        DrawInColor(camera);
    else
        camera.DrawNow();
    m_PreviewBytes = m_PreviewTexture2D->ToPng();
    camera.Object().SetActive(false);
}
