#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Listeners.h"

namespace engine {
class Button;
class Label;
class TextField;
}  // namespace engine

// The page controls below a list from the web, like "< 2 / 7 >". They only report what the player wants; the
// list turns the page and plays the sounds.
class PageFooter : public engine::Component {
    FIELDS(PageFooter)
    engine::Ref<engine::TextField> m_PageNumInputField;
    engine::Ref<engine::Label> m_NumPagesText;
    engine::Ref<engine::Button> m_PreviousPageButton, m_NextPageButton;

    engine::Listeners<> m_OnPreviousPage, m_OnNextPage;
    engine::Listeners<int> m_OnPageTyped;  // the index of an existing page

    void Created() override;

    // Page indices count from 0. Can be called every frame without disturbing a number that is being typed.
    void ShowPage(int pageIndex, int numPages);
    bool CanGoToPreviousPage() const;  // true if the button is visible and can be clicked
    bool CanGoToNextPage() const;
    void ReadArrowKeys();

  private:
    void OnPageNumChanged();

    int m_PageIndex = 0;
    int m_NumPages = 0;
};
