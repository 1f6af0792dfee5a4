#include "AnimationBench.h"
#include "ArchiveBench.h"
#include "BattleBench.h"
#include "BattleMenuBench.h"
#include "Bench.h"
#include "DeviceBench.h"
#include "DungeonBench.h"
#include "EffectBench.h"
#include "FieldMapBench.h"
#include "FrameBench.h"
#include "ItemPageBench.h"
#include "PictureBench.h"
#include "SaveBench.h"
#include "ScenarioBench.h"
#include "SceneBench.h"
#include "SoundBench.h"
#include "StartBench.h"
#include "StatusMenuBench.h"
#include "StoryBench.h"
#include "TableBench.h"
#include "TaskBench.h"
#include "TextBench.h"
#include "WindowBench.h"

const std::vector<BenchLine>& BenchLines() {
    static const std::vector<BenchLine> lines{
        {"the program's first frame / a bare OpenGL window", MeasureFirstFrame},  // first: it forks
        {"the program from its start to its title, and its memory", MeasureStart},
        {"share of a core at 60 frames/s: title, story, bare OpenGL", MeasureStillScreens},
        {"10,000 lines of the story skipped, and the memory", MeasureSkippedLines},
        {"1,000 quads in ten batches / bare OpenGL", MeasureQuads},
        {"the same quads through sprite batches / bare OpenGL", MeasureSpriteQuads},
        {"a 3D scene of 20,000 triangles in 100 subsets / bare OpenGL", MeasureScene},
        {"PNG from a container into a texture / bare library", MeasurePngDecoding},
        {"JPEG from a container into a texture / bare library", MeasureJpegDecoding},
        {"1,000 entries of an archive / plain reads of their bytes", MeasureArchive},
        {"tables of characters, skills and items, and their memory", MeasureTables},
        {"a turn of a battle, the rules alone", MeasureBattleRules},
        {"a frame of a battle while the player thinks", MeasureBattleFrame},
        {"a floor of the dungeon with its objects and parties", MeasureDungeonFloor},
        {"script commands a second", MeasureScriptCommands},
        {"a game state into a slot, and back", MeasureSave},
        {"the game keeps itself, at most; the same on a disk that takes 0.5 s", MeasureKeeping},
        {"a recovery point of a party that owns all it can", MeasureRecoveryPoint},
        {"a look at all automatic and quick saves, at the start", MeasureRotations},
        {"16 streams and 16 effects playing, share of one core", MeasureSoundMixing},
        {"the same 32 sounds from memory, share of one core", MeasureSoundMixingOnly},
        {"empty frame with 200 tasks / without tasks", MeasureTaskFrame},
        {"CPU time of a frame of the dearest transition", MeasureTransition},
        {"CPU time of a frame with 1,000 focus lines", MeasureFocusLines},
        {"an animation frame with 200 moving objects", MeasureAnimationFrame},
        {"memory of 100 players of that animation", MeasurePlayerMemory},
        {"a page of 400 characters for the first time", MeasureTextPage},
        {"the message window with name, face and three lines", MeasureMessageWindow},
        {"the dungeon's view while the party stands", MeasureDungeonView},
        {"the dungeon's next floor; its view again after a battle", MeasureDungeonArrivals},
        {"the field map with ten places at rest", MeasureFieldMap},
        {"the command menu of a battle, four against four", MeasureBattleMenu},
        {"from the key to the status menu", MeasureStatusMenu},
        {"the item page with 500 stacks", MeasureItemPage},
    };
    return lines;
}
