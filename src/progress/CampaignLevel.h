#pragma once

#include <string>

#include "engine/content/Fields.h"
#include "engine/text/TextKey.h"

// One level of the catalogue.
struct CampaignLevel {
    std::string m_Id;        // keys the progress and the leaderboards, so it never changes
    std::string m_Filename;  // among the shipped levels, with its extension
    engine::TextKey m_DisplayNameLocID;
    engine::TextKey m_DescriptionLocID;
    engine::TextKey m_MandatoryTip;  // this and the next: the key of a tip's title, or empty
    engine::TextKey m_PreferredTip;

    // From its place in the catalogue.
    std::string m_WorldId;
    bool m_IsChallenge = false;
    std::string m_NumberPrefix;  // "2-05", of a challenge "2-C1"
    // Chosen in the campaign menu for the next play.
    bool m_UnlimitedBudget = false;
    bool m_UnlimitedMaterial = false;

    std::string GetLocalizedDisplayNameWithoutPrefix() const;
    std::string GetLocalizedDisplayNameWithPrefix() const;
    std::string GetLocalizedDescription() const;  // with the tags of Bindings::ReplaceTags
    std::string GetThumbnailName() const;         // of its picture in the content
    bool IsTutorial() const;
    bool IsSecretWorldLevel() const;
    FIELDS(CampaignLevel)
};
