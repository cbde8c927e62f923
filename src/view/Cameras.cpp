#include "view/Cameras.h"

#include "engine/Camera.h"
#include "engine/FieldValues.h"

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

void Cameras::Created() {
    Rig() = this;
}
