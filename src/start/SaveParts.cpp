#include "SaveParts.h"

#include "DataChar.h"
#include "GameSaveParts.h"
#include "advobject/AdvObjectSnapshot.h"
#include "backlogcontrol/TextHistory.h"
#include "scenariocontrol/ParamAccess3.h"
#include "soundcontrol/SndSnapshot.h"
#include "soundcontrol/SoundStack.h"
#include "textcontrol/AdvTextInfoPack.h"

void JoinSaveParts() {
    JoinTextInfoSavePart();
    JoinParamStackSavePart();
    JoinTextRecordSavePart();
    JoinObjectsSavePart();
    JoinSoundsSavePart();
    JoinSoundStackSavePart();
    JoinGameSaveParts();
    JoinDataCharSaveParts();
}
