#include "ui/Window.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Pointer.h"
#include "ui/menus/ActivePanels.h"

FIELDS_OF(Window, m_TakesKeys, m_Group, m_HoldsCamera, m_ClosesWithMode)

void Window::Enabled() {
    ActivePanels::Add(Object());
    engine::CoverChanged();  // the second click of a double click isn't meant for this window
    Opened();
}

void Window::Disabled() {
    ActivePanels::Remove(Object());
    engine::CoverChanged();  // nor for what was behind it
    Closed();
}

void Window::CloseWithMode() {
    Object().SetActive(false);
}
