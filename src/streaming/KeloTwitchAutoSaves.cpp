/*
 * Keeps a list of bridge snapshots, each paired with a slot in the history tab. Create appends, so
 * the list runs from oldest to newest, and the other functions rely on that order. Adding or
 * removing a save needs GameUI::m_Instance.
 */
#include "streaming/KeloTwitchAutoSaves.h"

#include <utility>

#include "engine/core/Time.h"
#include "foundation/utils/Utils.h"
#include "game/build/GameStateBuild.h"
#include "ui/GameUI.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"
#include "ui/streaming/Panel_KeloTwitchMain_History.h"
#include "ui/streaming/slots/KeloTwitchHistorySlot.h"

namespace {

Panel_KeloTwitchMain_History& HistoryTab() {
    return *GameUI::m_Instance->m_KeloTwitchMain->m_HistoryPanel;
}

}  // namespace

// The hash is taken from the member, because the parameter has been moved from by then. So
// m_BridgeSaveData must be declared before m_BridgeSaveDataHash.
KeloTwitchAutoSave::KeloTwitchAutoSave(BridgeSaveData bridgeSaveData, int64_t saveDateTime)
    : m_SaveDateTime(saveDateTime),
      m_BridgeSaveData(std::move(bridgeSaveData)),
      m_BridgeSaveDataHash(Utils::MD5HashFor(m_BridgeSaveData.SerializeBinary())) {}

std::shared_ptr<KeloTwitchAutoSave> KeloTwitchAutoSaves::Create(BridgeSaveData bridgeSaveData) {
    const auto save =
        std::make_shared<KeloTwitchAutoSave>(std::move(bridgeSaveData), engine::Time::LocalTicks());
    save->m_Slot = HistoryTab().AddSlot(save);
    return m_Saves.emplace_back(save);
}

std::shared_ptr<KeloTwitchAutoSave> KeloTwitchAutoSaves::GetOldestAutoSave() {
    return m_Saves.empty() ? nullptr : m_Saves.front();
}

std::shared_ptr<KeloTwitchAutoSave> KeloTwitchAutoSaves::GetMostRecentAutoSave() {
    return m_Saves.empty() ? nullptr : m_Saves.back();
}

void KeloTwitchAutoSaves::RemoveOldestAutoSave() {
    if (m_Saves.empty()) return;
    // Delete the slot first, while the list still holds the save that refers to it.
    HistoryTab().DeleteSlot(m_Saves.front()->m_Slot.Get());
    m_Saves.erase(m_Saves.begin());
}

void KeloTwitchAutoSaves::DeleteAll() {
    // The list is emptied before the first slot goes, so code that runs meanwhile finds no
    // half-deleted saves.
    for (const auto& save : std::exchange(m_Saves, {})) HistoryTab().DeleteSlot(save->m_Slot.Get());
    GameStateBuild::m_LoadAutoSaveOnEnter = nullptr;  // may be one of them
}
