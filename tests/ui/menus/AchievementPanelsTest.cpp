/*
 * Checks the list of achievements, mainly through its line of earned and listed ones, and the
 * pop-up that announces new ones. The tests of the list change the progress directly and then open
 * the list again, since its numbers must follow the current state. The test of the pop-up compares
 * rectangles on the screen while simulated time runs.
 */
#include "engine/core/Time.h"
#include "engine/render/Texture.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "progress/AchievementManager.h"
#include "progress/Campaign.h"
#include "progress/Profile.h"
#include "tests/ui/menus/Menus.h"
#include "ui/build/dialogs/Panel_LevelInfo.h"
#include "ui/menus/achievements/Panel_AchievementPopup.h"
#include "ui/menus/achievements/Panel_Achievements.h"
#include "ui/menus/campaign/Panel_Campaign.h"
#include "ui/menus/campaign/Panel_CampaignTabButton.h"

using namespace engine;

namespace {

using Achievement = AchievementData::Achievement;

// The list of achievements, and the pop-up that announces a new one.
class AchievementPanels : public Menus {
  protected:
    // The campaign menu must be open, as its button is clicked here. The list loads over several
    // frames, so the count is read only once the part hidden during loading is active.
    static std::string OpenAndCount() {
        Click("Campaign/AchievementsButton");
        RunUntil([] { return Ui().m_Achievements->m_HideDuringLoad->IsActive(); });
        return TextOf("Achievements/NumCompleteText");
    }
};

TEST_F(AchievementPanels, TheListCountsWhatItShowsAndLeadsBackToTheLastLevel) {
    Profile::m_LastLoadedCampaignLevelId = "4m2";
    Click("MainMenuNew/CampaignButton");
    Click("Campaign/Western");
    EXPECT_EQ(OpenAndCount(), "0 of 17 earned");
    PressKey(KeyCode::Escape);
    EXPECT_EQ(TextOf("Campaign/LevelName"), "4-02 Hot Feet");
    AchievementData::Unlock(Achievement::BeatLevel_Challenge);
    // Two are unlocked now, yet the count rises only to 1, because earned achievements outside the
    // list must not be counted.
    AchievementData::Unlock(Achievement::ShareReplay);  // not listed, as this edition can't share replays
    EXPECT_EQ(OpenAndCount(), "1 of 17 earned");
}

TEST_F(AchievementPanels, TheSecretWorldAddsTwoAndEachHasAPictureAndAFadedOne) {
    EarnAllMarks({1, 2, 3, 4, 5});
    Click("MainMenuNew/CampaignButton");
    // The secret world raises the total from 17 to 19.
    EXPECT_EQ(OpenAndCount(), "10 of 19 earned");

    const Panel_Achievements& panel = *Ui().m_Achievements;
    // Covers every achievement, listed or not, since the pictures are looked up by the value of
    // the enum.
    for (size_t i = 0; i < AchievementData::NUM_ACHIEVEMENTS; i++) {
        const Color bright = panel.m_UnlockedSprites.at(i)->GetTexture()->GetPixel(64, 122);
        // One pixel stands for the whole picture. The faded one must be darker but still opaque,
        // so fading may not be done through transparency.
        const Color faded = panel.m_LockedSprites.at(i)->GetTexture()->GetPixel(64, 122);
        EXPECT_LT(faded.r, bright.r) << i;
        EXPECT_EQ(faded.a, 1.0f) << i;
    }
}

TEST_F(AchievementPanels, TheListFollowsTheProgressAlsoWhenItWasOpenBefore) {
    Click("MainMenuNew/CampaignButton");
    EXPECT_EQ(OpenAndCount(), "0 of 17 earned");
    PressKey(KeyCode::Escape);
    EarnAllMarks({1, 2, 3, 4, 5});
    EXPECT_EQ(OpenAndCount(), "10 of 19 earned");
    PressKey(KeyCode::Escape);
    // The unlocked IDs are cleared apart from the campaign's progress. Afterwards the total must
    // fall back to 17 too, as the secret world is closed again.
    Profile::m_LocalAchievementIDsUnlockedList.clear();
    EXPECT_TRUE(Campaign::ResetProgress());
    EXPECT_EQ(OpenAndCount(), "0 of 17 earned");
    EXPECT_EQ(AchievementManager::GetProgressValues(Achievement::Volcano_Complete).progress, 0);
}

TEST_F(AchievementPanels, ThePopUpShowsOneAfterTheOtherWhileTimeStandsStill) {
    Click("MainMenuNew/CampaignButton");
    // Discards the sounds of the click above, so that the later check sees only those of the
    // pop-ups.
    TakeSounds();
    // With game time frozen, the pop-up can only move if it runs on real time.
    Time::SetScale(0.0f);
    Panel_AchievementPopup& popup = *Ui().m_AchievementPopup;
    const auto place = [](const Component& panel) { return panel.Object().Get<Element>()->PixelRect(); };
    // Out of sight means that the pop-up lies wholly outside its parent's rectangle; it may still
    // be active then.
    const auto isInSight = [&] {
        return place(popup).Overlaps(popup.Object().Parent()->Get<Element>()->PixelRect());
    };
    const Achievement earned[] = {Achievement::Volcano_Complete, Achievement::BeatLevel_Tutorial,
                                  Achievement::BeatLevel_Challenge};
    // All three are requested before any time passes, so they have to queue. Their sounds are
    // played at the request and not when each one appears.
    for (const Achievement achievement : earned) popup.ShowAchievementPopup(achievement);
    EXPECT_EQ(TakeSounds(), Names(3, "ui_tutorial_achievement_unlocked"));
    for (const Achievement achievement : earned) {
        // Each pop-up is in sight 3.3 s after its start, and gone after 4.5 s.
        // It must not cover what players click.
        Driver::RunSeconds(3.3);
        EXPECT_TRUE(isInSight());
        const Panel_Campaign& menu = *Ui().m_Campaign;
        for (const Component* tab : menu.m_TabButtons) EXPECT_FALSE(place(popup).Overlaps(place(*tab)));
        EXPECT_FALSE(place(popup).Overlaps(place(*menu.m_ThumbnailButton)));
        EXPECT_FALSE(place(popup).Overlaps(place(*menu.m_PlayButton)));
        EXPECT_EQ(popup.m_NameText->Text(), AchievementData::GetLocalizedName(achievement));
        EXPECT_EQ(popup.m_IconImage->m_Picture,
                  Ui().m_Achievements->m_UnlockedSprites[static_cast<size_t>(achievement)]);
        // Completes the 4.5 s of this pop-up, so the next starts on time: the three are checked in
        // sight at 3.3, 7.8 and 12.3 s.
        Driver::RunSeconds(1.2);
        EXPECT_FALSE(isInSight());
    }
    // The object is switched off only a little after the last pop-up has left the screen.
    Driver::RunSeconds(0.3);
    EXPECT_FALSE(popup.IsActiveAndEnabled());

    OpenLevel("1-01");
    // Inside a level the panel with its details is what the pop-up must keep clear of.
    Ui().m_LevelInfo->Open();
    popup.ShowAchievementPopup(Achievement::Volcano_Complete);
    Driver::RunSeconds(1.0);
    EXPECT_TRUE(isInSight());
    EXPECT_FALSE(place(popup).Overlaps(place(*Ui().m_LevelInfo)));
}

}  // namespace
