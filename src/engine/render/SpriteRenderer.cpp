/*
 * Turns a picture into a grid of triangles in world coordinates and hands them to the DrawList.
 * Size() decides the extent in local units, and both WorldBounds() and Draw() build on it, so the
 * bounds fit what is drawn. Draw() places the crossings of the grid lines with the object's matrix
 * and joins them into two triangles for each cell.
 */
#include "engine/render/SpriteRenderer.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/render/Texture.h"
#include "engine/render/gl/DrawList.h"

namespace engine {

FIELDS_OF(SpriteRenderer, m_Texture, m_Color, m_SortingOrder, m_PixelsPerUnit, m_Size, m_Border)

Vector2 SpriteRenderer::Size() const {
    // One component that isn't zero is enough for m_Size to count as a whole.
    if (m_Size.x != 0.0f || m_Size.y != 0.0f) return m_Size;
    // The unit square also avoids a division by zero below.
    if (!m_Texture || m_PixelsPerUnit <= 0.0f) return {1.0f, 1.0f};
    return Vector2(static_cast<float>(m_Texture->Width()), static_cast<float>(m_Texture->Height())) /
           m_PixelsPerUnit;
}

Box SpriteRenderer::WorldBounds() const {
    return CurrentMatrix().BoundsOf({{}, Vector3(Size() * 0.5f)});
}

void SpriteRenderer::Draw(DrawList& list) const {
    const Vector2 half = Size() * 0.5f;
    // With a border, the picture is cut into nine parts, so that its corners keep their size. `lines` is the
    // number of lines of this grid in each direction: four, or without a border only the two outer ones.
    const int lines = m_Border > 0.0f && m_Texture && m_PixelsPerUnit > 0.0f ? 4 : 2;
    Vector2 corners[4] = {-half, half}, uvs[4] = {{0.0f, 0.0f}, {1.0f, 1.0f}};
    if (lines == 4) {
        // Limited to half the sprite, so that opposite borders can meet but don't cross. 20 pixels
        // at 100 per unit are 0.2 units, but only 0.1 if the sprite is 0.2 units high.
        const float border = std::min({m_Border / m_PixelsPerUnit, half.x, half.y});
        const Vector2 inset(border, border);
        const Vector2 uvInset(m_Border / static_cast<float>(m_Texture->Width()),
                              m_Border / static_cast<float>(m_Texture->Height()));
        corners[1] = -half + inset;
        corners[2] = half - inset;
        corners[3] = half;
        uvs[1] = uvInset;
        uvs[2] = Vector2(1.0f, 1.0f) - uvInset;
        uvs[3] = {1.0f, 1.0f};
    }
    const WorldMatrix& matrix = CurrentMatrix();
    // Room for the larger grid: 4 by 4 crossings, and 3 by 3 cells with 6 indices each.
    WorldVertex vertices[16];
    uint16_t indices[54];
    size_t vertexCount = 0, indexCount = 0;
    for (int row = 0; row < lines; row++) {
        for (int column = 0; column < lines; column++) {
            const Vector3 position = matrix.PointToWorld({corners[column].x, corners[row].y});
            vertices[vertexCount] = {position, {uvs[column].x, uvs[row].y}, m_Color};
            // Each such vertex closes the cell before it. With four lines, vertex 5 gives the
            // triangles 0, 1, 5 and 0, 5, 4.
            if (row > 0 && column > 0) {
                const auto corner = static_cast<uint16_t>(vertexCount);
                const auto below = static_cast<uint16_t>(corner - lines);
                for (const int index :
                     {below - 1, int(below), int(corner), below - 1, int(corner), corner - 1})
                    indices[indexCount++] = static_cast<uint16_t>(index);
            }
            vertexCount++;
        }
    }
    list.AddTriangles(m_Texture.get(), {m_SortingOrder, matrix.Position()}, vertices, vertexCount, indices,
                      indexCount);
}

}  // namespace engine
