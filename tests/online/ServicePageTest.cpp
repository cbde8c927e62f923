/*
 * Compares docs/SERVICE.md with what the game really does. Page reads the calls and their fields
 * from the page's tables and the keys from its JSON samples. ServicePage then drives the game
 * through sharing, rankings and streaming against the tests' service, whose requests and replies
 * are recorded. At the end the requests go through Page::Note, and fields, refusals and keys have
 * to agree in both directions. A separate test tries the page's sed commands on the files that
 * they name.
 */
#include <algorithm>
#include <cstdlib>
#include <regex>
#include <set>
#include <sstream>

#include "engine/core/Files.h"
#include "engine/render/Texture.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/TextField.h"
#include "online/campaigns/WorkshopCampaign.h"
#include "online/campaigns/WorkshopCampaignUpload.h"
#include "online/client/TnManager.h"
#include "online/gallery/Gallery.h"
#include "online/gallery/GalleryFilterParameters.h"
#include "online/gallery/GalleryUploadBody.h"
#include "online/rankings/LeaderBoards.h"
#include "online/rankings/LeaderboardBuckets.h"
#include "online/rankings/WeeklyChallenges.h"
#include "online/workshop/Workshop.h"
#include "online/workshop/WorkshopFilterParameters.h"
#include "online/workshop/WorkshopFollowing.h"
#include "online/workshop/WorkshopUpload.h"
#include "online/workshop/WorkshopUploadBody.h"
#include "streaming/KeloTwitch.h"
#include "streaming/KeloTwitchSuggestion.h"
#include "tests/online/service/CampaignRoutes.h"
#include "tests/online/service/GalleryRoutes.h"
#include "tests/online/service/RankingRoutes.h"
#include "tests/online/service/SubmitRoutes.h"
#include "tests/streaming/LiveStream.h"
#include "ui/GameUI.h"
#include "ui/online/gallery/Panel_LevelCompleteGallery.h"
#include "ui/settings/Panel_Settings.h"
#include "ui/streaming/Panel_SettingsTwitch.h"

using engine::Json;

namespace {

using WordSet = std::set<std::string>;

// What docs/SERVICE.md tells operators:
// its tables have a row for each call, and its samples show the answers.
class Page {
  public:
    struct Call {
        std::string name;  // "POST item/{id}/endorse"
        // The name with a wildcard for each placeholder, as a request has a real id in its place.
        std::regex pattern;
        bool isOwners;  // whether others get 403
        WordSet fields;
        // Has no value until the first request, which tells a call that was sent without fields
        // from one that was never sent.
        std::optional<WordSet> sent{};  // what the game has really sent
        bool wasRefused = false;
    };

    Page() {
        const std::string text = engine::ReadTextFile("docs/SERVICE.md").value();
        std::istringstream lines(text);
        // The row "| `POST a/{id}` | owner | `title` | text |" gives "POST a/{id}", "owner" and "
        // `title` ". The second column may be missing, and the call then doesn't count as the
        // owner's.
        const std::regex callRow(R"(\| `(\w+ .*?)` \|(?: (player|owner|nobody) \|)?([^|]*)\|[^|]*\|)");
        for (std::string line; std::getline(lines, line);)
            if (std::smatch row; std::regex_match(line, row, callRow))
                AddCall(row[1], row[2] == "owner", row[3]);
        // A sample ends at the first backtick, so its JSON can't contain one.
        const std::regex sample("```json\n([^`]*)```");
        for (std::sregex_iterator found(text.begin(), text.end(), sample), end; found != end; ++found) {
            std::string error;
            AddKeys(Json::Parse((*found)[1].str(), error), keys);
            EXPECT_EQ(error, "") << found->str();
        }
    }

    // Finds the call that this request is, and notes its fields and whether it got 403.
    void Note(const WebService::Request& request, bool wasRefused) {
        std::smatch parts;
        const std::string line = request.Line();
        // A line with the path "/v1/item/i1?a=b" after GET becomes "GET item/i1". The query is
        // left out here, as its fields are noted below. Requests to other paths are passed over.
        if (!std::regex_match(line, parts, std::regex(R"((\w+ ).*?/(?:v1|content)/([^?]*).*)"))) return;
        const std::string name = parts[1].str() + parts[2].str();
        // The first matching row wins. A row with a placeholder would also take the requests of a
        // later row that has a fixed word in the same place.
        const auto call = std::ranges::find_if(
            calls, [&](const Call& each) { return std::regex_match(name, each.pattern); });
        if (call == calls.end()) return void(ADD_FAILURE() << "docs/SERVICE.md doesn't know " << name);
        // One refusal is enough, even if other requests of the same call succeed.
        call->wasRefused |= wasRefused;
        if (!call->sent) call->sent.emplace();
        // Fields add up over all requests of the call, so an optional one counts once any request
        // has had it.
        for (const auto& [field, value] : request.query) call->sent->insert(field);
        for (const auto& [field, value] : request.fields) call->sent->insert(field);
        for (const auto& [field, file] : request.files) call->sent->insert(field);
    }

    // Collects names at any depth and ignores the values: {"a": [{"b": 1}]} gives a and b.
    static void AddKeys(const Json& json, WordSet& keys) {
        for (const Json& element : json.Items()) AddKeys(element, keys);
        for (const auto& [key, value] : json.Members()) keys.insert(key), AddKeys(value, keys);
    }

    std::vector<Call> calls;
    WordSet keys;

  private:
    // The row lists the fields of the call between backticks. The name of another call there stands for all
    // of that call's fields.
    void AddCall(const std::string& name, bool isOwners, const std::string& sends) {
        const std::regex placeholder(R"(\{\w+\})"), quoted("`([^`]+)`");
        // "POST item/{id}/endorse" gets the pattern "POST item/[^/]+/endorse". The wildcard stops
        // at a slash, so it stands for just one part of the path.
        Call call{name, std::regex(std::regex_replace(name, placeholder, "[^/]+")), isOwners, {}};
        for (std::sregex_iterator word(sends.begin(), sends.end(), quoted), end; word != end; ++word) {
            // Only rows further up are known yet. The name of a call from a later row would be
            // taken for a field.
            const auto other = std::ranges::find(calls, (*word)[1].str(), &Call::name);
            if (other == calls.end())
                call.fields.insert((*word)[1]);
            else
                call.fields.insert(other->fields.begin(), other->fields.end());
        }
        calls.push_back(std::move(call));
    }
};

// Makes the game send every call that it knows, with every field that it can have.
class ServicePage : public LiveStream {
  protected:
    // Bob owns the things that are there at the start, while Ada is the one who plays. Her
    // attempts to change what is his bring the 403 answers that the test looks for.
    void SetUp() override {
        LiveStream::SetUp();
        const WebService::Account& bob = service.AccountOf("Bob");
        service.GetRoutes<SubmitRoutes>();
        service.GetRoutes<ItemRoutes>().Add(bob, "His level");
        service.GetRoutes<CampaignRoutes>().Add(bob, "His campaign", {"i1"});
        service.GetRoutes<GalleryRoutes>().Add({.ownerId = bob.id});
        service.GetRoutes<RankingRoutes>().AddChallenge(7, {}, {});
        service.SignIn("Ada");
    }

    static void Search(Command::Action action) {
        WorkshopSearchFilter filter;
        filter.Clear();
        filter.m_SearchText = "gorge";
        filter.m_UserId = "u2";
        filter.m_Downloaded = filter.m_ExcludeSubscribed = filter.m_ExcludeAutoPlay = filter.m_UnsolvedByMe =
            true;
        filter.m_WinRateBucketIndex = 1;
        // The first search goes out without the two flags set at the end of the loop, and the
        // other two with them, so both forms are sent.
        for (const auto author :
             {WorkshopCreatedBy::COMMUNITY, WorkshopCreatedBy::FOLLOWING, WorkshopCreatedBy::SELF}) {
            filter.m_CreatedBy = author;
            Command command(action);
            command.AppendToUrl(Workshop::FormatDownloadPageParameters({1, 12, filter}));
            TnManager::Send(std::move(command));
            filter.m_AutoPlayOnly = filter.m_UnsolvedByAnyone = true;
        }
    }
    void ShareLevels() {
        const WorkshopUploadBody body("Gorge", "Deep", 12000, "Wood", {}, {}, engine::Texture(1, 1).ToPng());
        // Uploads once without an id and once with one, so that both a new level and a change to a
        // given one are sent. The campaign below does the same.
        WorkshopUpload::UploadLevelAsync("", body, nullptr);
        WorkshopUpload::UploadLevelAsync("i1", body, nullptr);
        Workshop::SetTitleAsync("i1", "Gorge", nullptr);
        Workshop::SetDescriptionAsync("i1", "Deep", nullptr);
        Search(Command::Action::WorkshopDownload);
        Workshop::ReadItemAsync("i1", nullptr);
        Workshop::ReadItemInternalAsync("i1", nullptr);
        Workshop::SubscribeItemAsync("i1", nullptr);
        Workshop::EndorseItemAsync("i1");
        Workshop::UnEndorseItemAsync("i1");
        WorkshopFollowing::FollowPlayerAsync("u1");
        WorkshopFollowing::UnFollowPlayerAsync("u1");

        const WorkshopCampaignUploadBody campaign("Three bridges", "One by one", "Well done!", {"i1"});
        WorkshopCampaignUpload::UploadAsync("", campaign, nullptr);
        WorkshopCampaignUpload::UploadAsync("c1", campaign, nullptr);
        Search(Command::Action::CampaignDownload);
        WorkshopCampaign::ReadAsync("c1", nullptr);
        WorkshopCampaign::SubscribeCampaignAsync("c1", nullptr);
        WorkshopCampaign::EndorseCampaignAsync("c1");
        WorkshopCampaign::UnEndorseCampaignAsync("c1");
        // Deleting comes last, after the calls that need the campaign and the level.
        WorkshopCampaign::DeleteAsync("c1", nullptr);
        Workshop::DeleteItemAsync("i1", nullptr);
        service.Settle();
    }
    void ShareReplays() {
        // An empty level still uploads a replay, as only null skips that. The last pair is null
        // twice: it uploads nothing and searches with neither level nor item.
        const std::pair<const char*, const char*> places[] = {{"mPost", ""}, {"", "i1"}, {"", "WC.c7"}, {}};
        for (const auto& [level, item] : places) {
            if (level)
                Gallery::UploadReplayAsync({"1.0", level, item, "win", 50.0f, 1000, {1}, {1}}, nullptr);
            const auto filter = std::make_shared<GalleryFilterParameters>();
            filter->Set(1, "mAp2V", level ? level : "", item ? item : "", "mine", GallerySortBy::BUDGET,
                        true);
            Gallery::SetFilter(filter);
            Gallery::DownloadAllAsync();
            // The filter is set for the whole gallery, so each download is settled before the next
            // round replaces it.
            service.Settle();
        }
        TnManager::Send(Panel_LevelCompleteGallery::GetDownloadThreeCommand("mPost"));
        Gallery::DeleteEntryAsync("g1", nullptr);
        service.Settle();
    }
    void Compete() {
        // The challenges are loaded and settled before scores are sent, so that what follows finds
        // them there.
        WeeklyChallenges::DownloadWeeklyChallenges();
        service.Settle();
        for (const char* level : {"mPost", "WC.c7"}) {
            LeaderBoards::UploadScoreAsync({1000, "", {1}}, level, false, nullptr);
            LeaderBoards::DownloadOwnRank(level, nullptr);
            service.Settle();
            LeaderBoards::DownloadLeaderboard(level);
        }
        service.Settle();
        LeaderboardBuckets::DownloadAsync();
        LeaderboardBuckets::DownloadWeeklyChallengesBucketsAsync();
        service.Settle();
    }
    void Stream() {
        Panel_SettingsTwitch& settings = *Ui().m_Settings->m_TwitchPanel;
        Ui().m_Settings->OpenTwitchSettings();
        settings.m_KeyInputField->SetText(StreamRoutes::Key);
        settings.m_KeyLinkButton->m_OnClick.Invoke();
        service.Settle();
        stream.canUseBits = true;
        GoLive();
        stream.Submit("Ann", Truss("a").SerializeBinary());
        KeloTwitch::BanPlayer("id/Ben");
        // Two players are banned because Ben is let back in by himself below, which leaves Eve for
        // UnBanAllPlayers.
        KeloTwitch::BanPlayer("id/Eve");
        Pass(6.0f);
        KeloTwitch::UnBanPlayer("id/Ben");
        const auto suggestion = Suggest("Ann", Truss("b"));
        // The status call below works on the suggestion loaded last, so loading has to come first.
        KeloTwitch::LoadSuggestion(suggestion);
        KeloTwitch::SetStatusForLastLoadedSuggestion(KeloTwitchSuggestionStatus::PASSED,
                                                     suggestion->m_BridgeHash);
        KeloTwitch::UnBanAllPlayers([](const std::string&) {});
        KeloTwitch::StopStream();
        service.Settle();
    }
};

TEST_F(ServicePage, TellsAnOperatorAllThatTheGameSendsAndReads) {
    Page page;
    WordSet answered, refused;
    // Looks at each reply as it is given, when the request that it answers is the last one
    // recorded. Only the line of a refused request is kept.
    service.changeReply = [&](const WebService::Reply& reply) {
        if (reply.status == 403) refused.insert(service.Requests().back().Line());
        std::string error;
        Page::AddKeys(Json::Parse(reply.body, error), answered);
    };
    ShareLevels();
    ShareReplays();
    Compete();
    Stream();
    // Refusals are found by line, so a request with the same line as a refused one counts as
    // refused too.
    for (const WebService::Request& request : service.Requests())
        page.Note(request, refused.contains(request.Line()));
    for (const Page::Call& call : page.calls) {
        // Has to stop the test, as the next check reads the value of sent.
        ASSERT_TRUE(call.sent) << "the game never sends " << call.name;
        // Fails both for a field that the page leaves out and for one that the game didn't send.
        EXPECT_EQ(call.fields, *call.sent) << call.name << ": what the page says, and what was sent";
        // An owner's call must have been refused at least once, and any other call never.
        EXPECT_EQ(call.isOwners, call.wasRefused) << call.name << " for what belongs to another player";
    }
    answered.erase("key");  // the tests' service sends this key back, which no service has to do
    std::vector<std::string> different;
    // Keeps what is in just one of the two sets: a, b against b, c gives a, c. It needs sorted
    // input, which std::set provides.
    std::ranges::set_symmetric_difference(page.keys, answered, std::back_inserter(different));
    EXPECT_EQ(different, std::vector<std::string>()) << "either in the page's samples or in an answer";
}

TEST(ServicePageCommands, ChangeLinesThatTheGameHas) {
    const std::string page = engine::ReadTextFile("docs/SERVICE.md").value();
    const std::regex command("sed -i ('.*?') (\\S+)");
    int count = 0;
    for (std::sregex_iterator found(page.begin(), page.end(), command), end; found != end; ++found, count++) {
        const std::string script = (*found)[1], file = (*found)[2];
        // Without -i, sed leaves the file alone and prints the result, which cmp compares with the
        // file. The pipe returns the status of cmp, and 0 would mean that the command changed
        // nothing.
        EXPECT_NE(std::system(("sed " + script + " " + file + " | cmp -s " + file).c_str()), 0) << script;
    }
    // Keeps the loop from passing because it found no commands, or missed one written in another
    // form.
    EXPECT_EQ(count, 4);
}

}  // namespace
