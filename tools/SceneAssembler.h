// Makes a 3D scene from a readable text. A line begins with what it is and its name; what it says beside that may stand
// in any order, and all of it has a usual value. Colours are red, green, blue and, if need be, alpha from 0 to 255.
//
//     background sky color 60 80 120
//     light sun direction 0.3 -1 0.5 diffuse 220 210 190 ambient 70 70 90 specular 0 0 0
//     fog haze start 900 end 2600 color 60 80 120
//     camera main view 43.5 near 1 far 4000
//     glow soft blur 4 power 90 shade 0
//
// The first of each of these is in use. Then materials, meshes made of shapes, and objects, which place meshes:
//
//     material grass picture grass.png
//     material water picture water.png second foam.png transparent add2 unlit alpha 1
//         texMove 4 accelerating 0.5 0
//       track 2
//         texStep 3 every 100 0.25 0
//     mesh ground
//         plane grass size 2000 0 1500 at 0 0 0 tiles 8 6 color 255 255 255
//         wall stone size 1000 300 0 tiles 8 2
//         box stone size 100 50 100
//         cylinder stone size 60 200 60 sides 12
//         heights grass size 2000 100 1500 rows 0 0 0.2 / 0 0.1 1
//     object ground mesh ground at 0 -20 0 turn 0 90 0 scale 1 1 1 order 2
//         rotate 8 0 360 0
//
// Keys stand below their material (two tracks, one for each picture) or object (three tracks): the command, its
// seconds, how it goes, and its numbers. The tracks of objects begin with their second key. Further words for looks:
// see the tables in the source. A '#' begins a comment.
#pragma once

#include <cstddef>
#include <span>
#include <string>
#include <string_view>
#include <vector>

/// `pictures` names what the container beside the scene holds. Throws std::runtime_error that names the line of a
/// mistake, also of a mesh, a material or a picture that is missing.
std::vector<std::byte> AssembleScene(std::string_view text, std::span<const std::u16string> pictures);
