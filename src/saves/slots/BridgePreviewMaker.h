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

// Draws small preview images of bridges that aren't loaded, such as those that viewers of a stream suggest.
class BridgePreviewMaker {
  public:
    static constexpr int m_Width = 512;
    static constexpr int m_Height = 288;
    // Frames after GeneratePreview until the image is surely there.
    static constexpr int FramesUntilShown = 3;

    static inline float m_BridgeCost = 0.0f;  // of the bridge last passed to GeneratePreview

    static void Init();
    static void UpdateManual();
    // Computes m_BridgeCost at once. The image gets its picture in the second UpdateManual after this call.
    static void GeneratePreview(const BridgeSaveData& savefile, engine::Image* image);
    static void CleanUp();

  private:
    static void AddJoint(const BridgeJointProxy& joint);
    static void FitCameraToJoints();
    static void AddEdge(const BridgeEdgeProxy& edge);
    static void Capture();

    static inline engine::Ref<engine::Image> m_Image;
    static inline std::vector<engine::Ref<engine::SceneObject>> m_Lines;
    static inline std::vector<engine::Ref<engine::SceneObject>> m_PreviewJoints;
    static inline std::map<std::string, engine::Vector2> m_JointDictionary;  // positions by guid
    static inline int m_NumFramesUntilCapture = 0;                           // 0 when no preview is pending
};
