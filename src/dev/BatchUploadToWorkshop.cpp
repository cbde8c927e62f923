/*
 * Goes through the saved levels one at a time, loading each into the editor and uploading it from
 * there. BatchUploadAll collects the file names, and Process advances a small state machine with
 * each call: load, let one call pass, upload. After an upload, Process does nothing until
 * OnSubmitComplete clears m_WaitingForSubmitToComplete, so there is one submission at a time. All
 * state is static, and the loaded level is shared with the editor.
 */
#include "dev/BatchUploadToWorkshop.h"

#include <utility>

#include "bridge/Budget.h"
#include "engine/core/Log.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "level/Sandbox.h"
#include "online/workshop/WorkshopPreview.h"
#include "online/workshop/WorkshopSubmit.h"
#include "online/workshop/WorkshopUpload.h"
#include "online/workshop/WorkshopUploadBody.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "ui/GameUI.h"
#include "ui/popups/Panel_Status.h"

void BatchUploadToWorkshop::BatchUploadAll() {
    if (GameStateManager::GetState() != GameState::SANDBOX)
        return engine::LogInfo("Batch Upload must be run from Sandbox Mode");
    m_LevelsToUpload.clear();
    if (!Utils::DirectoryExists(SandboxLayout::GetSavePath())) return;
    m_LevelsToUpload = SandboxLayout::GetLayoutFileInfos();
    m_NextLevelToUploadIndex = 0;
    m_Uploading = true;
    m_WaitingForSubmitToComplete = false;
    m_UploadSubMode = BatchUploadSubMode::LOAD_LEVEL;
}

void BatchUploadToWorkshop::Process() {
    if (!m_Uploading || m_WaitingForSubmitToComplete) return;
    // The end is noticed one call after the last level is done: with 2 files, the index is then 2,
    // and m_Uploading becomes false.
    m_Uploading = m_NextLevelToUploadIndex < std::ssize(m_LevelsToUpload);
    if (!m_Uploading) return;
    const std::string& filename = m_LevelsToUpload[m_NextLevelToUploadIndex];
    if (m_UploadSubMode == BatchUploadSubMode::LOAD_LEVEL) return LoadLevel(filename);
    if (std::exchange(m_WaitOneMoreFrame, false)) return;
    UploadIfLoaded(filename);
    // Moves on whether the level was uploaded or skipped, so no level is tried twice.
    m_UploadSubMode = BatchUploadSubMode::LOAD_LEVEL;
    m_NextLevelToUploadIndex++;
}

// Sandbox::Clear also clears the name of the level, which is set again only after a successful load. So a
// level that can't be loaded is neither uploaded nor saved over a player's file.
void BatchUploadToWorkshop::LoadLevel(const std::string& filename) {
    Sandbox::Clear();
    Sandbox::LoadLayout(filename, filename.substr(0, filename.rfind('.')));
    // Set even if the load failed; UploadIfLoaded finds that out by the file name.
    m_UploadSubMode = BatchUploadSubMode::UPLOAD;
    m_WaitOneMoreFrame = true;  // the new objects are complete only in the next frame
}

void BatchUploadToWorkshop::UploadIfLoaded(const std::string& filename) {
    if (Sandbox::m_CurrentLayoutFileName != filename)
        return engine::LogWarning("Skipping " + filename + ", which could not be loaded");
    engine::LogInfo("Uploading " + filename + "...");
    Upload();
}

void BatchUploadToWorkshop::Upload() {
    // Has to come before Submit, which gets the bytes of this picture.
    WorkshopPreview::Create();
    Submit(WorkshopPreview::m_PreviewBytes, *SandboxLayout::SerializeToProxies());
}

void BatchUploadToWorkshop::Submit(const engine::Bytes& previewBytes, const SandboxLayoutData& saveData) {
    const WorkshopProxy& identity = saveData.m_Workshop;
    // The substitutes are used only if both texts are empty. A level with a title but no
    // description keeps its empty description.
    const bool hasTexts = !identity.m_Title.empty() || !identity.m_Description.empty();
    const WorkshopUploadBody body(hasTexts ? identity.m_Title : "No Title",
                                  hasTexts ? identity.m_Description : "No Description", Budget::m_CashBudget,
                                  Budget::BuildDisplayListOfResources(), {}, saveData.SerializeBinary(),
                                  previewBytes);
    GameUI::m_Instance->m_Status->Open(Localize::Get("UI_STATUS_SUBMITTING_TO_WORKSHOP"));
    // Set before the call, so that a callback that came at once would not have its reset
    // overwritten.
    m_WaitingForSubmitToComplete = true;
    WorkshopUpload::UploadLevelAsync("", body, OnSubmitComplete);  // "": as a new item
}

// An empty itemId saves nothing, and the batch still goes on. The flag is cleared last, because
// SaveIds needs the uploaded level to be still loaded, and Process would load the next one.
void BatchUploadToWorkshop::OnSubmitComplete(const std::string& itemId, const std::string& leaderboardId,
                                             const std::string&) {
    GameUI::m_Instance->m_Status->Close();
    if (!itemId.empty() && GameStateManager::GetState() == GameState::SANDBOX)
        WorkshopSubmit::SaveIds(itemId, leaderboardId);
    m_WaitingForSubmitToComplete = false;
}
