#pragma once

#include <string>
#include <vector>

class BridgeJoint;
class BridgeSpring;
class Piston;

// One elementary change of the bridge.
struct BridgeActionPacket {
    enum class Kind { DeleteJoint, TranslateSpringSlider, TranslatePistonSlider };
    Kind m_Action{};
    std::string m_Guid;
    float m_Translation = 0.0f;
};

// Records edits: what lies between the start and the flush of a recording is one step for undo.
class BridgeActions {
  public:
    static void StartRecording();
    static void FlushRecording();
    static bool IsRecording() { return m_IsRecording; }

    // Ignored outside a recording.
    static void Delete(const BridgeJoint& joint);
    static void TranslateSpringSlider(const BridgeSpring& spring, float translation);
    static void TranslatePistonSlider(const Piston& piston, float translation);

  private:
    static void Record(BridgeActionPacket packet);
    static inline bool m_IsRecording = false;
    static inline std::vector<BridgeActionPacket> m_Recorded;
};
