#include <algorithm>

#include "SettingPage.h"
#include "SettingPages.h"
#include "dialogs/DialogRun.h"
#include "gameres/GameRes.h"
#include "savecontrol/GlobalSave.h"
#include "text/Format.h"

namespace {

constexpr std::int32_t SpeakerList = 1266, ColorSwitch = 1268, SpeakerColor = 1267, ColorLabel = 1270;
constexpr std::int32_t VoiceSwitch = 1269, VoiceVolume = 1028, PopupSlider = 1324;
constexpr std::int32_t Loudest = 255, VolumePageStep = 51;
constexpr std::int32_t ColorColumn = 1, VoiceColumn = 2;

/// In the order of the list. Those with a number from FirstNamed on are characters with names of their own: the list
/// hides a name until the player has heard the voice.
constexpr std::uint32_t Speakers[] = {3, 4, 5, 6, 0, 1, 2};
constexpr std::uint32_t FirstNamed = 3;

constexpr SSettingHelpEntry Help[] = {
    {{SpeakerList, 1309}, u"設定一覽表。\n請由此一覽表中選擇要變更設定的角色。"},
    {{ColorSwitch},
     u"指定角色的對白使用這個顏色來顯示。\n\n如果在「文字」設定頁關閉「依角色變更文字顏色」，無視這項設定。"},
    {{SpeakerColor, ColorLabel}, u"設定對白的顏色。"},
    {{VoiceSwitch}, u"播放角色的語音。\n\n如果在「Sound」設定頁直接設定不播放語音，無視這項設定。"},
    {{1271, 1272, 1273, VoiceVolume}, u"個別角色語音的音量。\n\n「Sound」設定頁所決定的語音音量比例。"},
};

const DialogTemplate& Template() {
    using namespace DialogParts;
    static const DialogTemplate source{
        197,
        {},
        Column({Label(1309, u"角色(&C)"),
                List(SpeakerList, {{u"名字", 300}, {u"色", 90, 0.5f}, {u"聲", 100, 1}}).Sized(0, 220),
                Row({Check(ColorSwitch, u"變換對白的顏色(&S)"), Label(ColorLabel, u"色(&F)"),
                     Control(PartKind::ColorButton, SpeakerColor, u"color(&F)")}),
                Check(VoiceSwitch, u"播放語音(&P)"),
                Row({Label(1271, u"音量(&V)"), Label(1272, u"最小"), Slider(VoiceVolume), Label(1273, u"最大")})})};
    return source;
}

const DialogTemplate& PopupTemplate() {
    static const DialogTemplate source{217, {}, DialogParts::Row({DialogParts::Slider(PopupSlider).Sized(180)})};
    return source;
}

/// A volume slider right where the list was clicked.
class CPopupVolumeSlider final : DialogHandler {
public:
    CPopupVolumeSlider(std::int32_t volume, POINT place, std::function<void(std::int32_t)> onScroll)
        : m_onScroll(std::move(onScroll)), m_dialog(PopupTemplate(), *this) {
        m_dialog.Control(PopupSlider).SetRange(Loudest, VolumePageStep);
        m_dialog.Control(PopupSlider).SetPosition(volume);
        OpenPopup(m_dialog, place);
    }

private:
    void OnScroll(DialogControl& slider) override { m_onScroll(slider.GetPosition()); }
    void OnCommand(Dialog& dialog, std::int32_t id) override { dialog.End(id); }

    std::function<void(std::int32_t)> m_onScroll;
    Dialog m_dialog;
};

class CCharacterPage final : public CSettingPage {
public:
    explicit CCharacterPage(SSettingWork& work) : CSettingPage(work, {{}, {}, {}, Help}) {
        std::ranges::copy_if(Speakers, std::back_inserter(m_listed), GameResIsSpeakerListed);
    }

private:
    void OnInit(Dialog& page) override {
        page.Control(VoiceVolume).SetRange(Loudest, VolumePageStep);
        FillList(page);
        page.Control(SpeakerList).Select(0);
    }
    void OnSelect(DialogControl& list) override { UpdateEnabled(list.GetOwner()); }

    void OnClick(DialogControl& control) override {
        if (const std::optional<std::uint32_t> speaker = Selected(control.GetOwner())) {
            OnClick(control, *speaker);
        }
    }
    void OnClick(DialogControl& control, std::uint32_t speaker) {
        if (control.GetId() == ColorSwitch) {
            m_work.settings.SetCharacterColorOn(speaker, control.IsChecked());
        } else if (control.GetId() == VoiceSwitch) {
            m_work.settings.SetCharacterVoiceEnabled(speaker, control.IsChecked());
        } else {
            AskColor(control.GetOwner(), speaker);
            return;
        }
        Changed(control.GetOwner());
    }
    void OnScroll(DialogControl& slider) override { SetVolume(slider.GetOwner(), slider.GetPosition()); }

    void OnListClick(DialogControl& list, const DialogListClick& click) override {
        Dialog& page = list.GetOwner();
        if (click.row >= 0) {
            list.Select(click.row);  // a press that closes another speaker's slider selects nothing by itself
        }
        const std::optional<std::uint32_t> speaker = Selected(page);
        if (click.row < 0 || !speaker) {
            UpdateEnabled(page);
        } else if (click.column == ColorColumn) {
            AskColor(page, *speaker);
        } else if (click.column == VoiceColumn && GameResHasSpeakerVoice(*speaker)) {
            const POINT below{(click.place.left + click.place.right) / 2, click.place.bottom};
            m_popup.reset();
            m_popup = std::make_unique<CPopupVolumeSlider>(
                static_cast<std::int32_t>(m_work.settings.GetCharacterVoiceVolume(*speaker)), below,
                [this, &page](std::int32_t volume) { SetVolume(page, volume); });
        }
    }
    DialogCellLook GetCellLook(const DialogControl&, std::int32_t row, std::int32_t column) override {
        const std::uint32_t speaker = m_listed.at(static_cast<std::size_t>(row));
        const bool colored = column == ColorColumn && m_work.settings.IsCharacterColorOn(speaker);
        return {.fill = colored ? std::optional(ColorOf(speaker)) : std::nullopt, .text = {}};
    }

    void UpdateEnabled(Dialog& page) override {
        const std::optional<std::uint32_t> speaker = Selected(page);
        const bool colored = speaker && m_work.settings.IsCharacterColorOn(*speaker);
        const bool hasVoice = speaker && GameResHasSpeakerVoice(*speaker);
        const bool speaks = hasVoice && m_work.settings.IsCharacterVoiceEnabled(*speaker);
        page.Control(ColorSwitch).Enable(speaker.has_value());
        page.Control(ColorSwitch).Check(colored);
        EnableAll(page, std::array{ColorLabel, SpeakerColor}, colored);
        page.Control(SpeakerColor).SetColor(speaker ? ColorOf(*speaker) : White);
        page.Control(VoiceSwitch).Enable(hasVoice);
        page.Control(VoiceSwitch).Check(speaks);
        EnableAll(page, std::array{1271, 1272, 1273, VoiceVolume}, speaks);
        page.Control(VoiceVolume)
            .SetPosition(hasVoice ? static_cast<std::int32_t>(m_work.settings.GetCharacterVoiceVolume(*speaker)) : 0);
        FillList(page);
    }

    void AskColor(Dialog& page, std::uint32_t speaker) {
        if (const std::optional<COLORREF> color = ChooseColor(ColorOf(speaker))) {
            m_work.settings.SetCharacterTextColor(speaker, D3DCOLOR::From(*color, 0).value);
            m_work.settings.SetCharacterColorOn(speaker, true);
            Changed(page);
        }
    }
    void SetVolume(Dialog& page, std::int32_t volume) {
        if (const std::optional<std::uint32_t> speaker = Selected(page)) {
            m_work.settings.SetCharacterVoiceVolume(*speaker, static_cast<std::uint32_t>(volume));
            m_work.settings.SetCharacterVoiceEnabled(*speaker, true);
            Changed(page);
        }
    }

    std::optional<std::uint32_t> Selected(Dialog& page) const {
        const std::int32_t row = page.Control(SpeakerList).GetSelected();
        return row >= 0 ? std::optional(m_listed.at(static_cast<std::size_t>(row))) : std::nullopt;
    }
    COLORREF ColorOf(std::uint32_t speaker) const {
        const std::int32_t rgb = m_work.settings.GetCharacterTextColor(speaker, true);
        return D3DCOLOR{static_cast<std::uint32_t>(rgb)}.WithoutAlpha();
    }
    void FillList(Dialog& page) const {
        DialogControl::Rows rows;
        for (const std::uint32_t speaker : m_listed) {
            const bool known = speaker < FirstNamed || GlobalSaveIsVoiceHeard(speaker);
            const bool speaks = GameResHasSpeakerVoice(speaker) && m_work.settings.IsCharacterVoiceEnabled(speaker);
            rows.push_back({std::u16string(known ? GameResGetSpeakerName(speaker) : u"？？？"),
                            m_work.settings.IsCharacterColorOn(speaker) ? u"" : u"×",
                            speaks
                                ? Format(u"%.1f%%", m_work.settings.GetCharacterVoiceVolume(speaker) * 100.0 / Loudest)
                                : u"×"});
        }
        page.Control(SpeakerList).SetRows(std::move(rows));
    }

    std::vector<std::uint32_t> m_listed;
    std::unique_ptr<CPopupVolumeSlider> m_popup;
};

}  // namespace

SSettingPageSource CharacterPage() {
    return {&Template(), [](SSettingWork& work) { return std::make_unique<CCharacterPage>(work); }};
}
