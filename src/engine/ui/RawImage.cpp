/*
 * Draws the chosen part of a texture in the inherited color, and nothing at all while there is no
 * texture.
 */
#include "engine/ui/RawImage.h"

#include "engine/content/FieldValues.h"
#include "engine/render/Texture.h"
#include "engine/ui/Brush.h"

namespace engine {

void RawImage::Paint(const Brush& brush, const Rect& rect) const {
    if (m_Texture) brush.Picture(m_Texture.get(), rect, m_Part, m_Color);
}

FIELDS_OF_DERIVED(RawImage, Graphic, m_Texture, m_Part)

}  // namespace engine
