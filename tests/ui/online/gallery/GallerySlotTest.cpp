/*
 * Checks the gallery's small pieces without a service: first the texts for dates and durations,
 * which come from static functions, then the play symbol, whose look is measured at chosen moments
 * of its animation.
 */
#include "ui/online/gallery/GallerySlot.h"

#include "engine/ui/Image.h"
#include "tests/ui/UiScene.h"
#include "ui/online/gallery/Panel_GalleryVideo.h"
#include "ui/online/gallery/PlayReplayButton.h"

TEST(GalleryTexts, DatesAndDurations) {
    // A month that is no number from 1 to 12 becomes "Err", while the day and year stay. If the
    // date's shape or its day is wrong, the text is empty.
    const std::pair<const char*, const char*> dates[] = {{"2021-03-05T17:42:11Z", "Mar-05-21"},
                                                         {"1999-12-31", "Dec-31-99"},
                                                         {"2021-13-05T00:00:00Z", "Err-05-21"},
                                                         {"2021-x-05", "Err-05-21"},
                                                         {"yesterday", ""},
                                                         {"", ""},
                                                         {"2-3-4", ""},
                                                         {"2021-03T", ""},
                                                         {"2021-03-<b>", ""}};
    for (const auto& [createdAt, text] : dates)
        EXPECT_EQ(GallerySlot::FormatDate(createdAt), text) << createdAt;
    // The first argument is the share that has been played: 0.5 * 75.4 = 37.7 s, cut to 0:37.
    EXPECT_EQ(Panel_GalleryVideo::FormatDuration(0.5f, 75.4), "0:37  /  1:15");
    EXPECT_EQ(Panel_GalleryVideo::FormatDuration(1.0f, 125.9), "2:05  /  2:05");
}

using ReplaySymbol = UiScene;

TEST_F(ReplaySymbol, SwellsAndFadesWhileTheGameStandsStill) {
    auto& button = *Show("templates/ui/gallery/play_button").Get<PlayReplayButton>();
    // By itself, the background has an opacity of 0.784.
    const auto expectLook = [&](float scale, float background, float icon) {
        EXPECT_NEAR(button.m_Icon->GetTransform().LocalScale().x, scale, 0.001f);
        EXPECT_NEAR(button.m_Background->m_Color.a, background, 0.001f);
        EXPECT_NEAR(button.m_Icon->m_Color.a, icon, 0.001f);
    };
    // The symbol grows to twice its size and fades out within 0.35 s.
    // Two frames of 0.0875 s are half of that.
    button.DoPlayIconAnimation();
    engine::Driver::RunFrames(2, 0.0875);
    expectLook(1.5f, 0.392f, 0.5f);
    // Starting the other animation halfway resets size and opacity and changes the picture.
    button.DoPauseIconAnimation();
    expectLook(1.0f, 0.784f, 1.0f);
    EXPECT_EQ(button.m_Icon->m_Picture, button.m_PauseSprite);
    // Four frames of 0.0875 s make the full 0.35 s.
    engine::Driver::RunFrames(4, 0.0875);
    expectLook(2.0f, 0.0f, 0.0f);

    button.StartAnimation();
    // The static symbol ends the running animation, so nothing has changed after 0.4 s.
    button.DisplayPlayIconStatic();
    engine::Driver::RunFrames(4, 0.1);
    expectLook(1.0f, 0.784f, 1.0f);
}
