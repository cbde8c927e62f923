#pragma once

#include <string>
#include <vector>

#include "engine/content/Fields.h"
#include "engine/text/TextKey.h"

namespace ResponseData {
struct User;
}

// The campaigns that come with the game, as content/ClassicCampaigns/campaigns.json lists them. They enter
// the workshop's stores as if they had been downloaded.
struct ClassicCampaigns {
    FIELDS(ClassicCampaigns)
    static constexpr const char* TITLE_PREFIX = "Zorvane 1 - ";
    static constexpr const char* AUTHOR = "Tarnwick";

    struct Level {
        FIELDS(Level)
        std::string m_Id;
        std::string m_Filename;  // of the level and of its thumbnail, without an extension
        engine::TextKey m_Title, m_Description;
    };
    struct Campaign {
        FIELDS(Campaign)
        std::string m_Id;
        engine::TextKey m_Title, m_Description;
        std::vector<Level> m_Levels;
    };

    std::vector<Campaign> m_Campaigns;

    static const ClassicCampaigns& Shipped();
    // The service's workshop knows neither their author nor their levels, so nobody can follow or endorse
    // those there. The weekly challenges are by the same.
    static bool AreBy(const ResponseData::User& author);

    // To the stores, unless the player has a copy there. The levels come first.
    void AddLevels() const;
    void AddCampaigns() const;
    void Translate() const;  // what the stores hold of them, into the player's language
};
