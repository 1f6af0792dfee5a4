#include <algorithm>

#include "SettingPage.h"
#include "SettingPages.h"
#include "soundcontrol/SndManager.h"
#include "soundcontrol/SoundControl.h"
#include "text/Format.h"

namespace {

constexpr std::int32_t Loudest = 255, VolumePageStep = 51;
constexpr std::int32_t FadeTime = 1031, FadeTimeText = 1170, FadeOnVoice = 1160;

struct VolumeControls {
    std::int32_t slider, text;
};
/// By channel. The sliders are upright, and count from the top.
constexpr VolumeControls Volumes[] = {{1026, 1164}, {1027, 1165}, {1028, 1166}, {1029, 1167}, {1030, 1163}};

/// The switches of music and effects are heard at once.
constexpr std::int32_t BgmSwitch = 1059, SeSwitch = 1060;
constexpr SettingCheck Checks[] = {
    CheckFor<&CSystemInf::IsBgmEnabled, &CSystemInf::SetBgmEnabled>(BgmSwitch),
    CheckFor<&CSystemInf::IsSeEnabled, &CSystemInf::SetSeEnabled>(SeSwitch),
    CheckFor<&CSystemInf::IsVoiceEnabled, &CSystemInf::SetVoiceEnabled>(1061),
    CheckFor<&CSystemInf::IsSystemSeEnabled, &CSystemInf::SetSystemSeEnabled>(1063),
    CheckFor<&CSystemInf::IsBgmFadeOnVoice, &CSystemInf::SetBgmFadeOnVoice>(FadeOnVoice),
    CheckFor<&CSystemInf::IsVoiceWaitsForFade, &CSystemInf::SetVoiceWaitsForFade>(1161),
    {1273, [](const CSystemInf& settings) { return settings.IsVoiceKeptOnPageTurn() == 0; },
     [](CSystemInf& settings, bool stops) { settings.SetVoiceKeptOnPageTurn(stops ? 0 : 1); }},
};
constexpr SettingSlider Sliders[] = {
    SliderFor<&CSystemInf::GetBgmFadeTime, &CSystemInf::SetBgmFadeTime>(FadeTime, {500, 5000, 45}, FadeTimeText,
                                                                        DescribeSeconds),
};
constexpr std::int32_t FadeControls[] = {1050, 1030, 1163, 1068, FadeTime, FadeTimeText, 1161};
constexpr std::int32_t SoundControls[] = {1049, 1052, 1055, 1062, 1026, 1027, 1028, 1029,       1164,
                                          1165, 1166, 1167, 1059, 1060, 1061, 1063, FadeOnVoice};

constexpr SSettingHelpEntry Help[] = {
    {{1026, 1049}, u"設定ＢＧＭ音量。"},
    {{1030, 1050}, u"啟動語音播放時ＢＧＭ淡出機能時，淡出後以及淡出前的音量比例設定。"},
    {{1027, 1052}, u"設定效果音的音量。"},
    {{1028, 1055}, u"設定語音的音量。"},
    {{1029, 1062}, u"設定系統音的音量。"},
    {{1059}, u"播放ＢＧＭ。"},
    {{1060}, u"播放效果音。"},
    {{1061}, u"播放角色語音。"},
    {{1063}, u"播放系統相關的效果音。"},
    {{1160}, u"播放語音時，降低ＢＧＭ的音量。"},
    {{1068, 1031}, u"淡出的時間設定。"},
    {{1161}, u"淡出結束之前不播放語音。"},
    {{1273}, u"換頁的同時停止播放中的語音。"},
};

DialogPart Upright(std::int32_t label, std::u16string_view text, const VolumeControls& volume) {
    using namespace DialogParts;
    return Column(
        {Label(label, text), Control(PartKind::UprightSlider, volume.slider).Filling(), Label(volume.text).Sized(52)});
}

const DialogTemplate& Template() {
    using namespace DialogParts;
    static const DialogTemplate source{
        138,
        {},
        Column({Row({Group(u"ＢＧＭ",
                           {Row({Upright(1049, u"音量(&B)", Volumes[0]), Upright(1050, u"淡化後(&D)", Volumes[4])}),
                            Check(BgmSwitch, u"播放(&N)")}),
                     Group(u"效果音", {Upright(1052, u"音量(&S)", Volumes[1]), Check(SeSwitch, u"播放(&L)")}),
                     Group(u"語音", {Upright(1055, u"音量(&V)", Volumes[2]), Check(1061, u"播放(&K)")}),
                     Group(u"系統音", {Upright(1062, u"音量(&E)", Volumes[3]), Check(1063, u"播放(&J)")})}),
                Group(u"語音播放選項",
                      {Check(FadeOnVoice, u"播放語音時BGM淡去效果(&F)"),
                       Row({Label(1068, u"淡去時間(&T) :"), Slider(FadeTime), Label(FadeTimeText).Sized(60)}),
                       Check(1161, u"淡去效果結束之前不播放語音(&G)"), Check(1273, u"換頁時中斷播放中語音(&A)")})})};
    return source;
}

class CSoundPage final : public CSettingPage {
public:
    explicit CSoundPage(SSettingWork& work) : CSettingPage(work, {Checks, Sliders, {}, Help}) {}

private:
    void OnInit(Dialog& page) override {
        for (std::uint32_t channel = 0; channel < SoundChannel::Count; ++channel) {
            DialogControl& slider = page.Control(Volumes[channel].slider);
            slider.SetRange(Loudest, VolumePageStep);
            slider.SetPosition(Loudest - static_cast<std::int32_t>(m_work.settings.GetVolume(channel)));
            DescribeVolume(page, channel);
        }
        CSettingPage::OnInit(page);
    }
    void OnScroll(DialogControl& control) override {
        const auto volume = std::ranges::find(Volumes, control.GetId(), &VolumeControls::slider);
        if (volume != std::end(Volumes)) {
            const auto channel = static_cast<std::uint32_t>(volume - Volumes);
            m_work.settings.SetVolume(channel, Loudest - control.GetPosition());
            TheSystemInf.SetVolume(channel, Loudest - control.GetPosition());
            TheSndManager.ApplyVolumes();
            DescribeVolume(control.GetOwner(), channel);
        }
        CSettingPage::OnScroll(control);
    }
    void OnClick(DialogControl& control) override {
        CSettingPage::OnClick(control);
        if (control.GetId() == BgmSwitch || control.GetId() == SeSwitch) {
            TheSystemInf.SetBgmEnabled(m_work.settings.IsBgmEnabled());
            TheSystemInf.SetSeEnabled(m_work.settings.IsSeEnabled());
            TheSndManager.ReplayPlaying();
        }
    }
    void UpdateEnabled(Dialog& page) override {
        const bool sound = m_work.preGame || SoundIsAvailable();
        EnableAll(page, SoundControls, sound);
        EnableAll(page, FadeControls, sound && m_work.settings.IsBgmFadeOnVoice());
    }
    void DescribeVolume(Dialog& page, std::uint32_t channel) const {
        const std::uint32_t volume = m_work.settings.GetVolume(channel);
        page.Control(Volumes[channel].text)
            .SetText(channel == SoundChannel::BgmUnderVoice ? Format(u"%.1f%%", volume * 100.0 / Loudest)
                                                            : Format(u"%d", volume * 100 / Loudest));
    }
};

}  // namespace

SSettingPageSource SoundPage() {
    return {&Template(), [](SSettingWork& work) { return std::make_unique<CSoundPage>(work); }};
}
