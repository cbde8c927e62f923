#pragma once

#include <string>

#include "engine/content/Fields.h"
#include "engine/math/Vector3.h"

class RecordArchive;

// A solid column of a saved level, for a bridge to rest on.
struct SupportPillarProxy {
    engine::Vector3 m_Pos;
    engine::Vector3 m_Scale;
    std::string m_PrefabName;

    bool operator==(const SupportPillarProxy&) const = default;
    void SerializeBinary(RecordArchive& archive);
    FIELDS(SupportPillarProxy)
};
