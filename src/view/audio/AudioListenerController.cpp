/*
 * Places the sound listener anew in each late update from the camera's pose and zoom, and derives
 * the ambience volume from the same zoom. Its fixed reference point is the average bookend spawn
 * point, read once in Started.
 */
#include "view/audio/AudioListenerController.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/Transform.h"
#include "engine/sound/Sound.h"
#include "foundation/GameSettings.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/ThemeAudio.h"
#include "view/Cameras.h"

FIELDS_OF(AudioListenerController, AmbienceAttenuationCurve)

void AudioListenerController::Started() {
    _originPos = TerrainIslands::GetAveragePositionOfBookendSpawnPoints();
}

void AudioListenerController::LateUpdate() {
    if (!Cameras::MainCamera()) return;
    const engine::Transform& view = Cameras::MainTransform();
    const engine::Vector3 away = view.Position() - _originPos;
    const float size = Cameras::GetOrthographicSize();
    // For a camera 50 away that looks straight at _originPos with a size of 8, the first step
    // forward lands on _originPos, and the second goes 8 back towards the camera.
    const engine::Vector3 position =
        view.Position() + view.Forward() * away.Length() + away.Normalized() * size;
    GetTransform().SetPositionAndRotation(position, view.Rotation());
    engine::Sound::SetListener(position, view.Right());

    const float closest = GameSettings::MinOrthographicSize();
    // With limits of 5 and 25, a size of 10 gives 0.25, so the curve is read at 0.75.
    const float wideness = (size - closest) / (GameSettings::MaxOrthographicSize() - closest);
    ThemeAudio::UpdateAmbienceVolume(AudioUtilites::Evaluate(AmbienceAttenuationCurve, 1.0f - wideness));
}
