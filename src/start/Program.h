// The top room: start-up, the loop and shutdown, in the order in which they happen.
#pragma once

/// The whole life of the application; the process's exit code.
int RunProgram(int argc, char** argv);
