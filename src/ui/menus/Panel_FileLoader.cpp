/*
 * Keeps the rows of a file list in m_Slots and mirrors them on the screen as copies of a prefab
 * under m_Content. AddSlot() appends without sorting, so the caller sorts once the list is filled.
 * The order of m_Slots is what indices refer to, and MatchLayoutWithSlots() carries it over to the
 * screen. Searches go through m_Slots from the front and give null when nothing matches.
 */
#include "ui/menus/Panel_FileLoader.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "foundation/TextOrder.h"
#include "ui/GameUI.h"

using engine::SceneObject;

FIELDS_OF(Panel_FileLoader, m_Content, m_FileSlotPrefab, m_HighlightOnHover)

namespace {

constexpr float InfoClickSeconds = 2.0f;

}  // namespace

FileSlot* Panel_FileLoader::AddSlot(const std::string& filename, int64_t lastWriteTimeTicks,
                                    const std::string& displayName, FileSlot::OnClickedDelegate clickCallback,
                                    FileSlot::OnHoverChangeDelegate hoverCallback) {
    // Callers must expect null: without a prefab, or if the copy has no FileSlot, no row is added
    // to m_Slots.
    if (!m_FileSlotPrefab) return nullptr;
    FileSlot* slot = SceneObject::Copy(*m_FileSlotPrefab, m_Content).Get<FileSlot>();
    if (!slot) return nullptr;
    slot->Init();
    slot->m_FileName = filename;
    slot->m_LastWriteTimeTicks = lastWriteTimeTicks;
    GameUI::SetAndEnableText(*slot->m_DisplayName, slot->m_DisplayNameSystemFont, displayName);
    slot->SetOnClickedCallback(std::move(clickCallback));
    // Without m_HighlightOnHover, the hover callback is dropped and never called.
    if (m_HighlightOnHover) {
        slot->EnableHighlightOnHover();
        slot->SetOnHoverChangeCallback(std::move(hoverCallback));
    }
    m_Slots.emplace_back(slot);
    return slot;
}

void Panel_FileLoader::DestroySlots() {
    for (const auto& slot : m_Slots) {
        if (!slot) continue;
        // Destroy() would draw the row once more, above the new rows.
        slot->Object().Discard();
    }
    m_Slots.clear();
}

// Leaves null and rows of other lists alone. The rows behind the deleted one move up, so indices
// kept from before may be off by one.
void Panel_FileLoader::DeleteSlot(FileSlot* slot) {
    const int index = GetSlotIndex(slot);
    if (index < 0) return;
    slot->Object().Destroy();
    m_Slots.erase(m_Slots.begin() + index);
}

FileSlot* Panel_FileLoader::FindSlotByIndex(int index) const {
    return index >= 0 && index < NumSlots() ? m_Slots[static_cast<size_t>(index)].Get() : nullptr;
}

int Panel_FileLoader::GetSlotIndex(const FileSlot* slot) const {
    const auto found = std::find(m_Slots.begin(), m_Slots.end(), slot);
    // Null gives -1 even if an entry of m_Slots compares equal to it.
    return slot && found != m_Slots.end() ? static_cast<int>(found - m_Slots.begin()) : -1;
}

// Dereferences the entries unchecked, so each must still refer to a row. With equal names, the
// earliest in m_Slots wins.
template <class Condition>
FileSlot* Panel_FileLoader::FindSlot(Condition condition) const {
    for (const auto& slot : m_Slots)
        if (condition(*slot)) return slot;
    return nullptr;
}

FileSlot* Panel_FileLoader::FindSlotByFilename(std::string_view filename) const {
    return FindSlot([&](const FileSlot& slot) { return slot.m_FileName == filename; });
}

FileSlot* Panel_FileLoader::FindSlotByDisplayName(std::string_view name) const {
    return FindSlot([&](const FileSlot& slot) { return slot.m_DisplayName->Text() == name; });
}

FileSlot* Panel_FileLoader::GetNewestSlot() const {
    // Of several rows with the same newest time, this finds the first.
    const auto newest = std::ranges::max_element(m_Slots, [](const auto& a, const auto& b) {
        return a->m_LastWriteTimeTicks < b->m_LastWriteTimeTicks;
    });
    return newest == m_Slots.end() ? nullptr : newest->Get();
}

FileSlot* Panel_FileLoader::GetSlotWhenPointerOverInfo() const {
    FileSlot* latest = nullptr;
    // Starts as the age limit and then holds the latest click found. At time 10, it starts at 8;
    // clicks at 8.5 and 9.2 both pass, and the row clicked at 9.2 is returned. A click at exactly
    // 8 is too old.
    float latestClick = engine::Time::UnscaledNow() - InfoClickSeconds;
    for (const auto& slot : m_Slots) {
        const bool isShown = slot->m_InfoButton && slot->m_InfoButton->Object().IsActive();
        if (!isShown || slot->GetLastInfoClickRealtime() <= latestClick) continue;
        latest = slot;
        latestClick = slot->GetLastInfoClickRealtime();
    }
    return latest;
}

void Panel_FileLoader::SelectSlot(FileSlot* slot) {
    if (!slot) return;
    // Clears all highlights first, so that one row at most is marked. Null has returned before
    // this and leaves the old mark in place.
    UnSelectAllSlots();
    slot->m_SelectedHighlight->SetActive(true);
}

void Panel_FileLoader::UnSelectAllSlots() {
    for (const auto& slot : m_Slots) slot->m_SelectedHighlight->SetActive(false);
}

void Panel_FileLoader::SortByDate() {
    // Stable, so files with equal times keep their order. Sorting changes the indices, so look
    // them up again afterwards.
    std::ranges::stable_sort(m_Slots, [](const auto& a, const auto& b) {
        return a->m_LastWriteTimeTicks > b->m_LastWriteTimeTicks;
    });
    MatchLayoutWithSlots();
}

void Panel_FileLoader::SortAlphabetically() {
    std::ranges::stable_sort(m_Slots, [](const auto& a, const auto& b) {
        return ComesBefore(a->m_DisplayName->Text(), b->m_DisplayName->Text());
    });
    MatchLayoutWithSlots();
}

void Panel_FileLoader::MatchLayoutWithSlots() {
    for (size_t i = 0; i < m_Slots.size(); i++) m_Slots[i]->Object().SetSiblingIndex(i);
}
