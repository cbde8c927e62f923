#include "ui/Window.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Pointer.h"
#include "ui/menus/ActivePanels.h"

FIELDS_OF(Window, m_BlocksKeys, m_Group, m_LocksCamera, m_ClosesOnStateChange)

void Window::Enabled() {
    ActivePanels::Add(Object());
    engine::IgnoreSecondClick();  // it isn't meant for this window
    Opened();
}

void Window::Disabled() {
    ActivePanels::Remove(Object());
    engine::IgnoreSecondClick();  // nor for what was behind it
    Closed();
}

void Window::CloseOnStateChange() {
    Object().SetActive(false);
}
