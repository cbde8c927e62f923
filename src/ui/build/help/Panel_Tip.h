#pragma once

#include <string>

#include "ui/TextRefreshListener.h"
#include "ui/menus/MenuWindow.h"

namespace engine {
class Image;
class Label;
class ScrollView;
}  // namespace engine
struct Tip;

// The window that shows one tip with its picture, and from which the player can page to all others. A run is
// paused while it is open.
class Panel_Tip : public MenuWindow, public TextRefreshListener {
    FIELDS(Panel_Tip)
    engine::Ref<engine::Label> m_Title, m_Description;
    engine::Ref<engine::Image> m_Image, m_Pointer, m_Cover;
    engine::Ref<engine::Button> m_Reveal, m_ShowFullText, m_NextTip, m_PreviousTip, m_OK, m_Tutorial;
    engine::Ref<engine::ScrollView> m_DescriptionScrollRect;
    const Tip* m_Tip = nullptr;
    // The last tip whose picture the player asked for; before that, a level's tip only shows its nudge.
    const Tip* m_RevealedTip = nullptr;
    bool m_ShowsFullText = false;  // the player has asked for the text of m_RevealedTip, too

    void Open(const Tip& tip);
    void Close();
    void CloseOnStateChange() override { Close(); }
    void ApplyTip(const Tip& tip);
    void GoToTipIndex(int tipIndex);
    void RefreshTexts() override;

    void Created() override;
    void Update() override;

  private:
    void OnOK();
    void OnTutorial();
    void OnReveal();
    void OnShowFullText();
    void OnNextTip();
    void OnPreviousTip();
    void GoToTip(const Tip* tip);
};
