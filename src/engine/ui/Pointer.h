#pragma once

#include "engine/math/Vector2.h"

// Components implement these interfaces to react to the pointer and the keyboard. An event goes to the object
// under the pointer, or to its nearest parent that listens to this kind of event. There, controls are called
// first, so that other components see their new state.
namespace engine {

class Component;
class SceneObject;

struct PointerEvent {
    Vector2 position;  // in pixels
    Vector2 movement;  // since the last frame
    int button = 0;
    // A finger may be about to scroll, so controls change their values only when it taps.
    bool isFinger = false;
    bool isUsed = false;  // set by a listener to tell the others that it has already reacted
};

class HoverListener {  // also called when the pointer is over an object below this one
  public:
    virtual ~HoverListener() = default;
    virtual void PointerEntered() = 0;
    virtual void PointerLeft() = 0;
};

class PressListener {
  public:
    virtual ~PressListener() = default;
    virtual void PointerDown(PointerEvent& event) = 0;
    virtual void PointerUp(PointerEvent&) {}  // also called if the button was released elsewhere
    // Called after PointerUp if a second finger has joined the first. The press was part of a pinch then, so
    // whatever it has changed has to be restored.
    virtual void PressCancelled() {}
};

class ClickListener {  // pressed and released on the same object
  public:
    virtual ~ClickListener() = default;
    virtual void Clicked(PointerEvent& event) = 0;
};

class DragListener {
  public:
    virtual ~DragListener() = default;
    virtual void DragStarted(PointerEvent&) {}
    virtual void Dragged(PointerEvent& event) = 0;
    virtual void DragEnded(PointerEvent&) {}
    // The distance in pixels from which a press is a drag instead of a click. It grows with the height of
    // screens above 720 pixels.
    virtual float DragThreshold() const { return 10.0f; }
    // Whether a finger that moves in this direction drags this object. If not, the objects around it are
    // asked.
    virtual bool AcceptsDrag(Vector2) const { return true; }
    // Stops a list that is still scrolling after a drag, and returns whether it was. The finger that stops it
    // doesn't press anything else.
    virtual bool StopScrolling() { return false; }
};

class WheelListener {
  public:
    virtual ~WheelListener() = default;
    virtual void WheelTurned(float notches) = 0;
};

// Implemented by widgets that read the keyboard. At most one of them has the focus. A press anywhere else
// takes it away.
class FocusListener {
  public:
    virtual ~FocusListener() = default;
    virtual void FocusGained() = 0;
    virtual void FocusLost() = 0;
    virtual void ReadKeys() = 0;  // called in every frame while it has the focus
};

// Two clicks at about the same place within this time are a double click.
constexpr float DoubleClickSeconds = 0.5f;

// Call this when a window or list opens or closes, and so changes what is under the pointer. If the next
// click is the second one of a double click, it is ignored, because it was meant for what was there before.
// This doesn't affect clicks at other places, double clicks on the level itself, or keys. The same happens by
// itself when what was clicked has been destroyed, such as a row of a list.
void IgnoreSecondClick();
// Call this when a panel appears by itself, because it may appear under the pointer. Here only clicks on that
// panel are ignored.
void IgnoreSecondClickOn(const SceneObject& panel);

// Call this when the player holds a control only to read what it does. Letting go is no click then.
void CancelClick();

void SetFocus(Component* listener);  // null removes the focus
Component* FocusedWidget();

// Called by the frame loop.
void SendPointerEvents();
void SendKeyEvents();

}  // namespace engine
