#pragma once

#include <new>

#include "base/Result.h"

/// What runs out of memory has failed, like what lacks a file.
template <typename Work>
HRESULT FailWithoutMemory(Work&& work) {
    try {
        return work();
    } catch (const std::bad_alloc&) {
        return E_OUTOFMEMORY;
    }
}
