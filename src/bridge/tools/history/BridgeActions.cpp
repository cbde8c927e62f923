/*
 * Collects the changes that tools report into one BridgeUndoStep and hands it to BridgeUndo.
 * StartRecording opens m_RecordingQueue, each report appends a packet built from the piece as it
 * is at that moment, and FlushRecording moves the queue to the undo stack and clears the redo
 * stack.
 */
#include "bridge/tools/history/BridgeActions.h"

#include <utility>

#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/history/BridgeRedo.h"
#include "bridge/tools/history/BridgeUndo.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "level/Sandbox.h"

using engine::Vector3;

namespace {

// The types of `contents` select the constructor of BridgeActionPacket, which is built in place in
// the queue.
template <class... Contents>
void Record(BridgeAction action, const Contents&... contents) {
    if (BridgeActions::IsRecording()) BridgeActions::m_RecordingQueue->emplace_back(action, contents...);
}

void RecordSplit(BridgeAction action, const BridgeJoint& joint, JointSplitSnapshot before) {
    Record(action, joint);
    // Record adds nothing outside a recording, so back() may only be used after this check. The
    // packet's own constructor has already stored the state after the change in m_Split.
    if (BridgeActions::IsRecording())
        BridgeActions::m_RecordingQueue->back().m_SplitBefore = std::move(before);
}

}  // namespace

void BridgeActions::StartRecording() {
    // An arc that is still being filled has to be complete before it is changed.
    BridgeTrace::ShowWholeFill();
    FlushRecording();
    m_RecordingQueue.emplace();
}

void BridgeActions::FlushRecording() {
    // An empty recording leaves both stacks alone, so a tool that changed nothing doesn't cost the
    // player the steps to redo.
    if (IsRecording() && !m_RecordingQueue->empty()) {
        Sandbox::OnBridgeChanged();
        // BridgeUndoRedo compares these with the anchors at the time of undo or redo, to tell
        // whether the outcome needs checking.
        m_RecordingQueue->m_Anchors = BridgeJoints::SerializeAnchors();
        m_RecordingQueue->shrink_to_fit();  // the step is kept for as long as the level is open
        BridgeUndo::m_Stack.push_back(std::move(*m_RecordingQueue));
        BridgeRedo::Reset();
    }
    // Moving the step out leaves the optional engaged, so only this reset ends the recording.
    m_RecordingQueue.reset();
}

void BridgeActions::Create(const BridgeJoint& joint) {
    Record(BridgeAction::CREATE_JOINT, joint);
}

void BridgeActions::Create(const BridgeEdge& edge) {
    Record(BridgeAction::CREATE_EDGE, edge);
}

void BridgeActions::Delete(const BridgeJoint& joint) {
    Record(BridgeAction::DELETE_JOINT, joint);
}

void BridgeActions::Delete(const BridgeEdge& edge) {
    Record(BridgeAction::DELETE_EDGE, edge);
}

void BridgeActions::Translate(const BridgeJoint& joint, Vector3 translation, std::optional<Vector3> from) {
    Record(BridgeAction::TRANSLATE_JOINT, joint, translation);
    if (IsRecording()) m_RecordingQueue->back().m_From = from;
}

void BridgeActions::MakeAnchor(const BridgeJoint& joint) {
    Record(BridgeAction::MAKE_ANCHOR, joint);
}

void BridgeActions::TranslatePistonSlider(const Piston& piston, float translation,
                                          std::optional<float> from) {
    Record(BridgeAction::PISTON_SLIDER_TRANSLATE, piston, Vector3(translation, 0.0f));
    // The start goes in x with y at 0, just as MoveSlider builds its vectors, because the two are
    // compared as a whole.
    if (IsRecording() && from) m_RecordingQueue->back().m_From = Vector3(*from, 0.0f);
}

void BridgeActions::TranslateSpringSlider(const BridgeSpring& spring, float translation,
                                          std::optional<float> from) {
    Record(BridgeAction::SPRING_SLIDER_TRANSLATE, spring, Vector3(translation, 0.0f));
    if (IsRecording() && from) m_RecordingQueue->back().m_From = Vector3(*from, 0.0f);
}

void BridgeActions::SplitJoint(const BridgeJoint& joint, JointSplitSnapshot before) {
    RecordSplit(BridgeAction::SPLIT_JOINT, joint, std::move(before));
}

void BridgeActions::UnSplitJoint(const BridgeJoint& joint, JointSplitSnapshot before) {
    RecordSplit(BridgeAction::UNSPLIT_JOINT, joint, std::move(before));
}
