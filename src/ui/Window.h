#pragma once

#include "engine/scene/Component.h"

// When an open window keeps the game's own keys from working.
enum class WindowBlocksKeys {
    OnTop,   // while no other window is above it
    Always,  // as long as it is open
    Never,   // the player can go on working beside the window
};

// Groups of windows that can be asked about, or closed, together (ActivePanels).
enum class WindowGroup { None, SaveLoad, EditorDropDown, LevelEnd, PopUp };

// Base of all windows that open over the game. While its object is active, a window is listed in
// ActivePanels, and only the one opened last reads keys (GameStateCommonInput::IgnoreKeyboardInputForPanel).
// The fields say how the game behaves meanwhile; the window's content file can change them. A panel that
// derives from another class has a plain Window component on the same object instead.
class Window : public engine::Component {
    FIELDS(Window)
    WindowBlocksKeys m_BlocksKeys = WindowBlocksKeys::OnTop;
    WindowGroup m_Group = WindowGroup::None;
    bool m_LocksCamera = true;
    bool m_ClosesOnStateChange = true;

    void Enabled() final;
    void Disabled() final;

    // Called after the window's object was activated or deactivated.
    virtual void Opened() {}
    virtual void Closed() {}
    // At once and without a sound. Windows that have to do more override it. Also called while the window
    // isn't open.
    virtual void CloseOnStateChange();
};
