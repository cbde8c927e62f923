#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "engine/text/TextKey.h"

namespace engine {
class Image;
class Label;
struct Picture;
}  // namespace engine

// Takes the place of a list from the web that has nothing to show. Says why, and what the player can do.
class EmptyListMessage : public engine::Component {
    FIELDS(EmptyListMessage)
    enum class Reason { Empty, Failed, Offline };

    struct Wording {
        FIELDS(Wording)
        std::shared_ptr<const engine::Picture> m_Symbol;
        engine::TextKey m_Title, m_Hint;
    };

    engine::Ref<engine::Image> m_Symbol;
    engine::Ref<engine::Label> m_Title, m_Hint;
    Wording m_Empty, m_Failed, m_Offline;

    void Created() override { ApplyWording(); }

    void Show(Reason reason);
    void ShowOfflineOr(Reason whileOnline);
    void Hide();
    Reason GetReason() const { return m_Reason; }

  private:
    void ApplyWording();  // shows the wording of m_Reason

    Reason m_Reason = Reason::Empty;
};
