#include "SettingPage.h"
#include "SettingPages.h"

namespace {

template <std::uint32_t Id>
constexpr SettingCheck Question(std::int32_t control) {
    return {control, [](const CSystemInf& settings) { return settings.IsConfirmEnabled(Id); },
            [](CSystemInf& settings, bool on) { settings.SetConfirmEnabled(Id, on); }};
}

constexpr SettingCheck Checks[] = {
    Question<Confirm::SkipUnread>(1145),    Question<Confirm::Save>(1146),
    Question<Confirm::Load>(1050),          Question<Confirm::QuickSave>(1051),
    Question<Confirm::QuickLoad>(1054),     Question<Confirm::DeleteSave>(1060),
    Question<Confirm::ApplySettings>(1056), Question<Confirm::CancelSettings>(1057),
    Question<Confirm::ReturnToTitle>(1058), Question<Confirm::Quit>(1059),
    Question<Confirm::DiscardItem>(1147),   Question<Confirm::LeaveSkills>(1148),
};
constexpr SSettingHelpEntry Help[] = {
    {{1145}, u"當未讀狀態的文章要被略過時，顯示警告。\n\n※略過方式設定為未讀文章也略過時，忽視此設定。"},
    {{1146}, u"覆蓋儲存記錄檔時再次進行確認。"},
    {{1050}, u"讀取儲存記錄檔時再次進行確認。"},
    {{1051}, u"快速儲存時進行額外確認。"},
    {{1054}, u"快速讀取時進行確認。"},
    {{1060}, u"刪除儲存記錄檔時進行確認。"},
    {{1056}, u"要套用更改後的設定前先做確認。"},
    {{1057}, u"設定中不進行確認，但是在關閉選項前進行確認。"},
    {{1058}, u"返回遊戲選單之前先做確認。"},
    {{1059}, u"要結束遊戲之前先做確認。"},
    {{1147}, u"要捨棄道具時進行確認。"},
    {{1148}, u"技能畫面中，如果試著使用無法裝備的技能時，確認是否要前往能力畫面。"},
};

const DialogTemplate& Template() {
    using namespace DialogParts;
    static const DialogTemplate source{
        172,
        {},
        Column({Group(u"儲存・讀取", {Grid(2, {Check(1146, u"儲存確認(&1)"), Check(1050, u"讀取確認(&2)"),
                                               Check(1060, u"刪除儲存記錄確認(&3)"), Check(1051, u"快速儲存確認(&4)"),
                                               Check(1054, u"快速讀取確認(&5)")})}),
                Group(u"環境設定", {Row({Check(1056, u"設定使用確認(&7)"), Check(1057, u"設定取消確認(&8)")})}),
                Group(u"文字視窗", {Check(1145, u"略過未讀文字警告(&9)")}),
                Group(u"結束確認", {Row({Check(1058, u"返回遊戲選單確認(&0)"), Check(1059, u"遊戲結束確認(&Q)")})}),
                Group(u"其他", {Check(1147, u"道具丟棄確認(&W)"), Check(1148, u"技能畫面移至能力畫面確認(&E)")})})};
    return source;
}

}  // namespace

SSettingPageSource ConfirmationPage() {
    return {&Template(), [](SSettingWork& work) {
                return std::make_unique<CSettingPage>(work, CSettingPage::Tables{Checks, {}, {}, Help});
            }};
}
