/*
 * Draws a magnified view of the level around the pointer while the player drags pieces.
 * UpdateManual() decides on each call whether to show it; EnableAtFingerPos() then picks the
 * viewport, centers the cameras on the pointer and switches them on. Three cameras draw different
 * layers into the same viewport, and a border camera has a slightly larger one. The viewport of
 * the last frame is kept in the main camera and helps decide on which side the magnifier goes
 * next.
 */
#include "view/PIP_Camera.h"

#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/content/FieldValues.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/PostProcessing.h"
#include "engine/ui/Element.h"
#include "engine/ui/Interface.h"
#include "foundation/utils/UtilsLayers.h"
#include "input/GameInput.h"
#include "progress/CampaignTutorial.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "view/Cameras.h"
#include "view/ScreenMessage.h"
#include "view/UtilsPicking.h"

FIELDS_OF(PIP_Camera, m_MainCamera, m_BGCamera, m_FGCamera, m_BorderCam, m_ThemePostProcessingBehavior)

namespace {

// A copied selection counts while the build button is held outside the interface; the other tools
// count as soon as they hold a joint or trace.
bool IsDraggingPieces() {
    const bool dragsCopy = ClipboardManager::ReadyToPaste() &&
                           GameInput::IsDown(BindingType::DRAW_BUILD_PAN) &&
                           !engine::IsPointerOverInterface();
    return dragsCopy || BridgeJointMovement::m_SelectedJoint || BridgeJointPlacement::m_SelectedJoint ||
           BridgeTrace::m_TracingFollowsMouse;
}

// Where the magnifier is drawn. `size`, `pointer` and the result are fractions of the screen's size. `last`
// is where the last frame drew it, or null.
engine::Rect PipViewport(PipLocation location, float size, engine::Vector2 pointer,
                         const engine::Rect* last) {
    constexpr float Gap = 0.01f, RoomForBars = 0.125f;
    const engine::Anchors& safe = GameUI::m_Instance->m_SafeArea->GetAnchors();
    // With a safe area covering the full screen and a size of 0.25, left is 0.01, right 0.74,
    // bottom 0.125 and top 0.625. Insets of the safe area push these inward.
    const float left = std::fabs(safe.low.x) + Gap,
                right = 1.0f - (size + Gap) - std::fabs(1.0f - safe.high.x);
    const float bottom = std::fabs(safe.low.y) + RoomForBars,
                top = 1.0f - (size + RoomForBars) - std::fabs(1.0f - safe.high.y);

    const bool isTop = location == PipLocation::TopLeft || location == PipLocation::TopRight;
    const bool isLeft = location == PipLocation::TopLeft || location == PipLocation::BottomLeft;
    // From the other side it comes back only when the pointer is far away, not when a finger trembles.
    const bool wasOnOtherSide = last && isLeft != (last->Center().x < 0.5f);
    // For TopLeft with those numbers, the magnifier moves right once the pointer has x < 0.27 and
    // y > 0.605. It returns when x reaches 0.35 or y falls to 0.525.
    const float pointerMargin = wasOnOtherSide ? 0.1f : 0.02f;
    const bool isInRow = isTop ? pointer.y > top - pointerMargin : pointer.y < bottom + size + pointerMargin;
    const bool isInColumn = isLeft ? pointer.x < size + pointerMargin : pointer.x > right - pointerMargin;
    const bool isOnOtherSide = isInRow && isInColumn;
    // Evading changes the side but keeps the row. The same fraction for width and height gives the
    // magnifier the screen's proportions.
    return {isLeft != isOnOtherSide ? left : right, isTop ? top : bottom, size, size};
}

}  // namespace

void PIP_Camera::Created() {
    using namespace Utils;
    constexpr uint32_t Scenery = SCENEGEO_LAYER_MASK | SCENEGEOSTATIC_LAYER_MASK |
                                 CUSTOM_SHAPE_PIN_LAYER_MASK | TERRAIN_LAYER_MASK | WATER_LAYER_MASK |
                                 SKY_LAYER_MASK;
    m_MainCamera->m_CullingMask = {Scenery};
    m_BGCamera->m_CullingMask = {OUTLINE_LAYER_MASK};
    // Takes what the other two leave, except bridge previews, which none of these three cameras
    // draws.
    m_FGCamera->m_CullingMask = {~(Scenery | OUTLINE_LAYER_MASK | BRIDGE_PREVIEW_LAYER_MASK)};
    SetAllCamsActive(false);
}

// Fingers and the mouse have separate settings. The result is a reference into the profile, so
// writing to it changes the setting for the current kind of input.
PipOption& PIP_Camera::Option() {
    return engine::Input::IsFinger() ? Profile::m_PipOption : Profile::m_PipOptionWithMouse;
}

bool PIP_Camera::IsShown() {
    const PIP_Camera* magnifier = Cameras::m_Instance ? Cameras::m_Instance->m_PIP_Camera.Get() : nullptr;
    // The main camera stands for the whole set, because SetAllCamsActive() switches the four
    // together.
    return magnifier && magnifier->m_MainCamera->IsActiveAndEnabled();
}

void PIP_Camera::UpdateManual() {
    IsDraggingPieces() ? EnableAtFingerPos() : SetAllCamsActive(false);
}

void PIP_Camera::EnableAtFingerPos() {
    const PipOption option = Option();
    if (option == PipOption::Off || CampaignTutorial::ShouldBlockPIP()) return SetAllCamsActive(false);
    const engine::Vector2 pointer = GameInput::GetMousePosition(), screen = engine::Screen::Size();
    // A stored location outside the enum skips the layout, and the magnifier appears with the
    // viewports it already has.
    if (Profile::m_PipLocation >= PipLocation::TopLeft &&
        Profile::m_PipLocation <= PipLocation::BottomRight) {
        // As a fraction of the screen.
        const float size = option == PipOption::Small ? 0.22f : option == PipOption::Large ? 0.3f : 0.25f;
        // The old viewport counts only while the magnifier is visible, so a new drag starts with
        // the narrow margin.
        const engine::Rect view =
            PipViewport(Profile::m_PipLocation, size, {pointer.x / screen.x, pointer.y / screen.y},
                        m_MainCamera->IsActiveAndEnabled() ? &m_MainCamera->m_Viewport : nullptr);
        m_MainCamera->m_Viewport = m_BGCamera->m_Viewport = m_FGCamera->m_Viewport = view;
        // At a size of 0.25 the border adds 0.004 of the screen's width and 0.005 of its height on
        // each side.
        const engine::Vector2 border = engine::Vector2(0.8f, 1.0f) * (size / 50.0f);
        m_BorderCam->m_Viewport = engine::Rect::FromCorners(view.Min() - border, view.Max() + border);
    }
    // Far in front of the level. The picture doesn't depend on the distance, because the camera is
    // orthographic.
    GetTransform().SetPosition({Utils::GetWorldPointFromScreenPos(pointer).XY(), -200.0f});
    // Copied on each update, so the magnifier follows changes of the main camera's background.
    m_MainCamera->m_BackgroundColor = Cameras::MainCamera()->m_BackgroundColor;
    SetAllCamsActive(true);
    ScreenMessage::m_TopLeft->ClearMessage();  // the magnifier usually covers it
}

void PIP_Camera::SetAllCamsActive(bool isActive) {
    for (engine::Camera* camera : {m_MainCamera, m_BGCamera, m_FGCamera, m_BorderCam})
        camera->SetEnabled(isActive);
}

// The border camera is left out, as its zoom isn't tied to the level's.
void PIP_Camera::SetOrthographicSize(float orthoSize) {
    for (engine::Camera* camera : {m_MainCamera, m_BGCamera, m_FGCamera})
        camera->m_OrthographicSize = orthoSize;
}

void PIP_Camera::SetThemePostProcessingProfile(
    const std::shared_ptr<const engine::PostProcessingProfile>& profile) {
    // The player's preferences needn't be applied here: Cameras writes them into this same shared
    // profile.
    m_ThemePostProcessingBehavior->m_Profile = profile;
}

engine::Vector2 PIP_Camera::GetPipCenterScreenPos() const {
    // A viewport center of (0.865, 0.75) on a 1920 by 1080 screen gives (1660.8, 810) in pixels.
    return Scale(m_MainCamera->m_Viewport.Center(), engine::Screen::Size());
}

bool PIP_Camera::Covers(const engine::Element& element) const {
    const engine::Rect& view = m_BorderCam->m_Viewport;
    const engine::Vector2 screen = engine::Screen::Size();
    // The viewport outlives hiding, so the enabled check is needed to keep a hidden magnifier from
    // covering anything. The border's rectangle is used because it includes the rim.
    return m_BorderCam->IsActiveAndEnabled() && element.PixelRect().Overlaps(engine::Rect::FromCorners(
                                                    Scale(view.Min(), screen), Scale(view.Max(), screen)));
}
