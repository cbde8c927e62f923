#pragma once

#include <string>

#include "engine/content/Fields.h"
#include "engine/text/TextKey.h"

// One level of the campaign's catalogue (CampaignWorlds).
struct CampaignLevel {
    std::string m_Id;        // identifies the level in saved progress and leaderboards: never change it
    std::string m_Filename;  // of the layout among the shipped levels, with extension
    engine::TextKey m_DisplayNameLocID;
    engine::TextKey m_DescriptionLocID;
    // Both tips are text keys of a tip's title, or empty. The mandatory tip is introduced by this level and
    // never shown as a random one; the preferred tip is shown when there is no mandatory one.
    engine::TextKey m_MandatoryTip;
    engine::TextKey m_PreferredTip;

    // Set by CampaignWorlds::Init, from the level's position in the catalogue.
    std::string m_WorldId;
    bool m_IsChallenge = false;
    std::string m_NumberPrefix;  // "2-05"; for a challenge "2-05C"
    // Set in the campaign menu, for the next time that the level is played.
    bool m_UnlimitedBudget = false;
    bool m_UnlimitedMaterial = false;

    std::string GetLocalizedDisplayNameWithoutPrefix() const;
    std::string GetLocalizedDisplayNameWithPrefix() const;
    std::string GetLocalizedDescription() const;  // still has the tags that Bindings::ReplaceTags fills in
    std::string GetThumbnailName() const;         // content path of the level's picture
    bool IsTutorial() const;
    bool IsSecretWorldLevel() const;
    FIELDS(CampaignLevel)
};
