/*
 * Passes the pointer events of a widget on to callbacks that other code has registered, and keeps
 * track of whether the pointer is over it. An event without a callback is dropped.
 */
#include "input/PointerEvents.h"

#include "engine/content/FieldValues.h"

FIELDS_OF(PointerEvents)

namespace {

// Calls a copy of the callback, because the callback may register another one in its place.
template <class Delegate, class... Arguments>
void Call(Delegate delegate, Arguments... arguments) {
    // Calling an empty std::function would throw.
    if (delegate) delegate(arguments...);
}

}  // namespace

void PointerEvents::RegisterOnClickedDelegate(OnEventDelegate callback) {
    m_OnClickedDelegate = std::move(callback);
}
void PointerEvents::RegisterOnUpDelegate(OnEventDelegate callback) {
    m_OnUpDelegate = std::move(callback);
}
void PointerEvents::RegisterOnDownDelegate(OnEventDelegate callback) {
    m_OnDownDelegate = std::move(callback);
}
void PointerEvents::RegisterOnHoverChangeDelegate(OnHoverEventDelegate callback) {
    m_OnHoverChangeDelegate = std::move(callback);
}

// The flag changes before the call, so the callback already reads the new state.
void PointerEvents::PointerEntered() {
    m_IsHovering = true;
    Call(m_OnHoverChangeDelegate, true);
}
void PointerEvents::PointerLeft() {
    m_IsHovering = false;
    Call(m_OnHoverChangeDelegate, false);
}
void PointerEvents::PointerDown(engine::PointerEvent&) {
    Call(m_OnDownDelegate);
}
void PointerEvents::PointerUp(engine::PointerEvent&) {
    Call(m_OnUpDelegate);
}
void PointerEvents::Clicked(engine::PointerEvent&) {
    Call(m_OnClickedDelegate);
}

// Resets the flag without calling the hover callback, so its owner isn't told `false` here.
void PointerEvents::Disabled() {
    m_IsHovering = false;
}
