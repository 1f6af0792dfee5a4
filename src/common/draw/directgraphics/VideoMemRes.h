// What a device reset drops and makes again.
#pragma once

#include <cstdint>

#include "base/Result.h"

class CGraphics;

/// A resource in video memory. The graphics object that made it keeps it in its registry until either of the two goes.
class CVideoMemRes {
public:
    CVideoMemRes() = default;
    virtual ~CVideoMemRes() = default;
    CVideoMemRes(const CVideoMemRes&) = delete;
    CVideoMemRes& operator=(const CVideoMemRes&) = delete;

    /// Drops the device object before a reset. S_FALSE: there was nothing to drop.
    virtual HRESULT OnLostDevice() = 0;
    /// Makes the device object again after a reset, in the formats that hold now. S_FALSE: nothing to make.
    virtual HRESULT OnResetDevice() = 0;
    /// Bytes of video memory that a texture holds; 0 for surfaces.
    virtual std::uint32_t GetVideoMemorySize() const = 0;

    /// Drops the device object until its owner asks for it again; resets don't bring it back.
    virtual HRESULT ReleaseTemporarily() = 0;
    virtual bool IsReleaseRequested() const = 0;

    CGraphics* GetOwner() const { return m_owner; }

protected:
    /// Each final class calls this first in its destructor, or the registry could call an object that is half gone.
    void LeaveRegistry();

private:
    friend class CGraphics;
    virtual void ReleaseForGood() = 0;

    CGraphics* m_owner = nullptr;
};
