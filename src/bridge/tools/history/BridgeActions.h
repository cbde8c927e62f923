#pragma once

#include <optional>

#include "bridge/tools/history/BridgeActionPacket.h"
#include "foundation/Lives.h"

// Notes what a tool has already done to the bridge. All between the start and the flush of a recording is one
// step for undo.
class BridgeActions {
  public:
    static inline OfLevel<std::optional<BridgeStep>> m_RecordingQueue{};

    static void StartRecording();  // what is still open ends as a step of its own
    static void CancelRecording() { m_RecordingQueue.reset(); }
    static bool IsRecording() { return m_RecordingQueue.has_value(); }
    static void FlushRecording();

    // Ignored outside a recording.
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
    static void WillSplitOrUnSplit(const BridgeJoint& joint);  // the one note that comes before
    static void SplitJoint(const BridgeJoint& joint) { RecordSplit(BridgeAction::SPLIT_JOINT, joint); }
    static void UnSplitJoint(const BridgeJoint& joint) { RecordSplit(BridgeAction::UNSPLIT_JOINT, joint); }

    // Lists of joints or of edges.
    template <class Piece>
    static void Create(const std::vector<Piece>& pieces) {
        for (const Piece& piece : pieces) Create(*piece);
    }

  private:
    static void RecordSplit(BridgeAction action, const BridgeJoint& joint);

    static inline OfLevel<std::optional<JointSplit>> m_SplitBefore{};
};
