/*
 * Each frame, shows either the picture or its placeholder, and picks the centred part of the
 * texture that fills the element without stretching.
 */
#include "ui/online/common/WebPicture.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/RawImage.h"

FIELDS_OF(WebPicture, m_RawImage, m_Placeholder)

void WebPicture::LateUpdate() {
    const engine::Texture* texture = m_RawImage->IsActiveAndEnabled() ? m_RawImage->m_Texture.get() : nullptr;
    m_Placeholder->SetActive(!texture);
    const engine::Vector2 size = m_RawImage->GetElement().Size();
    if (!texture || size.x <= 0.0f || size.y <= 0.0f) return;

    // Above 1, the picture is too wide. 1600 x 900 in a square gives 1.78, so the part is 0.5625
    // wide and starts at 0.21875, with its full height.
    const float relativeAspect =
        static_cast<float>(texture->Width()) / static_cast<float>(texture->Height()) * size.y / size.x;
    const float width = std::min(1.0f, 1.0f / relativeAspect);
    const float height = std::min(1.0f, relativeAspect);
    m_RawImage->m_Part = {(1.0f - width) / 2.0f, (1.0f - height) / 2.0f, width, height};
}
