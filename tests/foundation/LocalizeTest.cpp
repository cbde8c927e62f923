#include "foundation/Localize.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/core/Files.h"
#include "engine/core/Log.h"

using namespace engine;

TEST(Localize, TextsFollowTheLanguageAndTakeParameters) {
    EXPECT_EQ(Localize::Get("UI_SANDBOX_STYLE", "2", "5"), "Style 2 of 5");
    EXPECT_EQ(Localize::Get("{0} {0}", "a{0}"), "a{0} a{0}");
    EXPECT_EQ(Localize::Get("{0}", "{1}", "b"), "b");
    Localize::SwitchToLanguage(Language::GERMAN);
    EXPECT_EQ(Localize::Get("UI_UNLIMITED"), "Unbegrenzt");
    EXPECT_EQ(Localize::GetLanguageName(Language::CHINESE_SIMPLIFIED), "简体中文");

    SetLogPrinted(false);
    TakeLog();
    Localize::SwitchToLanguage(Language(11));
    EXPECT_EQ(TakeLog().at(0).text, "Tried to switch to unsupported language 11");
    EXPECT_EQ(Localize::GetLanguageName(Language(11)), "#ERROR");
    EXPECT_EQ(Localize::Get("UI_UNLIMITED"), "Unbegrenzt");
}

TEST(Localize, TheDeviceSpeaksFirst) {
    for (const auto& [locale, language] :
         {std::pair("pt_BR.UTF-8", Language::PORTUGUESE),
          std::pair("zh_CN.UTF-8", Language::CHINESE_SIMPLIFIED), std::pair("zh_TW.UTF-8", Language::ENGLISH),
          std::pair("zh", Language::ENGLISH), std::pair("nl_NL", Language::ENGLISH),
          std::pair("C", Language::ENGLISH)}) {
        setenv("LANG", locale, 1);
        unsetenv("LANGUAGE");
        EXPECT_EQ(Localize::GetSystemLanguage(), language) << locale;
    }
}

TEST(Localize, ExtraFilesAddAndReplaceTexts) {
    Localize::SwitchToLanguage(Language::ENGLISH);
    const std::string unlimited = Localize::Get("UI_UNLIMITED");
    const std::string folder = testing::TempDir() + "/zorvane-texts";
    CreateFolder(JoinPath(folder, "Localization"));
    WriteTextFile(
        JoinPath(folder, "Localization/extra.csv"),
        "Key,Type,Note,en\r\nNEW,,,\"one, \"\"two\"\"\nthree\r\n\"\r\nUI_UNLIMITED,,,Endless\r\ncut,,x\r\n");
    SetShippedFolder(folder);
    Localize::AddLanguageCSV("missing.csv");
    EXPECT_EQ(Localize::Get("UI_UNLIMITED"), unlimited);
    Localize::AddLanguageCSV("extra.csv");
    EXPECT_EQ(Localize::Get("NEW"), "one, \"two\"\nthree");
    EXPECT_EQ(Localize::Get("UI_UNLIMITED"), "Endless");
    EXPECT_EQ(Localize::Get("cut"), "cut");
    DeleteFolder(folder);
}
