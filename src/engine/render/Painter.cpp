/*
 * Gathers triangles into shared vertex and index lists, split into batches that each cover a range
 * of the indices. Only the last batch can grow, which keeps the order of the calls. Clear empties
 * everything, including clip rectangles that were not popped.
 */
#include "engine/render/Painter.h"

#include <algorithm>

namespace engine {
namespace {

Rect Intersection(const Rect& a, const Rect& b) {
    const Vector2 low(std::max(a.x, b.x), std::max(a.y, b.y));
    const Vector2 high(std::min(a.Max().x, b.Max().x), std::min(a.Max().y, b.Max().y));
    // Rectangles that don't overlap give an empty one instead of a negative size: 0 to 10 and 20
    // to 30 give 20 to 20.
    return Rect::FromCorners(low, {std::max(low.x, high.x), std::max(low.y, high.y)});
}

}  // namespace

// Returns the last batch if the triangles can be drawn together with it, otherwise a new one.
Painter::Batch& Painter::BatchFor(const Texture* texture) {
    const bool isClipped = !m_Clips.empty();
    const Rect clip = isClipped ? m_Clips.back() : Rect();
    if (!m_Batches.empty()) {
        Batch& last = m_Batches.back();
        const bool sameClip =
            last.isClipped == isClipped && last.clip.Min() == clip.Min() && last.clip.Size() == clip.Size();
        // Plain triangles fit into any batch with the same clip, and a plain batch takes on the
        // first texture that comes along. So plain, A, plain, A is one batch, and B then starts
        // another.
        if (sameClip && (!texture || !last.texture || texture == last.texture)) {
            if (texture) last.texture = texture;
            return last;
        }
    }
    m_Batches.push_back({texture, clip, isClipped, m_Indices.size(), 0});
    return m_Batches.back();
}

void Painter::Triangles(const Texture* texture, const PaintVertex* vertices, size_t vertexCount,
                        const uint16_t* indices, size_t indexCount) {
    // This has to come before the indices are added, because a new batch begins at the current end
    // of the index list.
    BatchFor(texture).indexCount += indexCount;
    const auto first = static_cast<uint32_t>(m_Vertices.size());
    for (size_t i = 0; i < indexCount; i++) m_Indices.push_back(first + indices[i]);
    m_Vertices.insert(m_Vertices.end(), vertices, vertices + vertexCount);
    if (texture) return;
    for (size_t i = first; i < m_Vertices.size(); i++) m_Vertices[i].texture = PlainColor;
}

void Painter::PushClip(const Rect& pixels) {
    // Each entry is already cut to the ones below it, so the last one alone is the area to paint.
    m_Clips.push_back(m_Clips.empty() ? pixels : Intersection(m_Clips.back(), pixels));
}

void Painter::PopClip() {
    if (!m_Clips.empty()) m_Clips.pop_back();
}

void Painter::Clear() {
    m_Batches.clear();
    m_Vertices.clear();
    m_Indices.clear();
    m_Clips.clear();
}

}  // namespace engine
