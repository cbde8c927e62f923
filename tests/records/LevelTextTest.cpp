#include "records/level/LevelText.h"

#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "records/level/SandboxLayoutData.h"

// EveryRecord.json contains every field of a level with a value of its own, so a lost or swapped field is
// noticed.
TEST(LevelText, TextToBinaryToTextGivesTheSameText) {
    const auto throughBinary = [](const SandboxLayoutData& level) {
        const engine::Bytes bytes = level.SerializeBinary();
        size_t offset = 0;
        return LevelToText(SandboxLayoutData(bytes, offset));
    };
    const std::string file = "tests/records/EveryRecord.json";
    const std::string text = engine::ReadTextFile(file).value_or("");
    const auto level = LevelFromText(text, file);
    ASSERT_TRUE(level);
    EXPECT_EQ(throughBinary(*level), text);

    // The shipped levels may have another layout, but everything in them must survive being stored as binary.
    for (const std::string& name : engine::ListFiles("content/levels", ".json")) {
        const auto shipped = LevelFromText(engine::ReadTextFile("content/levels/" + name).value_or(""), name);
        ASSERT_TRUE(shipped) << name;
        EXPECT_EQ(throughBinary(*shipped), LevelToText(*shipped)) << name;
    }
}

TEST(LevelText, ErrorsNameFileAndPlace) {
    const struct {
        const char* text;
        const char* error;
    } cases[] = {
        {R"({"m_Rocks": [{"m_Pos": [0, 0]}, {"m_Size": 1}]})", "a.json: m_Rocks.1.m_Size: no such field"},
        {R"({"m_Bridge": {"m_BridgeEdges": [{"m_Material": "GLASS"}]}})",
         "a.json: m_Bridge.m_BridgeEdges.0.m_Material: knows no 'GLASS'"},
        {R"({"m_BridgeEdges": []})", "a.json: m_BridgeEdges belongs to old files only"},
    };
    engine::SetLogPrinted(false);
    for (const auto& [text, error] : cases) {
        EXPECT_FALSE(LevelFromText(text, "a.json"));
        const auto log = engine::TakeLog();
        ASSERT_EQ(log.size(), 1u) << text;
        EXPECT_EQ(log[0].text, error);
    }
    EXPECT_FALSE(LevelFromText("{", "a.json"));
    EXPECT_EQ(engine::TakeLog().size(), 1u);

    // The text format only exists for the newest version.
    SandboxLayoutData old;
    old.m_Version = 25;
    EXPECT_THROW(LevelToText(old), std::invalid_argument);
}
