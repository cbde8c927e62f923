/*
 * Keeps a list tab in step with its rows and its window. Update stops the list from scrolling
 * while the window is dragged, and shows the message for an empty list when HasRows finds no
 * active row.
 */
#include "ui/streaming/KeloTwitchListTab.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/ui/controls/ScrollView.h"
#include "ui/GameUI.h"
#include "ui/sandbox/fields/ScrollWatch.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"

FIELDS_OF(KeloTwitchListTab, m_SlotPrefab, m_ContentRectTransform, m_ScrollRect, m_NoItemsMessage)

// A hidden tab misses the release of the pointer's button, and the camera would stay locked.
bool KeloTwitchListTab::IsDraggingScrollbar() const {
    return IsActiveAndEnabled() && m_ScrollRect->Object().Get<ScrollWatch>()->IsDraggingScrollbar();
}

void KeloTwitchListTab::Update() {
    m_ScrollRect->SetEnabled(!GameUI::m_Instance->m_KeloTwitchMain->IsMoving());
    m_NoItemsMessage->SetActive(!HasRows());
}

engine::SceneObject& KeloTwitchListTab::List() const {
    return m_ContentRectTransform->Object();
}

bool KeloTwitchListTab::HasRows() const {
    return std::ranges::any_of(List().Children(), &engine::SceneObject::IsActive);
}

void KeloTwitchListTab::Discard(engine::SceneObject& row) const {
    row.SetActive(false);
    // Moving the row out of List() keeps it from counting in the order of the rows until it is
    // destroyed. The tab's own object holds it meanwhile.
    row.SetParent(&Object(), engine::SceneObject::KeepPose::InParent);
    row.Destroy();
}
