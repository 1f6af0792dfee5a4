#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "app/ByteReader.h"
#include "app/ByteWriter.h"
#include "base/Geometry.h"
#include "base/Result.h"

class CSTexture;

namespace AdvObject {

class CObject;

/// As saves name them.
enum class ModuleType : std::uint8_t {
    Null = 0,
    Preset = 1,
    FilterColor = 0x66,
    KeyFrameMotion = 0x67,
    Vibrate = 0x68,
    Shake = 0x69,
};

/// An effect or a motion that an object carries.
class CModule {
public:
    virtual ~CModule() = default;

    virtual ModuleType GetType() const = 0;
    /// Name and parameters for the log.
    virtual std::u16string Describe() const = 0;

    virtual void WriteState(ByteWriter& out) const = 0;
    /// Fails the reader when something is wrong. The module starts with the next Restart.
    virtual void ReadState(ByteReader& in) = 0;

    /// Begins from the stored parameters.
    virtual HRESULT Restart() { return S_OK; }
    /// Milliseconds. False is reported, and the modules that come later miss this update.
    virtual bool Update(std::uint32_t /*elapsed*/) { return true; }
    virtual bool IsRunning() const { return false; }
    /// Jumps to the end; also before the module is removed.
    virtual void Finish() {}

    /// Whether the object's picture looks different with the module.
    virtual bool PaintsPicture() const { return false; }
    /// Paints over the object's picture in its part of the page.
    virtual HRESULT ApplyDraw(const CSTexture& /*page*/, const RECT& /*cell*/) { return S_OK; }

    std::uint32_t GetId() const { return m_id; }
    /// The object removes the module after this update.
    bool IsDone() const { return m_done; }

    // Among the modules of one object, lowest first; equal ones in the order in which they came. Set them before the
    // module is added.
    std::uint32_t applyOrder = 0;
    std::uint32_t updateOrder = 0;

protected:
    void SetDone() { m_done = true; }
    CObject* GetOwner() const { return m_owner; }

private:
    friend class CObject;

    std::uint32_t m_id = 0;
    CObject* m_owner = nullptr;
    bool m_done = false;
};

/// Null, with a line in the log, for a number that is no type.
std::unique_ptr<CModule> CreateModule(ModuleType type);

}  // namespace AdvObject
