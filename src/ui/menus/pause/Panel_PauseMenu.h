#pragma once

#include "ui/menus/MenuWindow.h"

class MenuSlot;

// The menu over a level. It is opened by activating its object, and holds the game and its sounds for as long
// as that is active.
class Panel_PauseMenu : public MenuWindow {
    FIELDS(Panel_PauseMenu)
    engine::Ref<engine::SceneObject> m_Panel;  // makes way for the windows that it opens
    engine::Ref<MenuSlot> m_Resume, m_SkipTutorial, m_Save, m_Load, m_Settings, m_Campaign, m_Workshop,
        m_MainMenu;

    void OnlyShowResume();  // right after it was activated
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
