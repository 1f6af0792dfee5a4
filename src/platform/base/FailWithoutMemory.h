#pragma once

#include <new>

#include "base/Result.h"

/// Runs the work. When memory runs out on the way, that is a failure like any other: E_OUTOFMEMORY.
template <typename Work>
HRESULT FailWithoutMemory(Work&& work) {
    try {
        return work();
    } catch (const std::bad_alloc&) {
        return E_OUTOFMEMORY;
    }
}
