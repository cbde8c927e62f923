/*
 * Holds the level's workshop entry, moves it to and from a WorkshopProxy, and publishes it. Submit
 * packs the stored texts and tags with the current budget and the layout and starts the upload.
 * The answer comes back to OnSubmitComplete, which passes the ids to SaveIds and so to the level's
 * file. Submit sends m_Tags as they stand, so SetTags has to run first.
 */
#include "online/workshop/WorkshopSubmit.h"

#include <algorithm>

#include "bridge/Budget.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "engine/core/Log.h"
#include "foundation/FileErrors.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "level/Sandbox.h"
#include "level/SandboxSettings.h"
#include "online/client/TnManager.h"
#include "online/workshop/Workshop.h"
#include "online/workshop/WorkshopPreview.h"
#include "online/workshop/WorkshopUpload.h"
#include "online/workshop/WorkshopUploadBody.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "sim/events/EventTimelines.h"
#include "sim/vehicles/Vehicles.h"
#include "ui/GameUI.h"
#include "ui/popups/Panel_Status.h"
#include "ui/popups/PopUpWarning.h"

void WorkshopSubmit::Init() {
    WorkshopPreview::Init();
    Reset();
}

void WorkshopSubmit::Reset() {
    Deserialize({});
}

// Covers the same six fields as Deserialize. A field added to only one of them would not survive
// the round trip.
WorkshopProxy WorkshopSubmit::Serialize() {
    WorkshopProxy proxy;
    proxy.m_Id = m_Id;
    proxy.m_LeaderboardId = m_LeaderboardId;
    proxy.m_Title = m_Title;
    proxy.m_Description = m_Description;
    proxy.m_Tags = m_Tags;
    proxy.m_AutoPlay = m_AutoPlay;
    return proxy;
}

void WorkshopSubmit::Deserialize(const WorkshopProxy& proxy) {
    m_Id = proxy.m_Id;
    m_LeaderboardId = proxy.m_LeaderboardId;
    m_Title = proxy.m_Title;
    m_Description = proxy.m_Description;
    m_Tags = proxy.m_Tags;
    m_AutoPlay = proxy.m_AutoPlay;
    m_RanSimulation = false;  // the verdict of an unfinished test run doesn't apply to this level
}

void WorkshopSubmit::SetTags(bool autoPlay) {
    // A hydraulics phase without pistons, or pistons without a phase, doesn't earn the tag.
    const bool hasHydraulics = EventTimelines::ContainsHydraulicsPhase() && Pistons::GetNumPistons() > 0;
    m_Tags.clear();
    if (autoPlay) m_Tags.emplace_back(Workshop::AUTOPLAY_TAG);
    if (hasHydraulics) m_Tags.emplace_back(Workshop::HYDRAULICS_TAG);
    if (Budget::m_CashBudget == Budget::UNLIMITED_CASH_BUDGET)
        m_Tags.emplace_back(Workshop::UNLIMITED_BUDGET_TAG);
    if (SandboxSettings::m_Unbreakable) m_Tags.emplace_back(Workshop::UNBREAKING_TAG);
    if (hasHydraulics && SandboxSettings::m_HydraulicControllerEnabled)
        m_Tags.emplace_back(Workshop::HYDRAULIC_CONTROLLER_TAG);
}

void WorkshopSubmit::Submit(const engine::Bytes& previewBytes, const SandboxLayoutData& layout) {
    const WorkshopUploadBody body(m_Title, m_Description, Budget::m_CashBudget,
                                  Budget::BuildDisplayListOfResources(), m_Tags, layout.SerializeBinary(),
                                  previewBytes);
    // Opened before the upload starts, because OnSubmitComplete completes this same panel.
    GameUI::m_Instance->m_Status->Open(Localize::Get("UI_STATUS_SUBMITTING_TO_WORKSHOP"));
    // An empty id makes a new item. m_Id itself isn't touched here, so a failed upload leaves the
    // level tied to its old item.
    WorkshopUpload::UploadLevelAsync(m_ForceCreate ? std::string() : m_Id, body, OnSubmitComplete);
}

void WorkshopSubmit::OnSubmitComplete(const std::string& itemId, const std::string& leaderboardId,
                                      const std::string& failureMessage) {
    Panel_Status& status = *GameUI::m_Instance->m_Status;
    // Once the player has left the sandbox, the ids aren't stored even if the service sent them,
    // since SaveIds writes to whatever level is current.
    if (itemId.empty() || GameStateManager::GetState() != GameState::SANDBOX) {
        status.Complete(Localize::Get(TnManager::IsOffline() ? "UI_STATUS_SUBMIT_WORKSHOP_NETWORK ERROR"
                                                             : "UI_STATUS_SUBMIT_WORKSHOP_FAILED"));
        return engine::LogWarning("Submit To Workshop Failure: " + failureMessage);
    }
    status.Complete(Localize::Get("UI_STATUS_SUBMIT_WORKSHOP_SUCCESS"));
    SaveIds(itemId, leaderboardId);
}

void WorkshopSubmit::SaveIds(const std::string& itemId, const std::string& leaderboardId) {
    m_Id = itemId;
    m_LeaderboardId = leaderboardId;
    SaveLevelIfNamed();
}

// For a level without a name nothing is written, so its ids stay in memory only. The callback
// holds its own copy of the name, so a warning names the level that was saved even if another is
// current by then.
void WorkshopSubmit::SaveLevelIfNamed() {
    const std::string& name = Sandbox::m_CurrentLayoutName;
    if (name.empty()) return;
    SandboxLayout::Save(Sandbox::m_CurrentLayoutFileName, name).Then([name](engine::FileResult result) {
        if (!result) PopUpWarning::Display(FileErrors::DescribeFailedSave(name, result));
    });
}

bool WorkshopSubmit::VehiclesInLevel() {
    return Vehicles::m_Vehicles.begin() != Vehicles::m_Vehicles.end();
}

// Inactive edges don't count, so a list that isn't empty can still mean that there is no bridge.
bool WorkshopSubmit::BridgeInLevel() {
    const auto& edges = BridgeEdges::m_Edges;
    return std::ranges::any_of(edges, [](const BridgeEdge* edge) { return edge->IsActive(); });
}
