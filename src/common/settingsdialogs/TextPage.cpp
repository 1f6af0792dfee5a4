#include <algorithm>

#include "SettingPage.h"
#include "SettingPages.h"

namespace {

constexpr std::int32_t Opacity = 1032, Speed = 1034, WaitBase = 1061, WaitPerChar = 1060, Preview = 1121;
constexpr std::int32_t PreviewTimer = 100;
constexpr std::uint32_t PreviewStep = 16;  // ms

constexpr SettingCheck Checks[] = {
    CheckFor<&CSystemInf::IsTextDecorationEnabled, &CSystemInf::SetTextDecoration>(1045),
    CheckFor<&CSystemInf::IsCharacterColorEnabled, &CSystemInf::SetCharacterColorEnabled>(1050),
    CheckFor<&CSystemInf::IsCancelSkipAtChoices, &CSystemInf::SetCancelSkipAtChoices>(1046),
    CheckFor<&CSystemInf::IsCancelSkipOnKey, &CSystemInf::SetCancelSkipOnKey>(1048),
    CheckFor<&CSystemInf::IsCancelAutoAtChoices, &CSystemInf::SetCancelAutoAtChoices>(1047),
    CheckFor<&CSystemInf::IsCancelAutoOnKey, &CSystemInf::SetCancelAutoOnKey>(1049),
    CheckFor<&CSystemInf::IsSkipUnreadText, &CSystemInf::SetSkipUnreadText>(1095),
    CheckFor<&CSystemInf::IsSimpleTextWhileSkipping, &CSystemInf::SetSimpleTextWhileSkipping>(1051),
};
constexpr SettingSlider Sliders[] = {
    SliderFor<&CSystemInf::GetWindowOpacity, &CSystemInf::SetWindowOpacity>(Opacity, {0, 256, 256}),
    SliderFor<&CSystemInf::GetTextSpeed, &CSystemInf::SetTextSpeed>(Speed, {0, 100, 10}),
    SliderFor<&CSystemInf::GetAutoWaitBase, &CSystemInf::SetAutoWaitBase>(WaitBase, {0, 5000, 10}),
    SliderFor<&CSystemInf::GetAutoWaitPerChar, &CSystemInf::SetAutoWaitPerChar>(WaitPerChar, {0, 200, 10}),
};
constexpr SSettingHelpEntry Help[] = {
    {{Opacity, 1149}, u"文字視窗的不透明度設定。"},
    {{Speed, 1150}, u"顯示下一個文字的時間設定。"},
    {{WaitBase, 1152}, u"自動模式狀態下，換頁的基本等待時間設定。\n※換頁的等待時間 ＝ 基本 ＋ 文字數 × 文字單位"},
    {{WaitPerChar, 1151}, u"自動模式狀態下，換行的文字基本等待時間。\n※換頁的等待時間 ＝ 基本 ＋ 文字數 × 文字單位"},
    {{Preview}, u"展示設定中的換頁時間。"},
    {{1051}, u"略過模式及快轉時取消文字裝飾讓文字的放送速度能夠高速化。"},
    {{1045}, u"附加文字的陰影以及邊緣效果。"},
    {{1050}, u"角色台詞的文字顯示依照角色顏色的設定。"},
    {{1046}, u"出現選項時，解除略過模式。"},
    {{1047}, u"出現選項時，解除自動模式。"},
    {{1048}, u"略過模式時，按下除了 skip 按鈕以外的任意鍵都解除略過模式。"},
    {{1049}, u"自動模式時，按下除了 auto 按鈕以外的任意鍵都解除自動模式。"},
    {{1095}, u"未讀文章也略過。"},
};

const DialogTemplate& Template() {
    using namespace DialogParts;
    static const DialogTemplate source{
        141,
        {},
        Column({Group(u"文字視窗", {Grid(4, {Label(1149, u"不透明度(&W)"), Label(1310, u"透明"), Slider(Opacity),
                                             Label(1311, u"不透明")})}),
                Group(u"文字",
                      {Grid(4, {Label(1150, u"速度(&C)"), Label(1312, u"快"), Slider(Speed), Label(1313, u"慢")}),
                       Label(1152, u"換頁等待時間"),
                       Grid(4, {Text(u"基本(&P)"), Label(1314, u"短"), Slider(WaitBase), Label(1315, u"長"),
                                Label(1151, u"文字單位(&O)"), Label(1316, u"短"), Slider(WaitPerChar),
                                Label(1317, u"長")}),
                       Control(PartKind::Note, Preview).Sized(0, 24),
                       Grid(2, {Check(1045, u"文字裝飾(&S)"), Check(1050, u"依角色變更文字顏色(&R)"),
                                Check(1046, u"出現選項時解除略過模式(&K)"), Check(1048, u"按任意鍵解除略過模式(&L)"),
                                Check(1047, u"出現選項時解除自動模式(&G)"), Check(1049, u"按任意鍵解除自動模式(&H)"),
                                Check(1095, u"略過未讀文章(&S)"), Check(1051, u"略過時文字用簡易模式顯示(&U)")})})})};
    return source;
}

/// A page of squares that is written and turned as the settings say, again and again.
class CTextPreview {
public:
    void Restart() { m_shown = m_elapsed = 0; }
    std::uint32_t GetShown() const { return m_shown; }

    void Advance(const CSystemInf& settings) {
        m_elapsed += PreviewStep;
        switch (m_phase) {
            case Phase::BeforeText:
                return EnterAfter(Pause, Phase::Writing);
            case Phase::Writing:
                return Write(std::max(settings.GetTextSpeed(), 0));
            case Phase::PageWait: {
                const std::int64_t perChar = std::max(settings.GetAutoWaitPerChar(), 0);
                return EnterAfter(perChar * Length + std::max(settings.GetAutoWaitBase(), 0), Phase::AfterPage);
            }
            case Phase::AfterPage:
                EnterAfter(Pause, Phase::BeforeText);
                m_shown = m_phase == Phase::BeforeText ? 0 : m_shown;
        }
    }

private:
    enum class Phase { BeforeText, Writing, PageWait, AfterPage };
    static constexpr std::uint32_t Length = 37;
    static constexpr std::int64_t Pause = 30;  // ms

    void EnterAfter(std::int64_t time, Phase next) {
        if (m_elapsed >= time) {
            m_phase = next;
            m_elapsed = 0;
        }
    }
    void Write(std::int64_t timePerChar) {
        for (; m_elapsed >= timePerChar && m_shown < Length; m_elapsed -= timePerChar) {
            ++m_shown;
        }
        if (m_shown == Length) {
            EnterAfter(0, Phase::PageWait);
        }
    }

    Phase m_phase = Phase::BeforeText;
    std::uint32_t m_shown = 0;
    std::int64_t m_elapsed = 0;  ///< In this phase, ms.
};

class CTextPage final : public CSettingPage {
public:
    explicit CTextPage(SSettingWork& work) : CSettingPage(work, {Checks, Sliders, {}, Help}) {}

private:
    void OnInit(Dialog& page) override {
        CSettingPage::OnInit(page);
        page.StartTimer(PreviewTimer, PreviewStep);
    }
    void OnScroll(DialogControl& control) override {
        const CSystemInf before = m_work.settings;
        CSettingPage::OnScroll(control);
        if (control.GetId() != Opacity && m_work.settings != before) {
            m_preview.Restart();
        }
    }
    void OnTimer(Dialog& page, std::int32_t /*timer*/) override {
        m_preview.Advance(m_work.settings);
        if (std::u16string squares(m_preview.GetShown(), u'■'); squares != page.Control(Preview).GetText()) {
            page.Control(Preview).SetText(squares);
        }
    }

    CTextPreview m_preview;
};

}  // namespace

SSettingPageSource TextPage() {
    return {&Template(), [](SSettingWork& work) { return std::make_unique<CTextPage>(work); }};
}
