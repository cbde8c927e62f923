/*
 * Keeps a queue of campaign news and shows it one window at a time, often with an offer to go to
 * another level. Add fills the queue; Tell removes the first entry and hands it to a pop-up,
 * together with what the caller wants done afterwards. TellWhereThereIsRoom does this unasked, but
 * only where HasRoom finds that a window fits in. FindLevelLeft picks the next level to offer, and
 * GoTo opens a level.
 */
#include "ui/build/results/CampaignNews.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Localize.h"
#include "game/GameManager.h"
#include "game/GameStateMainMenu.h"
#include "game/GameStateManager.h"
#include "game/input/GameStateCommonInput.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/ActivePanels.h"
#include "ui/menus/campaign/Panel_Campaign.h"
#include "ui/menus/main/Panel_MainMenuNew.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/popups/PopUpTwoChoices.h"
#include "view/audio/InterfaceAudio.h"

namespace {

using OnAnswer = std::function<void()>;

bool IsInMenus() {
    return GameStateManager::GetState() == GameState::MAIN_MENU;
}

void OpenMenuOfChallenges(const CampaignWorld& world) {
    GameManager::m_ChallengeModeEnabled = true;
    // Needs a world with at least one challenge. From outside the menus, the level is left for the
    // main menu to select on entry; inside them, the campaign menu opens on it directly.
    const CampaignLevel& first = world.m_ChallengeLevels.front();
    if (!IsInMenus()) {
        GameStateMainMenu::m_SelectCampaignLevelOnEnter = &first;
        return GameStateManager::SwitchToState(GameState::MAIN_MENU);
    }
    const GameUI& ui = *GameUI::m_Instance;
    if (IsShown(*ui.m_MainMenuNew)) ui.m_MainMenuNew->Close(false);
    ui.m_Campaign->Open(first.m_Id);
}

std::string NameOf(const CampaignWorld& world) {
    return Localize::Get(world.m_DisplayNameLocID);
}

void AnnounceChallenges(const CampaignWorld& world, OnAnswer goOn) {
    const std::string news =
        Localize::Get("UI_CHALLENGES_OPEN", NameOf(world), std::to_string(world.m_ChallengeLevels.size()));
    // Once the secret world is unlocked, the offer leads there instead of to the challenges.
    // Taking either offer doesn't call goOn, which belongs to the other button. The callbacks hold
    // a reference to the world, so it must outlive the pop-up.
    if (!GameManager::IsSecretWorldUnlocked())
        return PopUpTwoChoices::Display(
            news, Localize::Get("TOOLTIP_CHALLENGES"), Localize::Get("UI_LATER"),
            [&world] { OpenMenuOfChallenges(world); }, std::move(goOn));
    // These were the last marks that the secret world waited for.
    const CampaignWorld& secret = CampaignWorlds::Instance().m_Worlds.back();
    PopUpTwoChoices::Display(
        news + "\n" + Localize::Get("UI_SECRET_WORLD_OPEN", NameOf(secret)), Localize::Get("UI_GO_THERE"),
        Localize::Get("UI_LATER"), [&secret] { CampaignNews::GoTo(secret.m_Levels.front()); },
        std::move(goOn));
}

bool IsOpen(const CampaignLevel& level) {
    if (level.m_IsChallenge) return CampaignWorlds::GetWorldById(level.m_WorldId)->IsChallengeModeUnlocked();
    return !level.IsSecretWorldLevel() || GameManager::IsSecretWorldUnlocked();
}

// The first open level that doesn't have this grade yet. Starts the search at `from`, or at the first level
// of its world, and continues with the first level after the last.
const CampaignLevel* FindBelow(CampaignLevelStatus grade, std::vector<CampaignLevel*> levels,
                               const CampaignLevel& from) {
    // The levels are taken by value because they are reordered here. With A1, A2, B1, B2 and a
    // start at B1, the order becomes B1, B2, A1, A2. A level from the other list isn't found by
    // address, so the search then begins at its world's first level.
    auto start = std::ranges::find(levels, &from);
    if (start == levels.end()) start = std::ranges::find(levels, from.m_WorldId, &CampaignLevel::m_WorldId);
    std::ranges::rotate(levels, start);
    const auto found = std::ranges::find_if(levels, [&](const CampaignLevel* level) {
        return Campaign::m_CampaignProgress.GetLevelStatus(level->m_Id) < grade && IsOpen(*level);
    });
    return found == levels.end() ? nullptr : *found;
}

void PraiseForWorld(const CampaignWorld& world, OnAnswer goOn) {
    const std::string praise = Localize::Get("UI_WORLD_COMPLETE", NameOf(world));
    // Starting from the last challenge lets the search among the challenges move on to the
    // following world. If it ends in this same world or finds nothing, there is no other world to
    // offer and the praise stands alone.
    const CampaignLevel* next = CampaignNews::FindLevelLeft(world.m_ChallengeLevels.back());
    if (!next || next->m_WorldId == world.m_Id) return PopUpMessage::DisplayOkOnly(praise, std::move(goOn));
    const CampaignWorld& nextWorld = *CampaignWorlds::GetWorldById(next->m_WorldId);
    PopUpTwoChoices::Display(
        praise + "\n" + Localize::Get("UI_NEXT_WORLD", NameOf(nextWorld)),
        Localize::Get("TOOLTIP_NEXT_LEVEL_BUTTON"), Localize::Get("UI_LATER"),
        [next] { CampaignNews::GoTo(*next); }, std::move(goOn));
}

// News offers ways to other levels. So it doesn't appear in the player's own levels or in a tutorial.
bool CanBeToldHere() {
    return IsInMenus() ||
           (GameManager::GetGameMode() == GameMode::CAMPAIGN && !GameManager::IsCurrentLevelTutorial());
}

// In the menus, there is only room over the main menu and the campaign menu.
bool HasRoom() {
    if (!CanBeToldHere()) return false;
    const GameUI& ui = *GameUI::m_Instance;
    if (IsInMenus())
        return !ActivePanels::AreLeaving() && (ActivePanels::IsTopPanel(ui.m_MainMenuNew->Object()) ||
                                               ActivePanels::IsTopPanel(ui.m_Campaign->Object()));
    // A window must not interrupt a pending change of state, or anything that the player is
    // carrying or dragging.
    return GameStateManager::GetState() == GameState::BUILD &&
           GameStateManager::GetPendingState() == GameState::INVALID &&
           !GameStateCommonInput::IgnoreKeyboardInput() && !GameStateCommonInput::PointerCarriesSomething() &&
           !engine::Input::IsMouseHeld(0);
}

}  // namespace

void CampaignNews::Add(Kind kind, const CampaignWorld& world) {
    m_Waiting.push_back({kind, &world});
}

void CampaignNews::Tell(OnAnswer goOn) {
    if (m_Waiting.empty() || !CanBeToldHere()) return goOn();
    // Copied, since pop_front destroys the entry. The news leaves the queue before its pop-up
    // opens, so it isn't told again if the player closes that with Escape.
    const News news = m_Waiting.front();
    m_Waiting.pop_front();
    switch (news.kind) {
        case Kind::ChallengesOpen:
            return AnnounceChallenges(*news.world, std::move(goOn));
        case Kind::WorldComplete:
            return PraiseForWorld(*news.world, std::move(goOn));
        case Kind::CampaignComplete:
            return PopUpMessage::DisplayOkOnly(SayFarewell(), std::move(goOn));
    }
}

bool CampaignNews::Take(Kind kind) {
    if (m_Waiting.empty() || m_Waiting.front().kind != kind) return false;
    m_Waiting.pop_front();
    return true;
}

// Bridges come before marks, and the levels of the worlds before their challenges.
const CampaignLevel* CampaignNews::FindLevelLeft(const CampaignLevel& from) {
    // The grade is the outer loop, so an open challenge without a bridge in a late world still
    // comes before missing marks in the first.
    for (const auto grade : {CampaignLevelStatus::PASS, CampaignLevelStatus::UNDER_BUDGET_NO_BREAKS})
        for (const auto* levels : {&CampaignWorlds::m_AllLevels, &CampaignWorlds::m_AllChallengeLevels})
            if (const CampaignLevel* level = FindBelow(grade, *levels, from)) return level;
    return nullptr;
}

std::string CampaignNews::SayWhatIsLeft(const CampaignLevel& level) {
    const bool hasBridge = Campaign::m_CampaignProgress.HasCompletedLevel(level.m_Id);
    return Localize::Get(hasBridge ? "UI_MARKS_LEFT" : "UI_BRIDGE_LEFT",
                         level.GetLocalizedDisplayNameWithPrefix());
}

bool CampaignNews::GoTo(const CampaignLevel& level) {
    // The current bridge is saved before another level is loaded. If loading fails, the game mode,
    // the state and the menu are left as they were.
    if (GameStateManager::GetState() == GameState::BUILD) GameManager::AutoSave();
    if (!Campaign::LoadLevel(&level)) {
        InterfaceAudio::PlayErrorBeep();
        return false;
    }
    GameManager::m_ChallengeModeEnabled = level.m_IsChallenge;
    GameManager::SetGameMode(GameMode::CAMPAIGN);
    GameStateManager::SwitchToState(GameState::BUILD);
    if (Panel_Campaign& menu = *GameUI::m_Instance->m_Campaign; IsShown(menu)) menu.Close();
    return true;
}

std::string CampaignNews::SayFarewell() {
    // Counts all levels and challenges of the campaign, not the player's progress.
    const size_t numBridges =
        CampaignWorlds::m_AllLevels.size() + CampaignWorlds::m_AllChallengeLevels.size();
    return "<size=150%>" + GameUI::MarkupForYellow(Localize::Get("UI_LAST_RIVER")) + "</size>\n" +
           Localize::Get("UI_CAMPAIGN_COMPLETE", std::to_string(numBridges));
}

void CampaignNews::TellWhereThereIsRoom() {
    // The function passed here is empty, and calling it would throw. Both conditions together rule
    // out the early branch of Tell that calls it at once.
    if (IsWaiting() && HasRoom()) Tell({});
}
