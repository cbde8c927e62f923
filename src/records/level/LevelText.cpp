#include "records/level/LevelText.h"

#include <stdexcept>

#include "engine/content/FieldValues.h"
#include "foundation/Prefabs.h"
#include "records/RecordDefaults.h"
#include "records/level/SandboxLayoutData.h"

namespace {

// Returns the values for fields that a level's text leaves out. For vehicles these are the settings of their
// template.
template <class Record>
Record DefaultRecordOf(const std::string& prefabName) {
    const engine::SceneObject* prefab = Prefabs::Instance().Find(prefabName);
    const auto* defaults = prefab ? prefab->Get<RecordDefaults<Record>>() : nullptr;
    return defaults ? defaults->DefaultRecord() : Record();
}

// The records were already read once, to learn their m_PrefabName. This reads them again on top of that
// template's defaults.
template <class Record>
void ReadOverDefaults(std::vector<Record>& records, const engine::Json& list, engine::FieldReader& reader) {
    for (size_t i = 0; i < records.size(); i++) {
        records[i] = DefaultRecordOf<Record>(records[i].m_PrefabName);
        engine::ReadValue(records[i], list.Items()[i], reader);
    }
}

template <class Record>
void WriteWithoutDefaults(engine::Json& level, const char* key, const std::vector<Record>& records,
                          engine::FieldWriter& writer) {
    if (records.empty()) return;
    engine::Json list = engine::Json::NewArray();
    for (const Record& record : records) {
        const Record defaults = DefaultRecordOf<Record>(record.m_PrefabName);
        list.Add(engine::WriteFields(Record::StaticType(), &record, writer, &defaults));
    }
    level.Set(key, std::move(list));
}

}  // namespace

std::string LevelToText(const SandboxLayoutData& level) {
    if (level.m_Version != SandboxLayoutData::CURRENT_VERSION ||
        level.m_Bridge.m_Version != BridgeSaveData::CURRENT_VERSION) {
        throw std::invalid_argument("A level of version " + std::to_string(level.m_Version) + " has no text");
    }
    // A level's text contains no version, so the version is set to the default, which is left out.
    SandboxLayoutData copy = level;
    copy.m_Version = SandboxLayoutData().m_Version;
    engine::FieldWriter writer;
    writer.leavesOutDefaults = true;
    engine::Json json = engine::WriteValue(copy, writer);
    WriteWithoutDefaults(json, "m_Vehicles", level.m_Vehicles, writer);
    WriteWithoutDefaults(json, "m_ZedAxisVehicles", level.m_ZedAxisVehicles, writer);
    return json.ToText(2);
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
    ReadOverDefaults(level.m_Vehicles, json["m_Vehicles"], reader);
    ReadOverDefaults(level.m_ZedAxisVehicles, json["m_ZedAxisVehicles"], reader);
    level.m_Version = SandboxLayoutData::CURRENT_VERSION;
    return level;
}
