#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Animator.h"
#include "engine/ui/controls/Button.h"

// A window that is among the open panels for as long as its object is active, which lasts until the end of
// its closing animation.
class MenuWindow : public engine::Component, public engine::AnimatorListener {
    FIELDS(MenuWindow)
    engine::Ref<engine::Animator> m_Animator;

    void Enabled() override;
    void Disabled() override;
    void OnAnimationEventTransitionedOut() override;

  protected:
    void FadeIn();
    void FadeOut();
    // The player's choice is made: a second one would open two windows, or one over a level.
    bool IsClosing() const { return m_Animator->IsClosing(); }
    bool ReadsKeys() const;

    template <class Window>
    void ConnectEntry(engine::Button& button, void (Window::*handler)()) {
        button.m_OnClick.Add(this, [this, handler] {
            if (!IsClosing()) (static_cast<Window*>(this)->*handler)();
        });
    }
};
