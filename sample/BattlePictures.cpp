#include "BattlePictures.h"

#include "DataFileWriter.h"
#include "WagWriter.h"
#include "art/Pictures.h"
#include "battlecommon/BattleDraw.h"
#include "text/Text.h"

namespace {

/// Small sheets hold names and what is drawn a lot.
int GetEdge(BattleImage image) {
    const bool isSmall = image == BattleImage::MainState || image > BattleImage::BlackOut ||
                         (image >= BattleImage::NameS && image < BattleImage::MenuPanel) ||
                         image == BattleImage::BlackOut;
    return isSmall ? 256 : 512;
}

}  // namespace

void WriteBattlePictures(const std::filesystem::path& folder) {
    std::vector<WagEntry> entries;
    for (std::size_t i = 0; i < BattleImageNames.size(); ++i) {
        const int edge = GetEdge(static_cast<BattleImage>(i));
        entries.push_back(
            {.picture = EncodePng(Canvas(edge, edge).Finish()), .names = {std::u16string(BattleImageNames[i])}});
    }
    WriteDataFile(folder / "btg.wag", MakeWag(u"btg.wag", entries));
}
