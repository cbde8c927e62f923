/*
 * Turns the texts and level ids of a campaign into a form and sends it to the web service. The
 * body's constructor cleans up the input, CreateCommand picks the action and fills the form, and
 * UploadAsync sends the command and reduces the reply to a campaign or a failure message.
 */
#include "online/campaigns/WorkshopCampaignUpload.h"

#include "foundation/CommaList.h"
#include "foundation/utils/Utils.h"
#include "online/client/TnManager.h"

// Texts are trimmed first, so one of blanks only becomes empty and CreateUploadForm can leave it
// out.
WorkshopCampaignUploadBody::WorkshopCampaignUploadBody(const std::string& title,
                                                       const std::string& description,
                                                       const std::string& winMessage,
                                                       const std::vector<std::string>& itemIds)
    : m_Title(Utils::Trim(title)),
      m_Description(Utils::Trim(description)),
      m_WinMessage(Utils::Trim(winMessage)),
      m_ItemIds(itemIds.empty() ? "none" : CommaList(itemIds)) {}

void WorkshopCampaignUpload::UploadAsync(const std::string& campaignId,
                                         const WorkshopCampaignUploadBody& body, OnUploadDelegate callback) {
    Command command = CreateCommand(campaignId, body);
    command.OnResponse<ResponseData::Campaign>([callback](const auto& campaign, long responseCode) {
        if (!callback) return;
        // A reply without a campaign id counts as a failure even if its code signals success; the
        // message then carries that code.
        if (campaign && !campaign->id.empty()) return callback(campaign, "");
        callback(nullptr, Command::FailureMessage(responseCode));
    });
    TnManager::Send(std::move(command));
}

Command WorkshopCampaignUpload::CreateCommand(const std::string& campaignId,
                                              const WorkshopCampaignUploadBody& body) {
    if (campaignId.empty()) return Command(Command::Action::CampaignCreate, CreateUploadForm(body));
    return Command(Command::Action::CampaignUpdate, CreateUploadForm(body), campaignId);
}

engine::HttpForm WorkshopCampaignUpload::CreateUploadForm(const WorkshopCampaignUploadBody& body) {
    engine::HttpForm form;
    form.AddField("title", body.m_Title);
    // Description and win message are left out when empty, whereas the other fields are always
    // sent.
    if (!body.m_Description.empty()) form.AddField("description", body.m_Description);
    if (!body.m_WinMessage.empty()) form.AddField("win_message", body.m_WinMessage);
    form.AddField("visibility", body.m_Visibility);
    form.AddField("item_ids", body.m_ItemIds);
    return form;
}
