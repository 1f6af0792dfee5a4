// All objects of the stage. Main thread only. There is nothing to set up but the image buffer:
//
//     AdvObject::InitImageBuffer(4);
//     AdvObject::CObject* object = TheObjectManager.CreateObject(id, order, flags, u"figure");
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string_view>
#include <vector>

#include "advobject/AdvObject.h"
#include "advobject/AdvObjectImageBuffer.h"
#include "advobject/AdvObjectSnapshot.h"

namespace AdvObject {

class CManager {
public:
    using Objects = std::map<std::uint32_t, std::unique_ptr<CObject>>;

    /// `flags` take a layer, AdvObjectReuse and AdvObjectNotSaved. Null when the id is taken and must not be reused. An
    /// object that is reused gets the new layer and order, is shown, and keeps the rest. Whoever was created or reused
    /// last lies in front of others with the same layer and order.
    CObject* CreateObject(std::uint32_t id, std::uint32_t order, std::uint32_t flags, std::u16string_view name);
    CObject* FindObject(std::uint32_t id) const;
    const Objects& GetObjects() const { return m_objects; }
    /// False when there is none.
    bool DeleteObject(std::uint32_t id);
    void DeleteAllObjects() { m_objects.clear(); }

    /// A set of modules that many objects share; see CModule_Preset. Nothing makes such sets, but saves may hold them.
    CObject* FindPresetSet(std::uint32_t id) const;
    void DeletePresetSets() { m_presetSets.clear(); }

    /// While it isn't created (see InitImageBuffer), no object has a picture.
    CImageBuffer& GetImageBuffer() { return m_imageBuffer; }

    /// Starts every object anew, with its picture loaded when this returns: after LoadState.
    void RefreshAll();
    CObjectSnapshot SaveState() const;
    /// Replaces all objects. E_BAD_CHUNK or E_FILE_CORRUPT, and nothing changes, for a damaged state.
    HRESULT LoadState(const CObjectSnapshot& state);

    /// At shutdown, while the drawing device is still there.
    void DeleteAll();

private:
    /// The object that was created or reused last comes last.
    std::vector<CObject*> GetInTurn() const;

    CImageBuffer m_imageBuffer;  // goes last: objects give their cells back
    Objects m_objects;
    Objects m_presetSets;
};

/// Makes room for the pictures, in so many pages of 1024 x 1024 pixels, and brings back the objects of the current game
/// state.
HRESULT InitImageBuffer(std::uint32_t pages);

}  // namespace AdvObject

extern AdvObject::CManager TheObjectManager;
