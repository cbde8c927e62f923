#pragma once

#include <any>
#include <concepts>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/net/Http.h"
#include "engine/ui/Listeners.h"

namespace engine {
class Json;
}

// One request to the web service. TnManager sends it, and passes the response to its listeners:
//
//     Command command(Command::Action::ItemRead, itemId);
//     command.OnResponse<ResponseData::Item>([](const auto& item, long responseCode) { ... });
//     TnManager::Send(std::move(command));
class Command {
  public:
    enum class Action {
        None,
        ItemCreate,
        ItemUpdate,
        ItemCreateEmpty,
        ItemRead,
        ItemReadInternal,
        ItemDelete,
        ItemSetTitle,
        ItemSetDescription,
        ItemSetPayload,
        ItemSetPreview,
        ItemSetVisibility,
        ItemSetTags,
        ItemSetMetadata,
        ItemEndorse,
        ItemEndorsementRemove,
        ItemSubscribe,
        ItemUnsubscribe,
        ItemsListByPopularity,
        ItemsListMySubscriptions,
        ItemsSearchByTags,
        ItemsSearchByText,
        GalleryDownloadAll,
        GalleryDownloadThree,
        GalleryDownloadByItemId,
        GalleryUploadReplay,
        GalleryDeleteEntry,
        LevelsDownloadAll,
        WorldsDownloadAll,
        LeaderboardsUploadScore,
        LeaderboardDownload,
        LeaderboardFriendsDownload,
        LeaderboardExtendedDownload,
        LeaderboardDownloadOwnRank,
        WorkshopDownload,
        WorkshopDownloadFeatured,
        WorkshopDeleteItem,
        WorkshopEndorseItem,
        WorkshopUnEndorseItem,
        CampaignSubscribe,
        CampaignDownload,
        CampaignDownloadFeatured,
        CampaignRead,
        CampaignCreate,
        CampaignUpdate,
        CampaignDelete,
        CampaignEndorse,
        CampaignUnEndorse,
        LinkToKeloTwitch,
        UserMeBootstrap,
        UserMeRead,
        UserRead,
        UserFollow,
        UserUnfollow,
        UsersListMyFollowed,
        UserReadRanks,
        WeeklyChallengeUploadScore,
        WeeklyChallengeDownloadOwnRank,
    };

    // The parsed reply: one of the records in ResponseData, or nothing.
    class Response {
      public:
        Response() = default;
        template <class Record>
        explicit Response(std::shared_ptr<Record> record) : m_Record(std::move(record)) {}

        explicit operator bool() const { return m_Record.has_value(); }
        template <class Record>
        std::shared_ptr<Record> As() const {
            const auto* record = std::any_cast<std::shared_ptr<Record>>(&m_Record);
            return record ? *record : nullptr;
        }

      private:
        std::any m_Record;
    };

    struct CommandDefinition {
        using Verb = engine::HttpMethod;
        // The path below the service's address; "{0}" and "{1}" are replaced by the parameters.
        std::string_view apiUrl;
        Verb httpVerb;
        Response (*responseDataType)(const engine::Json&);  // null if the reply carries no data
    };

    using CommandExecution = engine::Listeners<const Command&, const Response&, long /*responseCode*/>;

    CommandExecution OnCommandFinished;  // the Response is empty if the reply's body was
    CommandExecution OnCommandFailed;

    template <std::convertible_to<std::string>... Texts>
    explicit Command(Action action, const Texts&... parameters)
        : Command(action, engine::HttpForm(), parameters...) {}
    template <std::convertible_to<std::string>... Texts>
    Command(Action action, engine::HttpForm form, const Texts&... parameters)
        : m_Action(action), m_Form(std::move(form)), m_Parameters{std::string(parameters)...} {}

    // Adds one listener to both events. Its record is null after a failure or an empty reply.
    template <class Record>
    void OnResponse(std::function<void(std::shared_ptr<Record>, long responseCode)> listener) {
        const auto call = [listener](const Command&, const Response& response, long responseCode) {
            listener(response.As<Record>(), responseCode);
        };
        OnCommandFinished.Add(call);
        OnCommandFailed.Add(call);
    }
    // Like OnResponse, for commands whose reply carries no data. The message is empty on success.
    void OnCompleted(std::function<void(const std::string& failureMessage)> listener);
    static std::string FailureMessage(long responseCode);
    // Whether repeating the command is pointless because the service doesn't know or allow it. After any
    // other failure the command may succeed later.
    static bool IsPermanentFailure(long responseCode);

    Action action() const { return m_Action; }
    const engine::HttpForm& form() const { return m_Form; }
    const std::vector<std::string>& parameters() const { return m_Parameters; }
    // Replaces what was appended before.
    void AppendToUrl(std::string append) { m_Append = std::move(append); }

    const CommandDefinition* Definition() const;  // null for an action that the service doesn't know
    std::string GetAPIUrl() const;
    CommandDefinition::Verb GetAPIVerb() const;
    Response ParseResponseData(const engine::Json& json) const;

    void CommandSucceeded(const Response& responseData, long responseCode) const;
    void CommandFailed(const Response& responseData, long responseCode) const;

  private:
    Action m_Action;
    engine::HttpForm m_Form;
    std::vector<std::string> m_Parameters;
    std::string m_Append;
};
