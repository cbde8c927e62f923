/*
 * Shows the state of an account in a row and lets one button switch it. A click runs UnAuthorize
 * if m_Authorized is true and Authorize otherwise. Authorize only calls the delegate given to
 * Init, and nothing here sets m_Authorized to true.
 */
#include "ui/menus/main/SocialMediaSlot.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "ui/GameUI.h"

FIELDS_OF(SocialMediaSlot, m_UsernameText, m_StatusText, m_AuthorizeButtonText, m_AuthorizeButton, Optional,
          m_UsernameTextSystemFont)

void SocialMediaSlot::Init(OnAuthorizeDelegate authorizeDelegate) {
    m_OnAuthorizeDelegate = std::move(authorizeDelegate);
    UnAuthorize();
}

void SocialMediaSlot::Authorize() {
    if (m_OnAuthorizeDelegate) m_OnAuthorizeDelegate();
}

void SocialMediaSlot::UnAuthorize() {
    m_Authorized = false;
    m_AuthorizeButtonText->SetText(GameUI::MarkupForGreen("Authorize"));
    GameUI::SetAndEnableText(*m_UsernameText, m_UsernameTextSystemFont, "Username: ");
    m_StatusText->SetText("Status: " + GameUI::MarkupForYellow("Not Authorized"));
}

void SocialMediaSlot::Enabled() {
    // Added on enabling and removed on disabling, so repeated switching doesn't pile up handlers.
    m_AuthorizeButton->m_OnClick.Add(this, [this] { m_Authorized ? UnAuthorize() : Authorize(); });
}

void SocialMediaSlot::Disabled() {
    m_AuthorizeButton->m_OnClick.RemoveOf(this);
}
