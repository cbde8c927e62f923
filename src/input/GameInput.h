#pragma once

#include "engine/math/Vector2.h"
#include "engine/platform/Input.h"
#include "input/BindingType.h"

// The one place where the game reads the pointer's buttons and the player's keys. While Control is held the
// left button counts as the right one.
class GameInput {
  public:
    static bool ControlIsDown();
    static bool GetMouseButton(int button);
    static bool GetMouseButtonDown(int button);
    static bool GetMouseButtonUp(int button);

    static bool JustPressed(BindingType type);
    static bool JustPressedRaw(BindingType type);  // also over the interface, and whatever the tutorial says
    static bool JustReleased(BindingType type);
    static bool IsDown(BindingType type);
    static bool IsDownRaw(BindingType type);    // also when a finger went down on the interface
    static engine::Vector2 GetMousePosition();  // the first finger's, when there is one
    static int GetNumFingers();                 // a held mouse button is none
    static bool IsMouseButton(engine::KeyCode keyCode);
    static bool MultiSelectIsDown() { return true; }  // a finger has no key to hold

    // The movements of this frame, in the units that the game's speeds are tuned for.
    static float GetScrollWheel();              // at the usual speed a notch zooms by a twelfth
    static engine::Vector2 GetMouseMovement();  // a tenth for each pixel
};
