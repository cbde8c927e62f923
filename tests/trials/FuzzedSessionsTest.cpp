/*
 * Plays sessions of thirty random acts while the test's own web service holds back, refuses or
 * spoils its replies. Which act comes next is drawn from the case's Fuzzer, and several acts look
 * at the client's own state first, so they may rest on replies that have not come yet.
 * RestoreService has to run before the two checks, as it ends the mishaps and gives the client
 * time to try again. ExpectServiceKnowsAll then compares both sides, and ExpectPlayerSeesAll opens
 * a level and sends one more suggestion.
 */
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "engine/core/Time.h"
#include "engine/net/Http.h"
#include "level/Sandbox.h"
#include "online/campaigns/WorkshopCampaign.h"
#include "online/client/ResponseData.h"
#include "online/workshop/Workshop.h"
#include "online/workshop/WorkshopFollowing.h"
#include "progress/Profile.h"
#include "streaming/KeloTwitch.h"
#include "streaming/KeloTwitchBans.h"
#include "tests/trials/OnlineActions.h"
#include "tests/trials/Trial.h"
#include "ui/GameUI.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/popups/PopUpWarning.h"

namespace {

// Ada streams and uses the workshop while replies come late, damaged or not at all. Once the service answers
// as it should, it has to know all that she has done, and she has to see all that it has.
class FuzzedSessions : public OnlineActions {
  protected:
    using Ids = std::set<std::string>;

    void SetUp() override {
        OnlineActions::SetUp();
        KeloTwitch::AuthorizeWithKey(StreamRoutes::Key);
    }

    // The client's own set decides here, not the service's. After a held or refused request the
    // two may differ, and the act is still one that fits what the game believes.
    static void Toggle(const std::string& id, const Ids& chosen, void (*add)(const std::string&),
                       void (*remove)(const std::string&)) {
        chosen.contains(id) ? remove(id) : add(id);
    }

    // Holds back, refuses or releases the requests with one of these words in their address.
    void DisturbService(Fuzzer& fuzzer) {
        // A release draws its own word, so what is held under another word can stay held until
        // RestoreService.
        const char* calls[] = {"",     "endors",  "follow", "ban",    "banned",  "start",   "stop",
                               "push", "consume", "search", "create", "/files/", "gallery", "leaderboard"};
        const char* call = calls[fuzzer.random.Below(std::size(calls))];
        // Of four draws, one holds, one refuses and two release, so that the service does not fall
        // silent bit by bit. The refusal does not use the drawn word.
        switch (fuzzer.random.Below(4)) {
            case 0:
                return service.Hold(call);
            case 1:
                return service.AnswerNext("", {503});
            default:
                return service.Release(call);
        }
    }

    void Act(Fuzzer& fuzzer) {
        // An act is skipped while a window can't be closed. RestoreService demands later that it
        // can.
        if (!CloseWindows()) return;
        // Just three numbers, so that acts keep coming back to the same level, campaign or viewer
        // while earlier requests for it may still be open.
        const std::string number = std::to_string(1 + fuzzer.random.Below(3));
        const std::string viewer = "Viewer" + number;
        // 14 and 15 fall to the default, so two draws in sixteen only let time pass.
        switch (fuzzer.random.Below(16)) {
            case 0:
                return Toggle("i" + number, Profile::m_EndorsedItemIds, Workshop::EndorseItem,
                              Workshop::UnEndorseItem);
            case 1:
                return Toggle("c" + number, Profile::m_EndorsedCampaignIds, WorkshopCampaign::EndorseCampaign,
                              WorkshopCampaign::UnEndorseCampaign);
            case 2: {
                ResponseData::User author;
                author.id = levels.Find("i" + number)->owner->id;
                // The author's id counts, not the level's: two levels with one owner lead to the
                // same entry.
                if (WorkshopFollowing::IsFollowingUserId(author.id))
                    return WorkshopFollowing::UnFollowUserId(author.id);
                return WorkshopFollowing::FollowUserId(author);
            }
            case 3:
                // Bans are looked up by the prefixed id, while banning takes the name as well. For
                // number 2 these are id/Viewer2 and Viewer2.
                if (KeloTwitchBans::m_Bans.contains("id/" + viewer))
                    return KeloTwitchBans::UnBanPlayer("id/" + viewer);
                return KeloTwitchBans::BanPlayer(viewer, "id/" + viewer);
            case 4:
                if (KeloTwitch::m_StreamStarted) return KeloTwitch::StopStream();
                // While a start is under way, this act does not send a second one.
                if (!KeloTwitch::m_StreamStarting) KeloTwitch::StartStream();
                return;
            case 5:
                // Goes by the service's isLive, since viewers write to the service whatever the
                // client believes.
                if (stream.isLive) stream.Submit(viewer, Road(viewer).SerializeBinary());
                return;
            case 6:
                return OpenLevel(fuzzer.random.Below(2) ? "1-02" : "FirstBridge");
            case 7:
                Profile::m_TwitchAutoPlay = !Profile::m_TwitchAutoPlay;
                return;
            case 8:
                return PublishLevel();
            case 9:
                return PublishAndUpdateLevel();
            case 10:
                return PlayCampaignLevel(fuzzer.random);
            case 11:
                return LookThroughGallery(fuzzer.random);
            case 12:
                return PlayWeeklyChallenge(fuzzer.random);
            case 13:
                return PlayWorkshopLevel(fuzzer.random);
            case 14:
                return PlayCampaign(fuzzer.random);
            default:
                return Pass(5.0f * fuzzer.random.Next());
        }
    }

    // Ends all mishaps, and leaves the game the time to repeat what has failed.
    void RestoreService() {
        service.EndMishaps();
        Profile::m_TwitchAutoPlay = false;
        Pass(5.0f);
        EXPECT_TRUE(CloseWindows()) << "a window waits for ever";
        // Each round plays a second, in which replies can be handled, and then skips two sync
        // intervals, so that the next sync is due. Eight rounds leave room for a sync that needs
        // several tries.
        for (int round = 0; round < 8; round++) {
            Pass(1.0f);
            SkipSeconds(2.0f * WorkshopFollowing::BACK_END_SYNC_INTERVAL_SECONDS);
        }
        GoTo(GameState::BUILD);
        // An act may have stopped the stream, and the checks that follow need it live.
        if (!KeloTwitch::m_StreamStarted) KeloTwitch::StartStream();
        Pass(12.0f);
        if (!PopUpWarning::IsActive()) return;
        EXPECT_EQ(engine::Driver::Click("PopUpWarning/OkButton"), "");
        Pass(1.0f);
    }

    // Lets time pass without playing it.
    static void SkipSeconds(float seconds) {
        const float scale = engine::Time::Scale(), end = engine::Time::UnscaledNow() + seconds;
        // With a scale of zero the scaled clock stands still while the unscaled one goes on in
        // steps of 0.1. No game frame is run, so a skip of 60 seconds costs about 600 cheap turns.
        // The old scale must be put back, or the game would stay frozen.
        engine::Time::SetScale(0.0f);
        while (engine::Time::UnscaledNow() < end) engine::Time::BeginFrame(0.1);
        engine::Time::SetScale(scale);
    }

    void ExpectServiceKnowsAll() {
        Ids levelIds, campaignIds, bans;
        for (const ItemRoutes::Item& level : levels.items)
            if (level.endorsers.contains(player->id)) levelIds.insert(level.id);
        for (const CampaignRoutes::Campaign& campaign : campaigns.campaigns)
            if (campaign.endorsers.contains(player->id)) campaignIds.insert(campaign.id);
        for (const auto& [id, ban] : KeloTwitchBans::m_Bans) bans.insert(id);
        // A copy, so that the check leaves the profile as the game made it.
        Ids endorsed = Profile::m_EndorsedItemIds;
        // Deleted in the meantime.
        std::erase_if(endorsed, [this](const std::string& id) { return !levels.Find(id); });
        EXPECT_EQ(levelIds, endorsed);
        EXPECT_EQ(campaignIds, Profile::m_EndorsedCampaignIds);
        EXPECT_EQ(levels.followedBy[player->id], Profile::m_FollowingUserIds);
        EXPECT_EQ(stream.banned, bans);
        EXPECT_EQ(stream.isLive, KeloTwitch::m_StreamStarted);
        // With a request still open, the sets above could match now and differ a moment later.
        EXPECT_EQ(engine::Http::CountPending(), 0);
        ExpectLevelsWerePublishedOnce();
        ExpectDownloadsAreCounted();
    }

    void ExpectPlayerSeesAll() {
        for (const BridgeEdge* edge : BridgeEdges::m_Edges)
            EXPECT_FALSE(edge->IsActive() && edge->m_Guid.starts_with("Viewer"))
                << "a piece of a viewer's bridge is still there";
        OpenLevel("FirstBridge");
        Pass(4.0f);
        // Starts with New, so that it can't be one of the three viewers of Act, who may be banned.
        // With 7 levels in the service it is New7.
        const std::string viewer = "New" + std::to_string(levels.items.size());
        stream.Submit(viewer, Road(viewer).SerializeBinary());
        Pull();
        const Names rows = ShownRows();
        // A lost suggestion would give 0, one that was taken twice 2.
        EXPECT_EQ(std::ranges::count(rows, viewer), 1);
        // Suggestions made for another layout must be gone by now.
        for (const auto& suggestion : KeloTwitchSuggestions::m_Suggestions)
            EXPECT_EQ(suggestion->m_LayoutHash, Sandbox::m_CurrentLayoutHash);

        ExpectScoresStand();
        ExpectWindowsShowTheNewest(viewer);
    }
};

TEST_F(FuzzedSessions, Sessions) {
    Trial::PlayCases([this](Fuzzer& fuzzer) {
        OpenLevel("FirstBridge");
        const std::vector<WebService::Reply> garbage = WebService::Garbage();
        // Replaces one reply in eight as a whole. It refers to the fuzzer and the garbage of this
        // case, so it is good only while the case runs.
        service.changeReply = [&](WebService::Reply& reply) {
            if (fuzzer.random.Below(8) == 0) reply = garbage[fuzzer.random.Below(garbage.size())];
        };
        for (int act = 0; act < 30; act++) {
            // About ten of the thirty acts follow a disturbance. The short pass after each act
            // lets the next one begin while requests may still be open.
            if (fuzzer.random.Below(3) == 0) DisturbService(fuzzer);
            Act(fuzzer);
            Pass(0.2f);
        }
        RestoreService();
        ExpectServiceKnowsAll();
        ExpectPlayerSeesAll();
    });
}

}  // namespace
