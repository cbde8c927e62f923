#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <string>

#include "engine/math/Vector2.h"
#include "foundation/ScopedState.h"
#include "streaming/KeloTwitchSuggestion.h"

class StreamService;
struct ConsumeReply;
struct StreamReply;

// Live streams, in which viewers propose bridges for the level on screen. The game pushes that level to the
// stream service and pulls the viewers' bridges. Other code calls these functions whether or not a stream
// runs.
class KeloTwitch {
  public:
    static constexpr int VIEWER_COOLDOWN_SECONDS_MIN = 5;
    static constexpr int VIEWER_COOLDOWN_SECONDS_MAX = 60;
    static constexpr engine::Vector2 DEFAULT_STREAMER_WINDOW_POS{-418.5f, 33.6f};
    static constexpr engine::Vector2 DEFAULT_AUTHOR_WINDOW_POS{0.0f, 242.0f};
    static constexpr float DEFAULT_STREAMER_WINDOW_HEIGHT = 295.0f;
    static constexpr const char* CACHED_TOKEN_FILENAME = "ti.token";

    static inline bool m_Authorized = false;
    static inline bool m_StreamStarting = false;
    static inline bool m_StreamStarted = false;
    static inline bool m_CanUseBits = false;
    // The suggestion stays set after it was deleted from the list.
    static inline LevelScoped<std::shared_ptr<KeloTwitchSuggestion>> m_LastLoadedSuggestion{};
    // Hash of the bridge in the current run, or in the last one.
    static inline LevelScoped<std::string> m_BridgeHashForSimulation{};

    // WebFeatures calls Init when it starts, and UpdateManual in every frame. Only an edition with a stream
    // service starts it.
    static void Init(engine::Vector2 authorWindowPos, engine::Vector2 mainWindowPos, float mainWindowHeight,
                     bool windowCollapsed);
    static void UpdateManual();

    // The key that links the game to the streamer's account.
    static void LoadCachedKey();
    static void SaveCachedKey();  // only this user can read the file; a failure is logged as a warning
    static void AuthorizeWithKey(std::string key);
    static void DeAuthorize();
    static void DeleteCachedToken();  // deletes the file that SaveCachedKey has written
    static std::string GetCachedKeyPathAndFilename();

    static void StartStream();
    // The stream counts as stopped at once, whatever the service answers later.
    static void StopStream();
    // Doesn't warn the streamer if the service can't be reached.
    static void StopStreamSilent();
    static bool IsStopPending() { return m_StopPending; }

    static void BanPlayer(const std::string& ownerId);
    static void UnBanPlayer(const std::string& ownerId);
    // The callback gets an error text, which is empty on success.
    static void UnBanAllPlayers(std::function<void(const std::string&)> callback);

    // Bits are what viewers can spend on a suggestion, to have it seen earlier.
    static bool CanUseBits() { return m_CanUseBits; }
    static int GetBitsTier(int numBits);  // 0 for the most bits, 4 for the fewest
    // Markup: the tier's picture, and the number in the tier's color.
    static std::string GetBitsString(int numBits);

    static bool GameModeAllowsKeloTwitch();
    static void OnEnterMainMenuState();
    static void OnLayoutLoaded();
    // Computes the hash by which suggestions name their level. Empty if no level is loaded.
    static std::string UpdateCurrentLayoutHash();

    // The suggestions for a level disappear when the streamer leaves it. So the game asks first if some of
    // them are new.
    static bool SessionIsActiveWithUnviewedSuggestions();
    static void ConfirmLeaveLevel(std::function<void()> okDelegate);

    // Replaces the current bridge.
    static void LoadSuggestion(std::shared_ptr<KeloTwitchSuggestion> suggestion);
    static bool IsLoadedSuggestionOnScreen();  // false once the bridge was changed

    // A run counts for a viewer only if the streamer hasn't changed the viewer's bridge. The hash tells
    // whether that is so.
    static bool BridgeForSimulationMatchesLastSuggestion();
    static void MarkLastLoadedSuggestionAsSimulated(const std::string& currentBridgeHash);
    // Returns true if a viewer's bridge has passed.
    static bool SetStatusForLastLoadedSuggestion(KeloTwitchSuggestionStatus status,
                                                 const std::string& currentBridgeHash);

    // Adds a viewer's bridge to the suggestions if its record is valid and was made for the current level.
    static void ConsumeSuggestion(const ConsumeReply& consumeReply, std::span<const uint8_t> bridgeBytes);

  private:
    static constexpr float PUSH_LAYOUT_INTERVAL_SECONDS = 1.5f;
    static constexpr float PULL_SUGGESTIONS_INTERVAL_SECONDS = 1.5f;
    static constexpr float CONSUME_PENDING_TIMEOUT_SECONDS = 10.0f;
    static constexpr float SEND_STREAM_OPTIONS_INTERVAL_SECONDS = 1.5f;
    static constexpr float FORCE_SEND_OPTIONS_INTERVAL_SECONDS = 60.0f;
    static constexpr float GRAB_BAN_LIST_INTERVAL_SECONDS = 5.0f;
    static constexpr float GRAB_MOD_LIST_INTERVAL_SECONDS = 5.0f;

    struct Options {
        bool allowSuggestions;
        int cooldownSeconds;
        bool subscribersOnly, moderated, bitsEnabled, bitsMandatory;

        static Options FromProfile();
        bool operator==(const Options&) const = default;
    };

    // What the streamer has decided about a viewer, kept until the service has confirmed it.
    struct BanRequest {
        bool isBan = false;
        bool isInFlight = false;
    };

    static void ShowWindows();
    static void MaybeShowAuthor();
    static void MaybeStartAutoPlay();
    static void UpdateTimers();

    // KeloTwitchCalls.cpp
    static StreamService Service();
    static void SendStart();
    static void OnStopStreamComplete();
    static void OnStartStreamComplete(const StreamReply& reply);
    static bool StreamOptionsChangedSinceLastSend();
    static void SetStreamOptions();
    static void OnSetStreamOptionsComplete(const StreamReply& reply);
    static void GetBannedPlayers();
    static void SendBanRequest(const std::string& ownerId);
    static void OnBanRequestComplete(const std::string& ownerId, bool wasBan, const StreamReply& reply);
    static void RefreshModeratorList();
    static void AcceptSubmission(const std::string& fileId);

    // KeloTwitchPush.cpp
    static void MaybePushLayout();
    static void PushLayout();
    static void PushLayout(std::span<const uint8_t> payload, const std::string& payload_md5,
                           const std::string& layout_md5);
    static void ClearLastPush();

    // KeloTwitchPull.cpp
    static void MaybePullSuggestions();
    static void OnPullSuggestionsComplete(const StreamReply& reply);

    static inline std::string m_Key;  // a secret: never show or log it
    static inline bool m_StopPending = false;

    // Empty until the options were sent, and nothing else is sent before them.
    static inline std::optional<Options> m_LastSentOptions;
    static inline float m_NextStreamOptionCheckTime = 0.0f;
    static inline int m_SetOptionsRetryCounter = 0;

    static inline float m_LastPushLayoutTime = 0.0f;
    static inline std::string m_LastPushMD5;
    static inline std::string m_LastPushLevelHash;
    static inline float m_LastPullSuggestionsTime = 0.0f;
    static inline bool m_ConsumePending = false;
    // The viewers' bridges that have come in this stream. The service may send them again.
    static inline std::set<std::string> m_ReceivedIds;

    static inline std::map<std::string, BanRequest> m_BanRequests;  // by the viewer's id
    // Replies to ban calls so far. A ban list that was requested before the latest reply is outdated.
    static inline int m_NumBanReplies = 0;

    static inline float m_GrabBanListTimer = 1.0f;
    static inline float m_GrabModListTimer = 1.0f;
    static inline float m_ForceSendOptionsTimer = 1.0f;
};
