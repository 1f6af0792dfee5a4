// Makes animation files of a readable text:
//
//     layer 出力 800 600 2                          name, size in pixels, length in seconds
//     object star shadow
//     0 texture star star.png                      the number in front is the time
//     show star                                    without one it is the layer's whole length
//     0..1 move star 100 300 0 to 700 300 0        from the first value to the last one
//     1.5 sound se0012
//     nested glow sparks from 0 to 1.5             the layer "sparks" plays as an object
//
//     layer sparks 64 64 2
//     ...
//
// Objects come before the commands that name them, and lie above those that come later. Positions count from the
// layer's top left corner, y downward.
//
//     object NAME              a picture               quad NAME WIDTH HEIGHT RED GREEN BLUE ALPHA     parts of 1
//     camera NAME NUMBER WEIGHT                        nested NAME LAYER from SECONDS to SECONDS
//
// each followed by any of: shadow, screen (in its pixels, not in space), below (all others), depth (nearer objects hide
// it), center, add, marker1, marker2, marker3, noskip, parent OBJECT, flags NUMBER. In battles, when the object comes:
// result (the effect: numbers at the layer's "offset", and bars), conclude (the actor's ConclusionESO), cover (the
// stage goes dark), hidehud, showhud.
//
//     texture OBJECT FILE      show OBJECT        hide OBJECT        marker OBJECT       sound NAME      silence
//     alpha, turnx, turny, turnz OBJECT A to B                       percent; degrees
//     move, scale, pivot, turn OBJECT X Y Z to X Y Z                 scale in percent
//     curve OBJECT X Y Z to X Y Z by X Y Z and X Y Z                 the last two pull at the start and at the end
//     eye, look, angles CAMERA X Y Z to X Y Z
//     roll, pitch, yaw, zoom CAMERA A to B                           zoom 750 is none
//     shake INTERVAL X Y Z                                           frames, pixels
//     offset X Y Z
//
// When an animation plays again, objects keep their last texture: one that changes its picture is made of two objects
// that show and hide.
//
// "to" and what follows may be left out. Much of what the game would ignore is refused.
#pragma once

#include <cstddef>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

/// Hear of each picture ("star.png") and each sound that an animation names, and may throw for one that isn't there.
struct AnimationNames {
    std::function<void(const std::string&)> picture = [](const std::string&) {};
    std::function<void(const std::string&)> sound = [](const std::string&) {};
};

/// Throws std::runtime_error with the line of the first mistake.
std::vector<std::byte> MakeAnimation(std::string_view source, const AnimationNames& names = {});
