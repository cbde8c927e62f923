#include "level/Blueprint.h"

#include "engine/render/Line.h"
#include "engine/scene/SceneObject.h"
#include "view/Cameras.h"

using engine::Line;
using engine::SceneObject;

Line* Blueprint::CreateVectorLine(std::shared_ptr<const engine::Texture> texture, float lineWidth,
                                  int layer) {
    static engine::Ref<SceneObject> container;
    if (!container) container = &SceneObject::Make("Outlines");
    SceneObject& object = SceneObject::Make("Outline", container);
    object.layer = layer;
    Line& line = object.Add<Line>();
    line.m_Texture = std::move(texture);
    line.m_TextureScale = DEFAULT_BLUEPRINT_LINE_TEXTURE_SCALE;
    line.m_Width = lineWidth;
    line.SetEnabled(false);
    return &line;
}

void Blueprint::SetRectangle(Line& line, const engine::Box& box, float z) {
    const engine::Vector3 low = box.Min(), high = box.Max();
    line.m_Points = {
        {low.x, low.y, z}, {low.x, high.y, z}, {high.x, high.y, z}, {high.x, low.y, z}, {low.x, low.y, z}};
}

float Blueprint::WidthAtZoom(float lineWidth) {
    const float size = Cameras::GetOrthographicSize();
    return size > 0.0f ? 1.0f / size * 10.0f * lineWidth : lineWidth;
}

void Blueprint::SetWidth(Line& line, float wanted, float least) {
    line.m_Width = std::max(least, wanted);
    line.m_WeldDistance = 2.0f * wanted / line.m_Width;
}
