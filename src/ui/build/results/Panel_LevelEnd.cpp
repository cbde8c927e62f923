/*
 * Carries what both dialogs at the end of a run share: fading in and out, the title, the replay,
 * the size and place on the screen, and the exit that suits the game mode. A derived Open calls
 * FadeIn, sets m_Height, then fits the height and picks the corner, in that order. FadeOut only
 * starts the animation, and the window is hidden when OnAnimationEventTransitionedOut runs. Until
 * then clicks still arrive, but ReadsKeys turns keys away.
 */
#include "ui/build/results/Panel_LevelEnd.h"

#include <algorithm>
#include <utility>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/platform/Device.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "foundation/GameManager.h"
#include "foundation/GameState.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "game/GameStateMainMenu.h"
#include "game/input/GameStateCommonInput.h"
#include "input/BindingType.h"
#include "input/GameInput.h"
#include "level/Sandbox.h"
#include "online/rankings/WeeklyChallenges.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/help/Panel_Tip.h"
#include "ui/build/results/Panel_Replay.h"
#include "ui/build/tooltips/ToolTipLocalizationKey.h"
#include "ui/build/tooltips/ToolTipText.h"
#include "ui/online/gallery/Panel_ShareReplay.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/streaming/Panel_KeloTwitchAutoPlay.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"
#include "view/Cameras.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_LevelEnd, Window, m_ReplayPanel, m_LevelNameText, m_LevelNameTextSystemFont,
                  m_ExitToolTipText, m_CancelButton, m_RetryButton, m_ExitButton, m_ShareButton, m_Animator,
                  m_Texts)

namespace {

// How many vehicles and how many of the bridge's joints lie behind a dialog at the bottom of the picture.
// What has sunk out of the picture counts where it went down.
std::pair<ptrdiff_t, ptrdiff_t> CountCovered(const engine::Rect& dialog) {
    const auto covers = [&](engine::Vector3 point) {
        const engine::Vector3 pixel = Cameras::MainCamera()->WorldToScreen(point);
        return dialog.Contains({pixel.x, std::max(pixel.y, 0.0f)});
    };
    const auto coversWheels = [&](const Vehicle* vehicle) {
        // Both lower corners are tested, so a vehicle with one end hidden counts, and it counts
        // once even if both are covered.
        const engine::Box box = vehicle->ComputeBounds();
        return covers(box.Min()) || covers({box.Max().x, box.Min().y, box.Min().z});
    };
    const auto coversJoint = [&](const BridgeJoint* joint) {
        return joint->IsActive() && covers(joint->Position());
    };
    // Pairs compare by their first number and then by the second, so vehicles outweigh joints: {1,
    // 9} is less than {2, 0}. Joints decide only between equal numbers of vehicles.
    return {std::ranges::count_if(Vehicles::m_Vehicles, coversWheels),
            std::ranges::count_if(BridgeJoints::m_Joints, coversJoint)};
}

}  // namespace

Panel_LevelEnd::Panel_LevelEnd() {
    m_Group = WindowGroup::LevelEnd;
    m_BlocksKeys = WindowBlocksKeys::Always;
}

void Panel_LevelEnd::Created() {
    // OnExit is virtual, so this connection reaches the override in Panel_LevelComplete as well.
    Connect(*m_ExitButton, this, &Panel_LevelEnd::OnExit);
    Connect(*m_ShareButton, this, &Panel_LevelEnd::OnShare);
}

void Panel_LevelEnd::Closed() {
    // Undoes what FadeIn did to this button.
    if (GameUI::m_Instance) SetAccent(*GameUI::m_Instance->m_TopBar->m_ExitSimButton, true);
}

bool Panel_LevelEnd::FadeIn() {
    const GameUI& ui = *GameUI::m_Instance;
    m_FrameOpened = engine::Time::FrameCount();
    SetShown(*this, true);
    m_Animator->SetBool("visible", true);
    SetAccent(*ui.m_TopBar->m_ExitSimButton, false);
    SetExitButtonTooltip();
    SetShown(*m_ShareButton, false);
    // Runs the override of the derived class, which also fits the dialog, with whatever m_Height
    // it had before.
    RefreshTexts();
    if (IsShown(*ui.m_Tip)) ui.m_Tip->Close();

    const bool hasReplay =
        m_ReplayPanel->Show(!ui.m_KeloTwitchMain->m_AutoPlayPanel->Object().IsActiveInTree());
    SetShown(*m_ReplayPanel, hasReplay);
    m_ReplayPanel->DisableTimelineMarkers();
    return hasReplay;
}

void Panel_LevelEnd::RefreshTexts() {
    const std::string title = GameManager::GetLevelTitle();
    GameUI::SetAndEnableText(*m_LevelNameText, m_LevelNameTextSystemFont, title);
    if (title.empty()) SetShown(*m_LevelNameText, false);
}

void Panel_LevelEnd::FitHeightToTexts(engine::Element& dialog) const {
    constexpr float UsualHeight = 82.0f;
    engine::Element& texts = m_Texts->GetElement();
    // m_Height already contains the usual 82 for the texts, so only the surplus is added: with an
    // m_Height of 220, texts of 112 make the dialog 250 high, and texts of 60 leave it at 220.
    const float height = std::max(m_Texts->PreferredHeight(texts.LocalRect().width), UsualHeight);
    texts.SetSize({texts.Size().x, height});
    dialog.SetSize({Width, m_Height + height - UsualHeight});
}

// On a phone, the dialog takes up much of the screen, so it goes to the lower corner where it hides less.
void Panel_LevelEnd::MoveToFreeCorner(const engine::Element& dialog) {
    constexpr float Margin = 16.0f, MarksHeight = 30.0f;
    engine::Element& panel = *Object().Get<engine::Element>();
    // CountCovered works in screen pixels, so the size is converted from canvas units. At 2 pixels
    // per unit, a dialog of 400 x 220 takes up 832 x 532, with the margin and the marks included.
    const engine::Vector2 size =
        (dialog.Size() + engine::Vector2(Margin, Margin + MarksHeight)) * panel.GetCanvas()->PixelsPerUnit();
    const engine::Rect left{0.0f, 0.0f, size.x, size.y};
    const engine::Rect right{engine::Screen::Size().x - size.x, 0.0f, size.x, size.y};
    // Other devices skip the counting and use the right corner, which also wins a tie.
    const bool isLeft = engine::Device::IsPhone() && CountCovered(left) < CountCovered(right);
    const engine::Vector2 corner(isLeft ? 0.0f : 1.0f, 0.0f);
    // Both anchors sit in the same corner, so the position is an offset from it, and the sign of
    // the margin must point into the screen.
    panel.SetAnchors({corner, corner});
    panel.SetPosition({isLeft ? Margin : -Margin, panel.Position().y});
}

void Panel_LevelEnd::FadeOut() {
    m_Animator->SetBool("visible", false);
}

// The dialog can still be clicked while it fades out, when the run is already over. Then OnExitSim, which
// returns to the previous state, would start it again.
void Panel_LevelEnd::LeaveRun() {
    if (GameStateManager::GetState() == GameState::SIM) GameUI::m_Instance->m_TopBar->OnExitSim();
}

void Panel_LevelEnd::OnAnimationEventTransitionedOut() {
    m_ReplayPanel->Hide();
    SetShown(*this, false);
}

bool Panel_LevelEnd::IsSharing() {
    return GameUI::m_Instance && IsShown(*GameUI::m_Instance->m_ShareReplay);
}

bool Panel_LevelEnd::ReadsKeys() const {
    // m_Open stays true during the fade, so IsClosing is what stops a second key press from
    // triggering a handler again.
    return m_Open && m_FrameOpened != engine::Time::FrameCount() && !m_Animator->IsClosing() &&
           !GameStateCommonInput::IgnoreKeyboardInputForPanel(Object());
}

bool Panel_LevelEnd::RetryKeyWentDown() {
    // Escape doesn't exit the level: both dialogs answer these keys by leaving the run.
    return GameInput::JustPressed(BindingType::START_SIM) || engine::Input::WentDown(engine::KeyCode::Escape);
}

// Weekly challenges are workshop levels, too, but the player opens them from the main menu.
bool Panel_LevelEnd::CameFromWorkshop() {
    const auto& item = Workshop::m_LastPlayedWorkshopItem;
    // A true result also means that there is an item, and callers rely on this when they
    // dereference it.
    return GameManager::GetGameMode() == GameMode::WORKSHOP && item &&
           !WeeklyChallenges::IsAWeeklyChallenge(item->id);
}

void Panel_LevelEnd::SetExitButtonTooltip() {
    using enum ToolTipLocalizationKey;
    // The cases must stay in the same order as in OnExit, so that the tooltip names the place to
    // which the button leads.
    m_ExitToolTipText->m_LocalizationKey = GameManager::GetGameMode() == GameMode::CAMPAIGN
                                               ? PAUSEMENU_EXIT_TO_CAMPAIGN_MENU
                                           : CameFromWorkshop() ? TOOLTIP_EXIT_TO_WORKSHOP
                                                                : TOOLTIP_MAIN_MENU;
}

void Panel_LevelEnd::OnExit() {
    const GameMode mode = GameManager::GetGameMode();
    if (mode == GameMode::CAMPAIGN) return ExitToWorldsMenu();
    if (CameFromWorkshop()) return ExitToWorkshop();
    // Weekly challenges end up here too and go straight to the main menu. Only a sandbox with
    // unsaved changes asks first.
    if (mode != GameMode::SANDBOX || !Sandbox::m_UnsavedChanges) return ExitToMainMenu();
    InterfaceAudio::Play("ui_window_open");
    PopUpMessage::AskBeforeLoss(Localize::Get("POPUP_EXIT_SANDBOX_LOSE_CHANGES"),
                                [this] { ExitToMainMenu(); });
}

void Panel_LevelEnd::ExitToWorldsMenu() {
    // Has to precede the switch, so that the value is in place when the main menu is entered.
    GameStateMainMenu::m_SelectCampaignLevelOnEnter = Campaign::m_CurrentLevel;
    GameStateManager::SwitchToState(GameState::MAIN_MENU);
}

// The workshop opens over this dialog. The run continues in the background.
void Panel_LevelEnd::ExitToWorkshop() {
    ReturnToWorkshop();
}

void Panel_LevelEnd::ExitToMainMenu() {
    FadeOut();
    GameStateManager::SwitchToState(GameState::MAIN_MENU);
}

void Panel_LevelEnd::OnShare() {
    // Makes IsSharing true, on which the Update of either dialog hides its content until this
    // panel closes.
    SetShown(*GameUI::m_Instance->m_ShareReplay, true);
    InterfaceAudio::Play("ui_fail_share");
}
