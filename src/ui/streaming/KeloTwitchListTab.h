#pragma once

#include "engine/scene/SceneObject.h"

namespace engine {
class Element;
class ScrollView;
}  // namespace engine

// A tab of the streamer's window that is a list of rows. Rows come and go also while it is hidden.
class KeloTwitchListTab : public engine::Component {
    FIELDS(KeloTwitchListTab)
    engine::Ref<engine::SceneObject> m_SlotPrefab;
    engine::Ref<engine::Element> m_ContentRectTransform;  // holds the rows and nothing else
    engine::Ref<engine::ScrollView> m_ScrollRect;
    engine::Ref<engine::SceneObject> m_EmptyNotice;

    // The list is in sight and has moved since the pointer's button was last released.
    bool IsDraggingScrollbar() const;

    void Update() override;

  protected:
    engine::SceneObject& List() const;
    bool ShowsRows() const;

    template <class Slot>
    Slot& AddSlotOnTop() {
        engine::SceneObject& row = engine::SceneObject::Copy(*m_SlotPrefab, &List());
        row.SetPlaceAmongSiblings(0);
        return *row.Get<Slot>();
    }
    // It leaves the list at once, and may be the very row whose button was pressed.
    void Discard(engine::SceneObject& row) const;
};
