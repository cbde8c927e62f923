/*
 * Plays the video of the tile under the pointer, with one player shared by all tiles. Hover starts
 * to prepare the video, PrepareCompleted begins playing it into the tile's render texture, and
 * Update writes the progress and the frame back to the tile. The player remembers both the tile
 * and its entry, because a tile can get another entry while the pointer rests on it.
 */
#include "ui/online/gallery/GalleryThumbnailPlayer.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/net/VideoPlayer.h"
#include "engine/render/Texture.h"
#include "engine/ui/RawImage.h"
#include "foundation/utils/UtilsTextures.h"
#include "online/client/ResponseData.h"
#include "ui/online/gallery/GallerySlot.h"

FIELDS_OF(GalleryThumbnailPlayer, m_VideoPlayer)

void GalleryThumbnailPlayer::Created() {
    m_VideoPlayer->prepareCompleted.Add(this, [this] { PrepareCompleted(); });
}

void GalleryThumbnailPlayer::Update() {
    if (m_PreparingSlot && !m_VideoPlayer->IsPreparing()) SetPreparingSlot(nullptr);  // preparing has failed
    if (!m_VideoPlayer->IsPlaying()) return;
    GallerySlot* slot = HoverSlot();
    // The tile no longer shows the entry that was hovered, so its progress mustn't be touched.
    if (!slot) return m_VideoPlayer->Pause();
    const int frame = m_VideoPlayer->Frame();
    // Frames count from 0. Of 50 frames, frame 0 gives 0.02 and frame 49 fills the bar.
    slot->SetProgress(static_cast<float>(frame + 1) / static_cast<float>(m_VideoPlayer->FrameCount()));
    // Saved so that hovering the tile again resumes the video here.
    slot->m_FrameIndex = frame;
}

void GalleryThumbnailPlayer::Hover(GallerySlot* slot) {
    m_HoverSlot = slot;
    m_HoverEntry = slot ? slot->GalleryItem() : nullptr;
    if (m_VideoPlayer->IsPlaying()) m_VideoPlayer->Pause();
    if (HoverSlot()) OnPlayThumbnail(*slot);
}

GallerySlot* GalleryThumbnailPlayer::HoverSlot() const {
    if (!m_HoverSlot || !m_HoverSlot->GalleryItem()) return nullptr;
    // The entry is held weakly, so remembering it doesn't keep it alive. If it's gone, lock()
    // gives null, which can't match the tile's entry.
    return m_HoverSlot->GalleryItem() == m_HoverEntry.lock() ? m_HoverSlot.Get() : nullptr;
}

void GalleryThumbnailPlayer::Stop() {
    // The hover goes first, so that a late PrepareCompleted finds no tile to play in.
    Hover(nullptr);
    SetPreparingSlot(nullptr);
    m_VideoPlayer->Stop();
    m_VideoPlayer->targetTexture = nullptr;
}

void GalleryThumbnailPlayer::OnPlayThumbnail(GallerySlot& slot) {
    m_VideoPlayer->Stop();
    if (slot.GalleryItem()->video.empty()) return;
    m_VideoPlayer->url = slot.GalleryItem()->video;
    m_VideoPlayer->startFrame = slot.m_FrameIndex;
    m_VideoPlayer->Prepare();
    SetPreparingSlot(&slot);
}

void GalleryThumbnailPlayer::PrepareCompleted() {
    // Copied before it's reset, since the rest of the method still needs it.
    GallerySlot* slot = m_PreparingSlot;
    SetPreparingSlot(nullptr);
    // The pointer may have moved on during preparation, or the tile may have no preview yet. The
    // video isn't started then.
    if (!slot || slot != HoverSlot() || !slot->PreviewTexture()) return;
    const std::shared_ptr<engine::Texture>& target = slot->RenderTexture();
    // If the tile already shows the target, the video is resumed, and its last frame is still there.
    if (slot->m_RawImage->m_Texture != target) FillWithPreview(slot->PreviewTexture().get(), *target);
    slot->m_RawImage->m_Texture = target;
    m_VideoPlayer->isLooping = true;
    m_VideoPlayer->targetTexture = target;
    m_VideoPlayer->Play();
}

void GalleryThumbnailPlayer::SetPreparingSlot(GallerySlot* slot) {
    // The old tile is switched off before the new one is switched on, so the animation stays on if
    // both are the same.
    if (m_PreparingSlot) m_PreparingSlot->ShowVideoLoadingAnim(false);
    m_PreparingSlot = slot;
    if (slot) slot->ShowVideoLoadingAnim(true);
}

// Gives the target a first picture until the video draws its own. A preview of another size is
// scaled first, because the copy needs exactly as many pixels as the target has.
void GalleryThumbnailPlayer::FillWithPreview(const engine::Texture* preview, engine::Texture& target) {
    const int width = target.Width(), height = target.Height();
    std::shared_ptr<const engine::Texture> created;
    if (!preview)
        created = std::make_shared<engine::Texture>(width, height, engine::Color::Black());
    else if (preview->Width() != width || preview->Height() != height)
        created = Utils::ScaleTexture(*preview, width, height);
    // Each pixel has four values, hence the 4 in the count.
    std::copy_n((created ? created.get() : preview)->Pixels(), 4 * width * height, target.Pixels());
    target.MarkDirty();
}
