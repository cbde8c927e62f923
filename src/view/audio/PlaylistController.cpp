/*
 * Lists the volume as this component's field; Music reads it.
 */
#include "view/audio/PlaylistController.h"

#include "engine/content/FieldValues.h"

FIELDS_OF(PlaylistController, m_Volume)
