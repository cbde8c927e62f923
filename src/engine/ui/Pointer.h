#pragma once

#include "engine/math/Vector2.h"

// What widgets hear of the pointer and the keys. An event goes to the object that was hit, or to the nearest
// one above it that listens to its kind; there the controls hear it first, so that others find their new
// state.
namespace engine {

class Component;
class SceneObject;

struct PointerEvent {
    Vector2 position;  // pixels
    Vector2 movement;  // since the last frame
    int button = 0;
    bool isFinger = false;  // it may be about to swipe: what a press would set waits for the tap
    bool isUsed = false;    // a mark for the listeners among themselves
};

class HoverListener {  // also hears of what is hovered below
  public:
    virtual ~HoverListener() = default;
    virtual void PointerEntered() = 0;
    virtual void PointerLeft() = 0;
};

class PressListener {
  public:
    virtual ~PressListener() = default;
    virtual void PointerDown(PointerEvent& event) = 0;
    virtual void PointerUp(PointerEvent&) {}  // also when it was released somewhere else
    // After that: another finger has joined, so what this one has changed meanwhile wasn't meant.
    virtual void PressTakenBack() {}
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
    // From where a press is no click any more: pixels, and more of them on a screen that is higher than 720.
    virtual float DragThreshold() const { return 10.0f; }
    // Whether a finger that moves this way means this one, or something around it that can be dragged.
    virtual bool FollowsFinger(Vector2) const { return true; }
    // Whether it was rolling on by itself. A finger that stops it means nothing else by that press.
    virtual bool StopRolling() { return false; }
};

class WheelListener {
  public:
    virtual ~WheelListener() = default;
    virtual void WheelTurned(float notches) = 0;
};

// Who has the keyboard. There is at most one, and a press anywhere else takes it away.
class FocusListener {
  public:
    virtual ~FocusListener() = default;
    virtual void FocusGained() = 0;
    virtual void FocusLost() = 0;
    virtual void ReadKeys() = 0;  // once in every frame that begins with the focus
};

// Two clicks on one place within this time are a double click.
constexpr float DoubleClickSeconds = 0.5f;

// For a window or a list that opens or closes, and so puts something else under the pointer from one moment
// to the next. The second click of a double click isn't meant for that, and nobody gets to see it. One on
// another place counts as ever, like one on the level itself, and every key: two strikes mean two things.
void CoverChanged();
// The same for a panel that comes up by itself beside the player's work, and perhaps right under his pointer.
// Only what stands on it is spared the second click.
void PanelAppeared(const SceneObject& panel);

void SetFocus(Component* listener);  // none takes it away
Component* FocusedWidget();

// For the frame loop.
void SendPointerEvents();
void SendKeyEvents();

}  // namespace engine
