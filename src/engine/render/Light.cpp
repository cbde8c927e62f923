#include "engine/render/Light.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

std::vector<Light*>& Lights() {
    static std::vector<Light*> lights;
    return lights;
}

}  // namespace

FIELDS_OF(Light, m_Color, m_Intensity)

void Light::Enabled() {
    Lights().push_back(this);
}
void Light::Disabled() {
    std::erase(Lights(), this);
}

Light::Sun Light::Current() {
    if (Lights().empty()) return {Vector3(-0.45f, 0.75f, -0.5f).Normalized(), Color(1.0f, 0.95f, 0.85f)};
    const Light& light = *Lights().front();
    const Color c = light.m_Color;
    const float i = light.m_Intensity;
    return {-light.GetTransform().Forward(), {c.r * i, c.g * i, c.b * i}};
}

}  // namespace engine
