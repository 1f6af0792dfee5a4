// The pictures of the story's stage: backgrounds, figures, planes of colour. Each is the work of a task of its own, so
// that they are drawn among everything else in the order of their layers.
//
// Pictures of files are loaded on the job thread. Until a new one is there, the object shows the one before.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "advobject/AdvObjectIds.h"
#include "advobject/AdvObjectImageBuffer.h"
#include "advobject/AdvObjectModule.h"
#include "app/MosaicAreaEs.h"
#include "base/Color.h"
#include "tasksystem/TaskInfo.h"

struct SGsTransform;

namespace AdvObject {

class CManager;
struct SPictureLoad;

/// An image id is a bank's number times BankSize, plus the picture's number in the bank, from 0 on.
enum class ImageBank : std::int32_t { Canvas = 0, Background = 1, Bustup = 2, Plane = 6 };
inline constexpr std::int32_t BankSize = 10'000'000;
inline constexpr std::int32_t NoImage = -1;
constexpr std::int32_t MakeImageId(ImageBank bank, std::int32_t index = 0) {
    return static_cast<std::int32_t>(bank) * BankSize + index;
}

inline constexpr std::uint32_t OrderMask = 0xFFFFFF;

/// What saves hold of an object, in their order.
struct SObjectParam {
    std::uint32_t id = 0;
    std::uint32_t flags = 0;  ///< AdvObjectFlags
    POINT position;           ///< Of the anchor on the screen.
    POINT originPoint;        ///< The anchor in the picture, with AdvObjectOriginX and AdvObjectOriginY.
    POINT offset;             ///< Added to the anchor: a positive one moves the picture left and up.
    std::uint32_t order = 0;  ///< Within the layer; only the bits of OrderMask count.
    SIZE size;
    RECT clip;
    std::int32_t imageId = NoImage;
    std::int32_t imagePart = 0;
    CellHandle cell = NoCell;
    CellPlace place;
    POINT zoom{100, 100};       ///< Percent.
    std::int16_t rotation = 0;  ///< Tenths of a degree, clockwise.
    std::int16_t opacity = 255;
    std::uint8_t blend = 0;
    COLORREF color = White;
};

/// What modules add to an object's place. Each update collects it anew.
struct SObjectMotion {
    POINT position;
    POINT zoom{100, 100};
    std::int32_t rotation = 0;
};

class CObject final : public ITaskWork {
public:
    CObject(CManager& manager, std::uint32_t id, std::u16string_view name);
    ~CObject() override;

    std::uint32_t GetId() const { return m_param.id; }
    const std::u16string& GetName() const { return m_name; }
    const SObjectParam& GetParam() const { return m_param; }
    CManager& GetManager() const { return m_manager; }
    CTaskInfo* GetTask() const { return m_task; }

    // Its place.
    void SetPosition(POINT position) { m_param.position = position; }
    POINT GetPosition() const { return m_param.position; }
    void SetAnchor(std::uint32_t flags);
    void SetOriginOffset(POINT origin) { m_param.originPoint = origin; }
    void SetOffset(POINT offset) { m_param.offset = offset; }
    POINT GetOffset() const { return m_param.offset; }
    /// False for a negative size. A loaded picture sets its own.
    bool SetSize(SIZE size);
    void SetZoom(POINT percent) { m_param.zoom = percent; }
    POINT GetZoom() const { return m_param.zoom; }
    void SetRotation(std::int32_t tenthsOfDegree) { m_param.rotation = static_cast<std::int16_t>(tenthsOfDegree); }
    std::int32_t GetRotation() const { return m_param.rotation; }
    /// The point of the picture that lies on its position.
    POINT GetOrigin() const;

    // Its look.
    /// Only the low 16 bits count. They are clamped to 0 to 255.
    void SetOpacity(std::int32_t opacity);
    std::int32_t GetOpacity() const { return m_param.opacity; }
    void SetColor(COLORREF color) { m_param.color = color; }
    /// False above 20. Of the others only those of GsBlendIndex draw anything.
    bool SetBlendMode(std::uint32_t blend);
    void SetVisible(bool visible);
    bool IsVisible() const { return (m_param.flags & AdvObjectVisible) != 0; }
    void SetEdgeTrim(bool columns, bool rows);

    // Its picture.
    /// The next update loads it. With `hold` it is not shown before Refresh.
    void SetImage(std::int32_t id, bool hold = false);
    std::int32_t GetImageId() const { return m_param.imageId; }
    /// Kept and saved, but pictures have no parts.
    void SetImagePart(std::int32_t part);
    /// Begins at once to load what SetImage named.
    HRESULT LoadImage();
    bool IsLoading() const;
    /// Shows the new picture if it has been loaded. With `wait` it waits until then.
    HRESULT WaitImageLoad(bool wait);
    /// Shows a loaded picture that was held back.
    HRESULT Refresh();
    void CancelImageLoad();
    /// The picture is put together anew before it is drawn.
    void Invalidate() { m_changed = true; }
    bool IsChanged() const { return m_changed; }

    // Its modules.
    /// Null when the id is taken.
    CModule* AddModule(std::uint32_t id, std::unique_ptr<CModule> module);
    CModule* FindModule(std::uint32_t id) const;
    std::unique_ptr<CModule> DetachModule(std::uint32_t id);
    void RemoveModule(std::uint32_t id);
    void DeleteModules();
    SObjectMotion& GetMotion() { return m_motion; }
    /// For an object that serves others as a set of modules: paints what its first one paints.
    HRESULT ApplyFirstModule(const CSTexture& page, const RECT& cell);

    /// Ends the object with this frame.
    void DeactivateTask();
    /// After it was restored: loads its picture at once and starts its modules. It goes on without those that fail.
    void Restart();

    bool IsSaved() const;
    void Write(ByteWriter& out) const;
    /// E_BAD_CHUNK or E_FILE_CORRUPT for a damaged object.
    HRESULT Read(ByteReader& in);

private:
    friend class CManager;

    /// Makes the object's task. When there is one already, it only gets the object's new drawing order.
    HRESULT Register();
    STaskResult Step(CTaskInfo& task);
    STaskResult DrawStep(CTaskInfo& task);
    static STaskResult Release(CTaskInfo& task);

    HRESULT Update(std::uint32_t elapsed);
    HRESULT UpdateModules(std::uint32_t elapsed);

    HRESULT StartLoad();
    void KeepShownImage();
    HRESULT CreateCanvas();
    HRESULT PlacePicture();
    HRESULT AllocCell();
    void FreeCell();
    CellPlace GetPlace() const;
    HRESULT RenderToCell();

    HRESULT Draw();
    HRESULT DrawPicture(const CImageBuffer::Cell& cell);
    void AddMosaic(POINT topLeft, const SGsTransform& transform) const;

    HRESULT ReadModules(ByteReader& in, std::uint32_t count);

    CManager& m_manager;
    std::u16string m_name;
    SObjectParam m_param;
    SObjectMotion m_motion;
    CTaskInfo* m_task = nullptr;  ///< Null for a preset set, and once the task was released.
    std::uint32_t m_turn;         ///< Among those with the same draw priority, the highest is in front.

    std::map<std::uint32_t, std::unique_ptr<CModule>> m_modules;
    std::vector<CModule*> m_updateOrder;
    std::vector<CModule*> m_applyOrder;

    std::unique_ptr<CSTexture> m_picture;
    SIZE m_pictureSize;
    CEsMosaicArea m_mosaic;  ///< Of the picture.
    std::unique_ptr<SPictureLoad> m_load;
    std::int32_t m_requestedId = NoImage;  ///< The last one that was asked for.
    std::int32_t m_shownId = NoImage;      ///< The last one that could be loaded.
    bool m_mustLoad = true;                ///< Even if it is the same one.
    bool m_hold = false;
    bool m_changed = false;
    bool m_composed = false;   ///< The picture has been put into its cell.
    bool m_restoring = false;  ///< The picture gets its old place in the image buffer, if that is free.
};

}  // namespace AdvObject
