#include "view/Cameras.h"

#include "engine/content/FieldValues.h"
#include "engine/render/Camera.h"

FIELDS_OF(Cameras, m_Main)

namespace {

engine::Ref<Cameras>& Rig() {
    static engine::Ref<Cameras> rig;
    return rig;
}

}  // namespace

engine::Camera* Cameras::MainCamera() {
    return Rig() ? Rig()->m_Main.Get() : nullptr;
}

float Cameras::GetOrthographicSize() {
    const engine::Camera* camera = MainCamera();
    return camera ? camera->m_OrthographicSize : 0.0f;
}

void Cameras::Created() {
    Rig() = this;
}
