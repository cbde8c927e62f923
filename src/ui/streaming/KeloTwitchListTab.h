#pragma once

#include "engine/scene/SceneObject.h"

namespace engine {
class Element;
class ScrollView;
}  // namespace engine

// Base class of the tabs in Panel_KeloTwitchMain that show a list. Rows are added and removed even while a
// tab is hidden.
class KeloTwitchListTab : public engine::Component {
    FIELDS(KeloTwitchListTab)
    engine::Ref<engine::SceneObject> m_SlotPrefab;
    engine::Ref<engine::Element> m_ContentRectTransform;  // contains only the rows
    engine::Ref<engine::ScrollView> m_ScrollRect;
    engine::Ref<engine::SceneObject> m_NoItemsMessage;

    // True if the list is visible and has scrolled since the pointer's button was last released.
    bool IsDraggingScrollbar() const;

    void Update() override;

  protected:
    engine::SceneObject& List() const;
    bool HasRows() const;

    template <class Slot>
    Slot& AddSlotOnTop() {
        engine::SceneObject& row = engine::SceneObject::Copy(*m_SlotPrefab, &List());
        row.SetSiblingIndex(0);
        return *row.Get<Slot>();
    }
    // Removes a row from the list at once, but destroys it only at the end of the frame: the call may come
    // from the row's own button.
    void Discard(engine::SceneObject& row) const;
};
