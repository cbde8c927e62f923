#pragma once

#include "engine/scene/Component.h"

class Panel_KeloTwitchAuthor;
class Panel_KeloTwitchAutoPlay;
class Panel_KeloTwitchMain_History;
class Panel_KeloTwitchMain_Settings;

// The streamer's window. Empty so far.
class Panel_KeloTwitchMain : public engine::Component {
    FIELDS(Panel_KeloTwitchMain)
    engine::Ref<Panel_KeloTwitchMain_Settings> m_SettingsPanel;
    engine::Ref<Panel_KeloTwitchMain_History> m_HistoryPanel;
    engine::Ref<Panel_KeloTwitchAuthor> m_AuthorPanel;
    engine::Ref<Panel_KeloTwitchAutoPlay> m_AutoPlayPanel;

    void OnLayoutLoaded() {}
    void ClearWindowMovement() {}
    bool IsMoving() const { return false; }
    bool IsResizingPanel() const { return false; }
    bool IsDraggingScrollbar() const { return false; }
    bool IsHovering() const { return false; }
};
