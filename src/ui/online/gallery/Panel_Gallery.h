#pragma once

#include <memory>
#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

namespace ResponseData {
struct Item;
}
class Panel_GalleryVideo;

// Other players' replays. It lists none yet.
class Panel_Gallery : public engine::Component {
    FIELDS(Panel_Gallery)
    engine::Ref<Panel_GalleryVideo> m_GalleryVideo;
    bool m_ReturnToWorkshop = false;
    bool m_ReturnToMainMenu = false;

    void OpenCampaignLevel(const std::string& /*levelId*/) { Object().SetActive(true); }
    void OpenWorkshopItem(const std::shared_ptr<ResponseData::Item>& item);
    void Close();
};
