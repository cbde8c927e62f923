/*
 * Builds the texts and the picture path of a level from its catalogue fields, and recognises
 * special levels by comparing ids.
 */
#include "progress/CampaignLevel.h"

#include "engine/content/FieldValues.h"
#include "foundation/Localize.h"
#include "progress/CampaignTutorial.h"
#include "progress/CampaignWorlds.h"

FIELDS_OF(CampaignLevel, m_Id, m_Filename, m_DisplayNameLocID, m_DescriptionLocID, m_MandatoryTip,
          m_PreferredTip)

std::string CampaignLevel::GetLocalizedDisplayNameWithoutPrefix() const {
    return m_DisplayNameLocID.empty() ? "" : Localize::Get(m_DisplayNameLocID);
}

// Without a number the result starts with a space, which callers have to trim.
std::string CampaignLevel::GetLocalizedDisplayNameWithPrefix() const {
    return m_NumberPrefix + " " + GetLocalizedDisplayNameWithoutPrefix();
}

std::string CampaignLevel::GetLocalizedDescription() const {
    return m_DescriptionLocID.empty() ? "" : Localize::Get(m_DescriptionLocID);
}

// "A.layout" gives "LevelThumbnails/A"; a filename without a dot is used whole.
std::string CampaignLevel::GetThumbnailName() const {
    return "LevelThumbnails/" + m_Filename.substr(0, m_Filename.rfind('.'));
}

bool CampaignLevel::IsTutorial() const {
    return m_Id == CampaignTutorial::m_LevelId;
}

// False until CampaignWorlds::Init has filled in m_WorldId.
bool CampaignLevel::IsSecretWorldLevel() const {
    return m_WorldId == CampaignWorlds::STEAMPUNK_ID;
}
