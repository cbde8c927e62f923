#pragma once

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "ui/streaming/FloatingWindow.h"

namespace engine {
class Button;
class Image;
class Label;
struct Picture;
}  // namespace engine
class Panel_KeloTwitchAuthor;
class Panel_KeloTwitchAutoPlay;
class Panel_KeloTwitchMain_BanList;
class Panel_KeloTwitchMain_History;
class Panel_KeloTwitchMain_Settings;
class Panel_KeloTwitchMain_Suggestions;
class PointerEvents;
class ToolTipText;

// Marks the widget by which the streamer's window can be dragged.
class Panel_KeloTwitchMainMoveRegion : public engine::Component {
    FIELDS(Panel_KeloTwitchMainMoveRegion)
};

// The streamer's window: a header with the number of unseen suggestions, four tabs, and a grip for resizing.
// It is shown above the level while a stream runs, and never takes keyboard input.
class Panel_KeloTwitchMain : public FloatingWindow {
    FIELDS(Panel_KeloTwitchMain)
    using Sprite = std::shared_ptr<const engine::Picture>;

    engine::Ref<PointerEvents> m_PointerEvents;
    engine::Ref<engine::SceneObject> m_Body;

    engine::Ref<engine::Button> m_HeaderButton;
    engine::Ref<engine::Button> m_NotificationsButton;
    engine::Ref<engine::Label> m_NotificationsButtonText;
    engine::Ref<engine::Image> m_BitsIndicatorImage;
    std::vector<Sprite> m_BitsSpritesHighToLow;
    engine::Ref<engine::Button> m_MinMaxButton;
    engine::Ref<engine::Image> m_MinMaxButtonImage;
    Sprite m_MinimizeSprite, m_MaximizeSprite;

    engine::Ref<engine::Button> m_SuggestionsButton, m_SettingsButton, m_BanListButton, m_HistoryButton;
    engine::Ref<engine::Image> m_SuggestionsButtonImage, m_SettingsButtonImage, m_BanListButtonImage,
        m_HistoryButtonImage;
    engine::Ref<Panel_KeloTwitchMain_Suggestions> m_SuggestionsPanel;
    engine::Ref<Panel_KeloTwitchMain_Settings> m_SettingsPanel;
    engine::Ref<Panel_KeloTwitchMain_BanList> m_BanListPanel;
    engine::Ref<Panel_KeloTwitchMain_History> m_HistoryPanel;

    engine::Ref<engine::Button> m_ResizeButton;
    engine::Ref<PointerEvents> m_ReSizePointerEvents;
    engine::Ref<ToolTipText> m_ResizeButtonToolTip;
    float m_Height = 0.0f;  // while expanded
    float m_MinHeight = 0.0f;
    float m_MinHeightWithBits = 0.0f;
    float m_DefaultWidth = 0.0f;

    // These two are separate windows with their own places on the screen.
    engine::Ref<Panel_KeloTwitchAuthor> m_AuthorPanel;
    engine::Ref<Panel_KeloTwitchAutoPlay> m_AutoPlayPanel;

    void Collapse();
    void UnCollapse();
    void SetHeight(float height);
    void GoToSettingsTab();
    void OnLayoutLoaded();
    void DisplayBridgeAfterImageLoads();  // opens Panel_KeloTwitchBridge once its picture is drawn

    // The camera doesn't move while the window is resized or scrolled.
    bool IsResizingPanel() const { return m_ResizingPanel; }
    bool IsDraggingScrollbar() const;
    bool IsHovering() const;

    void Created() override;
    void Update() override;

  private:
    struct Tab {
        engine::Button* button;
        engine::Image* icon;
        const engine::Component* panel;
    };

    std::array<Tab, 4> Tabs() const;
    void ShowTab(const engine::Component& panel) const;
    void OnTab(const engine::Component& panel) const;
    void UpdateHighlightedIcons() const;

    void OnCollapse();
    void ShowCollapsed(bool collapsed, float height);
    void OnNewSuggestions();
    void UpdateSuggestionNotificationIcon() const;
    void UpdateBitsIndicator() const;
    void MaybeDisplayBridge();
    void RestoreSuggestions() const;

    void ProcessResize();
    void ResizePanelWithMouse();
    void UpdateResizeGrip() const;
    float PointerYInWindow() const;
    float ClampedHeight(float height) const;
    float GetMinHeightToUse() const;
    float ShownHeight() const override;

    bool m_Collapsed = false;
    std::optional<float> m_PanelRestoreHeight;  // from before it was collapsed
    bool m_ResizingPanel = false;
    float m_ResizeGripOffset = 0.0f;     // from the window's lower edge up to the pointer, in canvas units
    int m_NumFramesToDisplayBridge = 0;  // 0 if Panel_KeloTwitchBridge isn't about to open
    bool m_RestoreSuggestionsOnUpdate = false;
};
