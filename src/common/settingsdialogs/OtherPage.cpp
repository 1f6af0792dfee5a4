#include "SettingPage.h"
#include "SettingPages.h"

namespace {

constexpr SettingCheck Checks[] = {
    CheckFor<&CSystemInf::IsShowBootDialog, &CSystemInf::SetShowBootDialog>(1117),
    CheckFor<&CSystemInf::IsSaveCommentEnabled, &CSystemInf::SetSaveCommentEnabled>(1123),
    CheckFor<&CSystemInf::IsPauseWhenInactive, &CSystemInf::SetPauseWhenInactive>(1122),
};
constexpr SSettingHelpEntry Help[] = {
    {{1123}, u"儲存的時候加入文字輸入的註解。"},
    {{1122}, u"遊戲視窗非主動視窗時，暫停遊戲。\n※ＢＧＭ等背景音的播放不會停止。"},
    {{1117}, u"遊戲開始的時候顯示啟動設定的選擇視窗。\n啟動設定的選擇視窗將可以對遊戲 Direct3D 等相關的內容進行設定。"},
};

const DialogTemplate& Template() {
    using namespace DialogParts;
    static const DialogTemplate source{
        151,
        {},
        Column({Check(1117, u"啟動時顯示設定視窗(&B)"), Check(1123, u"儲存檔案可輸入註解(&N)"),
                Check(1122, u"非主要視窗時停止動作(&I)")})};
    return source;
}

}  // namespace

SSettingPageSource OtherPage() {
    return {&Template(), [](SSettingWork& work) {
                return std::make_unique<CSettingPage>(work, CSettingPage::Tables{Checks, {}, {}, Help});
            }};
}
