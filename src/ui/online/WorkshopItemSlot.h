#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "online/client/ResponseData.h"

namespace engine {
class RawImage;
}

// The tile of a level from the web. It has no footer yet.
class WorkshopItemSlot : public engine::Component {
    FIELDS(WorkshopItemSlot)
    engine::Ref<engine::RawImage> m_RawImage;
    engine::Ref<engine::SceneObject> m_Border, m_DownloadedIcon;
    std::shared_ptr<ResponseData::Item> m_Item;

    void UpdateFooter() {}
};
