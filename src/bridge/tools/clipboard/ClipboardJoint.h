#pragma once

#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

class BridgeJoint;
namespace engine {
class SpriteRenderer;
}

// Shows a joint of the copy in the clipboard (see ClipboardManager), and what a paste would do with it:
// create a new joint, merge it with the joint of the bridge below it, or leave it out.
class ClipboardJoint : public engine::Component {
    FIELDS(ClipboardJoint)

    engine::Ref<engine::SpriteRenderer> m_IconRight;  // transparent unless the joint is split
    engine::Ref<engine::SceneObject> m_BadIcon;
    engine::Ref<engine::SceneObject> m_MergeIcon;
    engine::Ref<BridgeJoint> m_SourceBridgeJoint;
    engine::Ref<BridgeJoint> m_PastedBridgeJoint;  // its counterpart in the bridge; only set during a paste
    engine::Ref<BridgeJoint> m_MergeBridgeJoint;   // the joint of the bridge with which it merges

    void DrawAsSplitJoint();
    void SetNormal() { SetState(State::Normal); }
    void SetBad() { SetState(State::Bad); }
    void SetMerge(BridgeJoint& joint) { SetState(State::Merge, &joint); }
    bool IsBad() const { return m_State == State::Bad; }
    bool WillMerge() const { return m_State == State::Merge; }
    engine::Vector2 Position() const;

  private:
    enum class State { Normal, Bad, Merge };

    void SetState(State state, BridgeJoint* merged = nullptr);

    State m_State = State::Normal;
};
