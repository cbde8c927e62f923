#pragma once

#include <functional>

#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

// Tells one listener of each kind what the pointer does to a widget. A click on a control arrives after the
// control has changed, and also while it can't be used.
class PointerEvents : public engine::Component,
                      public engine::HoverListener,
                      public engine::PressListener,
                      public engine::ClickListener {
    FIELDS(PointerEvents)
    using OnEventDelegate = std::function<void()>;
    using OnHoverEventDelegate = std::function<void(bool)>;

    bool m_IsHovering = false;

    // Each replaces the one before.
    void RegisterOnClickedDelegate(OnEventDelegate callback);
    void RegisterOnUpDelegate(OnEventDelegate callback);
    void RegisterOnDownDelegate(OnEventDelegate callback);
    void RegisterOnHoverChangeDelegate(OnHoverEventDelegate callback);

    void PointerEntered() override;
    void PointerLeft() override;
    void PointerDown(engine::PointerEvent& event) override;
    void PointerUp(engine::PointerEvent& event) override;
    void Clicked(engine::PointerEvent& event) override;
    void Disabled() override;

  private:
    OnEventDelegate m_OnClickedDelegate;
    OnEventDelegate m_OnUpDelegate;
    OnEventDelegate m_OnDownDelegate;
    OnHoverEventDelegate m_OnHoverChangeDelegate;
};
