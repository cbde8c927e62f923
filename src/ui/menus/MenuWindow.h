#pragma once

#include "engine/ui/Animator.h"
#include "engine/ui/controls/Button.h"
#include "ui/Window.h"

// A window that fades in and out. It stays open until the end of its closing animation.
class MenuWindow : public Window, public engine::AnimatorListener {
    FIELDS(MenuWindow)
    engine::Ref<engine::Animator> m_Animator;

    MenuWindow() { m_ClosesWithMode = false; }  // menus lead from one mode to the next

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
