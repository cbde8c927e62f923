/*
 * Lets the player browse the ranks of ordinary or challenge levels and shows a picture and
 * description of the chosen one. Buttons, keys and the challenge toggle only change the drop-down
 * list; Update compares its caption with what is shown and loads what differs. Open sets the
 * toggle first, because PopulateLevelDropdown reads it, and selects the level once the list is
 * filled.
 */
#include "ui/online/rankings/Panel_Leaderboards.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/platform/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/controls/DropDown.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/GameManager.h"
#include "foundation/TextOrder.h"
#include "input/Bindings.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/MenuKeys.h"
#include "ui/menus/campaign/Panel_Campaign.h"
#include "ui/online/rankings/Panel_LeaderboardExtended.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_Leaderboards, LeaderboardWindow, m_NextButton, m_PrevButton, m_ChallengesToggle,
                  m_Thumbnail, m_LevelDescription)

void Panel_Leaderboards::Created() {
    ConnectEntry(*m_CancelButton, &Panel_Leaderboards::Close);
    ConnectEntry(*m_NextButton, &Panel_Leaderboards::OnNext);
    ConnectEntry(*m_PrevButton, &Panel_Leaderboards::OnPrev);
    m_ChallengesToggle->m_OnChange.Add(this, [this](bool) { OnChallengesToggleChanged(); });
}

void Panel_Leaderboards::Open(const std::string& levelId) {
    FadeIn();
    if (Panel_Campaign& campaign = *GameUI::m_Instance->m_Campaign; IsShown(campaign)) campaign.Close();
    m_ChallengesToggle->Object().Parent()->SetActive(Campaign::IsChallengeModeUnlocked());
    if (!levelId.empty()) {
        const CampaignLevel* level = CampaignWorlds::GetLevelFromId(levelId);
        // An id without a campaign level switches to the ordinary levels, while an empty id leaves
        // the toggle as it was.
        m_ChallengesToggle->SetOn(level && level->m_IsChallenge);
    }
    PopulateLevelDropdown();
    m_ShownLevelId.clear();  // so that the description follows a change of the language
    if (!levelId.empty()) {
        SelectLevelWithId(levelId);
        m_LeaderboardExtended->Open(levelId);
    }
    m_LevelIdToSelectOnClose = levelId;
}

void Panel_Leaderboards::Close() {
    GameUI::m_Instance->m_Campaign->Open(m_LevelIdToSelectOnClose);
    FadeOut();
    InterfaceAudio::Play("ui_menu_cancel");
}

void Panel_Leaderboards::Update() {
    if (ReadsKeys()) ProcessInput();
    MaybeRefreshLeaderboard();
    ShowChosenLevel();
    // Runs after the refresh, so a load that starts in this frame hides the watermark at once.
    m_WaterMark->SetActive(m_ChallengesToggle->IsOn() && !m_LeaderboardExtended->DownloadInProgress());
}

void Panel_Leaderboards::ProcessInput() {
    using engine::KeyCode, engine::Input::WentDown;
    if (WentDown(KeyCode::LeftArrow) || WentDown(KeyCode::A)) OnPrev();
    if (WentDown(KeyCode::RightArrow) || WentDown(engine::LetterKey('D'))) OnNext();
    if (MenuKeys::Cancels()) Close();
}

void Panel_Leaderboards::ShowChosenLevel() {
    const CampaignLevel* level = CampaignWorlds::GetLevelFromId(ChosenLevelId());
    // The exchange returns the id shown before, so the picture is loaded when the level changes
    // and not in each frame. If the caption names no level, the last picture stays.
    if (!level || std::exchange(m_ShownLevelId, level->m_Id) == level->m_Id) return;
    m_Thumbnail->m_Picture = engine::Picture::Load(level->GetThumbnailName());
    SetShown(*m_Thumbnail, m_Thumbnail->m_Picture != nullptr);
    m_LevelDescription->SetText(Bindings::ReplaceTags(level->GetLocalizedDescription()));
}

void Panel_Leaderboards::StepLevel(int step) {
    const int count = static_cast<int>(m_LevelDropdown->Options().size());
    // Adding count keeps the dividend from going negative: with 5 levels, step -1 from 0 gives 4 %
    // 5 = 4, and step 1 from 4 gives 10 % 5 = 0. An empty list would divide by zero.
    if (count > 0) SetLevelFilterByIndex((m_LevelDropdown->Value() + step + count) % count);
    InterfaceAudio::Play("ui_menu_select");
}

void Panel_Leaderboards::OnChallengesToggleChanged() {
    InterfaceAudio::Play("ui_menu_select");
    // Read before the list is replaced, so that the level of the same name, or one whose name
    // contains it, can be selected in the other list.
    const std::string caption = m_LevelDropdown->Caption()->Text();
    PopulateLevelDropdown();
    SelectLevelNamed(caption);
}

void Panel_Leaderboards::PopulateLevelDropdown() {
    std::vector<Option> options;
    for (const CampaignWorld& world : CampaignWorlds::Instance().m_Worlds) {
        if (world.IsSecretWorld() && !GameManager::IsSecretWorldUnlocked()) continue;
        for (const CampaignLevel& level :
             m_ChallengesToggle->IsOn() ? world.m_ChallengeLevels : world.m_Levels)
            options.push_back({level.GetLocalizedDisplayNameWithPrefix(), level.m_Id});
    }
    // Equal names keep the order of the worlds.
    std::ranges::stable_sort(options, ComesBefore, &Option::text);
    SetOptions(options);
}
