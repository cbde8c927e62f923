/*
 * Sends a level to the service. UploadLevelAsync builds the form and the command at once, and when
 * the response arrives, the callback gets either the item's ids or a failure message.
 */
#include "online/workshop/WorkshopUpload.h"

#include <algorithm>
#include <array>

#include "online/client/ResponseData.h"
#include "online/client/TnManager.h"
#include "online/workshop/Workshop.h"
#include "online/workshop/WorkshopUploadBody.h"

namespace {

// The size is tested first, because std::equal reads eight bytes from the preview whatever its
// length.
bool HasPngSignature(const engine::Bytes& bytes) {
    constexpr std::array<uint8_t, 8> Signature{0x89, 'P', 'N', 'G', '\r', '\n', 0x1A, '\n'};
    return bytes.size() >= Signature.size() && std::equal(Signature.begin(), Signature.end(), bytes.begin());
}

}  // namespace

void WorkshopUpload::UploadLevelAsync(const std::string& itemId, const WorkshopUploadBody& body,
                                      OnUploadLevelDelegate callback) {
    Command command = CreateCommand(itemId, body);
    command.OnResponse<ResponseData::Item>(
        [callback = std::move(callback)](std::shared_ptr<ResponseData::Item> item, long responseCode) {
            if (!callback) return;
            // An answer without an item id is a failure too, whatever its response code, because
            // callers tell success by that id.
            if (item && !item->id.empty()) return callback(item->id, item->leaderboardId, "");
            callback("", "", Command::FailureMessage(responseCode));
        });
    TnManager::Send(std::move(command));
}

// Both actions send the full form; only an update also names the item that it replaces.
Command WorkshopUpload::CreateCommand(const std::string& itemId, const WorkshopUploadBody& body) {
    if (itemId.empty()) return Command(Command::Action::ItemCreate, CreateUploadForm(body));
    return Command(Command::Action::ItemUpdate, CreateUploadForm(body), itemId);
}

engine::HttpForm WorkshopUpload::CreateUploadForm(const WorkshopUploadBody& body) {
    // The file name and content type of the preview follow its first bytes, while preview_type is
    // sent as the body has it.
    const bool isPng = HasPngSignature(body.m_PayloadPreview);
    engine::HttpForm form;
    form.AddField("title", body.m_Title);
    if (!body.m_Description.empty()) form.AddField("description", body.m_Description);
    form.AddField("payload_hash", body.m_PayloadHash);
    form.AddBinaryData("payload", body.m_Payload, "file.zip", "zip");
    form.AddField("preview_type", body.m_PreviewType);
    form.AddBinaryData("preview_payload", body.m_PayloadPreview,
                       isPng ? "preview_payload.png" : "preview_payload.dat",
                       isPng ? "image/png" : "application/octet-stream");
    form.AddField("visibility", body.m_ItemVisibility);
    form.AddField("metadata[budget]", body.m_BudgetMetaData);
    form.AddField("metadata[resources]", body.m_ResourcesMetaData);
    // Searches the joined text of all tags, so "none" gives 0 and "autoplay, hydraulics" gives 1.
    form.AddField("autoplay", body.m_Tags.find(Workshop::AUTOPLAY_TAG) != std::string::npos ? "1" : "0");
    return form;
}
