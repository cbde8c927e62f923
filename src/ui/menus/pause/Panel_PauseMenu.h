#pragma once

#include "ui/menus/MenuWindow.h"

class MenuSlot;

// The menu over a level. Activate its object to open it. The game and its sounds are paused as long as the
// object is active.
class Panel_PauseMenu : public MenuWindow {
    FIELDS(Panel_PauseMenu)
    engine::Ref<engine::SceneObject> m_Panel;  // hidden while a window that was opened from here is above it
    engine::Ref<MenuSlot> m_Resume, m_SkipTutorial, m_Save, m_Load, m_Settings, m_Campaign, m_Workshop,
        m_MainMenu;

    void OnlyShowResume();  // call right after activating the object
    void Close();

    void Created() override;
    void Opened() override;
    void Closed() override;
    void Update() override;
    void LateUpdate() override;

  private:
    void BuildEntries();
    void UpdateSaveAndLoadLabels();

    void OnResume();
    void OnSkipTutorial();
    void OnSaveGame() { OpenFileDialog(true); }
    void OnLoadGame() { OpenFileDialog(false); }
    void OnSettings();
    void OnCampaign();
    void OnWorkshop();
    void OnMainMenu();

    void OpenFileDialog(bool saves);
    void ExitToCampaignMenu();
    void ExitToWorkshop();
    void ExitToMainMenu();
};
