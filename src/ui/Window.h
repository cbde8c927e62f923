#pragma once

#include "engine/scene/Component.h"

// Whether the game's own keys rest.
enum class WindowTakesKeys {
    OnTop,   // while no other window stands above it
    Always,  // as long as it is open
    Never,   // the player works on beside it
};

// Questions and closings that are meant for several windows at once.
enum class WindowGroup { None, SaveLoad, EditorDropDown, LevelEnd, PopUp };

// What the player has to do with before the game goes on. It is among the open panels for as long as its
// object is active, so only the one opened last reads keys
// (GameStateCommonInput::IgnoreKeyboardInputForPanel). How the game behaves meanwhile is said here, and by
// those that are different in their content files. A panel that builds on another class carries a plain
// window beside itself.
class Window : public engine::Component {
    FIELDS(Window)
    WindowTakesKeys m_TakesKeys = WindowTakesKeys::OnTop;
    WindowGroup m_Group = WindowGroup::None;
    bool m_HoldsCamera = true;     // neither pans nor zooms the level behind it
    bool m_ClosesWithMode = true;  // when building, editing or a run ends

    void Enabled() final;
    void Disabled() final;

    // Each time it has come on, or gone.
    virtual void Opened() {}
    virtual void Closed() {}
    // At once and without a sound, unless a window has something to settle. Also called while it isn't open.
    virtual void CloseWithMode();
};
