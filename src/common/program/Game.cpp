#include "Game.h"

CGame* TheGame = nullptr;
