// The screen that covers everything while the program loads: black, with two small animations that fade in and out. The
// first screen that is ready to be seen hides it.
#pragma once

#include "base/Result.h"

/// Once, at start-up. It stays hidden until it is shown.
HRESULT WaitScreenCreate();
/// Also S_OK without its picture: it then stays hidden.
HRESULT WaitScreenShow();
/// At once, or by fading out when it has been seen long enough.
HRESULT WaitScreenHide(bool immediately);
bool WaitScreenIsShowing();
/// How a part that is ready to be seen begins: fades the wait screen out, and is true once that has gone.
bool WaitScreenGivesWay();
