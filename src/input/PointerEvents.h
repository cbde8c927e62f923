#pragma once

#include <functional>

#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

// Calls functions when the pointer hovers over a widget, presses, releases or clicks it. For a click on a
// control, the control has already changed by then. Clicks on a disabled control are reported, too.
class PointerEvents : public engine::Component,
                      public engine::HoverListener,
                      public engine::PressListener,
                      public engine::ClickListener {
    FIELDS(PointerEvents)
    using OnEventDelegate = std::function<void()>;
    using OnHoverEventDelegate = std::function<void(bool)>;

    bool m_IsHovering = false;

    // There is one callback for each event. Registering another one replaces it.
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
