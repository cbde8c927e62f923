#include "ui/widgets/ScrollArrows.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/ScrollView.h"

FIELDS_OF(ScrollArrows, m_Above, m_Below)

void ScrollArrows::LateUpdate() {
    const auto& list = *Object().Get<engine::ScrollView>();
    m_Above->SetActive(list.VerticalPosition() < 1.0f);
    m_Below->SetActive(list.IsLongerThanWindow() && list.VerticalPosition() > 0.0f);
}
