// Window events and frames, until the window is to close.
#pragma once

#include "Program.h"

class CScriptedRun;
class SingleInstance;

/// The script may be null.
void RunMainLoop(SProgram& program, const SingleInstance& instance, CScriptedRun* script);
