#pragma once

#include <string>
#include <vector>

#include "engine/content/Fields.h"
#include "engine/text/TextKey.h"

namespace ResponseData {
struct User;
}

// The campaigns that come with the game, listed in content/ClassicCampaigns/campaigns.json. When the game
// starts, they are added to the workshop's stores as if the player had downloaded them.
struct ClassicCampaigns {
    FIELDS(ClassicCampaigns)
    static constexpr const char* TITLE_PREFIX = "Zorvane 1 - ";
    static constexpr const char* AUTHOR = "Tarnwick";

    struct Level {
        FIELDS(Level)
        std::string m_Id;
        std::string m_Filename;  // of the level and of its thumbnail, without the extension
        engine::TextKey m_Title, m_Description;
    };
    struct Campaign {
        FIELDS(Campaign)
        std::string m_Id;
        engine::TextKey m_Title, m_Description;
        std::vector<Level> m_Levels;
    };

    std::vector<Campaign> m_Campaigns;

    static const ClassicCampaigns& Instance();
    // Whether `author` is the one of the classic campaigns, who has also made the weekly challenges. The web
    // service knows neither that author nor the classic levels, so nobody can follow or endorse them there.
    static bool IsAuthor(const ResponseData::User& author);

    // Add to the workshop's stores what the player has no copy of. AddCampaigns looks its levels up in the
    // stores, so AddLevels has to come first.
    void AddLevels() const;
    void AddCampaigns() const;
    void Translate() const;  // puts titles and descriptions in the stores into the player's language
};
