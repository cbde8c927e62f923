#pragma once

#include "engine/scene/Component.h"

class Panel_GalleryVideo;

// Other players' replays. It lists none yet.
class Panel_Gallery : public engine::Component {
    FIELDS(Panel_Gallery)
    engine::Ref<Panel_GalleryVideo> m_GalleryVideo;
};
