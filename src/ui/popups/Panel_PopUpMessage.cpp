#include "ui/popups/Panel_PopUpMessage.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/platform/Input.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "foundation/GameStateManager.h"
#include "foundation/scene/TweenScale.h"
#include "game/input/GameStateCommonInput.h"
#include "ui/PanelHelpers.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_PopUpMessage, PopUpPanel, m_CancelButton, m_OkButton, m_GoodNewsBadge, m_Window)

void Panel_PopUpMessage::Created() {
    Connect(*m_CancelButton, this, &Panel_PopUpMessage::OnCancel);
    Connect(*m_OkButton, this, &Panel_PopUpMessage::OnOk);
}

void Panel_PopUpMessage::Opened() {
    PopUpPanel::Opened();
    // In a run it stands at the lower edge, and so leaves the bridge in sight.
    const float height = GameStateManager::GetState() == GameState::SIM ? 0.04f : 0.5f;
    m_Window->SetAnchors({{0.5f, height}, {0.5f, height}});
    // The button still pulses if the last message has called PlayOkTween.
    if (TweenScale* tween = m_OkButton->Object().Get<TweenScale>()) {
        tween->Stop();
        tween->Reset();
    }
}

void Panel_PopUpMessage::Update() {
    if (GameStateCommonInput::IgnoreKeyboardInputForPanel(Object())) return;
    const bool canCancel = m_CancelButton->Object().IsActiveInTree();
    if (canCancel && engine::Input::WentDown(engine::KeyCode::Escape)) OnCancel();
}

bool Panel_PopUpMessage::Display(const std::string& message, OnChoiceDelegate okDelegate,
                                 OnChoiceDelegate cancelDelegate, PopUpWarningCategory warningCategory) {
    if (Object().IsActive()) {
        engine::LogWarning("Tried to display popup message when popup is currently active");
        return false;
    }
    Open(message, warningCategory);
    m_CancelButton->Object().SetActive(true);
    m_OkButton->Object().GetBelow<engine::Label>()->SetKey("UI_YES");
    SetAccent(*m_OkButton, true);
    SetAccent(*m_CancelButton, false);
    m_GoodNewsBadge->SetActive(false);
    m_OnOkDelegate = std::move(okDelegate);
    m_OnCancelDelegate = std::move(cancelDelegate);
    return true;
}

// OnOk and OnCancel close the window before they call the callback, so that the callback can show the next
// message. They call a copy, because that message replaces the callbacks.
void Panel_PopUpMessage::OnOk() {
    Close();
    InterfaceAudio::Play("ui_menu_accept");
    if (const OnChoiceDelegate callback = m_OnOkDelegate) callback();
}

void Panel_PopUpMessage::OnCancel() {
    Close();
    InterfaceAudio::Play("ui_menubar_gen_off");
    if (const OnChoiceDelegate callback = m_OnCancelDelegate) callback();
}

void Panel_PopUpMessage::PlayOkTween() {
    TweenScale* tween = m_OkButton->Object().Get<TweenScale>();
    if (!tween) {
        tween = &m_OkButton->Object().Add<TweenScale>([](TweenScale& added) {
            added.m_ScaleTo = {1.2f, 1.2f, 1.0f};
            added.m_Time = 0.5f;
            added.m_EaseType = engine::Easing::InQuartic;
            added.m_LoopType = engine::Loop::PingPong;
        });
    }
    tween->Play();
}
