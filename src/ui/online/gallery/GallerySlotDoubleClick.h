#pragma once

#include "engine/scene/Component.h"
#include "ui/widgets/DoubleClickDetector.h"

namespace engine {
class Button;
}
class GallerySlot;

// Opens the gallery and plays a tile's replay there when the tile is double-clicked.
class GallerySlotDoubleClick : public engine::Component {
    FIELDS(GallerySlotDoubleClick)
    engine::Ref<GallerySlot> m_Slot;
    engine::Ref<engine::Button> m_Button;

    void Created() override;

  private:
    void OnClick();

    DoubleClickDetector m_LastClickTime;
};
