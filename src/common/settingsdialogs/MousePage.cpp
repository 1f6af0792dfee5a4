#include <algorithm>

#include "GameCursor.h"
#include "SettingPage.h"
#include "SettingPages.h"
#include "dialogs/DialogRun.h"

namespace {

constexpr std::int32_t HideDelay = 1093, HideDelayLabel = 1092, HideDelayText = 1159;
constexpr std::int32_t MoveTime = 1327, MoveTimeText = 1328;
constexpr std::int32_t SystemCursor = 1279, GameCursor = 1280;
constexpr std::int32_t PictureSize = 32;

constexpr SettingCheck Checks[] = {
    CheckFor<&CSystemInf::IsWheelAdvancesText, &CSystemInf::SetWheelAdvancesText>(1099),
    CheckFor<&CSystemInf::IsWheelOpensBacklog, &CSystemInf::SetWheelOpensBacklog>(1056),
    CheckFor<&CSystemInf::IsWheelClosesBacklog, &CSystemInf::SetWheelClosesBacklog>(1053),
    CheckFor<&CSystemInf::IsCursorAutoMove, &CSystemInf::SetCursorAutoMove>(1059),
    CheckFor<&CSystemInf::IsGlideCancelledByMouse, &CSystemInf::SetGlideCancelledByMouse>(1060),
    CheckFor<&CSystemInf::IsCursorAutoHide, &CSystemInf::SetCursorAutoHide>(1058),
};
constexpr SettingSlider Sliders[] = {
    SliderFor<&CSystemInf::GetCursorMoveTime, &CSystemInf::SetCursorMoveTime>(MoveTime, {1, 1000, 10}, MoveTimeText,
                                                                              DescribeSeconds),
    {HideDelay,
     {1000, 10000, 9},
     [](const CSystemInf& settings) { return static_cast<std::int32_t>(settings.GetCursorHideDelay(true)); },
     [](CSystemInf& settings, std::int32_t time) { settings.SetCursorHideDelay(static_cast<std::uint32_t>(time)); },
     HideDelayText,
     DescribeSeconds},
};
constexpr std::int32_t Shapes[] = {1276, 1277};
constexpr SettingChoice Shape{Shapes, [](const CSystemInf& settings) { return settings.GetCursorShape(); },
                              [](CSystemInf& settings, std::uint32_t shape) { settings.SetCursorShape(shape); }};

constexpr SSettingHelpEntry Help[] = {
    {{1099}, u"滑鼠滾輪往下，則文章繼續往下前進。"},
    {{1056}, u"滑鼠滾輪往上，則開啟文章履歷畫面。"},
    {{1053}, u"文章履歷開啟的初始，顯示到最新的文章\n滑鼠滾輪再次往下，則關閉文章履歷。"},
    {{1059}, u"滑鼠游標自動移動到預設的選項上。\n但是如果此時滑鼠進行其他任何操作，則略過此功能。"},
    {{1326, MoveTime}, u"滑鼠游標自動移動的等待時間。"},
    {{1060}, u"游標自動移動的途中，只要移動滑鼠就會停止。"},
    {{HideDelayLabel, HideDelay}, u"設定閒置滑鼠隱藏游標的等待時間。"},
    {{HideDelayText}, u"隱藏游標的等待時間。"},
    {{1058}, u"滑鼠一段時間沒有移動，自動隱藏游標。"},
    {{1276, SystemCursor}, u"使用作業系統指定的標準游標。"},
    {{1277, GameCursor}, u"使用黑白游標。"},
};

const DialogTemplate& Template() {
    using namespace DialogParts;
    static const DialogTemplate source{
        174,
        {},
        Column({Check(1099, u"滾輪文章前進(&B)"), Check(1056, u"滾輪開啟履歷(&O)"), Check(1053, u"滾輪關閉履歷(&D)"),
                Check(1059, u"游標自動移至預設選項(&M)"),
                Row({Label(1326, u"移動時間(&V) :"), Slider(MoveTime), Label(MoveTimeText).Sized(60)}),
                Check(1060, u"移動游標即取消自動移動(&C)"), Check(1058, u"自動隱藏游標(&A)"),
                Row({Label(HideDelayLabel, u"隱藏的等待時間(&T)"), Slider(HideDelay), Label(HideDelayText).Sized(60)}),
                Group(u"滑鼠游標形狀", {Row({Control(PartKind::Picture, SystemCursor), Radio(1276, u"(&1)").Sized(80),
                                             Control(PartKind::Picture, GameCursor), Radio(1277, u"(&2)")})})})};
    return source;
}

/// The cursor in the corner of a frame.
DialogPicture Framed(SIZE size, std::span<const std::uint32_t> pixels) {
    constexpr std::uint32_t Frame = 0xFFA0A0A0;
    DialogPicture picture{{PictureSize, PictureSize},
                          std::vector<std::uint32_t>(std::size_t{PictureSize} * PictureSize)};
    for (std::int32_t n = 0; n < PictureSize; ++n) {
        for (const std::int32_t at :
             {n, n * PictureSize, n + (PictureSize - 1) * PictureSize, n * PictureSize + PictureSize - 1}) {
            picture.pixels[static_cast<std::size_t>(at)] = Frame;
        }
    }
    for (std::int32_t y = 0; y < std::min(size.cy, PictureSize); ++y) {
        for (std::int32_t x = 0; x < std::min(size.cx, PictureSize); ++x) {
            const std::uint32_t pixel = pixels[static_cast<std::size_t>(y * size.cx + x)];
            if (pixel != 0) {
                picture.pixels[static_cast<std::size_t>(y * PictureSize + x)] = pixel;
            }
        }
    }
    return picture;
}

class CMousePage final : public CSettingPage {
public:
    explicit CMousePage(SSettingWork& work) : CSettingPage(work, {Checks, Sliders, Shape, Help}) {}

private:
    void OnInit(Dialog& page) override {
        CSettingPage::OnInit(page);
        const WindowImage game = GetGameCursor();
        const DialogPicture desktop = GetDesktopCursor();
        page.Control(GameCursor).SetPicture(Framed(game.size, game.pixels));
        page.Control(SystemCursor).SetPicture(Framed(desktop.size, desktop.pixels));
    }
    void UpdateEnabled(Dialog& page) override {
        EnableAll(page, std::array{HideDelay, HideDelayLabel, HideDelayText}, m_work.settings.IsCursorAutoHide());
    }
};

}  // namespace

SSettingPageSource MousePage() {
    return {&Template(), [](SSettingWork& work) { return std::make_unique<CMousePage>(work); }};
}
