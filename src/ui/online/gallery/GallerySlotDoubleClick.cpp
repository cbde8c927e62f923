#include "ui/online/gallery/GallerySlotDoubleClick.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "online/gallery/Gallery.h"
#include "ui/build/GameUI.h"
#include "ui/build/PanelHelpers.h"
#include "ui/online/gallery/GallerySlot.h"

FIELDS_OF(GallerySlotDoubleClick, m_Slot, m_Button)

void GallerySlotDoubleClick::Created() {
    Connect(*m_Button, this, &GallerySlotDoubleClick::OnClick);
}

void GallerySlotDoubleClick::OnClick() {
    const float now = engine::Time::UnscaledNow();
    const bool isDouble = m_LastClickTime && now - *m_LastClickTime < GameUI::DOUBLE_CLICK_THRESHOLD_SECONDS;
    m_LastClickTime = now;
    if (isDouble && m_Slot->GalleryItem()) Gallery::LaunchForCurrentLevel(m_Slot->GalleryItem()->id);
}
