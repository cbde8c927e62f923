#pragma once

#include <optional>

#include "bridge/tools/history/BridgeActionPacket.h"
#include "foundation/ScopedState.h"

// Records changes to the bridge for undo. A tool first changes the bridge, then reports each change here. All
// changes between StartRecording and FlushRecording are one step of undo.
class BridgeActions {
  public:
    static inline LevelScoped<std::optional<BridgeUndoStep>> m_RecordingQueue{};

    static void StartRecording();  // first flushes a recording that is still open
    static void CancelRecording() { m_RecordingQueue.reset(); }
    static bool IsRecording() { return m_RecordingQueue.has_value(); }
    static void FlushRecording();

    // The changes. They are ignored outside a recording.
    static void Create(const BridgeJoint& joint);
    static void Create(const BridgeEdge& edge);
    static void Delete(const BridgeJoint& joint);
    static void Delete(const BridgeEdge& edge);
    static void Translate(const BridgeJoint& joint, engine::Vector3 translation,
                          std::optional<engine::Vector3> from = {});
    static void MakeAnchor(const BridgeJoint& joint);
    static void TranslatePistonSlider(const Piston& piston, float translation,
                                      std::optional<float> from = {});
    static void TranslateSpringSlider(const BridgeSpring& spring, float translation,
                                      std::optional<float> from = {});
    // `before` is the joint's state before the change.
    static void SplitJoint(const BridgeJoint& joint, JointSplitSnapshot before);
    static void UnSplitJoint(const BridgeJoint& joint, JointSplitSnapshot before);

    // For a list of joints or edges.
    template <class Piece>
    static void Create(const std::vector<Piece>& pieces) {
        for (const Piece& piece : pieces) Create(*piece);
    }
};
