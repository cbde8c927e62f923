/*
 * Draws what a Painter has collected, as triangles with blending. DrawPainted() sends all vertices
 * and indices at once, and then draws batch by batch, as clipping and texture may change between
 * them. The program and the buffers are made at the first drawing and shared by later ones. Colors
 * are multiplied by alpha throughout, in the shader as in the textures, and the blending relies on
 * that.
 */
#include "engine/render/gl/PainterDrawing.h"

#include <epoxy/gl.h>

#include "engine/math/Numbers.h"
#include "engine/render/Painter.h"
#include "engine/render/gl/GpuTextures.h"
#include "engine/render/gl/Graphics.h"

namespace engine {
namespace {

constexpr char VertexSource[] = R"(
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 vertexUv;
layout(location = 2) in vec4 color;
uniform vec2 halfSize;
out vec2 uv;
out vec4 tint;
void main() {
    gl_Position = vec4(position / halfSize - 1.0, 0.0, 1.0);
    uv = vertexUv;
    tint = vec4(color.rgb * color.a, color.a);
}
)";

// Negative texture coordinates (Painter::PlainColor) mean that the triangle has no texture.
constexpr char FragmentSource[] = R"(
uniform sampler2D picture;
in vec2 uv;
in vec4 tint;
out vec4 result;
void main() {
    result = uv.x < -0.5 ? tint : tint * texture(picture, uv);
}
)";

// The members are initialized in this order, so the program must stay before the location that is
// looked up in it.
struct PainterResources {
    uint32_t program = Graphics::MakeProgram(VertexSource, FragmentSource);
    int halfSize = Graphics::UniformLocation(program, "halfSize");
    uint32_t vertexArray = 0;
    Graphics::StreamBuffer vertices{GL_ARRAY_BUFFER};
    Graphics::StreamBuffer indices{GL_ELEMENT_ARRAY_BUFFER};
    PainterResources() { glGenVertexArrays(1, &vertexArray); }
};

void SetClip(const Painter::Batch& batch, const Rect& rect, float scale) {
    if (!batch.isClipped) return glDisable(GL_SCISSOR_TEST);
    const Vector2 low = rect.Min() + batch.clip.Min() * scale, high = rect.Min() + batch.clip.Max() * scale;
    // Both edges are rounded, and the size is their difference, so that neighbouring clips meet
    // without a gap. Edges at 10.4 and 20.6 give x = 10 and a width of 11.
    const int x = RoundToInt(low.x), y = RoundToInt(low.y);
    glEnable(GL_SCISSOR_TEST);
    glScissor(x, y, RoundToInt(high.x) - x, RoundToInt(high.y) - y);
}

}  // namespace

void DrawPainted(const Painter& painter, Vector2 size, const Rect& rect) {
    if (painter.Indices().empty()) return;
    static PainterResources gpu;
    // The vertex array records which index buffer is bound, so it has to be bound before Fill().
    glBindVertexArray(gpu.vertexArray);
    gpu.vertices.Fill(painter.Vertices().data(), painter.Vertices().size() * sizeof(PaintVertex));
    gpu.indices.Fill(painter.Indices().data(), painter.Indices().size() * sizeof(uint32_t));
    // The numbers of floats in position, texture coordinates and color. They put the attributes at
    // the bytes 0, 8 and 16, and PaintVertex must begin in just that way.
    const int sizes[] = {2, 2, 4};
    for (size_t i = 0, offset = 0; i < 3; offset += sizeof(float) * static_cast<size_t>(sizes[i]), i++) {
        glEnableVertexAttribArray(static_cast<GLuint>(i));
        glVertexAttribPointer(static_cast<GLuint>(i), sizes[i], GL_FLOAT, GL_FALSE, sizeof(PaintVertex),
                              reinterpret_cast<const void*>(offset));
    }
    glUseProgram(gpu.program);
    glUniform2f(gpu.halfSize, size.x / 2.0f, size.y / 2.0f);
    glViewport(RoundToInt(rect.x), RoundToInt(rect.y), RoundToInt(rect.width), RoundToInt(rect.height));
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    // The source already contains its alpha, so it is added whole. At alpha 0.25, three quarters
    // of the target remain.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    for (const Painter::Batch& batch : painter.Batches()) {
        // The scale of the width serves for both axes, so `rect` needs the proportions of `size`.
        SetClip(batch, rect, rect.width / size.x);
        glBindTexture(GL_TEXTURE_2D, GpuTextures::Handle(batch.texture));
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.indexCount), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(batch.firstIndex * sizeof(uint32_t)));
    }
    // A scissor test left on would also clip what others draw or clear next.
    glDisable(GL_SCISSOR_TEST);
}

}  // namespace engine
