/*
 * Fetches a level's payload, checks it and stores it. The outcome travels as a text that is empty
 * on success: StoreLevel returns it, Start hands it to the caller's delegate, and LogOutcome can
 * log it.
 */
#include "online/workshop/WorkshopLevelDownload.h"

#include <exception>

#include "engine/core/Log.h"
#include "engine/net/Http.h"
#include "foundation/utils/Utils.h"
#include "online/client/TnManager.h"
#include "online/client/WebRequest.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "records/level/SandboxLayoutData.h"

namespace {

// Has to be checked before storing: whatever is stored counts as up to date, and is never downloaded again.
bool HoldsLevel(const engine::Bytes& payload) {
    // Reading the whole layout is the test. Damaged data that makes it throw counts as no level,
    // and so does a layout without a theme.
    try {
        size_t offset = 0;
        return !SandboxLayoutData(Utils::UnZipPayload(payload), offset).m_ThemeStubKey.empty();
    } catch (const std::exception&) {
        return false;
    }
}

std::string StoreLevel(const std::shared_ptr<ResponseData::Item>& item, const engine::HttpReply& reply) {
    if (reply.HasFailed()) return WebRequest::GetErrorMessage(reply);
    // Checked when the reply arrives, because the game may have been set offline while the
    // download was running.
    if (TnManager::m_ForceOffline) return "Offline";
    if (!HoldsLevel(reply.body)) return "The reply holds no level";
    PersistentWorkshopItems::Create(item, item->m_PreviewData, reply.body);
    return PersistentWorkshopItems::Exists(item->id) ? "" : "The level could not be stored";
}

}  // namespace

void WorkshopLevelDownload::Start(std::shared_ptr<ResponseData::Item> item, OnDone onDone) {
    // The handler shares ownership of the item, so it lives until the reply even if the caller
    // lets go of it. Neither the item nor onDone may be empty, since both are used unchecked.
    engine::Http::Get(item->payload, [item, onDone = std::move(onDone)](const engine::HttpReply& reply) {
        onDone(StoreLevel(item, reply));
    });
}

void WorkshopLevelDownload::LogOutcome(const std::string& failureMessage) {
    if (failureMessage.empty())
        engine::LogInfo("Download Workshop payload success");
    else
        engine::LogWarning("Workshop payload download failure: " + failureMessage);
}
