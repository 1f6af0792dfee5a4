// The cameras of one animation. Its commands move them; the scene's camera follows one of them.
#pragma once

#include <array>
#include <vector>

#include "EsoCamera.h"
#include "EsoFile.h"

class CEsoFileCameras {
public:
    /// Before the objects go: the scene's camera stays where it is and no longer follows them.
    void Clear(CEsoCamera& live);

    /// The scene's camera follows the first one. A number that is there already is only refreshed.
    void Add(std::int32_t number, std::int32_t weight, const CTest3DObject& object, CEsoCamera& live);
    CEsoCamera& Get(std::int32_t number);
    bool Has(const CTest3DObject& object, std::int32_t number) const;
    std::int32_t GetCount() const { return m_count; }
    std::int32_t GetFirst() const { return m_first; }  ///< -1 without cameras.
    std::int32_t GetSelected() const { return m_selected; }
    const CTest3DObject* GetTarget() const { return m_target; }

    /// Nothing happens for a number that the animation doesn't have.
    void Select(std::int32_t number, CEsoCamera& live);

    /// Chooses one of the cameras at random, by their weights, and the next time camera 1 again. Does nothing unless
    /// the one that was added first has the number 1.
    void Choose(CEsoCamera& live);
    void ForgetChoice() { m_goesBack = false; }

private:
    struct Entry {
        const CTest3DObject* object = nullptr;
        std::int32_t weight = 0;
        CEsoCamera view;
    };
    Entry& EntryOf(std::int32_t number);

    std::vector<Entry> m_entries;  // by number
    std::int32_t m_count = 0, m_first = -1, m_selected = 0;
    const CTest3DObject* m_target = nullptr;
    bool m_goesBack = false;
};

/// What a camera command does with its value, in a layer of this size.
void EsoMoveCamera(CEsoCamera& camera, EsoKind kind, const D3DVECTOR& value, float halfWidth, float halfHeight);

/// How a camera stands when its layer begins.
struct SEsoStartCamera {
    bool exists = false;
    CEsoCamera view;
};
/// Fills in the layer's cameras by their numbers, and returns how many there are.
std::int32_t EsoReadCameraList(const SEsoLayer& layer, std::array<SEsoStartCamera, EsoCameraLimit>& cameras);
