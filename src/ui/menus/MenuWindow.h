#pragma once

#include "engine/ui/Animator.h"
#include "engine/ui/controls/Button.h"
#include "ui/Window.h"

// Base of the windows that fade in and out. Such a window is still open during its closing animation.
class MenuWindow : public Window, public engine::AnimatorListener {
    FIELDS(MenuWindow)
    engine::Ref<engine::Animator> m_Animator;

    MenuWindow() { m_ClosesOnStateChange = false; }  // menus stay open while the game changes its state

    void OnAnimationEventTransitionedOut() override;

  protected:
    void FadeIn();
    void FadeOut();
    // While the window fades out, ignore further clicks: a second choice would open a second window.
    bool IsClosing() const { return m_Animator->IsClosing(); }
    bool ReadsKeys() const;

    // Calls the handler on a click, unless the window is closing.
    template <class Panel>
    void ConnectEntry(engine::Button& button, void (Panel::*handler)()) {
        button.m_OnClick.Add(this, [this, handler] {
            if (!IsClosing()) (static_cast<Panel*>(this)->*handler)();
        });
    }
};
