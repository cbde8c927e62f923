#include "engine/core/Log.h"
#include "engine/render/PictureFile.h"
#include "engine/render/Texture.h"
#include "online/client/ResponseData.h"
#include "online/client/WebRequest.h"
#include "online/workshop/PersistentWorkshopItems.h"

// Downloads of preview pictures. Their callbacks hold only weak pointers to the records, because the player
// may have turned the page long before a download ends.
namespace ResponseData {

void Item::LoadPreviewImageAsync() {
    if (m_PreviewTexture || m_PreviewLoading) return;
    if (const auto stored = PersistentWorkshopItems::Get(id))
        m_PreviewTexture = engine::DecodePictureAsync(stored->previewData);
    if (payload.empty()) return;  // the level ships with the game, so the service has no picture of it

    // The picture is also downloaded if there is a stored one, because the author may have replaced it since.
    m_PreviewLoading = true;
    m_PreviewLoaded = false;
    WebRequest::DownloadTexture(preview.payload, [weak = weak_from_this()](auto texture, const auto& reply) {
        const std::shared_ptr<Item> item = weak.lock();
        if (!item) return;
        item->m_PreviewLoading = false;
        item->m_PreviewLoaded = true;
        if (!texture) return engine::LogWarning("Load preview failed: " + WebRequest::GetErrorMessage(reply));
        item->m_PreviewData = reply.body;
        item->m_PreviewTexture = std::move(texture);
        PersistentWorkshopItems::SavePreview(*item);
    });
}

void GalleryItem::AsyncLoadPreviewTexture() {
    if (loadingPreviewTexture || videoPreview.empty()) return;
    loadingPreviewTexture = true;
    WebRequest::DownloadTexture(videoPreview, [weak = weak_from_this()](auto texture, const auto& reply) {
        const std::shared_ptr<GalleryItem> entry = weak.lock();
        if (!entry) return;
        entry->loadingPreviewTexture = false;
        if (!texture)
            engine::LogWarning("Load gallery slot preview failed: " + WebRequest::GetErrorMessage(reply));
        entry->previewTexture = std::move(texture);
        entry->EventPreviewLoaded.Invoke();
    });
}

}  // namespace ResponseData
