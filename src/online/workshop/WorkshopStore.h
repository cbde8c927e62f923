#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/AsyncSave.h"
#include "engine/core/Files.h"
#include "online/workshop/BackEndSync.h"

// A folder of downloads, with one file for each id. Failures are logged as warnings.
class WorkshopFolder {
  public:
    explicit WorkshopFolder(const char* kind) : m_Kind(kind) {}

    std::string m_WorkshopCachePath;  // while it is empty, nothing is read or written

    // `read` and `serialize` may throw. A file that can't be used is skipped.
    void ReadEach(const std::function<void(const engine::Bytes&)>& read) const;
    engine::AsyncSave Write(const std::string& id, const std::function<engine::Bytes()>& serialize) const;
    engine::AsyncSave Delete(const std::string& id) const;

  private:
    std::string PathOf(const std::string& id) const;  // empty if the id can't be used as a file name

    const char* m_Kind;  // "Item" or "Campaign", for log messages
};

// Decides when the service is next told of a download that it hasn't counted yet.
class WorkshopSubscriptionTimer {
  public:
    explicit WorkshopSubscriptionTimer(float interval) : m_Interval(interval) {}

    void Restart();
    bool RestartIfDue();  // true once in each interval

  private:
    float m_Interval;
    float m_NextSubscriberUpdate = 0.0f;
};

// Downloaded levels or campaigns, all in memory and each in a file of its own.
template <class Stored>
class WorkshopStore {
  public:
    using Definition = decltype(Stored::definition);

    WorkshopStore(const char* kind, float subscriberInterval) : m_Folder(kind), m_Timer(subscriberInterval) {}

    const std::map<std::string, Stored>& All() const { return m_Records; }
    Stored* Get(const std::string& id) {
        const auto found = m_Records.find(id);
        return found == m_Records.end() ? nullptr : &found->second;
    }

    // The records that were played, latest first, followed by the others if `includeUnplayed` is set.
    std::vector<Definition> RecentlyPlayed(bool includeUnplayed) const {
        std::vector<const Stored*> records;
        for (const auto& [id, record] : m_Records)
            if (includeUnplayed || record.m_LastPlayed != 0) records.push_back(&record);
        std::ranges::stable_sort(records, std::greater{}, &Stored::m_LastPlayed);
        std::vector<Definition> definitions;
        for (const Stored* record : records) definitions.push_back(record->definition);
        return definitions;
    }

    void Open(const std::string& parentFolder, const char* name) {
        m_Records.clear();
        m_Folder.m_WorkshopCachePath = parentFolder.empty() ? "" : engine::JoinPath(parentFolder, name);
        m_Timer.Restart();
    }

    void LoadFiles() {
        m_Folder.ReadEach(
            [this](const engine::Bytes& bytes) { AddIfMissing(Stored::DeserializeBinary(bytes)); });
    }

    // The player's own copy takes precedence over the one that came with the game.
    void AddShipped(Stored record) {
        record.m_Subscribed = true;
        AddIfMissing(std::move(record));
    }

    Stored& Put(Stored record) {
        const std::string id = record.definition->id;
        return m_Records[id] = std::move(record);
    }

    engine::AsyncSave Save(const Stored& record) const {
        return m_Folder.Write(record.definition->id, [&] { return record.SerializeBinary(); });
    }

    engine::AsyncSave Delete(std::string id) {
        return m_Records.erase(id) > 0 ? m_Folder.Delete(id) : engine::FileResult();
    }

    // Tells the service of one download each time the timer allows it. If the service refuses for good, the
    // download counts as reported.
    template <class Subscribe, class Saver>
    void UpdateSubscriptions(bool (*isListed)(const std::string& id), Subscribe subscribe, Saver save) {
        if (!m_Timer.RestartIfDue()) return;
        const auto next = BackEndSync::FindNextRoundRobin(
            m_Records, m_LastSubscribedId,
            [&](const auto& each) { return !each.second.m_Subscribed && isListed(each.first); });
        if (next == m_Records.end()) return;
        m_LastSubscribedId = next->first;
        subscribe(next->first, [this, save, id = next->first](long responseCode) {
            Stored* record = Get(id);
            if (!record || (responseCode != 200 && !Command::IsPermanentFailure(responseCode))) return;
            record->m_Subscribed = true;
            save(*record);
        });
    }

  private:
    void AddIfMissing(Stored record) {
        if (!Get(record.definition->id)) Put(std::move(record));
    }

    std::map<std::string, Stored> m_Records;
    WorkshopFolder m_Folder;
    WorkshopSubscriptionTimer m_Timer;
    std::string m_LastSubscribedId;
};
