#pragma once

#include <memory>
#include <string>

#include "ui/streaming/KeloTwitchListTab.h"

namespace engine {
class Image;
}
class KeloTwitchHistorySlot;
struct KeloTwitchAutoSave;

// The tab that lists the streamer's own bridges, saved before viewers' bridges replaced them. Pointing at a
// row shows a picture of its bridge.
class Panel_KeloTwitchMain_History : public KeloTwitchListTab {
    FIELDS(Panel_KeloTwitchMain_History)
    engine::Ref<engine::Element> m_PreviewRectTransform;  // its pivot is the upper left corner
    engine::Ref<engine::Image> m_Preview;

    KeloTwitchHistorySlot* AddSlot(const std::shared_ptr<KeloTwitchAutoSave>& autoSave);
    void DeleteSlot(KeloTwitchHistorySlot* slot);
    void SelectAutoSave(const KeloTwitchAutoSave& autoSave);
    void SetHoverHistorySlot(KeloTwitchHistorySlot* slot);
    KeloTwitchHistorySlot* GetMostRecentSaveSlot() const;

    void Enabled() override;
    void Update() override;
    void Disabled() override;

  private:
    void UpdateBridgePreview();
    void HidePreview() const;
    void PlacePreviewAtPointer() const;

    engine::Ref<KeloTwitchHistorySlot> m_HoverHistorySlot;
    std::string m_LastPreviewHash;
    int m_NumFramesUntilPreviewGenerated = 0;
};
