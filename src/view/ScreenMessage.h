#pragma once

#include <limits>
#include <string>
#include <string_view>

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
    // On a phone, messages about building stand where the magnifier is while the player draws, because
    // bridges seldom reach up there.
    static ScreenMessageLocation GetBuildModeLocation();
    static void ClearAll();

    // Messages about what the player has just done. His next press or key ends them.
    // Says why a step of building did less than it should, in red if it did nothing.
    static void ShowFailureReason(const std::string& text, float durationSeconds, bool hadNoEffect = false);
    // Explains a rule of the level editor in one sentence.
    static void ShowEditorHint(std::string_view textKey, std::string_view parameter = {});
    static void ClearActionMessages();  // ends these messages, unless they are from this frame

    void ShowMessage(const std::string& text, float durationSeconds);
    bool IsShowingMessage() const { return m_MessageTimer > 0.0f; }
    void ClearMessage();  // hides the line; the pinned text is kept until it is shown again
    void PinMessage(const std::string& text);
    void UnpinMessage();

    void Update() override;

  private:
    static ScreenMessage& At(ScreenMessageLocation location);
    static void ShowActionMessage(ScreenMessageLocation location, const std::string& text,
                                  float durationSeconds);
    void UpdateMessageText();
    void SetAlpha(float alpha);

    static constexpr float Never = std::numeric_limits<float>::max();
    float m_MessageTimer = 0.0f;
    float m_ActionTime = Never;  // when the player did what the message is about
    bool m_FadeOut = false;
    std::string m_PinnedMessage;
};
