/*
 * Runs the window in which the player picks a world by its tab and then a level from the list.
 * Open() shows the loading state, and MaybeFinishLoading() ends it as soon as the profile permits,
 * letting Init() choose tab and level. From then on, buttons, rows and keys lead to shared
 * handlers such as OnPlay() and OnCancel(). Challenge mode lives in GameManager, so Init() and
 * OnChallengesToggle() both have to bring the tabs, the list and the watermark in line with it.
 */
#include "ui/menus/campaign/Panel_Campaign.h"

#include <algorithm>

#include "bridge/BridgeCheat.h"
#include "engine/content/FieldValues.h"
#include "engine/platform/Input.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/GameManager.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "input/DeveloperConsole.h"
#include "input/PointerEvents.h"
#include "progress/Campaign.h"
#include "progress/CampaignTutorial.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/menus/MenuKeys.h"
#include "ui/menus/Panel_FileLoader.h"
#include "ui/menus/achievements/Panel_Achievements.h"
#include "ui/menus/campaign/Panel_CampaignTabButton.h"
#include "ui/menus/campaign/Panel_ReplayTutorial.h"
#include "ui/menus/main/Panel_MainMenuNew.h"
#include "ui/online/rankings/Panel_MyRankings.h"
#include "ui/popups/PopUpWarning.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_Campaign, MenuWindow, m_LoadingParent, m_RootParent, m_ChallengesToggle, m_WorldName,
                  m_FileLoader, m_ChallengeModeWaterMark, m_LockedWorldsNote, m_LockedChallengesNote,
                  m_Legend, m_FooterAndroid, m_FooterIOS, m_TabSelectedColor, m_TabUnSelectedColor,
                  m_TabButtons, m_PreloadedImage, m_RawImage, m_LevelName, m_LevelDescription, m_LevelBudget,
                  m_RoadIcon, m_WoodIcon, m_SteelIcon, m_HydraulicIcon, m_RopeIcon, m_CableIcon, m_SpringIcon,
                  m_UnlimitedBudgetToggle, m_UnlimitedMaterialToggle, m_CancelButton, m_ThumbnailButton,
                  m_PlayButton, m_AchievementsButton, m_LeaderboardsButton, m_LeaderboardsUnbreakingButton,
                  m_MyRankingsButton, m_ReplayTutorialButton, m_LeaderboardsUnbreakingText)

void Panel_Campaign::Created() {
    // Gives Init() a tab to fall back on when no tab matches the level. There must be at least one
    // tab.
    m_CurrentTab = m_TabButtons.front();
    ConnectRewardToggle(*m_UnlimitedBudgetToggle, &CampaignLevel::m_UnlimitedBudget);
    ConnectRewardToggle(*m_UnlimitedMaterialToggle, &CampaignLevel::m_UnlimitedMaterial);
}

void Panel_Campaign::Started() {
    ConnectEntry(*m_CancelButton, &Panel_Campaign::OnCancel);
    ConnectEntry(*m_PlayButton, &Panel_Campaign::OnPlay);
    ConnectEntry(*m_AchievementsButton, &Panel_Campaign::OnAchievements);
    ConnectEntry(*m_LeaderboardsButton, &Panel_Campaign::OnLeaderboards);
    ConnectEntry(*m_LeaderboardsUnbreakingButton, &Panel_Campaign::OnLeaderboardsUnbreaking);
    ConnectEntry(*m_MyRankingsButton, &Panel_Campaign::OnMyRankings);
    ConnectEntry(*m_ReplayTutorialButton, &Panel_Campaign::OnReplayTutorial);
    ConnectEntry(*m_ThumbnailButton, &Panel_Campaign::OnThumbnail);
    // Connected directly, because the handler needs the new value, which ConnectEntry() doesn't
    // pass on.
    m_ChallengesToggle->m_OnChange.Add(this, [this](bool isOn) { OnChallengesToggle(isOn); });
}

// Connects a toggle with a flag of the selected level. Listens to clicks, not to changes, because the toggle
// also changes when another level is selected.
void Panel_Campaign::ConnectRewardToggle(engine::Toggle& toggle, bool CampaignLevel::*flag) {
    toggle.Object().Get<PointerEvents>()->RegisterOnClickedDelegate([this, &toggle, flag] {
        InterfaceAudio::Play("ui_menu_select");
        // The level is looked up at the click, so the flag goes to the level selected then.
        // Without a selection, nothing is stored.
        if (CampaignLevel* level = GetSelectedLevel()) level->*flag = toggle.IsOn();
    });
}

void Panel_Campaign::Open(const std::string& levelID) {
    FadeIn();
    // Kept for Init(), which may run some frames later.
    m_OpenedLevelID = levelID;
    m_LoadingParent->SetActive(true);
    m_RootParent->SetActive(false);
    // If the progress is there already, the window is filled within this call and the loading
    // state is never drawn.
    MaybeFinishLoading();
}

void Panel_Campaign::MaybeFinishLoading() {
    // The active m_LoadingParent serves as the flag that Init() is still due. So Init() runs once
    // per Open(), though Update() comes here in each frame.
    if (!m_LoadingParent->IsActive() || !Profile::ProfileProgressReadAttempted()) return;
    m_LoadingParent->SetActive(false);
    m_RootParent->SetActive(true);
    m_Legend->SetActive(Campaign::m_CampaignProgress.GetNumCompletedLevels() > 0);
    Init(m_OpenedLevelID);
}

void Panel_Campaign::Init(const std::string& levelID) {
    engine::SkipDrawingThisFrame();  // filling the window takes long enough
    // Each opening starts without unlimited budget or material, whether it came from a level's
    // flag or from BridgeCheat.
    CampaignWorlds::ClearUnlimitedBudgetAndMaterialFlags();
    BridgeCheat::m_ForceUnlimitedBudget = BridgeCheat::m_ForceUnlimitedMaterial = false;
    // The player may have reset the progress in challenge mode. Then all worlds are locked, so leave that
    // mode.
    const auto isOpen = [](const auto& tab) { return !tab->IsWorldLocked() && tab->GetNumLevels() > 0; };
    // One open tab with levels is enough to keep the mode. This has to come before UpdateTabs()
    // and before the watermark and the toggle below, which show the mode.
    if (std::ranges::none_of(m_TabButtons, isOpen)) GameManager::m_ChallengeModeEnabled = false;
    UpdateTabs();
    const CampaignWorld* preferred = CampaignWorlds::GetWorldWithLevelId(levelID);
    // If no tab has the level's world, m_CurrentTab stays as it was.
    for (const auto& tab : m_TabButtons)
        if (&tab->World() == preferred) m_CurrentTab = tab;
    SelectTab(CurrentOrFirstOpenTab());
    SelectLevel(levelID);
    UpdateChallengesToggleRow();
    m_ChallengeModeWaterMark->SetActive(GameManager::m_ChallengeModeEnabled);
    m_ChallengesToggle->SetOn(GameManager::m_ChallengeModeEnabled);
    // A click from an earlier opening must not form a double click with the first one now.
    m_LastClickTime.Reset();
}

void Panel_Campaign::Update() {
    // Comes before the input, so that keys pressed in the frame in which loading ends already meet
    // a filled list.
    MaybeFinishLoading();
    if (m_LeaderboardsUnbreakingText->IsActiveAndEnabled())
        m_LeaderboardsUnbreakingText->SetText(Localize::Get("UI_LEADERBOARDS") + " (" +
                                              Localize::Get("UI_WORKSHOP_UNBREAKING") + ")");
    if (ReadsKeys()) ProcessInput();
    UpdateChallengesToggleRow();
}

// Nothing calls this at present.
bool Panel_Campaign::IgnoreKeyboardInput() {
    return DeveloperConsole::IsOpen();
}

void Panel_Campaign::ProcessInput() {
    // Evaluated ahead of the condition, because inside it || would skip ShouldClose() in a frame
    // where Escape goes down.
    const bool closes = m_ClickOutside.ShouldClose([this] { return !GameUI::PointerOver(Type()); });
    if (MenuKeys::Cancels() || closes) return OnCancel();
    // During loading there is no list to act on, so the player can only cancel.
    if (!m_RootParent->IsActive()) return;
    MenuKeys::Confirms() ? OnPlay() : ProcessListKeys();
}

void Panel_Campaign::ProcessListKeys() {
    // If keys for both directions are held, up gets the repeats: it is asked first and moves on
    // the timer that both share.
    if (MenuKeys::ScrollsUp()) SelectSlotAbove();
    if (MenuKeys::ScrollsDown()) SelectSlotBelow();
    if (!engine::Input::WentDown(engine::KeyCode::Tab)) return;
    InterfaceAudio::Play("ui_menu_select");
    SelectAdjacentTab(1);
}

// Rows and the thumbnail share m_LastClickTime, so call this once per click.
bool Panel_Campaign::IsDoubleClick() {
    return m_LastClickTime.DetectDoubleClick();
}

void Panel_Campaign::SlotClickedCallback(FileSlot& slot) {
    // Rows don't go through ConnectEntry(), so the check for closing is made here. Rows without a
    // level don't react.
    if (IsClosing() || !GetLevelForSlot(&slot)) return;
    // Asked even if the row isn't selected yet, so that the click that selects it can be the first
    // half of a double click. Two quick clicks on different rows only select the second.
    const bool isDoubleClick = IsDoubleClick();
    if (m_SelectedSlot != &slot) {
        SelectSlot(m_FileLoader->GetSlotIndex(&slot));
        InterfaceAudio::Play("ui_menu_select");
    } else if (isDoubleClick) {
        OnPlay();
    }
}

void Panel_Campaign::OnThumbnail() {
    if (IsDoubleClick()) OnPlay();
}

// Reached from the button, the Enter keys, and double clicks on a row or the thumbnail. Without a
// selected level it only beeps.
void Panel_Campaign::OnPlay() {
    const CampaignLevel* level = GetSelectedLevel();
    if (!level) return InterfaceAudio::PlayErrorBeep();
    InterfaceAudio::Play("ui_menu_select");
    if (!Campaign::LoadLevel(level))
        return PopUpWarning::Display(
            Localize::Get("WARN_LEVEL_LOAD_FAILED", level->GetLocalizedDisplayNameWithPrefix()));
    // Mode and state are switched only after the level has loaded; on failure, the menu stays open
    // behind the warning. The mode comes first, so that whatever SwitchToState() runs already
    // finds it.
    GameManager::SetGameMode(GameMode::CAMPAIGN);
    GameStateManager::SwitchToState(GameState::BUILD);
    Object().SetActive(false);  // at once, so that it doesn't fade out over the level's card
}

void Panel_Campaign::OnCancel() {
    Close();
    InterfaceAudio::Play("ui_menu_cancel");
    GameUI::m_Instance->m_MainMenuNew->Open(false);
}

void Panel_Campaign::OnAchievements() {
    InterfaceAudio::Play("ui_menu_select");
    // Doesn't close this menu itself: Panel_Achievements::Opened() does so, and its Close() opens
    // the menu again at the last loaded level.
    GameUI::m_Instance->m_Achievements->Open();
}

void Panel_Campaign::OnMyRankings() {
    InterfaceAudio::Play("ui_menu_select");
    const CampaignLevel* level = GetSelectedLevel();
    // Without a selected level, the rankings get an empty ID.
    GameUI::m_Instance->m_MyRankings->Open(level ? level->m_Id : "");
}

void Panel_Campaign::OnReplayTutorial() {
    InterfaceAudio::Play("ui_menu_select");
    GameUI::m_Instance->m_ReplayTutorial->Open();
    Close();
}

void Panel_Campaign::OnChallengesToggle(bool isOn) {
    InterfaceAudio::Play("ui_settings_toggle");
    // Set before the tabs are updated, because the mode affects which worlds are locked.
    GameManager::m_ChallengeModeEnabled = isOn;
    m_ChallengeModeWaterMark->SetActive(isOn);
    UpdateTabs();
    const int keptIndex = m_SelectedSlotIndex;
    SelectTab(CurrentOrFirstOpenTab());
    // Keeps the position in the list across the change of mode. Index 4 is selected again if the
    // new list has at least 5 rows; in a shorter one, the selection stays as SelectTab() left it.
    if (keptIndex < m_FileLoader->NumSlots()) SelectSlot(keptIndex);
}
