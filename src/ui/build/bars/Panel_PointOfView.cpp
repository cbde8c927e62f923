/*
 * Places the tray under the top bar's button and hands the chosen view to PointsOfView. The
 * handlers of the three buttons end in Close, which hides the tray with a sound, while a press
 * outside hides it from Update without one. IsWatchingRun divides the two uses: the side views
 * need a run, and the center button changes its target with it.
 */
#include "ui/build/bars/Panel_PointOfView.h"

#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Screen.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "foundation/GameManager.h"
#include "foundation/GameSettings.h"
#include "foundation/GameState.h"
#include "foundation/GameStateManager.h"
#include "input/PointerEvents.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "view/PointOfView.h"
#include "view/PointOfViewType.h"
#include "view/PointsOfView.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(Panel_PointOfView, m_RightView, m_LeftView, m_CenterView, m_PointerEvents)

namespace {

bool IsWatchingRun() {
    return GameStateManager::GetState() == GameState::SIM;
}

void FrameBuildView() {
    PointOfView& view = *PointsOfView::GetPointOfView(PointOfViewType::BUILD);
    view.FrameObjects();
    // Set after FrameObjects, so that the tutorial's size has the last word.
    if (GameManager::IsCurrentLevelTutorial())
        view.m_OrthographicsSize = GameSettings::TutorialOrthographicSize();
    PointsOfView::RotateTo(PointOfViewType::BUILD, 0.0f);
}

}  // namespace

void Panel_PointOfView::Created() {
    Connect(*m_RightView, this, &Panel_PointOfView::OnRightView);
    Connect(*m_LeftView, this, &Panel_PointOfView::OnLeftView);
    Connect(*m_CenterView, this, &Panel_PointOfView::OnCenterView);
}

void Panel_PointOfView::Enabled() {
    // Set only on opening. The handlers for the sides test the state again, which also covers
    // OnCycleView, as it calls them without a button.
    m_RightView->m_IsInteractable = m_LeftView->m_IsInteractable = IsWatchingRun();
    Update();
    // Place the tray below its button, wherever OverflowMenu has put that.
    const engine::Button& button = *GameUI::m_Instance->m_TopBar->m_PointOfViewButton;
    if (!button.IsActiveAndEnabled()) return;
    engine::Element& tray = *Object().Get<engine::Element>();
    tray.Place();  // updates the tray's size, because the screen's shape may have changed
    // Keeps the whole tray on the screen. With a tray 300 wide and a screen of 1920, its center
    // stays between 150 and 1770, so a button at 1850 puts it at 1770.
    const float minX = tray.PixelRect().width / 2.0f, maxX = engine::Screen::Size().x - minX;
    engine::Vector3 position = GetTransform().Position();
    position.x = engine::Clamp(button.GetElement().PixelRect().Center().x, minX, maxX);
    GetTransform().SetPosition(position);
}

void Panel_PointOfView::Update() {
    using enum PointOfViewType;
    // The top bar's button is passed along with the tray, so that a press on it is left to its own
    // handler.
    if (IsPressedOutside(*Object().Get<engine::Element>(),
                         *GameUI::m_Instance->m_TopBar->m_PointOfViewButton))
        return SetShown(*this, false);
    const std::pair<engine::Button*, PointOfViewType> views[] = {
        {m_LeftView, SIM_LEFT},
        {m_CenterView, IsWatchingRun() ? SIM_CENTER : BUILD},
        {m_RightView, SIM_RIGHT}};
    for (const auto& [button, view] : views)
        button->Object().Get<engine::Image>()->m_FrameWidth = PointsOfView::IsShown(view) ? 2.0f : 0.0f;
}

void Panel_PointOfView::OnRightView() {
    if (!IsWatchingRun()) return;
    PointsOfView::OnRightView();
    Close();
}

void Panel_PointOfView::OnLeftView() {
    if (!IsWatchingRun()) return;
    PointsOfView::OnLeftView();
    Close();
}

void Panel_PointOfView::OnCenterView() {
    if (IsWatchingRun())
        PointsOfView::OnCenterView();
    else
        FrameBuildView();
    Close();
}

void Panel_PointOfView::OnCycleView() {
    // A type that is neither side view, such as SIM_CENTER or BUILD, leads to the right view.
    if (Profile::m_PointOfViewType == PointOfViewType::SIM_RIGHT) return OnLeftView();
    if (Profile::m_PointOfViewType == PointOfViewType::SIM_LEFT) return OnCenterView();
    OnRightView();
}

void Panel_PointOfView::Close() {
    SetShown(*this, false);
    InterfaceAudio::PlayMenuBarToggle(false);
}
