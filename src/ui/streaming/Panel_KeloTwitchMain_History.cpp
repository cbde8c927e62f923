/*
 * Lists saved bridges and shows a picture of the one whose row is hovered. SetHoverHistorySlot
 * only records the slot. Update then has a picture generated if the bridge's hash differs from the
 * last one, counts down the frames until it is ready, and keeps it at the pointer. Hiding the
 * picture leaves the hash as it is, so returning to the same bridge doesn't generate it again.
 */
#include "ui/streaming/Panel_KeloTwitchMain_History.h"

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "input/GameInput.h"
#include "saves/slots/BridgePreviewMaker.h"
#include "streaming/KeloTwitchAutoSaves.h"
#include "ui/PanelHelpers.h"
#include "ui/streaming/slots/KeloTwitchHistorySlot.h"

FIELDS_OF_DERIVED(Panel_KeloTwitchMain_History, KeloTwitchListTab, m_PreviewRectTransform, m_Preview)

void Panel_KeloTwitchMain_History::Enabled() {
    HidePreview();
}

void Panel_KeloTwitchMain_History::Disabled() {
    // Without this, reopening the tab would show the picture of a row that the pointer may have
    // left long ago.
    m_HoverHistorySlot = nullptr;
    HidePreview();
}

void Panel_KeloTwitchMain_History::Update() {
    KeloTwitchListTab::Update();
    UpdateBridgePreview();
}

KeloTwitchHistorySlot* Panel_KeloTwitchMain_History::AddSlot(
    const std::shared_ptr<KeloTwitchAutoSave>& autoSave) {
    auto& slot = AddSlotOnTop<KeloTwitchHistorySlot>();
    slot.Init(autoSave);
    return &slot;
}

void Panel_KeloTwitchMain_History::DeleteSlot(KeloTwitchHistorySlot* slot) {
    if (slot) Discard(slot->Object());
}

void Panel_KeloTwitchMain_History::SelectAutoSave(const KeloTwitchAutoSave& autoSave) {
    for (const engine::SceneObject* row : List().Children()) {
        const KeloTwitchHistorySlot& slot = *row->Get<KeloTwitchHistorySlot>();
        SetShown(*slot.m_Underline, slot.m_AutoSave.get() == &autoSave);
    }
}

void Panel_KeloTwitchMain_History::SetHoverHistorySlot(KeloTwitchHistorySlot* slot) {
    m_HoverHistorySlot = slot;
}

KeloTwitchHistorySlot* Panel_KeloTwitchMain_History::GetMostRecentSaveSlot() const {
    // New rows go on top, so the first slot found is the latest. Inactive ones count, because the
    // tab may be hidden when this is asked.
    return List().GetBelow<KeloTwitchHistorySlot>(engine::InactiveToo);
}

void Panel_KeloTwitchMain_History::UpdateBridgePreview() {
    if (!m_HoverHistorySlot) return HidePreview();
    const KeloTwitchAutoSave& autoSave = *m_HoverHistorySlot->m_AutoSave;
    if (autoSave.m_BridgeSaveDataHash != m_LastPreviewHash) {
        BridgePreviewMaker::GeneratePreview(autoSave.m_BridgeSaveData, m_Preview);
        m_NumFramesUntilPreviewGenerated = BridgePreviewMaker::FramesUntilShown;
        m_LastPreviewHash = autoSave.m_BridgeSaveDataHash;
    }
    // The count drops in the same frame in which it was set. If FramesUntilShown were 2, the
    // picture would appear in the next Update.
    if (m_NumFramesUntilPreviewGenerated > 0) m_NumFramesUntilPreviewGenerated--;
    if (m_NumFramesUntilPreviewGenerated == 0) SetShown(*m_PreviewRectTransform, true);
    PlacePreviewAtPointer();
}

void Panel_KeloTwitchMain_History::HidePreview() const {
    SetShown(*m_PreviewRectTransform, false);
}

void Panel_KeloTwitchMain_History::PlacePreviewAtPointer() const {
    engine::Element& preview = *m_PreviewRectTransform;
    const engine::Vector2 screen = preview.GetCanvas()->PixelRect().Size();
    const engine::Vector2 size = preview.PixelRect().Size();
    const engine::Vector2 pointer = GameInput::GetMousePosition();
    // The corner is the picture's upper left one and y grows upwards, so the picture needs its
    // width to the right and its height below. On a screen of 1920 x 1080, a picture of 400 x 300
    // with the pointer at (1800, 100) gets the corner (1520, 300).
    const engine::Vector2 corner{engine::Clamp(pointer.x, 0.0f, screen.x - size.x),
                                 engine::Clamp(pointer.y, size.y, screen.y)};
    preview.SetPosition(preview.Position() + preview.PixelsToLocal(corner));
}
