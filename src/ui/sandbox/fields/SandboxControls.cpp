#include "ui/sandbox/fields/SandboxControls.h"

#include <memory>

#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/Toggle.h"
#include "input/PointerEvents.h"
#include "view/audio/InterfaceAudio.h"

void SandboxControls::OnToggleClicked(engine::Toggle& toggle, std::function<void(bool isOn)> handler) {
    PointerEvents& events = *toggle.Object().Get<PointerEvents>();
    // Clicks with other mouse buttons arrive here, too, but don't change the toggle. Comparing its state with
    // the one before the press tells them apart.
    const auto wasOn = std::make_shared<bool>();
    events.RegisterOnDownDelegate([&toggle, wasOn] { *wasOn = toggle.IsOn(); });
    events.RegisterOnClickedDelegate([&toggle, wasOn, handler = std::move(handler)] {
        if (!toggle.IsInteractable()) return InterfaceAudio::PlayErrorBeep();
        if (toggle.IsOn() == *wasOn) return;
        InterfaceAudio::Play("ui_settings_toggle");
        handler(toggle.IsOn());
    });
}
