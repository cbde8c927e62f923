#pragma once

#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

class BridgeJoint;
namespace engine {
class SpriteRenderer;
}

// A joint of the floating copy. It shows what a paste would do with it: make a new joint, use the one below
// it, or leave it out.
class ClipboardJoint : public engine::Component {
    FIELDS(ClipboardJoint)

    engine::Ref<engine::SpriteRenderer> m_IconRight;  // clear, unless the joint is split
    engine::Ref<engine::SceneObject> m_BadIcon;
    engine::Ref<engine::SceneObject> m_MergeIcon;
    engine::Ref<BridgeJoint> m_SourceBridgeJoint;
    engine::Ref<BridgeJoint> m_PastedBridgeJoint;  // only during a paste
    engine::Ref<BridgeJoint> m_MergeBridgeJoint;   // the last one that it lay on

    void DrawAsSplitJoint();
    void SetNormal() { ShowIcons(false, false); }
    void SetBad() { ShowIcons(true, false); }
    void SetMerge(BridgeJoint& joint);
    bool IsBad() const;
    bool WillMerge() const;
    engine::Vector2 Position() const;

  private:
    void ShowIcons(bool bad, bool merge);
};
