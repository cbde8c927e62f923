#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/ui/Listeners.h"

namespace engine {
class Button;
class Image;
class Label;
class RawImage;
class Texture;
}  // namespace engine
namespace ResponseData {
struct GalleryItem;
}
class PointerEvents;

enum class GallerySlotResult { WIN, FAIL };

// The tile of one replay. It is hidden, waits for its page, or shows an entry.
class GallerySlot : public engine::Component {
    FIELDS(GallerySlot)
    using Entry = std::shared_ptr<ResponseData::GalleryItem>;
    using OnHoverChangeDelegate = engine::Listeners<GallerySlot&, bool /*hover*/>;

    engine::Ref<engine::Button> m_CopyIdToClipoardButton;
    engine::Ref<engine::SceneObject> m_LoadingNode, m_ContentNode;
    engine::Ref<engine::RawImage> m_RawImage;
    engine::Ref<PointerEvents> m_PointerEvents;
    engine::Ref<engine::Image> m_Progress, m_Border;
    engine::Ref<engine::SceneObject> m_PreviewLoadingAnim, m_VideoLoadingAnim;
    engine::Ref<engine::Label> m_LevelNameText, m_LevelNameTextSystemFont, m_DateText, m_BudgetText;
    engine::Ref<engine::Image> m_WinIcon, m_LoseIcon, m_BreaksIcon;

    OnHoverChangeDelegate m_OnHoverChangeCallback;
    int m_SlotIndex = -1;
    int m_FrameIndex = 0;  // where the entry's video was left

    void Created() override;
    void Enabled() override;
    void Destroyed() override;

    void SetLoading();
    void SetHidden();
    void SetDisplayedItem(const Entry& item);
    void ClearItem();
    void UpdateFooter();

    const Entry& GalleryItem() const { return m_GalleryItem; }
    const std::shared_ptr<engine::Texture>& RenderTexture() const { return m_RenderTexture; }
    std::shared_ptr<const engine::Texture> PreviewTexture() const;
    bool HasTexture() const;
    bool HasBreaks() const;
    bool IsPointerOverButton() const;

    void SetHovered(bool hovered);
    void ShowVideoLoadingAnim(bool show);
    void SetProgress(float progress);
    void OnHoverChange(bool hover) { m_OnHoverChangeCallback.Invoke(*this, hover); }
    void OnCopyToClipboard();

    // In English, "2021-03-05T17:42:11Z" becomes "Mar-05-21". Returns an empty text if the year or the day
    // isn't a number.
    static std::string FormatDate(std::string_view createdAt);
    static std::string_view MonthToString(int month);

  private:
    void ShowNode(bool isLoading);
    void AllocateRenderTexture();
    void OnEventPreviewLoaded();

    Entry m_GalleryItem;
    GallerySlotResult m_Result = GallerySlotResult::FAIL;
    std::shared_ptr<engine::Texture> m_RenderTexture;  // reused for every entry that the tile shows
};
