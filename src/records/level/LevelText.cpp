#include "records/level/LevelText.h"

#include <stdexcept>

#include "engine/content/FieldValues.h"
#include "records/level/SandboxLayoutData.h"

std::string LevelToText(const SandboxLayoutData& level) {
    if (level.m_Version != SandboxLayoutData::CURRENT_VERSION ||
        level.m_Bridge.m_Version != BridgeSaveData::CURRENT_VERSION) {
        throw std::invalid_argument("A level of version " + std::to_string(level.m_Version) + " has no text");
    }
    SandboxLayoutData shown = level;
    shown.m_Version = SandboxLayoutData().m_Version;
    engine::FieldWriter writer;
    writer.leavesOutDefaults = true;
    return engine::WriteValue(shown, writer).ToText(2);
}

std::optional<SandboxLayoutData> LevelFromText(std::string_view text, const std::string& file) {
    engine::FieldReader reader(file);
    const engine::Json json = engine::ParseContentJson(text, reader);
    if (reader.ErrorCount() > 0) return std::nullopt;
    for (const char* key : {"m_Version", "m_BridgeJoints", "m_BridgeEdges", "m_Pistons"}) {
        if (json.Find(key)) reader.Error(std::string(key) + " belongs to old files only");
    }
    SandboxLayoutData level;
    engine::ReadValue(level, json, reader);
    if (reader.ErrorCount() > 0) return std::nullopt;
    level.m_Version = SandboxLayoutData::CURRENT_VERSION;
    return level;
}
