#include "ui/sandbox/fields/SandboxControls.h"

#include <memory>

#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/Toggle.h"
#include "game/input/PointerEvents.h"
#include "view/audio/InterfaceAudio.h"

void SandboxControls::OnToggleClicked(engine::Toggle& toggle, std::function<void(bool isOn)> handler) {
    PointerEvents& events = *toggle.Object().Get<PointerEvents>();
    // The other mouse buttons also cause clicks, but don't change the toggle. So the state before the press
    // is compared.
    const auto wasOn = std::make_shared<bool>();
    events.RegisterOnDownDelegate([&toggle, wasOn] { *wasOn = toggle.IsOn(); });
    events.RegisterOnClickedDelegate([&toggle, wasOn, handler = std::move(handler)] {
        if (!toggle.IsInteractable()) return InterfaceAudio::PlayErrorBeep();
        if (toggle.IsOn() == *wasOn) return;
        InterfaceAudio::Play("ui_settings_toggle");
        handler(toggle.IsOn());
    });
}
