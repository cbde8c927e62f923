/*
 * Holds two sandbox switches, both off until an archive fills them.
 */
#pragma once

class RecordArchive;

struct SandboxSettingsProxy {
    bool m_HydraulicControllerEnabled = false;
    bool m_Unbreakable = false;

    void SerializeBinary(RecordArchive& archive);
};
