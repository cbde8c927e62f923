#pragma once

#include <deque>
#include <set>
#include <string>

#include "tests/online/service/WebService.h"

// The part of WebService for the gallery: it keeps replays, and searches, sorts and pages them.
class GalleryRoutes {
  public:
    struct Entry {
        std::string id{};
        std::string ownerId{};
        std::string levelId{}, itemId{}, weeklyChallengeId{};  // one of these is set
        std::string itemTitle{};
        std::string result = "win";
        float maxStress = 50.0f;
        int budgetUsed = 1000;
        std::string video{}, videoPreview{};  // addresses
        std::string createdAt = "2021-03-05T17:42:11Z";
    };

    explicit GalleryRoutes(WebService& service);

    // Adds a replay as the newest, with the next of the ids "g1", "g2"... Without addresses it gets a video
    // of 30 frames in 3 s, and a small picture.
    Entry& Add(Entry entry);

    std::deque<Entry> entries;      // the newest first
    std::set<std::string> friends;  // ids of the players who are friends of whoever asks

  private:
    using Request = WebService::Request;
    using Reply = WebService::Reply;

    bool Matches(const Entry& entry, const Request& request) const;
    Reply Search(const Request& request) const;
    Reply ReadSome(const Request& request) const;
    Reply Create(const Request& request);
    Reply Delete(const Request& request);
    engine::Json ToJson(const Entry& entry) const;

    WebService& m_Service;
    std::string m_Video, m_Picture;
    int m_NumAdded = 0;
};
