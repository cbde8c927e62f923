/*
 * Keeps the enabled lights in the order in which they were enabled, and reads the first and second
 * sun from that list. Each request computes the sun anew, so a changed color or intensity counts
 * from the next call on.
 */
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

FIELDS_OF(Light, m_Color, m_Intensity, m_CullingMask)

void Light::Enabled() {
    Lights().push_back(this);
}
void Light::Disabled() {
    std::erase(Lights(), this);
}

Light::Sun Light::AsSun() const {
    const Color color(m_Color.r * m_Intensity, m_Color.g * m_Intensity, m_Color.b * m_Intensity);
    // Forward is the way the light travels, so its negative points from a surface towards the sun.
    return {-GetTransform().Forward(), color, m_CullingMask};
}

Light::Sun Light::Current() {
    if (!Lights().empty()) return Lights().front()->AsSun();
    // Scenes without a light get a warm one from the upper left.
    return {Vector3(-0.45f, 0.75f, -0.5f).Normalized(), Color(1.0f, 0.95f, 0.85f), {}};
}

Light::Sun Light::Second() {
    return Lights().size() > 1 ? Lights()[1]->AsSun() : Sun{{}, Color::Black(), {0}};
}

}  // namespace engine
