#include "ui/sandbox/events/Panel_EventEditor.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Picture.h"
#include "sim/events/EventTimelines.h"
#include "ui/sandbox/events/CollapsePanel.h"

void Panel_EventEditor::UpdateManual() {
    EventTimelines::UpdateManual();
}

FIELDS_OF(Panel_EventEditor, m_CollapsePanel, m_RootCanvas, m_StageSpacingX, m_StarFilled, m_StopSprite,
          m_ReverseSprite, m_StarFilledScale, m_StopSpriteScale, m_ReverseSpriteScale)
