/*
 * Shows the current page and turns clicks, arrow keys and typed numbers into events. It doesn't
 * change the page itself: a listener does that, and ShowPage then brings the new state back.
 * Indices count from 0 inside, while the text field counts from 1.
 */
#include "ui/online/common/PageFooter.h"

#include <algorithm>
#include <optional>

#include "engine/content/FieldValues.h"
#include "engine/platform/Input.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/TextField.h"
#include "foundation/ParseNumber.h"
#include "foundation/utils/Utils.h"

FIELDS_OF(PageFooter, m_PageNumInputField, m_NumPagesText, m_PreviousPageButton, m_NextPageButton)

void PageFooter::Created() {
    m_PreviousPageButton->m_OnClick.Add(this, [this] { m_OnPreviousPage.Invoke(); });
    m_NextPageButton->m_OnClick.Add(this, [this] { m_OnNextPage.Invoke(); });
    m_PageNumInputField->m_OnEndEdit.Add(this, [this](const std::string&) { OnPageNumChanged(); });
}

void PageFooter::ShowPage(int pageIndex, int numPages) {
    // The buttons are set before the early return below, so they are right after every call. With
    // 7 pages, index 6 turns the next button off, since 6 + 1 isn't less than 7.
    m_PreviousPageButton->m_IsInteractable = pageIndex > 0;
    m_NextPageButton->m_IsInteractable = pageIndex + 1 < numPages;
    if (pageIndex == m_PageIndex && numPages == m_NumPages) return;
    m_PageIndex = pageIndex;
    m_NumPages = numPages;
    m_PageNumInputField->SetText(std::to_string(pageIndex + 1));
    m_NumPagesText->SetText(std::to_string(numPages));
}

bool PageFooter::CanGoToPreviousPage() const {
    return m_PreviousPageButton->IsActiveAndEnabled() && m_PreviousPageButton->m_IsInteractable;
}

bool PageFooter::CanGoToNextPage() const {
    return m_NextPageButton->IsActiveAndEnabled() && m_NextPageButton->m_IsInteractable;
}

void PageFooter::ReadArrowKeys() {
    if (m_PageNumInputField->HasFocus()) return;  // there the arrows move the caret
    if (engine::Input::WentDown(engine::KeyCode::RightArrow) && CanGoToNextPage())
        m_OnNextPage.Invoke();
    else if (engine::Input::WentDown(engine::KeyCode::LeftArrow) && CanGoToPreviousPage())
        m_OnPreviousPage.Invoke();
}

// Hiding the footer also ends an edit, but must not turn the page.
void PageFooter::OnPageNumChanged() {
    const std::optional<int> typed = ParseWholeNumber(Utils::Trim(m_PageNumInputField->Text()));
    // The current number is put back first, because ShowPage wouldn't rewrite it if the page stays
    // the same.
    m_PageNumInputField->SetText(std::to_string(m_PageIndex + 1));
    // With 7 pages, a typed 99 becomes 7 and is reported as index 6, and a typed 0 becomes index
    // 0. The inner max keeps the upper limit from falling below the lower one when there are no
    // pages, which clamp doesn't allow.
    if (typed && Object().IsActiveInTree())
        m_OnPageTyped.Invoke(std::clamp(*typed, 1, std::max(m_NumPages, 1)) - 1);
}
