#pragma once

#include <map>
#include <memory>
#include <string>

// A viewer whom the streamer has muted.
struct KeloTwitchBan {
    std::string m_Username;
    std::string m_OwnerId;
    bool m_Muted = false;  // true as long as the ban is listed in KeloTwitchBans

    void Mute();
    void UnMute();
};

// A copy of a KeloTwitchBan as plain data. Nothing uses this at present.
struct KeloTwitchBanProxy {
    explicit KeloTwitchBanProxy(const KeloTwitchBan& ban)
        : m_Username(ban.m_Username), m_HashId(ban.m_OwnerId), m_Muted(ban.m_Muted) {}

    std::string m_Username;
    std::string m_HashId;
    bool m_Muted;
};

// The viewers whose suggestions the streamer doesn't want to see.
class KeloTwitchBans {
  public:
    static inline std::map<std::string, std::shared_ptr<KeloTwitchBan>> m_Bans;  // by the viewer's id

    static std::shared_ptr<KeloTwitchBan> Create(const std::string& username, const std::string& ownerId,
                                                 bool muted);
    static std::shared_ptr<KeloTwitchBan> GetBanForOwnerId(const std::string& ownerId);

    static void BanPlayer(const std::string& username, const std::string& ownerId);
    // For viewers whom the service has already banned: mutes them in the game only.
    static void MutePlayer(const std::string& username, const std::string& ownerId);
    static void UnBanPlayer(const std::string& ownerId);
    static void RemoveAllBans();  // asks the service first, and removes the bans if it agrees

  private:
    static void UnMutePlayer(const std::string& ownerId);
    static void UnBanAllPlayersComplete(const std::string& errorMessage);
};
