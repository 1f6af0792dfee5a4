// The definition file of the window skins:
//
//     Skin "Normal" {
//         ImageSet "normal.wag";
//         DefaultPosition 20 432;
//         MessageWindow {
//             DefaultSize 760 150;
//             Text { AreaMargin 40 24 40 20; TextFontSize 24; }
//             Variable {
//                 AreaMargin { Right End 0; Bottom End 0; }
//                 Frame { Left 24; Right 24; Top 24; Bottom 24; HCenter 16; VCenter 16; }
//                 Parts { TopLeft 0 0 Fixed Fixed; ... }
//             }
//         }
//         NameWindow { Position Begin 30 Begin -30; Size { WidthMax 200; Height 36; } ... }
//         FaceWindow { ... }
//         WaitIcon PageEnd { Option Window HRight VBottom; Image 0 0 64 24 24; Animation { Frame 4; NextCell 24 0; } }
//     }
//
// SkinDefinition.cpp lists every keyword with what it takes. The name and the face window have no size of their own:
// give the edges of their frames from Begin. The name's Size is the room for its text.
//
// Some keywords are read, but change nothing: a skin's Option; the message window's MinSize and MaxSize; the face
// window's DefaultSize; LeftMargin, RightMargin and WidthMin of a name, and its text's RubyFontSize, CharFeedTime and
// PageFeedTime; LineHeight and RubyFontWeight of a text; a Variable's Blend; a WaitIcon's Opacity and Blend; and every
// StatusOffset but a Variable's Ready.
#pragma once

#include <cstdint>

#include "base/Result.h"

class File;

namespace AdvWindow {

class CSkinDatabase;

/// Adds the file's skins and the names of their image sets.
HRESULT ReadSkinDefinition(CSkinDatabase& database, const File& file, std::uint32_t size, bool binary);

}  // namespace AdvWindow
