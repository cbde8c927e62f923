#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/content/Fields.h"

// A campaign as its author keeps it, before and after it is published.
struct CampaignLayoutData {
    FIELDS(CampaignLayoutData)
    int m_Version = 0;
    std::string m_Filename;  // with its extension
    std::string m_Id;        // the workshop's; empty until it is published
    std::string m_Title;
    std::string m_Description;
    std::string m_WinMessage;
    std::vector<std::string> m_ItemIds;
};

// The files of the player's own campaigns, which lie beside the editor's levels.
class CampaignLayout {
  public:
    static constexpr int CURRENT_VERSION = 1;
    static constexpr const char* SAVE_DIRECTORY = "Sandbox";
    static constexpr const char* SAVE_EXTENSION = ".campaign";

    static inline std::optional<CampaignLayoutData> m_CurrentLayout;  // the one that is being edited

    // What was written; none when nothing was.
    [[nodiscard]] static std::optional<CampaignLayoutData> Save(const std::string& fileName,
                                                                const std::string& id,
                                                                const std::string& title,
                                                                const std::string& description,
                                                                const std::string& winMessage,
                                                                const std::vector<std::string>& itemIds);
    // The record bears the name of the file that was read, whatever stands inside that.
    static std::optional<CampaignLayoutData> Load(const std::string& folder, const std::string& name);

    static std::string GetSavePath();
    static std::string AddFileExtension(const std::string& fileName);
    static std::string GenerateFilename(const std::string& title);  // a new one each time
};
