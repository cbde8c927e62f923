/*
 * Fills and animates the window that introduces a level, and offers a tutorial when the player
 * closes it. Open activates the object, sets the animator's "visible" flag and refreshes icons and
 * texts. Closing just clears that flag; the object stays active until the animator reports the end
 * of the fade-out. Close adds the tutorial offer to CloseOnStateChange, which otherwise does the
 * whole work of closing. The contents are read from the global state of the level, the campaign
 * and the profile, so RefreshTexts can be repeated while the window is open.
 */
#include "ui/build/dialogs/Panel_LevelInfo.h"

#include <algorithm>

#include "bridge/Budget.h"
#include "bridge/MaterialAvailability.h"
#include "engine/content/FieldValues.h"
#include "engine/platform/Input.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ScrollView.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsFormat.h"
#include "game/build/GameStateBuild.h"
#include "game/input/GameStateCommonInput.h"
#include "input/Bindings.h"
#include "level/themes/ThemeStub.h"
#include "level/themes/ThemeStubs.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "progress/CampaignTutorial.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/checkpoints/VehicleRestartPhase.h"
#include "sim/checkpoints/VehicleRestartPhases.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/stages/Panel_Stages.h"
#include "ui/build/tooltips/ToolTipText.h"
#include "ui/popups/PopUpMessage.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_LevelInfo, Window, m_WorldIcon, m_Title, m_Budget, m_DescriptionFrame, m_Description,
                  m_MaxDescriptionHeight, m_RoadIcon, m_WoodIcon, m_SteelIcon, m_HydraulicIcon, m_RopeIcon,
                  m_CableIcon, m_SpringIcon, m_Stages, m_Legend, m_Cancel, m_LoadingBridgeIndicator,
                  m_ChallengeModeWaterMark, m_Animator, m_TitleSystemFont, m_DescriptionSystemFont)

namespace {

// Null outside campaign mode, even if m_CurrentLevel is set, so callers need just this one test.
const CampaignLevel* PlayedCampaignLevel() {
    return GameManager::GetGameMode() == GameMode::CAMPAIGN ? Campaign::m_CurrentLevel : nullptr;
}

std::string GetLevelDescription() {
    if (const CampaignLevel* level = PlayedCampaignLevel())
        return Bindings::ReplaceTags(level->GetLocalizedDescription());
    // The item counts only in workshop mode. In other modes the text is empty, and SetDescription
    // then hides the frame.
    const auto& item = Workshop::m_LastPlayedWorkshopItem;
    return item && GameManager::GetGameMode() == GameMode::WORKSHOP ? item->description : "";
}

// What the signs on the stages and on the level's stars and stop signs mean. Empty if there are none.
std::string DescribeLegend() {
    // A vehicle with the ordered flag but without checkpoints doesn't count, as there is no order
    // to explain.
    const bool hasOrder = std::ranges::any_of(Vehicles::m_Vehicles, [](const Vehicle* vehicle) {
        return vehicle->m_OrderedCheckpoints && !vehicle->m_Checkpoints.empty();
    });
    std::string legend;
    if (!VehicleRestartPhases::m_Phases.empty()) {
        // The first phase serves as the example for all of them. If its vehicle or its checkpoint
        // isn't found, this part of the legend is left out.
        const VehicleRestartPhase& first = *VehicleRestartPhases::m_Phases.front();
        const Vehicle* vehicle = Vehicles::FindByGuid(first.m_VehicleGuid);
        const Checkpoint* stop = Checkpoints::FindCheckpointForVehicleRestartPhase(first.m_Guid);
        if (vehicle && stop)
            legend = "<sprite name=\"play\"> " + Localize::Get("UI_LEVEL_INFO_GOES_ON",
                                                               vehicle->GetTextMeshString(),
                                                               stop->GetTextMeshString());
    }
    // The wider gap is needed only behind the restart part. With both parts the legend reads:
    // restart text, three spaces, "# ", order text. With the order alone it starts with "# ".
    if (hasOrder) legend += (legend.empty() ? "# " : "   # ") + Localize::Get("UI_EDIT_ORDERED");
    return legend;
}

// Finishing the basics leads to the first level of the first world, whichever level was open when
// the tutorial was offered.
void StartBasicsTutorial() {
    CampaignTutorial::Load(TutorialType::Basic);
    CampaignTutorial::SetLevelToLoadOnComplete(&CampaignWorlds::GetWorldByIndex(0)->m_Levels.at(0));
}

void StartHydraulicsTutorial() {
    // Read before the tutorial is loaded, so that the player returns to this level even if loading
    // changes m_CurrentLevel.
    const CampaignLevel* interrupted = Campaign::m_CurrentLevel;
    CampaignTutorial::Load(TutorialType::Hydraulics);
    CampaignTutorial::SetLevelToLoadOnComplete(interrupted);
}

// Asks whether to start a tutorial. Asks only once, whatever the player answers.
void OfferTutorial(const char* key, void (*start)(), bool& wasOffered) {
    PopUpMessage::Display(Localize::Get(key), start,
                          [] { GameStateBuild::m_ShowHydroTutorialLaterPopup = true; });
    // A reference to a field of Profile, so it must be set before Save writes the profile.
    wasOffered = true;
    Profile::Save();
}

// A hydraulic budget of 0 gives nothing to learn yet; the offer starts at 1.
bool HasNewHydraulics() {
    return GameManager::GetGameMode() == GameMode::CAMPAIGN && Budget::m_HydraulicBudget >= 1 &&
           !Profile::m_SeenHydraulicsTutorial;
}

// Makes at most one offer each time the window closes. A new player is asked about the basics, and
// the question about hydraulics waits for a later closing, when m_PlayedTutorial is set.
void MaybeOfferTutorial() {
    if (!Profile::m_PlayedTutorial)
        OfferTutorial("POPUP_TUTORIAL_BASICS", StartBasicsTutorial, Profile::m_PlayedTutorial);
    else if (HasNewHydraulics())
        OfferTutorial("POPUP_TUTORIAL_HYDRAULICS", StartHydraulicsTutorial,
                      Profile::m_SeenHydraulicsTutorial);
}

}  // namespace

void Panel_LevelInfo::Created() {
    Connect(*m_Cancel, this, &Panel_LevelInfo::Close);
}

// Forms a pair with Closed: the accent taken from m_SimButton here is given back there. Both test
// m_Instance, so neither relies on GameUI existing at that moment.
void Panel_LevelInfo::Opened() {
    m_LoadingBridgeIndicator->SetActive(false);
    if (GameUI::m_Instance) SetAccent(*GameUI::m_Instance->m_TopBar->m_SimButton, false);
}

void Panel_LevelInfo::Closed() {
    // Ends a drag that is still going on, so that it can't continue at the next opening.
    m_Drag.Cancel();
    if (GameUI::m_Instance) SetAccent(*GameUI::m_Instance->m_TopBar->m_SimButton, true);
}

void Panel_LevelInfo::Open() {
    // The next level can be loaded while the window still fades out from the last one.
    if (m_Animator->IsClosing()) Object().SetActive(false);
    // A window that is already open stays as it is, without a second sound or refresh.
    if (Object().IsActive()) return;
    Object().SetActive(true);
    m_Animator->SetBool("visible", true);
    EnableMaterialIcons();
    RefreshTexts();
    const CampaignLevel* level = PlayedCampaignLevel();
    // Outside the campaign the level is null, which hides the watermark.
    m_ChallengeModeWaterMark->SetActive(level && level->m_IsChallenge);
    InterfaceAudio::Play("ui_window_open");
}

// False from the start of the fade-out, although the object is still active then. So a second key
// press during the fade doesn't close the window again.
bool Panel_LevelInfo::IsOpen() const {
    return Object().IsActive() && !m_Animator->IsClosing();
}

// Repeats the conditions of Close and MaybeOfferTutorial. Change them together, or the forecast no
// longer matches what closing does.
bool Panel_LevelInfo::WillOfferTutorial() const {
    return IsOpen() && (!Profile::m_PlayedTutorial || HasNewHydraulics());
}

void Panel_LevelInfo::Close() {
    // CloseOnStateChange has the same test, but without this one a call on a closed window would
    // still offer a tutorial.
    if (!IsOpen()) return;
    CloseOnStateChange();
    MaybeOfferTutorial();
}

// Doesn't offer a tutorial, because a run or a menu follows. The next level will offer it.
void Panel_LevelInfo::CloseOnStateChange() {
    if (!IsOpen()) return;
    m_Animator->SetBool("visible", false);
    InterfaceAudio::Play("ui_window_close");
}

// The end of the fade-out. Deactivating the object any earlier would cut the animation short.
void Panel_LevelInfo::OnAnimationEventTransitionedOut() {
    Object().SetActive(false);
}

void Panel_LevelInfo::Update() {
    ProcessInput();
    m_Drag.ProcessCameraPan(*m_Stages);
    // Read again in every frame, because the autosave loads asynchronously and can finish while
    // the window is open.
    m_Cancel->Object().SetActive(!Campaign::m_AutoSaveLoadingAsync);
    m_LoadingBridgeIndicator->SetActive(Campaign::m_AutoSaveLoadingAsync);
}

void Panel_LevelInfo::ProcessInput() {
    using engine::KeyCode;
    if (GameStateCommonInput::IgnoreKeyboardInputForPanel(Object())) return;
    // ConsumePress comes last, so the LEVEL_INFO press is consumed only if neither Escape nor
    // Return went down in this frame.
    if (engine::Input::WentDown(KeyCode::Escape) || engine::Input::WentDown(KeyCode::Return) ||
        Bindings::ConsumePress(BindingType::LEVEL_INFO))
        Close();
    m_Drag.ProcessInput(*m_Stages, Type());
}

bool Panel_LevelInfo::PointerIsOverPanel() const {
    return GameUI::PointerOver(Type());
}

// The description comes last because it arranges the whole window and measures the result. Title,
// budget and legend must have their final text and visibility by then.
void Panel_LevelInfo::RefreshTexts() {
    SetTitle();
    SetBudget();
    const std::string legend = DescribeLegend();
    SetShown(*m_Legend, !legend.empty());
    m_Legend->SetText(legend);
    SetDescription();
}

void Panel_LevelInfo::SetTitle() {
    GameUI::SetAndEnableText(*m_Title, m_TitleSystemFont, GameManager::GetLevelTitle());
    const CampaignLevel* level = PlayedCampaignLevel();
    const CampaignWorld* world = level ? CampaignWorlds::GetWorldById(level->m_WorldId) : nullptr;
    // Each link can be missing: the campaign level, its world, the stub of the theme or the
    // sprite. The picture is then null and the icon is hidden, so the last level's icon can't
    // remain.
    const ThemeStubs::Stub theme = world ? ThemeStubs::GetStub(world->m_ThemeName) : nullptr;
    m_WorldIcon->m_Picture = theme ? theme->m_ThemeSprite : nullptr;
    m_WorldIcon->Object().SetActive(m_WorldIcon->m_Picture != nullptr);
    if (world) m_WorldIcon->Object().Get<ToolTipText>()->m_Text = Localize::Get(world->m_DisplayNameLocID);
}

void Panel_LevelInfo::SetBudget() {
    m_Budget->SetText(GameUI::MarkupForYellow(Localize::Get("UI_BUDGET_COLON")) + " " +
                      Utils::FormatCash(Budget::m_CashBudget));
}

void Panel_LevelInfo::SetDescription() {
    const std::string text = GetLevelDescription();
    m_DescriptionFrame->Object().SetActive(!text.empty());
    // No markup in texts that other players have written.
    m_Description->m_HasMarkup = PlayedCampaignLevel() != nullptr;
    GameUI::SetAndEnableText(*m_Description, m_DescriptionSystemFont, text);
    // The new text must be laid out before its height is read below; otherwise the frame would get
    // the height of the previous description.
    engine::Layout::Arrange(*Object().Get<engine::Element>());
    const float wanted = m_DescriptionFrame->Content()->Size().y;
    engine::Element& frame = m_DescriptionFrame->GetElement();
    // Fits the frame to the text up to the limit. With a limit of 100, a text 60 high gets a frame
    // of 60, and one 250 high gets 100 and is scrolled.
    frame.SetSize({frame.PreferredSize().x, std::min(wanted, m_MaxDescriptionHeight)});
    // Otherwise a new text could appear at the scroll position of the last one.
    m_DescriptionFrame->ScrollToTop();
}

void Panel_LevelInfo::EnableMaterialIcons() {
    using enum BridgeMaterialType;
    m_RoadIcon->SetActive(IsMaterialAvailable(ROAD));
    m_WoodIcon->SetActive(IsMaterialAvailable(WOOD));
    m_SteelIcon->SetActive(IsMaterialAvailable(STEEL));
    m_HydraulicIcon->SetActive(IsMaterialAvailable(HYDRAULICS));
    m_RopeIcon->SetActive(IsMaterialAvailable(ROPE));
    m_CableIcon->SetActive(IsMaterialAvailable(CABLE));
    m_SpringIcon->SetActive(IsMaterialAvailable(SPRING));
}

// Hides the icons whatever the level allows. The next Open or SetMaterials sets them from
// IsMaterialAvailable again.
void Panel_LevelInfo::DisableAllMaterialIcons() {
    for (const auto& icon :
         {m_RoadIcon, m_WoodIcon, m_SteelIcon, m_HydraulicIcon, m_RopeIcon, m_CableIcon, m_SpringIcon})
        icon->SetActive(false);
}
