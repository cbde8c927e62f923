#include "ui/widgets/ScrollArrows.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/ScrollView.h"

FIELDS_OF(ScrollArrows, m_Above, m_Below)

void ScrollArrows::LateUpdate() {
    const auto& list = *Object().Get<engine::ScrollView>();
    // A list that fits into its window has the position 1, like a longer one at the top. So only m_Below has
    // to ask whether it fits.
    m_Above->SetActive(list.VerticalPosition() < 1.0f);
    m_Below->SetActive(list.CanScroll() && list.VerticalPosition() > 0.0f);
}
