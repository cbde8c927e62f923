#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/content/Fields.h"
#include "engine/core/AsyncSave.h"

// A campaign that the player has made, as stored in its file, before and after it is published.
struct CampaignLayoutData {
    FIELDS(CampaignLayoutData)
    int m_Version = 0;
    std::string m_Filename;  // including the extension
    std::string m_Id;        // the workshop's id; empty until the campaign is published
    std::string m_Title;
    std::string m_Description;
    std::string m_WinMessage;
    std::vector<std::string> m_ItemIds;
};

// Reads and writes the files of the player's own campaigns, in the folder of the editor's levels.
class CampaignLayout {
  public:
    static constexpr int CURRENT_VERSION = 1;
    static constexpr const char* SAVE_DIRECTORY = "Sandbox";
    static constexpr const char* SAVE_EXTENSION = ".campaign";

    static inline std::optional<CampaignLayoutData> m_CurrentLayout;  // the campaign being edited

    // Saves the campaign under its `m_Filename`.
    static engine::AsyncSave Write(CampaignLayoutData campaign);
    // The same for tests and tools: it waits for the disk. Returns what was written, or nullopt if writing
    // failed.
    [[nodiscard]] static std::optional<CampaignLayoutData> Save(const std::string& fileName,
                                                                const std::string& id,
                                                                const std::string& title,
                                                                const std::string& description,
                                                                const std::string& winMessage,
                                                                const std::vector<std::string>& itemIds);
    // Returns nullopt if the file is missing or damaged. `m_Filename` of the result is the name that was
    // read, whatever the file itself says.
    static std::optional<CampaignLayoutData> Load(const std::string& folder, const std::string& name);

    static std::string GetSavePath();
    static std::string AddFileExtension(const std::string& fileName);
    static std::string GenerateFilename(const std::string& title);  // unique: it contains a new GUID
};
