#include "ui/online/common/WebPicture.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/RawImage.h"

FIELDS_OF(WebPicture, m_RawImage, m_StandIn)

void WebPicture::LateUpdate() {
    const engine::Texture* texture = m_RawImage->IsOn() ? m_RawImage->m_Texture.get() : nullptr;
    m_StandIn->SetActive(!texture);
    const engine::Vector2 room = m_RawImage->GetElement().Size();
    if (!texture || room.x <= 0.0f || room.y <= 0.0f) return;

    const float timesTooWide =
        static_cast<float>(texture->Width()) / static_cast<float>(texture->Height()) * room.y / room.x;
    const float width = std::min(1.0f, 1.0f / timesTooWide);
    const float height = std::min(1.0f, timesTooWide);
    m_RawImage->m_Part = {(1.0f - width) / 2.0f, (1.0f - height) / 2.0f, width, height};
}
