/*
 * Shows one autosave as a row labelled with its save time, tells the history panel when the
 * pointer enters or leaves it, and loads the saved bridge on a click. Init has to run before a
 * click can be handled, because the handler reads the autosave that Init stores. The click loads
 * the bridge at once, or leaves the simulation first if one is on.
 */
#include "ui/streaming/slots/KeloTwitchHistorySlot.h"

#include "bridge/Bridge.h"
#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "foundation/LocalizeTime.h"
#include "game/build/GameStateBuild.h"
#include "input/PointerEvents.h"
#include "streaming/KeloTwitchAutoPlay.h"
#include "streaming/KeloTwitchAutoSaves.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"
#include "ui/streaming/Panel_KeloTwitchMain_History.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(KeloTwitchHistorySlot, m_Button, m_Name, m_Underline, m_PointerEvents)

void KeloTwitchHistorySlot::Init(std::shared_ptr<KeloTwitchAutoSave> autoSave) {
    m_AutoSave = std::move(autoSave);
    m_Underline->Object().SetActive(false);
    m_Name->SetText(Localize::Get("UI_KELOTWITCH_AUTOSAVE_AT",
                                  Localize::GetDate("DATE_TIME", m_AutoSave->m_SaveDateTime)));
    m_PointerEvents->RegisterOnHoverChangeDelegate([this](bool hover) { OnHoverChange(hover); });
}

void KeloTwitchHistorySlot::Created() {
    Connect(*m_Button, this, &KeloTwitchHistorySlot::OnLoadAutoSave);
}

void KeloTwitchHistorySlot::OnHoverChange(bool hover) {
    // Passes null when the pointer leaves, so the panel then has no hovered row. The check covers
    // a hover change while no GameUI exists.
    if (GameUI::m_Instance)
        GameUI::m_Instance->m_KeloTwitchMain->m_HistoryPanel->SetHoverHistorySlot(hover ? this : nullptr);
}

void KeloTwitchHistorySlot::OnLoadAutoSave() {
    const GameUI& ui = *GameUI::m_Instance;
    if (GameStateManager::GetState() == GameState::SIM) {
        // Autoplay is turned off before the simulation is left for this bridge.
        if (KeloTwitchAutoPlay::m_Running) KeloTwitchAutoPlay::TurnOff();
        // Set before OnExitSim, so that the autosave is already waiting there when the build state
        // is entered. Nothing is loaded or selected here in this case.
        GameStateBuild::m_LoadAutoSaveOnEnter = m_AutoSave;
        return ui.m_TopBar->OnExitSim();
    }
    ui.m_KeloTwitchMain->m_HistoryPanel->SelectAutoSave(*m_AutoSave);
    Bridge::ClearAndLoad(m_AutoSave->m_BridgeSaveData);
    InterfaceAudio::Play("ui_menu_select");
}
