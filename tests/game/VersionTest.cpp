#include "game/Version.h"

#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "foundation/GameSettings.h"

// The game shows the first line of version.txt as it is. Only a line that is a whole number counts as build.
TEST(Version, NamesTheBuildOfTheShippedFile) {
    const std::string folder = testing::TempDir() + "shipped";
    ASSERT_TRUE(engine::CreateFolder(folder));
    engine::SetContentFolder(folder);
    const struct {
        const char *text, *name;
        int number;
    } cases[] = {{"412\nmore", "v2.0 (Build 412)", 412},
                 {"412\r\n", "v2.0 (Build 412\r)", 412},
                 {"412b", "v2.0 (Build 412b)", 0},
                 {"99999999999", "v2.0 (Build 99999999999)", 0},
                 {"", "v2.0 (Build )", 0}};
    for (const auto& [text, name, number] : cases) {
        SCOPED_TRACE(text);
        engine::WriteTextFile(engine::ContentPath("version.txt"), text);
        Version::Init();
        EXPECT_EQ(Version::m_DisplayName, name);
        EXPECT_EQ(Version::m_BuildNumber, number);
    }
    engine::DeleteFolder(folder);
    engine::SetLogPrinted(false);
    // Without the file there is no build to show, which is logged.
    Version::Init();
    EXPECT_EQ(Version::m_DisplayName, "v2.0");
    EXPECT_EQ(engine::TakeLog().size(), 1u);
}

TEST(GameSettings, SpeedsAreKnownBeforeTheMainScene) {
    EXPECT_EQ(GameSettings::DefaultMouseWheelSpeedNormalized(), 0.08f);
    EXPECT_EQ(GameSettings::DefaultCameraRotateSpeedNormalized(), 0.75f);
    EXPECT_EQ(GameSettings::DefaultCameraPanSpeedNormalized(), 0.75f);
}
