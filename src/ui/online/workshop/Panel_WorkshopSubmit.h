#pragma once

#include "ui/online/workshop/WorkshopTextsDialog.h"

class Panel_WorkshopConfirmBudget;
class PointerEvents;
namespace engine {
class RawImage;
class Toggle;
}  // namespace engine

// The dialog in which the author gives a level its title and publishes it. The dialog only starts the test
// run; the editor uploads the level once the run has passed.
class Panel_WorkshopSubmit : public WorkshopTextsDialog {
    FIELDS(Panel_WorkshopSubmit)
    engine::Ref<Panel_WorkshopConfirmBudget> m_ConfirmBudgetPanel;
    engine::Ref<engine::RawImage> m_ThumbnailRawImage;
    engine::Ref<engine::Button> m_SubmitButton;
    engine::Ref<engine::Toggle> m_AutoPlayToggle;
    engine::Ref<PointerEvents> m_AutoPlayTogglePointerEvents;

    void TrySubmit();  // asks for a budget first, if the level has none
    void Submit();     // asks whether to replace the level, if it was published before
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

    bool m_CreatedThumbnail = false;  // since the dialog was opened
};
