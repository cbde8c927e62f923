/*
 * Checks that texts, dates and countdowns follow the chosen language, that the starting language
 * comes from the environment, and that an extra CSV file can add and replace texts. The chosen
 * language is shared state that outlasts a test, so the tests on dates and on extra files first
 * switch to the language they expect.
 */
#include "foundation/Localize.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <tuple>

#include "engine/core/DateText.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "foundation/LocalizeTime.h"

using namespace engine;

// Parameters are inserted in turn, and never searched for placeholders themselves.
TEST(Localize, TextsFollowTheLanguageAndTakeParameters) {
    EXPECT_EQ(Localize::Get("UI_SANDBOX_STYLE", "2", "5"), "Style 2 of 5");
    EXPECT_EQ(Localize::Get("{0} {0}", "a{0}"), "a{0} a{0}");
    // The second parameter must not land in the {1} that the first one brought in.
    EXPECT_EQ(Localize::Get("{0}", "{1}", "b"), "b");
    Localize::SwitchToLanguage(Language::GERMAN);
    EXPECT_EQ(Localize::Get("UI_UNLIMITED"), "Unbegrenzt");
    EXPECT_EQ(Localize::GetLanguageName(Language::CHINESE_SIMPLIFIED), "简体中文");

    SetLogPrinted(false);
    // Empties the log, so that entry 0 below is the one that the switch writes.
    TakeLog();
    // A number without a language is logged and leaves German active, as the last check of this
    // test shows.
    Localize::SwitchToLanguage(Language(11));
    EXPECT_EQ(TakeLog().at(0).text, "Tried to switch to unsupported language 11");
    EXPECT_EQ(Localize::GetLanguageName(Language(11)), "#ERROR");
    EXPECT_EQ(Localize::Get("UI_UNLIMITED"), "Unbegrenzt");
}

TEST(Localize, DatesAndCountdownsFollowTheLanguage) {
    using namespace std::chrono;
    const seconds afternoon = sys_days(2026y / 3 / 5).time_since_epoch() + 15h + 7min;
    // Ticks count from an earlier start than 1970, so the seconds since 1970 are turned into ticks
    // and added to the count at 1970.
    const int64_t ticks = engine::TicksAt1970 + afternoon.count() * engine::TicksPerSecond;
    const std::tuple<Language, const char*, const char*> cases[] = {
        {Language::ENGLISH, "Mar 5 2026, 3:07 PM ", "4d 14h 0m"},
        {Language::GERMAN, "5. März 2026, 15:07", "4\u00A0T. 14\u00A0Std. 0\u00A0Min."},
        {Language::JAPANESE, "2026年3月5日 15:07", "4日14時間0分"},
    };
    for (const auto& [language, date, left] : cases) {
        SCOPED_TRACE(date);
        Localize::SwitchToLanguage(language);
        EXPECT_EQ(Localize::GetDate("DATE_SAVED", ticks), date);
        // The 59 seconds are cut off and not rounded up, so the countdown ends in 0 minutes.
        EXPECT_EQ(Localize::GetTimeLeft(4 * 24h + 14h + 59s), left);
    }
}

// The game starts in the device's language if it has that, otherwise in English.
TEST(Localize, TheDeviceSpeaksFirst) {
    // Chinese depends on the region: zh_CN gives simplified Chinese, while zh_TW and a bare zh
    // fall back to English.
    for (const auto& [locale, language] :
         {std::pair("pt_BR.UTF-8", Language::PORTUGUESE),
          std::pair("zh_CN.UTF-8", Language::CHINESE_SIMPLIFIED), std::pair("zh_TW.UTF-8", Language::ENGLISH),
          std::pair("zh", Language::ENGLISH), std::pair("nl_NL", Language::ENGLISH),
          std::pair("C", Language::ENGLISH)}) {
        setenv("LANG", locale, 1);
        // Removed so that a value from the machine that runs the test cannot compete with LANG.
        unsetenv("LANGUAGE");
        EXPECT_EQ(Localize::GetSystemLanguage(), language) << locale;
    }
}

TEST(Localize, ExtraFilesAddAndReplaceTexts) {
    Localize::SwitchToLanguage(Language::ENGLISH);
    const std::string unlimited = Localize::Get("UI_UNLIMITED");
    const std::string folder = testing::TempDir() + "/zorvane-texts";
    CreateFolder(JoinPath(folder, "Localization"));
    // The quoted cell holds a comma, doubled quotes and line breaks, and the break at its end is
    // missing from the result. The row "cut" stops before the en column, so looking it up gives
    // back the key.
    WriteTextFile(
        JoinPath(folder, "Localization/extra.csv"),
        "Key,Type,Note,en\r\nNEW,,,\"one, \"\"two\"\"\nthree\r\n\"\r\nUI_UNLIMITED,,,Endless\r\ncut,,x\r\n");
    SetContentFolder(folder);
    // A file that does not exist leaves the texts as they were.
    Localize::AddLanguageCSV("missing.csv");
    EXPECT_EQ(Localize::Get("UI_UNLIMITED"), unlimited);
    Localize::AddLanguageCSV("extra.csv");
    EXPECT_EQ(Localize::Get("NEW"), "one, \"two\"\nthree");
    EXPECT_EQ(Localize::Get("UI_UNLIMITED"), "Endless");
    EXPECT_EQ(Localize::Get("cut"), "cut");
    DeleteFolder(folder);
}
