#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/math/Vector2.h"
#include "engine/scene/Ref.h"

namespace engine {
class Image;
class SceneObject;
}  // namespace engine
struct BridgeJointProxy;
struct BridgeEdgeProxy;
struct BridgeSaveData;

// Small pictures of bridges that are not loaded, such as those that viewers of a stream suggest.
class BridgePreviewMaker {
  public:
    static constexpr int m_Width = 512;
    static constexpr int m_Height = 288;
    static constexpr int FramesUntilShown = 3;  // who waits this long never shows a picture too early

    static inline float m_BridgeCost = 0.0f;  // of the bridge that was given last

    static void Init();
    static void UpdateManual();
    // The cost is there at once, the picture with the second update from now.
    static void GeneratePreview(const BridgeSaveData& savefile, engine::Image* image);
    static void CleanUp();

  private:
    static void AddJoint(const BridgeJointProxy& joint);
    static void FrameJoints();
    static void AddEdge(const BridgeEdgeProxy& edge);
    static void Capture();

    static inline engine::Ref<engine::Image> m_Image;
    static inline std::vector<engine::Ref<engine::SceneObject>> m_Lines;
    static inline std::vector<engine::Ref<engine::SceneObject>> m_PreviewJoints;
    static inline std::map<std::string, engine::Vector2> m_JointDictionary;  // where each is, by its guid
    static inline int m_NumFramesUntilCapture = 0;                           // 0 while none is to come
};
