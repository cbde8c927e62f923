#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Listeners.h"

namespace engine {
class Button;
class Label;
class TextField;
}  // namespace engine

// "< 2 / 7 >" below a list from the web. It only asks: the list turns the page, and makes the sounds.
class PageFooter : public engine::Component {
    FIELDS(PageFooter)
    engine::Ref<engine::TextField> m_PageNumInputField;
    engine::Ref<engine::Label> m_NumPagesText;
    engine::Ref<engine::Button> m_PreviousPageButton, m_NextPageButton;

    engine::Listeners<> m_OnPreviousPage, m_OnNextPage;
    engine::Listeners<int> m_OnPageTyped;  // the index of a page that exists

    void Created() override;

    // Pages count from 0. May be called in every frame: what the player is typing stays.
    void ShowPage(int pageIndex, int numPages);
    bool CanTurnBack() const;  // the button is there, and can be pressed
    bool CanTurnOn() const;
    void ReadArrowKeys();

  private:
    void OnPageNumChanged();

    int m_PageIndex = 0;
    int m_NumPages = 0;
};
