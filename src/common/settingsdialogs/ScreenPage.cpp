#include "SettingPage.h"
#include "SettingPages.h"

namespace {

constexpr SettingCheck Checks[] = {
    {1044, [](const CSystemInf& settings) { return settings.IsScreenEffectEnabled(); },
     [](CSystemInf& settings, bool on) { settings.SetScreenEffect(on); }},
    {1045, [](const CSystemInf& settings) { return settings.IsGradualEffectEnabled(); },
     [](CSystemInf& settings, bool on) { settings.SetGradualEffect(on); }},
    CheckFor<&CSystemInf::IsScreenAnimationEnabled, &CSystemInf::SetScreenAnimation>(1053),
};
constexpr std::int32_t Rates[] = {1117, 1118, 1119, 1120};
constexpr SettingChoice Rate{Rates, [](const CSystemInf& settings) { return settings.GetFrameRateIndex(); },
                             [](CSystemInf& settings, std::uint32_t rate) { settings.SetFrameRateIndex(rate); }};

constexpr SSettingHelpEntry Help[] = {
    {{1044}, u"閃動以及轉換等畫面效果使用的設定。\n※有一部分可能無法正常對應。"},
    {{1045}, u"漸層等負荷較高的效果使用設定。\n※有一部分可能無法正常對應。"},
    {{1053}, u"遊戲動畫的外觀。"},
    {{1304}, u"Frame rate調整。\n※設定垂直同步時，無視此調整。"},
    {{1117}, u"Frame rate限制為 15 fps 。\n適用於想要降低CPU負擔的時候。\n※設定垂直同步時，無視此調整。"},
    {{1118}, u"Frame rate限制為 30 fps 。\n※設定垂直同步時，無視此調整。"},
    {{1119}, u"Frame rate限制為 60 fps 。（推薦）\n※設定垂直同步時，無視此調整。"},
    {{1120}, u"Frame rate不做任何限制，全力執行。\n※設定垂直同步時，無視此調整。"},
};

const DialogTemplate& Template() {
    using namespace DialogParts;
    static const DialogTemplate source{206,
                                       {},
                                       Column({Check(1044, u"使用畫面特效(&E)"), Check(1045, u"使用漸進式效果(&S)"),
                                               Check(1053, u"前往遊戲界面的動畫(&G)"),
                                               Group(u"Frame rate限制",
                                                     {Radio(1117, u"15 fps(&1)"), Radio(1118, u"30 fps(&2)"),
                                                      Radio(1119, u"60 fps(&3)"), Radio(1120, u"無限制(&4)")},
                                                     1304)})};
    return source;
}

}  // namespace

SSettingPageSource ScreenPage() {
    return {&Template(), [](SSettingWork& work) {
                return std::make_unique<CSettingPage>(work, CSettingPage::Tables{Checks, {}, Rate, Help});
            }};
}
