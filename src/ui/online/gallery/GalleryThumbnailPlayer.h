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

// Plays a replay in its tile, over and over, while the pointer rests there. One serves all tiles of a list.
class GalleryThumbnailPlayer : public engine::Component {
    FIELDS(GalleryThumbnailPlayer)
    engine::Ref<engine::VideoPlayer> m_VideoPlayer;

    void Created() override;
    void Update() override;

    void Hover(GallerySlot* slot);  // none pauses
    GallerySlot* HoverSlot() const;
    void Stop();

    // What a video's target shows until the first frame: its preview, or black.
    static void ShowStill(const engine::Texture* preview, engine::Texture& target);

  private:
    void OnPlayThumbnail(GallerySlot& slot);
    void PrepareCompleted();
    void SetPreparingSlot(GallerySlot* slot);

    engine::Ref<GallerySlot> m_HoverSlot, m_PreparingSlot;
    std::weak_ptr<const ResponseData::GalleryItem> m_HoverEntry;  // a new page gives the tile another
};
