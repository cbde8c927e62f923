/*
 * Starts the replay of a tile's entry when its button is double-clicked.
 */
#include "ui/online/gallery/GallerySlotDoubleClick.h"

#include "engine/content/FieldValues.h"
#include "online/gallery/Gallery.h"
#include "ui/PanelHelpers.h"
#include "ui/online/gallery/GallerySlot.h"

FIELDS_OF(GallerySlotDoubleClick, m_Slot, m_Button)

void GallerySlotDoubleClick::Created() {
    Connect(*m_Button, this, &GallerySlotDoubleClick::OnClick);
}

void GallerySlotDoubleClick::OnClick() {
    // The detector is asked first, so it sees every click, even while the tile has no entry.
    if (m_LastClickTime.DetectDoubleClick() && m_Slot->GalleryItem())
        Gallery::LaunchForCurrentLevel(m_Slot->GalleryItem()->id);
}
