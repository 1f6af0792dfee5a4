// The end of the desktop's session, a shutdown, `kill` and Ctrl+C: the program may still save what it must.
#pragma once

/// From now on such a request is kept. Closed terminals and others send theirs twice at once, which counts as one; a
/// later one ends the process at once, should the program hang.
void KeepEndRequests();
bool IsEndRequested();
