#pragma once

#include "engine/math/Vector2.h"
#include "engine/platform/Input.h"
#include "input/BindingType.h"

// The game reads mouse buttons and the player's keys only through this class. While Control is held, the left
// mouse button counts as the right one.
class GameInput {
  public:
    static bool ControlIsDown();
    // 0 is the left button, 1 the right one, 2 the middle one.
    static bool GetMouseButton(int button);
    static bool GetMouseButtonDown(int button);
    static bool GetMouseButtonUp(int button);

    static bool JustPressed(BindingType type);
    // Also over the interface, and even if a tutorial blocks the action.
    static bool JustPressedRaw(BindingType type);
    static bool JustReleased(BindingType type);
    static bool IsDown(BindingType type);
    // Also if the press began on the interface, but not if a tutorial blocks the action.
    static bool IsDownRaw(BindingType type);
    static engine::Vector2 GetMousePosition();  // of the first finger, if there is one
    static int GetNumFingers();                 // doesn't count a held mouse button
    static bool IsMouseButton(engine::KeyCode keyCode);
    static bool MultiSelectIsDown() { return true; }  // always, because a finger can't hold a key

    // The movements of this frame, in the units that the game's speeds are tuned for.
    static float GetScrollWheel();              // at the default speed, one notch zooms by a twelfth
    static engine::Vector2 GetMouseMovement();  // 0.1 for each pixel
};
