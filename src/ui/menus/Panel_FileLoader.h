#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "ui/menus/FileSlot.h"

// The list of files in every dialog that loads or saves. Its owner scrolls it, moves the selection, and
// decides what a click does.
class Panel_FileLoader : public engine::Component {
    FIELDS(Panel_FileLoader)
    engine::Ref<engine::SceneObject> m_Content;
    engine::Ref<engine::SceneObject> m_FileSlotPrefab;
    bool m_HighlightOnHover = false;
    std::vector<engine::Ref<FileSlot>> m_Slots;

    FileSlot* AddSlot(const std::string& filename, int64_t lastWriteTimeTicks, const std::string& displayName,
                      FileSlot::OnClickedDelegate clickCallback,
                      FileSlot::OnHoverChangeDelegate hoverCallback = {});
    void DestroySlots();
    void DeleteSlot(FileSlot* slot);

    int NumSlots() const { return static_cast<int>(m_Slots.size()); }
    FileSlot* GetFirstSlot() const { return FindSlotByIndex(0); }
    FileSlot* FindSlotByIndex(int index) const;
    int GetSlotIndex(const FileSlot* slot) const;  // -1 if the slot isn't in this list
    FileSlot* FindSlotByFilename(std::string_view filename) const;
    FileSlot* FindSlotByDisplayName(std::string_view name) const;
    FileSlot* GetNewestSlot() const;
    // Despite its name: the row whose info button was clicked in the last two seconds, or null.
    FileSlot* GetSlotWhenPointerOverInfo() const;

    void SelectSlot(FileSlot* slot);  // ignores null
    void SelectSlotIndex(int index) { SelectSlot(FindSlotByIndex(index)); }
    void UnSelectAllSlots();

    void SortByDate();  // newest first
    void SortAlphabetically();
    // Arranges the rows on the screen in the order of m_Slots.
    void MatchLayoutWithSlots();

  private:
    template <class Condition>
    FileSlot* FindSlot(Condition condition) const;
};
