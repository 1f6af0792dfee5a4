// The sample game's pictures.
#pragma once

#include "Canvas.h"

Picture PaintHarbour();   ///< The town at dusk, 800 x 600.
Picture PaintTitle();     ///< The same with the game's name.
Picture PaintLampRoom();  ///< The top of the lighthouse at night, 800 x 600.
Picture PaintVeil();      ///< White, 400 x 300: a plane that scripts stretch and colour.
Picture PaintAlicia();    ///< 400 x 600, with alpha.
Picture PaintVeta();      ///< 400 x 600, with alpha.
Picture PaintAliciaWithLamp();
Picture PaintPlanks();  ///< 128 x 128, as water: both go on beside themselves.
Picture PaintWater();
Picture PaintLogo();  ///< 800 x 600, the sign of its makers.
/// 512 x 256: a waving lamp in two steps at the right, four strips of a running light at the left.
Picture PaintWaitScreen(int number);
/// A row for each button of the title's menu, 240 x 56: at rest, and beside it with the focus.
Picture PaintTitleMenu();
/// The pieces of the message window and its wait icons, 640 x 320.
Picture PaintSkin();
/// The figure's head, 104 x 104, for the window beside the text.
Picture PaintPortrait(const Picture& figure);
Picture PaintDialogFrames();    ///< 64 x 64: the lines of a window, and beside them its ground.
Picture PaintDialogButtons();   ///< 256 x 256: three looks of a button, eight of a check box.
Picture PaintSaveDataWindow();  ///< 512 x 512: everything that the save screen is made of.
Picture PaintControlGuide();    ///< 512 x 512: keys as small caps, and words for what they do.
Picture PaintPetal();           ///< 64 x 64, with alpha.
Picture PaintEveningLight();    ///< 256 x 256, with alpha.
Picture PaintChoices();
Picture PaintSystemTray();
Picture PaintBackLog();
