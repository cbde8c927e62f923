#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "engine/core/Files.h"

// The content of a slot file: a saved bridge, and what lists show about it.
struct BridgeSaveSlotData {
    int32_t m_Version = 0;
    int32_t m_PhysicsVersion = 0;
    std::string m_DisplayName;
    std::string m_SlotFilename;
    int32_t m_Budget = 0;              // what the bridge costs
    int64_t m_LastWriteTimeTicks = 0;  // local time
    engine::Bytes m_Bridge;
    engine::Bytes m_Thumb;
    bool m_UsingUnlimitedMaterials = false;
    bool m_UsingUnlimitedBudget = false;

    engine::Bytes SerializeBinary() const;
    // Throws when the bytes aren't a complete slot. The members that were read before the error keep their
    // new values.
    void DeserializeBinary(std::span<const uint8_t> bytes);
};
