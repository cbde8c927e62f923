/*
 * Stores a campaign as a JSON file and reads it back. Write() does the saving and Save() wraps it
 * to report the outcome; both, like Load(), pass names through AddFileExtension(), so a name works
 * with or without its extension. Failures end in a logged warning or an empty result, not in an
 * exception from a damaged file.
 */
#include "online/campaigns/CampaignLayout.h"

#include <cerrno>
#include <exception>

#include "engine/content/Content.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Guid.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Utf8.h"
#include "foundation/Serialize.h"
#include "foundation/utils/Utils.h"
#include "saves/SaveRetryQueue.h"

FIELDS_OF(CampaignLayoutData, m_Version, m_Filename, m_Id, m_Title, m_Description, m_WinMessage, m_ItemIds)

namespace {

constexpr size_t MaxTitleBytesInFilename = 96;  // leaves room for the GUID within a file system's 255 bytes

}  // namespace

// Takes a copy, so the version and file name set here don't reach the caller's record.
engine::AsyncSave CampaignLayout::Write(CampaignLayoutData campaign) {
    campaign.m_Version = CURRENT_VERSION;
    campaign.m_Filename = AddFileExtension(campaign.m_Filename);
    const std::string path = Utils::SafeJoinPath(GetSavePath(), campaign.m_Filename);
    const std::string text =
        engine::RecordToJson(CampaignLayoutData::StaticType(), &campaign).ToText() + "\n";
    const engine::AsyncSave saving =
        path.empty() ? engine::FileResult{EINVAL}  // no file can have this name
                     : SaveRetryQueue::WriteWithoutRetry(path, {text.begin(), text.end()});
    // An impossible name arrives here as EINVAL, so it is logged in the same way as a failed
    // write.
    return saving.Then([](engine::FileResult result) {
        if (!result) engine::LogWarning("Caught exception in CampaignLayout::Save " + result.ErrorMessage());
    });
}

std::optional<CampaignLayoutData> CampaignLayout::Save(const std::string& fileName, const std::string& id,
                                                       const std::string& title,
                                                       const std::string& description,
                                                       const std::string& winMessage,
                                                       const std::vector<std::string>& itemIds) {
    // Version and extension are filled in here too, because Write() changes just its own copy and
    // the caller should get the values that are in the file.
    const CampaignLayoutData data{
        CURRENT_VERSION, AddFileExtension(fileName), id, title, description, winMessage, itemIds};
    return Write(data) ? std::optional(data) : std::nullopt;
}

std::optional<CampaignLayoutData> CampaignLayout::Load(const std::string& folder, const std::string& name) {
    const std::string fileName = AddFileExtension(name);
    const std::string path = Utils::SafeJoinPath(folder, fileName);
    // A missing file gives nullopt without a warning; one that can't be parsed is logged below.
    if (!Utils::FileExists(path)) return std::nullopt;
    try {
        auto data = Common::File::Serialize::ReadFromJsonFile<CampaignLayoutData>(path);
        // If the file was renamed on disk, a later Write() uses the new name. It writes to
        // GetSavePath(), though, even if `folder` was another one.
        data.m_Filename = fileName;
        return data;
    } catch (const std::exception& error) {
        engine::LogWarning(std::string("Caught exception in CampaignLayout::Load ") + error.what());
        return std::nullopt;
    }
}

std::string CampaignLayout::GetSavePath() {
    return engine::PersistentPath(SAVE_DIRECTORY);
}

std::string CampaignLayout::AddFileExtension(const std::string& fileName) {
    // Adding it twice does no harm: "a" becomes "a.campaign", which then stays as it is. The
    // comparison is case-sensitive.
    return fileName.ends_with(SAVE_EXTENSION) ? fileName : fileName + SAVE_EXTENSION;
}

std::string CampaignLayout::GenerateFilename(const std::string& title) {
    // A title that yields no usable name leaves an empty string, and the file name then starts
    // with the underscore. The cut comes before the GUID is added, so a long title can't shorten
    // the GUID or the extension.
    const std::string name = Utils::SafeFileName(title).value_or("");
    return std::string(engine::CutToBytes(name, MaxTitleBytesInFilename)) + "_" + engine::NewGuid() +
           SAVE_EXTENSION;
}
