#pragma once

#include <limits>
#include <string>

#include "engine/scene/Component.h"

namespace engine {
class Label;
}

enum class ScreenMessageLocation { TOP_LEFT, TOP_CENTER };

// A line of text under the top bar. A message disappears after its time; a pinned text stays, and is hidden
// while there is a message.
class ScreenMessage : public engine::Component {
    FIELDS(ScreenMessage)
    engine::Ref<engine::Label> m_Message;

    // The two lines of the top bar. Null until GameUI exists.
    static inline engine::Ref<ScreenMessage> m_TopLeft, m_TopCenter;
    static void Show(ScreenMessageLocation location, const std::string& text, float durationSeconds);
    // Where words about building stand. On a phone, that is where the magnifier is while the player draws,
    // because bridges seldom reach up there.
    static ScreenMessageLocation PlaceForBuilders();
    static void TakeBack(const std::string& text);  // removes the message if it is still there
    // Shows a message about what the player has just done: his next press or key ends it.
    static void ShowForStep(ScreenMessageLocation location, const std::string& text, float durationSeconds);
    static void BeginStep();  // ends such messages, unless they are from this frame
    static void ClearAll();

    void ShowMessage(const std::string& text, float durationSeconds);
    bool IsShowingMessage() const { return m_MessageTimer > 0.0f; }
    void ClearMessage();  // hides the line; the pinned text is kept until it is shown again
    void PinMessage(const std::string& text);
    void UnpinMessage();

    void Update() override;

  private:
    void UpdateMessageText();
    void SetAlpha(float alpha);

    static constexpr float Never = std::numeric_limits<float>::max();
    float m_MessageTimer = 0.0f;
    float m_StepTime = Never;  // when the player did what the message is about
    bool m_FadeOut = false;
    std::string m_PinnedMessage;
};
