/*
 * Runs the streamer's main window: its tabs, collapsing, dragging, resizing, and the icons that
 * announce new suggestions. Update first reads presses and releases, then moves or resizes the
 * window, and clamps height and position last. Two jobs are requested by other methods and
 * finished in Update: opening the bridge window after a countdown, and restoring suggestions after
 * a layout has loaded. The height lives in the element's size, in m_Height and, during a collapse,
 * in m_PanelRestoreHeight.
 */
#include "ui/streaming/Panel_KeloTwitchMain.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "bridge/Bridge.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "input/GameInput.h"
#include "input/PointerEvents.h"
#include "progress/Profile.h"
#include "saves/slots/BridgePreviewMaker.h"
#include "streaming/KeloTwitch.h"
#include "streaming/KeloTwitchSuggestions.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/tooltips/ToolTipText.h"
#include "ui/streaming/Panel_KeloTwitchAuthor.h"
#include "ui/streaming/Panel_KeloTwitchAutoPlay.h"
#include "ui/streaming/Panel_KeloTwitchBridge.h"
#include "ui/streaming/Panel_KeloTwitchMain_BanList.h"
#include "ui/streaming/Panel_KeloTwitchMain_History.h"
#include "ui/streaming/Panel_KeloTwitchMain_Settings.h"
#include "ui/streaming/Panel_KeloTwitchMain_Suggestions.h"
#include "view/audio/InterfaceAudio.h"

namespace {

constexpr float CollapsedHeight = 20.0f;  // small enough for the window's frame to hide behind the header
constexpr float ShownTabIconScale = 1.1f;
// The number of pictures that m_BitsSpritesHighToLow must at least hold before a tier is used as
// an index into it.
constexpr size_t NumBitsTiers = 5;

}  // namespace

// Has no fields: its type alone marks the widgets by which ProcessDrag lets the main window be
// dragged.
FIELDS_OF(Panel_KeloTwitchMainMoveRegion)
FIELDS_OF_DERIVED(Panel_KeloTwitchMain, FloatingWindow, m_PointerEvents, m_Body, m_HeaderButton,
                  m_NotificationsButton, m_NotificationsButtonText, m_BitsIndicatorImage,
                  m_BitsSpritesHighToLow, m_MinMaxButton, m_MinMaxButtonImage, m_MinimizeSprite,
                  m_MaximizeSprite, m_SuggestionsButton, m_SettingsButton, m_BanListButton, m_HistoryButton,
                  m_SuggestionsButtonImage, m_SettingsButtonImage, m_BanListButtonImage, m_HistoryButtonImage,
                  m_SuggestionsPanel, m_SettingsPanel, m_BanListPanel, m_HistoryPanel, m_ResizeButton,
                  m_ReSizePointerEvents, m_ResizeButtonToolTip, m_Height, m_MinHeight, m_MinHeightWithBits,
                  m_DefaultWidth, m_AuthorPanel, m_AutoPlayPanel)

void Panel_KeloTwitchMain::Created() {
    Connect(*m_NotificationsButton, this, &Panel_KeloTwitchMain::OnNewSuggestions);
    Connect(*m_HeaderButton, this, &Panel_KeloTwitchMain::OnCollapse);
    Connect(*m_MinMaxButton, this, &Panel_KeloTwitchMain::OnCollapse);
    // The handler captures the panel's pointer and not the tab, because the array returned by
    // Tabs() is gone once the loop ends.
    for (const Tab& tab : Tabs())
        tab.button->m_OnClick.Add(this, [this, panel = tab.panel] { OnTab(*panel); });
    ShowTab(*m_SettingsPanel);
}

void Panel_KeloTwitchMain::Update() {
    // Both calls come before the moving and resizing below. A release clears the flag first, so
    // the window stays at the position or height that was just stored in the profile.
    ProcessDrag(Panel_KeloTwitchMainMoveRegion::StaticType(), Profile::m_TwitchStreamerWindowPos);
    ProcessResize();
    m_AutoPlayPanel->UpdateVisibility();
    UpdateHighlightedIcons();
    UpdateSuggestionNotificationIcon();
    UpdateBitsIndicator();
    if (IsMoving()) MovePanelWithMouse();
    if (m_ResizingPanel) ResizePanelWithMouse();
    UpdateResizeGrip();
    MaybeDisplayBridge();
    // Repeated in each frame, because the limits can change without a resize: the largest height
    // depends on the window's position and the canvas, the smallest on whether bits can be used.
    SetHeight(ClampedHeight(m_PanelRectTransform->Size().y));
    ClampWindowX();
    ClampWindowY();
    // The exchange clears the request as it reads it, so one loaded layout leads to one restore.
    if (std::exchange(m_RestoreSuggestionsOnUpdate, false)) RestoreSuggestions();
}

// The settings tab is left out, as it isn't asked about a list. Hidden tabs answer false by
// themselves.
bool Panel_KeloTwitchMain::IsDraggingScrollbar() const {
    return m_SuggestionsPanel->IsDraggingScrollbar() || m_BanListPanel->IsDraggingScrollbar() ||
           m_HistoryPanel->IsDraggingScrollbar();
}

bool Panel_KeloTwitchMain::IsHovering() const {
    return m_PointerEvents->m_IsHovering;
}

// The one place that ties each button to its icon and panel; handlers, visibility and highlighting
// all go through it. A new tab also needs a larger array size in the return type.
std::array<Panel_KeloTwitchMain::Tab, 4> Panel_KeloTwitchMain::Tabs() const {
    return {{{m_SuggestionsButton, m_SuggestionsButtonImage, m_SuggestionsPanel.Get()},
             {m_SettingsButton, m_SettingsButtonImage, m_SettingsPanel.Get()},
             {m_BanListButton, m_BanListButtonImage, m_BanListPanel.Get()},
             {m_HistoryButton, m_HistoryButtonImage, m_HistoryPanel.Get()}}};
}

// Shows the given panel and hides the others. A panel that isn't in Tabs() would leave all of them
// hidden.
void Panel_KeloTwitchMain::ShowTab(const engine::Component& panel) const {
    for (const Tab& tab : Tabs()) SetShown(*tab.panel, tab.panel == &panel);
}

void Panel_KeloTwitchMain::OnTab(const engine::Component& panel) const {
    ShowTab(panel);
    InterfaceAudio::Play("ui_menu_select");
}

void Panel_KeloTwitchMain::GoToSettingsTab() {
    OnTab(*m_SettingsPanel);
}

void Panel_KeloTwitchMain::UpdateHighlightedIcons() const {
    const GameUI& ui = *GameUI::m_Instance;
    for (const Tab& tab : Tabs()) {
        // IsActiveInTree also looks at the parents, so a selected tab isn't highlighted while
        // something above it is inactive.
        const bool isShown = tab.panel->Object().IsActiveInTree();
        const float scale = isShown ? ShownTabIconScale : 1.0f;
        HighlightIcon(*tab.icon, isShown);
        tab.icon->GetTransform().SetLocalScale({scale, scale, 1.0f});
        tab.button->Object().Get<engine::Image>()->m_Color =
            isShown ? ui.m_TabSelectedColor : ui.m_TabDefaultColor;
    }
}

// Releasing the header after a drag also counts as a click, and that click arrives before IsMoving becomes
// false.
void Panel_KeloTwitchMain::OnCollapse() {
    if (IsMoving() && PanelMoved()) return;
    // The sound gets the state before the switch, while the profile below gets the state after it.
    InterfaceAudio::PlayMenuBarToggle(m_Collapsed);
    if (m_Collapsed)
        UnCollapse();
    else
        Collapse();
    Profile::m_TwitchStreamerWindowCollapsed = m_Collapsed;
    Profile::Save();
}

void Panel_KeloTwitchMain::Collapse() {
    // The height is kept separately because m_Height doesn't survive a collapse: Update passes the
    // collapsed height of 20 through ClampedHeight, and SetHeight then stores the minimum height
    // in m_Height.
    m_PanelRestoreHeight = m_PanelRectTransform->Size().y;
    ShowCollapsed(true, CollapsedHeight);
}

void Panel_KeloTwitchMain::UnCollapse() {
    // Uses up the remembered height. If there is none, m_Height serves instead.
    ShowCollapsed(false, std::exchange(m_PanelRestoreHeight, std::nullopt).value_or(m_Height));
    // A window that was low on the canvas may not fit once it is tall again. With a canvas 1080
    // high and a restored height of 400, a window at -1000 is moved up to -680.
    ClampWindowY();
}

void Panel_KeloTwitchMain::ShowCollapsed(bool collapsed, float height) {
    m_Collapsed = collapsed;
    m_PanelRectTransform->SetSize({m_DefaultWidth, height});
    m_Body->SetActive(!collapsed);
    m_MinMaxButtonImage->m_Picture = collapsed ? m_MaximizeSprite : m_MinimizeSprite;
    m_MinMaxButton->Object().Get<ToolTipText>()->m_LocalizationKey =
        collapsed ? ToolTipLocalizationKey::TOOLTIP_MAXIMIZE : ToolTipLocalizationKey::TOOLTIP_MINIMIZE;
}

void Panel_KeloTwitchMain::UpdateSuggestionNotificationIcon() const {
    const int unseen = KeloTwitchSuggestions::GetNumberOfUnseenNotifications();
    SetShown(*m_NotificationsButton, unseen > 0);
    // 99 is still shown as a number; from 100 on the text is "99+".
    m_NotificationsButtonText->SetText(unseen < 100 ? std::to_string(unseen) : "99+");
}

void Panel_KeloTwitchMain::UpdateBitsIndicator() const {
    if (m_BitsSpritesHighToLow.size() < NumBitsTiers)
        return engine::LogError("Bits Indicator Sprites Missing");
    const int bits = KeloTwitchSuggestions::GetHighestUnviewedBitCount();
    SetShown(*m_BitsIndicatorImage, bits > 0);
    // The picture is chosen even when there are no bits and the image is hidden, so the tier for 0
    // is used as an index too.
    m_BitsIndicatorImage->m_Picture =
        m_BitsSpritesHighToLow[static_cast<size_t>(KeloTwitch::GetBitsTier(bits))];
}

void Panel_KeloTwitchMain::OnNewSuggestions() {
    // Null if there is no unviewed suggestion left, in which case the click does nothing.
    const auto suggestion = KeloTwitchSuggestions::GetOldestUnViewedSuggestion();
    if (!suggestion) return;
    GameUI::m_Instance->m_KeloTwitchBridge->ViewSuggestion(suggestion);
    DisplayBridgeAfterImageLoads();
}

void Panel_KeloTwitchMain::DisplayBridgeAfterImageLoads() {
    // A further request during the countdown starts it again, which gives the newer picture its
    // full time.
    m_NumFramesToDisplayBridge = BridgePreviewMaker::FramesUntilShown;
}

void Panel_KeloTwitchMain::MaybeDisplayBridge() {
    // Zero means that nothing is waiting, and it isn't counted down further. A count of 3 becomes
    // 2, then 1, and the window opens in the third Update, when it reaches 0.
    if (m_NumFramesToDisplayBridge == 0 || --m_NumFramesToDisplayBridge > 0) return;
    Bridge::CancelSelection();
    SetShown(*GameUI::m_Instance->m_KeloTwitchBridge, true);
    InterfaceAudio::Play("ui_window_open");
}

void Panel_KeloTwitchMain::OnLayoutLoaded() {
    // Ends a drag that was under way when the layout changed; otherwise the window would go on
    // following the pointer.
    ClearWindowMovement();
    m_SuggestionsPanel->MoveAllSuggestionsToBackUp();
    // Suggestions go to the backup now and come back at the end of the next Update, where the hash
    // of the current layout is determined.
    m_RestoreSuggestionsOnUpdate = true;
}

void Panel_KeloTwitchMain::RestoreSuggestions() const {
    const std::string layoutHash = KeloTwitch::UpdateCurrentLayoutHash();
    // Without a hash there is no layout to match, so the suggestions remain in the backup.
    if (!layoutHash.empty()) m_SuggestionsPanel->RestoreSuggestionsFromBackUp(layoutHash);
}

void Panel_KeloTwitchMain::ProcessResize() {
    if (GameInput::GetMouseButtonDown(0) && m_ReSizePointerEvents->m_IsHovering) {
        // Keeps the distance between pointer and lower edge, so that the height doesn't jump at
        // the press. In a window 400 high, a pointer at -395 gives 5; dragged to -450, it gives a
        // height of 450 + 5 = 455.
        m_ResizeGripOffset = m_PanelRectTransform->Size().y + PointerYInWindow();
        m_ResizingPanel = true;
    }
    if (m_ResizingPanel && GameInput::GetMouseButtonUp(0)) {
        m_ResizingPanel = false;
        Profile::m_TwitchStreamerWindowHeight = m_PanelRectTransform->Size().y;
        Profile::Save();
    }
}

void Panel_KeloTwitchMain::ResizePanelWithMouse() {
    SetHeight(ClampedHeight(std::fabs(PointerYInWindow()) + m_ResizeGripOffset));
}

void Panel_KeloTwitchMain::UpdateResizeGrip() const {
    // Without effect at present: the tooltip has a localization key, which takes precedence over this text.
    m_ResizeButtonToolTip->m_Text = m_ResizingPanel ? "" : "Resize";
    SetShown(*m_ResizeButton, !m_Collapsed);
}

// In canvas units from the window's upper edge, so negative inside the window.
float Panel_KeloTwitchMain::PointerYInWindow() const {
    return m_PanelRectTransform->PixelsToLocal(GameInput::GetMousePosition()).y;
}

void Panel_KeloTwitchMain::SetHeight(float height) {
    m_Height = std::max(GetMinHeightToUse(), height);
    // A collapsed window keeps its size, and only m_Height changes. The size takes the height as
    // passed in, so callers clamp it first.
    if (!m_Collapsed) m_PanelRectTransform->SetSize({m_PanelRectTransform->Size().x, height});
}

float Panel_KeloTwitchMain::ClampedHeight(float height) const {
    const float minHeight = GetMinHeightToUse();
    // The space from the window's upper edge down to the end of the canvas: with a canvas 1080
    // high and a position of -200, it is 880. If that is less than the minimum, the minimum wins,
    // which also keeps the bounds for Clamp in order.
    const float maxHeight = GetCanvasSize().y + m_PanelRectTransform->Position().y;
    return engine::Clamp(height, minHeight, std::max(minHeight, maxHeight));
}

float Panel_KeloTwitchMain::GetMinHeightToUse() const {
    return KeloTwitch::CanUseBits() ? m_MinHeightWithBits : m_MinHeight;
}

// When collapsed, the window's element is only 20 high but the header can be taller and stays
// visible. Taking the larger one makes ClampWindowY keep the whole header on the canvas.
float Panel_KeloTwitchMain::ShownHeight() const {
    return std::max(FloatingWindow::ShownHeight(), m_HeaderButton->GetElement().Size().y);
}
