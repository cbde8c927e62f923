/*
 * Checks how campaigns are kept in files, how they are turned into an upload form, and how titles
 * lose their number. The file tests save to the game's real save path and load from it, with
 * awkward titles first and then with files that can't be written or parsed. The other two tests
 * compare results with fixed texts and need no files.
 */
#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "online/campaigns/CampaignLayout.h"
#include "online/campaigns/WorkshopCampaign.h"
#include "online/campaigns/WorkshopCampaignUpload.h"

namespace {

using Ids = std::vector<std::string>;

TEST(CampaignFiles, ComeBackAsTheyWereSavedUnderANameThatNoTitleCanBend) {
    const std::string folder = CampaignLayout::GetSavePath();
    std::string longTitle = "x";
    // This letter takes three bytes in UTF-8. After the x, 31 of them end at byte 94, and one more
    // would end at 97, beyond the limit of 96.
    for (int i = 0; i < 200; i++) longTitle += "橋";
    // A title, and how the name of its file begins: at most 96 bytes, and only whole letters.
    const std::pair<std::string, std::string> cases[] = {{"A/B", "AB_"},
                                                         {"My/../Bridge: 1?", "My..Bridge 1_"},
                                                         {"..", "_"},
                                                         {longTitle, longTitle.substr(0, 94) + "_"}};
    for (const auto& [title, start] : cases) {
        const std::string name = CampaignLayout::GenerateFilename(title);
        // A GUID of 36 letters follows, which makes the name unique.
        EXPECT_EQ(name.substr(0, name.size() - 36 - std::string(".campaign").size()), start);
        ASSERT_TRUE(CampaignLayout::Save(name, "c7", title, " Two\nlines ", "Bravo", {"b", "a"}));

        const auto loaded = CampaignLayout::Load(folder, name);
        ASSERT_TRUE(loaded);
        EXPECT_EQ(loaded->m_Version, 1);
        EXPECT_EQ((Ids{loaded->m_Id, loaded->m_Title, loaded->m_Description, loaded->m_WinMessage}),
                  (Ids{"c7", title, " Two\nlines ", "Bravo"}));
        // The ids are saved out of alphabetical order to show that the order of the levels is
        // kept.
        EXPECT_EQ(loaded->m_ItemIds, (Ids{"b", "a"}));
    }
    // One file for each title: no name replaced another, and none led out of the folder.
    EXPECT_EQ(engine::ListFiles(folder, ".campaign").size(), std::size(cases));
    EXPECT_EQ(CampaignLayout::AddFileExtension("a.CAMPAIGN"), "a.CAMPAIGN.campaign");
}

TEST(CampaignFiles, WhatCannotBeReadOrWrittenIsNone) {
    const std::string folder = CampaignLayout::GetSavePath();
    EXPECT_FALSE(CampaignLayout::Load(folder, "NoFolder"));
    // A folder that already has the file's name makes the save below fail.
    ASSERT_TRUE(engine::CreateFolder(folder + "/Taken.campaign"));
    EXPECT_FALSE(CampaignLayout::Save("Taken", "", "Title", "", "", {}));
    EXPECT_FALSE(CampaignLayout::Save("../Out", "", "Title", "", "", {}));
    EXPECT_FALSE(engine::FileExists(engine::PersistentPath("Out.campaign")));

    // Nothing at all, JSON that breaks off, a list in place of an object, and a number in place of
    // the list of ids.
    for (const char* text : {"", "{\"m_Title\":", "[1]", R"({"m_ItemIds":7})"}) {
        ASSERT_TRUE(engine::WriteTextFile(folder + "/Bad.campaign", text));
        EXPECT_FALSE(CampaignLayout::Load(folder, "Bad")) << text;
    }
    EXPECT_TRUE(engine::TakeLog().back().text.starts_with("Caught exception in CampaignLayout::Load"));
}

TEST(CampaignUpload, LeavesOutEmptyTextsAndListsTheLevelsInOne) {
    const auto fieldsOf = [](const WorkshopCampaignUploadBody& body) {
        Ids fields;
        const engine::HttpForm form = WorkshopCampaignUpload::CreateUploadForm(body);
        for (const auto& part : form.Parts()) fields.push_back(part.name + "=" + part.value);
        return fields;
    };
    EXPECT_EQ(
        fieldsOf({" Tour ", " Far\n", " Bravo", {"a", "b", "c"}}),
        (Ids{"title=Tour", "description=Far", "win_message=Bravo", "visibility=public", "item_ids=a, b, c"}));
    // The description is empty once its space is trimmed, so it is left out like the win message.
    // An empty list of levels is still sent, as the word none.
    EXPECT_EQ(fieldsOf({"Tour", " ", "", {}}), (Ids{"title=Tour", "visibility=public", "item_ids=none"}));
}

TEST(CampaignTitles, LoseWhatStandsBeforeTheirFirstColon) {
    // The cut takes the colon and one whole letter after it, whether or not that is a space: "3:x"
    // leaves nothing. Later colons stay, as in "A: B".
    const std::pair<const char*, const char*> cases[] = {
        {"12: A: B", "A: B"}, {"Plain", "Plain"}, {"3:", ""}, {"3:x", ""}, {"1:橋の日", "の日"}};
    for (const auto& [title, stripped] : cases)
        EXPECT_EQ(WorkshopCampaign::StripNumberPrefixFromTitle(title), stripped);
}

}  // namespace
