/*
 * Runs Gallery against a WebService with gallery routes and checks the queries it sends, the pages
 * it keeps and the answers to uploads and deletions. Most tests set a filter and start a download
 * through Ask or Fetch, then look into the page cache, which belongs to Gallery's static interface
 * and not to an object of the test. Filters count pages from 1 and the cache from 0, so Fetch(3)
 * fills page 2.
 */
#include "online/gallery/Gallery.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/render/Texture.h"
#include "online/gallery/GalleryFilterParameters.h"
#include "online/gallery/GalleryUploadBody.h"
#include "tests/online/service/GalleryRoutes.h"

// Gallery, which searches for replays, keeps their pages, and sends and deletes them.
struct GalleryClient : testing::Test {
    GalleryClient() { service.SignIn("Ada"); }

    // The filter must be set first, since the download takes its search from it.
    static void Ask(const GalleryFilterParameters& filter) {
        Gallery::SetFilter(std::make_shared<GalleryFilterParameters>(filter));
        Gallery::DownloadAllAsync();
    }
    void Fetch(int pageNum, GallerySortBy sortBy = GallerySortBy::MOST_RECENT) {
        GalleryFilterParameters filter;
        filter.Set(pageNum, "", "", "", "", sortBy, true);
        Ask(filter);
        service.Settle();
    }
    void AddEntries(int count) {
        for (int i = 0; i < count; i++) routes.Add({});
    }

    WebService service;
    // Refers to an object that the service holds, so `service` has to be declared before it.
    GalleryRoutes& routes = service.GetRoutes<GalleryRoutes>();
};

TEST_F(GalleryClient, AsksForTheNarrowestPlaceAndEncodesIds) {
    const struct {
        // Only the narrowest place that is given enters the query: the level before the item, and
        // the item before the world. An item id with the prefix "WC." goes under a name of its
        // own, without the prefix. Characters such as & and = are escaped, or they would begin a
        // new parameter.
        const char *world, *level, *item, *ownership, *query;
    } cases[] = {{"", "", "", "", ""},
                 {"W", "L", "I", "", "&leaderboard_id=L"},
                 {"W", "", "WC.12", "mine", "&weekly_challenge_item_id=12&ownership=mine"},
                 {"W", "", "a&b=c", "x#y", "&item_id=a%26b%3Dc&ownership=x%23y"},
                 {"W", "", "", "", "&world_id=W"}};
    for (const auto& [world, level, item, ownership, query] : cases) {
        GalleryFilterParameters filter;
        filter.Set(2, world, level, item, ownership, GallerySortBy::BUDGET, false);
        Ask(filter);
        service.Settle();
        EXPECT_EQ(service.Last("search").target, "/v1/gallery/entries/search?page=2" + std::string(query) +
                                                     "&sort=budget&include_fails=false");
    }
    EXPECT_EQ(Gallery::FormatURL("g/1"), service.Address("/gallery/g%2F1"));
}

TEST_F(GalleryClient, KeepsPagesUntilTheSearchOrTheListChanges) {
    // With 15 entries to a page, 31 make three pages, of 15, 15 and 1. The newest come first, so
    // the oldest, g1, is alone on the last.
    AddEntries(31);
    Fetch(1);
    Fetch(3);
    EXPECT_EQ(Gallery::GetNumPages(), 3);
    EXPECT_EQ(Gallery::TryGetCachedPage(0)->size(), 15u);
    EXPECT_EQ(Gallery::TryGetCachedPage(2)->at(0)->id, "g1");

    // A new replay moves all others on, so the pages that are kept are outdated.
    AddEntries(1);
    // This reply reports 32 entries where 31 were known. That difference makes Gallery drop the
    // pages it kept before it stores the new one.
    Fetch(2);
    EXPECT_TRUE(Gallery::IsPageCached(1));
    EXPECT_FALSE(Gallery::IsPageCached(0));

    // The reply for page 1 arrives when the player has already changed the search.
    service.Hold("search");
    // Fetch returns while its reply is still held. After the release both replies arrive, and only
    // the one for the current filter may enter the cache, as page 2.
    Fetch(1);
    Fetch(3, GallerySortBy::BUDGET);
    service.Release("search");
    service.Settle();
    EXPECT_TRUE(Gallery::IsPageCached(2));
    EXPECT_FALSE(Gallery::IsPageCached(0));
    EXPECT_FALSE(Gallery::IsPageCached(1));

    // Without meta, the entries that came are counted as one page. A per_page of 0 gives no pages
    // instead of a division by zero. Numbers beyond int are limited, so INT32_MAX entries at
    // INT32_MAX a page make one page, and a negative current_page still ends up at index 0.
    const struct {
        const char* reply;
        int numPages, numItems;
    } oddReplies[] = {{R"({"data":[{},{}]})", 1, 2},
                      {R"({"data":[{}],"meta":{"total":9,"per_page":0}})", 0, 9},
                      {R"({"meta":{"total":1e30,"per_page":1e30,"current_page":-1e30}})", 1, INT32_MAX}};
    for (const auto& [reply, numPages, numItems] : oddReplies) {
        SCOPED_TRACE(reply);
        service.AnswerNext("search", {200, reply});
        Fetch(1);
        EXPECT_EQ(std::pair(Gallery::GetNumPages(), Gallery::GetItemCount()), std::pair(numPages, numItems));
        EXPECT_TRUE(Gallery::IsPageCached(0));
    }
}

TEST_F(GalleryClient, ForgetsDistantPagesAndSoonerTheirPictures) {
    const auto picture = std::make_shared<engine::Texture>(1, 1);
    // The pages lie on both sides of each border. Seen from 40, pages 10 to 69 are kept, and 37 to
    // 42 with their pictures. The lower border is included and the upper isn't: 10 stays at a
    // distance of 30, but 70 goes.
    const int pages[] = {9, 10, 36, 37, 42, 43, 69, 70};
    for (const int page : pages) {
        // The total is the same in every reply, since a change would clear the pages fetched so
        // far.
        service.AnswerNext("search", {200, R"({"data":[{}],"meta":{"total":99,"per_page":1,"current_page":)" +
                                               std::to_string(page + 1) + "}}"});
        Fetch(page + 1);
        Gallery::TryGetCachedPage(page)->at(0)->previewTexture = picture;
    }
    Gallery::CleanupDistantPages(40);
    // Seen from page 40: "P" is a page with its pictures, "e" has lost them, and "-" is forgotten as a whole.
    std::string kept;
    for (const int page : pages) {
        const Gallery::Page* entries = Gallery::TryGetCachedPage(page);
        kept += !entries ? '-' : entries->at(0)->previewTexture ? 'P' : 'e';
    }
    EXPECT_EQ(kept, "-eePPee-");
}

TEST_F(GalleryClient, UploadsAndDeletesAndSaysWhyNot) {
    std::vector<std::string> heard;
    // Notes the id and the failure together: "g1:" for a success, "none:Code 413" for a refusal.
    const auto upload = [&] {
        Gallery::UploadReplayAsync({"7", "", "WC.12", "fail", 57.68f, 1234, {1, 2}, {3}},
                                   [&](const auto& id, const std::string& failure) {
                                       heard.push_back(id.value_or("none") + ":" + failure);
                                   });
        service.Settle();
    };
    upload();
    const WebService::Request& sent = service.Last("create");
    const std::map<std::string, std::string> fields{{"build", "7"},
                                                    {"weekly_challenge_item_id", "12"},
                                                    {"result", "fail"},
                                                    {"max_stress", "57.6"},  // 57.68, rounded down
                                                    {"budget_used", "1234"}};
    // Compares the whole map, so a field for the empty item id or any other extra one would fail
    // here.
    EXPECT_EQ(sent.fields, fields);
    const WebService::File &video = sent.files.at("video"), &preview = sent.files.at("video_preview");
    EXPECT_EQ(video.bytes, (engine::Bytes{1, 2}));
    EXPECT_EQ(video.filename + " " + video.contentType, "video.dat application/octet-stream");
    EXPECT_EQ(preview.filename + " " + preview.contentType, "video_preview.png image/png");
    service.AnswerNext("create", {413});
    upload();
    // Code 200 alone isn't a success. Without an id in the reply the upload counts as failed, with
    // "Code 200" as its reason.
    service.AnswerNext("create", {200, "<html>"});
    upload();

    Fetch(1);
    // The first deletion also takes the entry out of the cached page, with no new Fetch by the
    // test. The second finds nothing at the service and reports 404.
    for (int i = 0; i < 2; i++) {
        Gallery::DeleteEntryAsync("g1", [&](const std::string& failure) { heard.push_back(failure); });
        service.Settle();
    }
    EXPECT_TRUE(Gallery::TryGetCachedPage(0)->empty());
    EXPECT_EQ(heard, (std::vector<std::string>{"g1:", "none:Code 413", "none:Code 200", "", "Code 404"}));
}
