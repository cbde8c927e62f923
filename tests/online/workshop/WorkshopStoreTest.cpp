/*
 * Checks how downloaded levels and campaigns are kept: that they outlast a restart, that long
 * texts are cut, that odd ids and damaged files do no harm, and that the service is told of
 * downloads at the right pace. The stores are static, so calling Workshop::Init again plays the
 * restart: it drops what is in memory and reads the files anew. The tests compare the objects
 * before and after it, the list of files, the warnings in the log and, in the last test, the
 * requests that reach a WebService.
 */
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/platform/Driver.h"
#include "foundation/utils/Utils.h"
#include "online/client/ReplyReaders.h"
#include "online/workshop/PersistentWorkshopCampaigns.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "online/workshop/Workshop.h"
#include "tests/online/service/ItemRoutes.h"
#include "tests/online/service/JsonWith.h"

namespace {

// PersistentWorkshopItems and PersistentWorkshopCampaigns, which keep downloads from the workshop in files.
class DownloadedLevels : public testing::Test {
  protected:
    using Names = std::vector<std::string>;
    using Store = PersistentWorkshopItems;

    static Workshop::Item Level(const std::string& id, int lastUpdate = 0) {
        const auto item = std::make_shared<ResponseData::Item>();
        item->id = id;
        item->lastUpdate = lastUpdate;
        return item;
    }
    static std::string Cache() { return engine::PersistentPath("workshopCache"); }
    static Names Files() { return engine::ListFilesRecursive(engine::PersistentPath("")); }
    // Taking the log empties it, so a warning is counted by one call only. Other lines that were
    // waiting are lost with it.
    static int TakeWarnings(std::string_view start) {
        return static_cast<int>(std::ranges::count_if(
            engine::TakeLog(), [&](const engine::LogLine& line) { return line.text.starts_with(start); }));
    }

    const engine::Bytes payload{1, 2, 3}, preview{4, 5};
};

TEST_F(DownloadedLevels, AreThereAgainAfterARestart) {
    Workshop::Init();
    const Workshop::Item level = Level("AbC", 5);
    level->title = "Größe <b>";
    level->ownedBy = {"u1", "Ada"};
    level->tags.tags = {"autoplay"};
    level->metadata.items = {{"budget", "$500"}};
    Store::Create(level, preview, payload);
    Store::SetItemAsPlayed("AbC");
    // Read between two plays: the check after the restart wants this same time.
    const int64_t firstPlay = Store::Get("AbC")->m_LastPlayed;
    Store::SetItemAsPlayed("AbC");

    const auto campaign = std::make_shared<ResponseData::Campaign>();
    campaign->id = "c1";
    campaign->winMessage = "Well done";
    campaign->items = {Level("other"), level};
    PersistentWorkshopCampaigns::Create(campaign);
    // Set on the object in memory, so it takes the Save below to bring it into the file.
    PersistentWorkshopCampaigns::Get("c1")->m_WinMessageHasBeenShown = true;
    EXPECT_TRUE(PersistentWorkshopCampaigns::Save(*PersistentWorkshopCampaigns::Get("c1")));
    // Capitals are marked, as not every file system tells them apart.
    EXPECT_EQ(Files(), (Names{"workshopCache/campaigns/c1", "workshopCache/levels/_Ab_C"}));

    Workshop::Init();
    const PersistentWorkshopItem* stored = Store::Get("AbC");
    ASSERT_TRUE(stored);
    // A different object shows that the level was read from its file and isn't the one that was
    // passed to Create.
    EXPECT_NE(stored->definition, level);
    EXPECT_EQ(stored->definition->title, level->title);
    EXPECT_EQ(stored->definition->ownedBy.displayName, "Ada");
    EXPECT_EQ(stored->definition->tags.tags, level->tags.tags);
    EXPECT_EQ(stored->definition->GetFormattedBudget(), "$500");
    EXPECT_EQ(stored->payloadData, payload);
    EXPECT_EQ(stored->previewData, preview);
    EXPECT_GT(firstPlay, 0);
    EXPECT_EQ(stored->m_LastPlayed, firstPlay);
    // Version 5 is stored, so 5 needs no download and 6 does. "abc" is another level than "AbC",
    // whatever the file system makes of their names.
    EXPECT_FALSE(Store::NeedsDownload(*Level("AbC", 5)));
    EXPECT_TRUE(Store::NeedsDownload(*Level("AbC", 6)));
    EXPECT_TRUE(Store::NeedsDownload(*Level("abc", 5)));
    EXPECT_TRUE(PersistentWorkshopCampaigns::Get("c1")->m_WinMessageHasBeenShown);
    EXPECT_GT(PersistentWorkshopCampaigns::Get("c1")->m_LastSaved, 0);
    EXPECT_EQ(PersistentWorkshopCampaigns::GetWorkshopCampaignForLevel(*level)->winMessage, "Well done");
    EXPECT_FALSE(PersistentWorkshopCampaigns::GetWorkshopCampaignForLevel(*Level("x")));

    // A copy that ships with the game doesn't replace a download.
    // A new download does, and counts as never played.
    Store::m_Items.AddShipped({Level("AbC"), {}, {}});
    EXPECT_FALSE(Store::Get("AbC")->m_Subscribed);
    Store::Create(Level("AbC", 6), {}, payload);
    EXPECT_EQ(Store::Get("AbC")->m_LastPlayed, 0);

    Store::Delete("AbC");
    PersistentWorkshopCampaigns::Delete("c1");
    EXPECT_FALSE(Store::Exists("AbC"));
    EXPECT_EQ(Files(), Names{});
}

TEST_F(DownloadedLevels, KeepWhatPlayersCanWriteAndCutWhatIsLonger) {
    const auto repeat = [](std::string_view text, int count) {
        std::string repeated;
        while (count-- > 0) repeated += text;
        return repeated;
    };
    // The most that the fields for titles, descriptions and win messages take.
    const std::string title = repeat("橋", 64), prose = repeat("🌉\n", 1000),
                      endless = repeat("🌉\n", 100'000);  // makes a reply of 10 MB
    // Builds a reply with the given words in each kind of field and reads it as the client would,
    // so the limits of the reader apply as well as those of the files.
    const auto read = [](const std::string& line, const std::string& text) {
        engine::Json tags = engine::Json::NewArray(), items = engine::Json::NewArray();
        tags.Add(line);
        engine::Json campaign = JsonWith({{"ownedBy", JsonWith({{"id", text}, {"display_name", line}})},
                                          {"title", line},
                                          {"description", text},
                                          {"winMessage", text},
                                          {"payload", text},
                                          {"tags", tags},
                                          {"metadata", JsonWith({{line, line}})}});
        items.Add(campaign);  // the same words stand in its level
        campaign.Add("items", items);
        campaign.Add("id", "c1");
        return ResponseData::ReadShared<ResponseData::Campaign>(ResponseData::ParseReply(campaign.ToText()));
    };
    Workshop::Init();
    for (const bool isEndless : {false, true}) {
        PersistentWorkshopCampaigns::Create(isEndless ? read(endless, endless) : read(title, prose));
        // Reads the campaign back from its file. Both rounds use the id "c1", so the second
        // replaces what the first has stored.
        Workshop::Init();
        ASSERT_TRUE(PersistentWorkshopCampaigns::Exists("c1"));
        const ResponseData::Campaign& stored = *PersistentWorkshopCampaigns::Get("c1")->definition;
        const ResponseData::Item& level = *stored.items.at(0);
        for (const std::string& line : {stored.title, stored.ownedBy.displayName, level.title,
                                        level.tags.tags.at(0), level.metadata.items.at(0).second})
            EXPECT_EQ(line, isEndless ? repeat("🌉 ", 50) : title);
        // The endless text may be cut at a length of the store's choosing; what is left must be
        // its unchanged beginning, with the newlines kept.
        for (const std::string& text : {stored.description, stored.winMessage, level.description})
            EXPECT_EQ(text, isEndless ? endless.substr(0, text.size()) : prose);
    }
}

TEST_F(DownloadedLevels, StayInTheirFolderAndSurviveDamage) {
    constexpr const char* WriteWarning = "Caught exception trying to write Workshop Item: ";
    // Before Init there is no folder for the file.
    Store::Create(Level("early"), {}, payload);
    // The level is kept in memory although its file couldn't be written.
    EXPECT_TRUE(Store::Exists("early"));
    EXPECT_EQ(TakeWarnings(WriteWarning), 1);

    Workshop::Init();
    // This is where "../x" would lead from the folder of the levels. The file must be neither
    // overwritten by Create nor removed by Delete.
    engine::WriteTextFile(Cache() + "/x", "mine");
    for (const char* id : {"../x", "..", "", "a/b", "a\\b", "ä"}) {
        Store::Create(Level(id), {}, payload);
        Store::Delete(id);
        // One warning for each id: Create reports the write that it refuses, and Delete adds none
        // of this kind.
        EXPECT_EQ(TakeWarnings(WriteWarning), 1) << id;
    }
    EXPECT_EQ(Files(), Names{"workshopCache/x"});
    EXPECT_EQ(engine::ReadTextFile(Cache() + "/x"), "mine");

    Store::Create(Level("a"), {}, payload);
    Store::Create(Level("b"), {}, Utils::ZipPayload(payload));
    // Three ways to have no layout: bytes that aren't packed, packed bytes that hold none, and a
    // level that isn't stored.
    for (const char* id : {"a", "b", "missing"}) EXPECT_FALSE(Store::LoadLayout(*Level(id))) << id;

    // A damaged file costs neither the other downloads nor what ships with the game.
    engine::Bytes cut = *engine::ReadFile(Cache() + "/levels/a");
    cut.pop_back();
    engine::WriteFile(Cache() + "/levels/a", cut);
    engine::WriteTextFile(Cache() + "/campaigns/0", "");
    // Counted while "a" and "b" are both there. After the restart only "a" may be missing, hence
    // one less, with the shipped levels still included.
    const size_t numLevels = Store::m_Items.All().size();
    Workshop::Init();
    // One for the level that lost its last byte and one for the empty campaign file.
    EXPECT_EQ(TakeWarnings("Caught Exception in PersistentWorkshop"), 2);
    EXPECT_FALSE(Store::Exists("a"));
    EXPECT_TRUE(Store::Exists("b"));
    EXPECT_EQ(Store::m_Items.All().size(), numLevels - 1);
    EXPECT_TRUE(PersistentWorkshopCampaigns::Exists("5VlRA"));  // ships with the game
}

TEST_F(DownloadedLevels, AreCountedByTheServiceOneAtATime) {
    WebService service;
    const ItemRoutes::Item& listed = service.GetRoutes<ItemRoutes>().Add(service.SignIn("Ada"), "Listed");
    Workshop::Init();
    for (const char* id : {"WC.3", "gone", "i1"}) Store::Create(Level(id), {}, payload);
    // Lets a single frame last the 61 seconds that the steps below need.
    engine::Time::SetMaxFrameTime(100.0f);
    const auto after = [&](double seconds) {
        // Drops the lines of earlier steps, so that the result holds just what this step has
        // caused.
        service.TakeLines();
        engine::Driver::RunFrames(1, seconds);
        Store::UpdateManual();
        service.Settle();
        return service.TakeLines();
    };

    // The game tells the service of one download a minute.
    // One that has failed is tried again after the others.
    EXPECT_EQ(after(59), Names{});
    service.AnswerNext("subscribe", {500});
    // 59 and 2 seconds make 61, just over the minute. The 500 is used up here, so the second try
    // for "gone" gets the service's own answer, and no later step expects a third. No request is
    // expected for "WC.3" at all.
    EXPECT_EQ(after(2), Names{"POST /v1/item/gone/subscribe"});
    EXPECT_EQ(after(61), Names{"POST /v1/item/i1/subscribe"});
    EXPECT_EQ(after(61), Names{"POST /v1/item/gone/subscribe"});
    EXPECT_EQ(listed.subscribers.size(), 1u);

    // An answer counts for the download that it belongs to, even if others were added in the meantime.
    Store::Create(Level("slow"), {}, payload);
    service.Hold("slow");
    EXPECT_EQ(after(61), Names{"POST /v1/item/slow/subscribe"});
    Store::Create(Level("early"), {}, payload);
    // A minute has passed and "early" is waiting, but nothing is sent while the answer for "slow"
    // is still due.
    EXPECT_EQ(after(61), Names{});
    service.AnswerNext("early", {500});
    service.Release("slow");
    // The minute ran out during the wait, so "early" follows without further delay. It fails once
    // and is asked for again a minute later, which shows that the answer for "slow" wasn't booked
    // on it.
    EXPECT_EQ(after(0), Names{"POST /v1/item/early/subscribe"});
    EXPECT_EQ(after(61), Names{"POST /v1/item/early/subscribe"});
    EXPECT_EQ(after(61), Names{});

    Workshop::Init();
    // What the service has been told is remembered in the files, so a restart doesn't send it
    // again.
    EXPECT_EQ(after(61), Names{});
}

}  // namespace
