#pragma once

#include "ui/online/workshop/WorkshopTextsDialog.h"

class Panel_WorkshopConfirmBudget;
class PointerEvents;
namespace engine {
class RawImage;
class Toggle;
}  // namespace engine

// Where a level gets its title and its picture, and sets out for the workshop. The dialog only starts the
// test run; the editor uploads the level when that has passed.
class Panel_WorkshopSubmit : public WorkshopTextsDialog {
    FIELDS(Panel_WorkshopSubmit)
    engine::Ref<Panel_WorkshopConfirmBudget> m_ConfirmBudgetPanel;
    engine::Ref<engine::RawImage> m_ThumbnailRawImage;
    engine::Ref<engine::Button> m_SubmitButton;
    engine::Ref<engine::Toggle> m_AutoPlayToggle;
    engine::Ref<PointerEvents> m_AutoPlayTogglePointerEvents;

    void TrySubmit();  // a level without a budget is given one first
    void Submit();     // of a level that was shared before, the player is asked whether to replace it
    void Close() override;
    static void StartSave();

    void Created() override;
    void Opened() override;
    void Update() override;
    void Closed() override;

  private:
    static void OnReadItem(long responseCode);
    static void OnCreateNewLevel();
    static void SimulateAndSubmit();
    void CreatePreview();
    bool TitleIsValid() const;
    void PopulateFromWorkshop();
    void PopulateToWorkshop() const;

    bool m_CreatedThumbnail = false;  // in this showing
};
