#pragma once

#include <vector>

// The bridge that both physics engines build: straight trusses, one above the other. The lower chord of each
// is a road that is fixed to anchors at regular distances. All lengths are in metres.
struct Truss {
    static constexpr int NumPanels = 75;
    static constexpr float PanelLength = 1.5f;
    static constexpr float Height = 1.3f;
    static constexpr float FloorHeight = 3.0f;
    static constexpr int PanelsPerSpan = 8;
    static constexpr float Length = NumPanels * PanelLength;

    struct Joint {
        float x;
        float y;
        bool isAnchor;
    };
    struct Member {
        int from;
        int to;
        bool isRoad;
    };
    std::vector<Joint> joints;  // of the lower chord of the first truss, then of its upper chord, and so on
    std::vector<Member> members;

    explicit Truss(int numFloors) {
        for (int floor = 0; floor < numFloors; floor++) AddFloor(floor * FloorHeight);
    }

    bool IsDeck(size_t joint) const { return joint % (2 * NumPanels + 1) <= NumPanels; }

  private:
    void AddFloor(float y) {
        const int lower = static_cast<int>(joints.size());
        const int upper = lower + NumPanels + 1;
        const float left = -0.5f * Length;
        for (int i = 0; i <= NumPanels; i++)
            joints.push_back({left + i * PanelLength, y, i % PanelsPerSpan == 0 || i == NumPanels});
        for (int i = 0; i < NumPanels; i++)
            joints.push_back({left + (i + 0.5f) * PanelLength, y + Height, false});
        for (int i = 0; i < NumPanels; i++) {
            members.push_back({lower + i, lower + i + 1, true});
            members.push_back({lower + i, upper + i, false});
            members.push_back({upper + i, lower + i + 1, false});
            if (i > 0) members.push_back({upper + i - 1, upper + i, false});
        }
    }
};
