/*
 * Describes the requests that the web service understands and turns a Command into a URL, a verb
 * and a parsed reply. One table holds the path, verb and parser for each supported action, and
 * GetAPIUrl, GetAPIVerb and ParseResponseData all look their row up through Definition. The
 * outcome is reported through CommandSucceeded or CommandFailed, which call the listeners that
 * were added before.
 */
#include "online/client/Command.h"

#include <algorithm>

#include "engine/net/Url.h"
#include "foundation/utils/Utils.h"
#include "online/client/ReplyReaders.h"
#include "online/client/ResponseData.h"
#include "online/client/TnManager.h"

namespace {

// The record is stored under exactly this type, and Response::As finds it under no other. So the
// type named in OnResponse has to match the one in the action's row, or the listener gets null:
// CampaignRead, for example, needs ResponseData::Campaign.
template <class Record>
Command::Response ParseRecord(const engine::Json& json) {
    return Command::Response(ResponseData::ReadShared<Record>(json));
}

// A page without "data" is an empty one. But what isn't a page at all mustn't be taken for one.
template <class Page>
Command::Response ParsePage(const engine::Json& json) {
    // The empty Response reaches OnResponse listeners as null, which
    // WorkshopCampaign::DownloadAsync, for one, treats as a failed download.
    return json.IsObject() ? ParseRecord<Page>(json) : Command::Response();
}

// An empty record means that the player has no score here. That is saved, and the service isn't asked again.
// So a reply that isn't valid JSON, which reads as null, must not turn into an empty record.
Command::Response ParseOwnRanks(const engine::Json& json) {
    // Only null is turned away here, unlike in ParsePage, which accepts nothing but objects.
    return json.IsNull() ? Command::Response()
                         : ParseRecord<ResponseData::LeaderboardDownloadOwnRankResponse>(json);
}

// Consists of plain values, a string view and a function pointer, so the table can be constexpr.
struct CommandRow {
    Command::Action action;
    Command::CommandDefinition definition;
};

}  // namespace

// To support an action, add a row; the order of rows doesn't matter as long as each action has
// just one. The parser is nullptr where the reply carries no data, as for deletions.
// LinkToKeloTwitch needs its ResponseData qualifier, since `using enum Action` brings in an
// enumerator of the same name. The returned pointer stays valid, because the table is static.
const Command::CommandDefinition* Command::Definition() const {
    using namespace ResponseData;
    using enum Action;
    using enum engine::HttpMethod;
    // The service expects exactly these paths, including the misspelt "endorsment".
    static constexpr CommandRow commandDefinitions[] = {
        {ItemCreate, {"item/create", Post, ParseRecord<Item>}},
        {ItemUpdate, {"item/{0}/update", Post, ParseRecord<Item>}},
        {ItemCreateEmpty, {"item/create/empty", Post, ParseRecord<Item>}},
        {ItemRead, {"item/{0}/read", Get, ParseRecord<Item>}},
        {ItemReadInternal, {"internal/item/{0}/read", Get, ParseRecord<Item>}},
        {ItemSetTitle, {"item/{0}/set/title", Post, ParseRecord<Item>}},
        {ItemSetDescription, {"item/{0}/set/description", Post, ParseRecord<Item>}},
        {ItemSetPayload, {"item/{0}/set/payload", Post, ParseRecord<Item>}},
        {ItemSetPreview, {"item/{0}/set/preview", Post, ParseRecord<Item>}},
        {ItemSetVisibility, {"item/{0}/set/visibility", Post, ParseRecord<Item>}},
        {ItemSetTags, {"item/{0}/set/tags", Post, ParseRecord<Item>}},
        {ItemSetMetadata, {"item/{0}/set/metadata", Post, ParseRecord<Item>}},
        {ItemSubscribe, {"item/{0}/subscribe", Post, ParseRecord<Item>}},
        {ItemUnsubscribe, {"item/{0}/unsubscribe", Delete, ParseRecord<Item>}},
        {ItemsListByPopularity, {"items/list/by/popularity", Get, ParsePage<ItemList>}},
        {ItemsListMySubscriptions, {"items/list/my/subscriptions", Get, ParsePage<ItemList>}},
        {ItemsSearchByTags, {"items/search/by/tags", Get, ParsePage<ItemList>}},
        {ItemsSearchByText, {"items/search/by/text", Get, ParsePage<ItemList>}},
        {GalleryDownloadAll, {"gallery/entries/search", Get, ParsePage<GalleryItemList>}},
        {GalleryDownloadThree,
         {"gallery/entries/read/some/in/{0}/{1}/for/me", Get, ParsePage<GalleryItemList>}},
        {GalleryDownloadByItemId, {"gallery/entries/read/all/by/item/{0}", Get, ParsePage<GalleryItemList>}},
        {GalleryUploadReplay, {"gallery/entry/create", Post, ParseRecord<GalleryItem>}},
        {GalleryDeleteEntry, {"gallery/entry/{0}/delete", Delete, nullptr}},
        {LeaderboardsUploadScore,
         {"score/create/in/leaderboard/{0}/{1}/v3", Post, ParseRecord<LeaderboardSubmitScoreResponse>}},
        {LeaderboardDownload,
         {"leaderboard/{0}/read/scores/v2", Get, ParseRecord<LeaderboardDownloadReponse>}},
        {LeaderboardFriendsDownload,
         {"leaderboard/{0}/read/{1}/scores/friends", Get, ParseRecord<LeaderboardFriendsDownloadReponse>}},
        {LeaderboardDownloadOwnRank, {"leaderboard/{0}/read/own/ranks", Get, ParseOwnRanks}},
        {WorkshopDownload, {"items/search", Get, ParsePage<ItemList>}},
        {WorkshopDownloadFeatured, {"items/featured", Get, ParsePage<ItemList>}},
        {WorkshopDeleteItem, {"item/{0}/delete", Delete, nullptr}},
        {WorkshopEndorseItem, {"item/{0}/endorse", Post, ParseRecord<Item>}},
        {WorkshopUnEndorseItem, {"item/{0}/endorsment/remove", Delete, ParseRecord<Item>}},
        {CampaignSubscribe, {"campaign/{0}/subscribe", Post, ParseRecord<ResponseData::Campaign>}},
        {CampaignDownload, {"campaigns/search", Get, ParsePage<CampaignList>}},
        {CampaignDownloadFeatured, {"campaigns/featured", Get, ParsePage<CampaignList>}},
        {CampaignRead, {"campaign/{0}/read", Get, ParseRecord<ResponseData::Campaign>}},
        {CampaignCreate, {"campaign/create", Post, ParseRecord<ResponseData::Campaign>}},
        {CampaignUpdate, {"campaign/{0}/update", Post, ParseRecord<ResponseData::Campaign>}},
        {CampaignDelete, {"campaign/{0}/delete", Delete, nullptr}},
        {CampaignEndorse, {"campaign/{0}/endorse", Post, ParseRecord<ResponseData::Campaign>}},
        {CampaignUnEndorse, {"campaign/{0}/endorsment/remove", Delete, ParseRecord<ResponseData::Campaign>}},
        {LinkToKeloTwitch,
         {"social/authentication/link/with/kelotwitch", Post, ParseRecord<ResponseData::LinkToKeloTwitch>}},
        {UserMeBootstrap, {"user/me/game/bootstrap", Get, ParseRecord<User>}},
        {UserMeRead, {"user/me/read", Get, ParseRecord<User>}},
        {UserRead, {"user/{0}/read", Get, ParseRecord<User>}},
        {UserFollow, {"user/{0}/follow", Post, ParseRecord<User>}},
        {UserUnfollow, {"user/{0}/unfollow", Delete, ParseRecord<User>}},
        {UsersListMyFollowed, {"users/list/my/followed", Get, ParseRecord<UsersList>}},
        {UserReadRanks, {"user/me/read/ranks", Get, ParseRecord<UserRanks>}},
        {WeeklyChallengeUploadScore,
         {"score/create/in/weekly_challenge/{0}/{1}", Post, ParseRecord<LeaderboardSubmitScoreResponse>}},
        {WeeklyChallengeDownloadOwnRank, {"weekly_challenge/{0}/read/own/ranks", Get, ParseOwnRanks}},
    };
    for (const CommandRow& row : commandDefinitions)
        if (row.action == m_Action) return &row.definition;
    // Reached by None and by actions without a row, such as ItemDelete. Callers have to check for
    // null.
    return nullptr;
}

// Parameter i replaces "{i}", so the order in the constructor has to follow the path: CampaignRead
// with "7" gives "campaign/7/read". A placeholder without a parameter stays in the path, and a
// surplus parameter is ignored. An action without a row gives an empty string, whatever was
// appended.
std::string Command::GetAPIUrl() const {
    const CommandDefinition* definition = Definition();
    if (!definition) return {};
    std::string path(definition->apiUrl);
    for (size_t i = 0; i < m_Parameters.size(); i++) {
        const std::string placeholder = "{" + std::to_string(i) + "}";
        // Each parameter is encoded as a single segment, so that its characters aren't read as
        // part of the path's structure.
        path = Utils::ReplaceAll(std::move(path), placeholder, engine::Url::EncodeSegment(m_Parameters[i]));
    }
    // The appended text isn't encoded here, so it has to arrive ready for use, including any
    // separator it needs.
    return path + m_Append;
}

// Get is only a fallback for an action without a row. It can't be told from a real Get, so check
// Definition or the URL to recognise such an action.
Command::CommandDefinition::Verb Command::GetAPIVerb() const {
    const CommandDefinition* definition = Definition();
    return definition ? definition->httpVerb : CommandDefinition::Verb::Get;
}

// Empty for an action without a row, for one whose reply carries no data, and when the parser
// turns the reply down.
Command::Response Command::ParseResponseData(const engine::Json& json) const {
    const CommandDefinition* definition = Definition();
    return definition && definition->responseDataType ? definition->responseDataType(json) : Response();
}

// An empty listener is dropped here, which lets callers such as WorkshopCampaign::DeleteAsync pass
// theirs on unchecked. The command can still be sent.
void Command::OnCompleted(std::function<void(const std::string& failureMessage)> listener) {
    if (!listener) return;
    OnCommandFinished.Add([listener](const Command&, const Response&, long) { listener(""); });
    // The message is never empty after a failure, since FailureMessage puts "Code " before the
    // number; that is how listeners tell the two outcomes apart.
    OnCommandFailed.Add([listener](const Command&, const Response&, long responseCode) {
        listener(FailureMessage(responseCode));
    });
}

// For example, 404 gives "Code 404".
std::string Command::FailureMessage(long responseCode) {
    return "Code " + std::to_string(responseCode);
}

// So 404 is permanent, while 429 isn't, because it is listed. Codes outside 400 to 499, such as
// 500 or 0, count as temporary too.
bool Command::IsPermanentFailure(long responseCode) {
    // 401: no valid token; 408: timed out; 418: the game is forced offline; 425: too early; 429: too many
    // requests.
    constexpr long TemporaryFailures[] = {401, 408, TnManager::FORCED_OFFLINE_CODE, 425, 429};
    return responseCode >= 400 && responseCode < 500 &&
           std::ranges::count(TemporaryFailures, responseCode) == 0;
}

// Passes the command itself along, so that a listener can read its action and parameters.
// Listeners have to be added before this call to hear of the result.
void Command::CommandSucceeded(const Response& responseData, long responseCode) const {
    OnCommandFinished.Invoke(*this, responseData, responseCode);
}

// May carry a parsed reply as well, so an OnResponse listener that needs to tell failure from
// success has to look at the code.
void Command::CommandFailed(const Response& responseData, long responseCode) const {
    OnCommandFailed.Invoke(*this, responseData, responseCode);
}
