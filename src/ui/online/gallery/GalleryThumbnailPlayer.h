#pragma once

#include <memory>

#include "engine/scene/Component.h"

namespace engine {
class Texture;
class VideoPlayer;
}  // namespace engine
namespace ResponseData {
struct GalleryItem;
}
class GallerySlot;

// Plays the replay of the tile under the pointer, in a loop. One player serves all tiles of a list.
class GalleryThumbnailPlayer : public engine::Component {
    FIELDS(GalleryThumbnailPlayer)
    engine::Ref<engine::VideoPlayer> m_VideoPlayer;

    void Created() override;
    void Update() override;

    void Hover(GallerySlot* slot);  // null pauses the video
    GallerySlot* HoverSlot() const;
    void Stop();

    // Fills a video's target texture until the first frame arrives: with `preview`, or black if that is null.
    static void FillWithPreview(const engine::Texture* preview, engine::Texture& target);

  private:
    void OnPlayThumbnail(GallerySlot& slot);
    void PrepareCompleted();
    void SetPreparingSlot(GallerySlot* slot);

    engine::Ref<GallerySlot> m_HoverSlot, m_PreparingSlot;
    // A tile gets another entry when the page changes.
    std::weak_ptr<const ResponseData::GalleryItem> m_HoverEntry;
};
