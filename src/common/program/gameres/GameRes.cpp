#include "gameres/GameRes.h"

#include <algorithm>

#include "app/InputPlus.h"
#include "app/Log.h"

namespace {

constexpr std::u16string_view Unknown = u"unknown";
constexpr std::uint32_t White = 0xFFFFFF;

struct Speaker {
    std::u16string_view name;
    bool listed;
    bool voice;
};

constexpr std::array<Speaker, GameResSpeakerColors.size()> Speakers{{
    {u"其他女性", true, true},
    {u"其他男性", true, true},
    {u"未分類", false, false},
    {u"艾莉希亞", true, true},
    {u"薇塔", true, true},
    {u"諾艾米", true, true},
    {u"露娜", true, true},
}};

struct Action {
    std::uint64_t mask;
    std::u16string_view name;
    std::u16string_view help;
};

constexpr auto Actions = std::to_array<Action>({
    {Button::MouseLeft, u"滑鼠左鍵", u""},
    {Button::MouseRight, u"滑鼠右鍵", u""},
    {Button::MouseMiddle, u"滑鼠中鍵", u""},
    {Button::Up, u"選擇/移動 ↑", u"往上方移動/選擇上面的項目。"},
    {Button::Down, u"選擇/移動 ↓", u"往下方移動/選擇下方的項目。"},
    {Button::Left, u"選擇/移動 ←", u"往左方移動/選擇左方的項目。"},
    {Button::Right, u"選擇/移動 →", u"往右方移動/選擇右方的項目。"},
    {Button::Confirm, u"決定", u"決定。"},
    {Button::Cancel, u"取消", u"取消。"},
    {Button::Menu, u"MENU", u"顯示選單。"},
    {Button::PreviousPage, u"往前", u"滑鼠滾輪↑/切換到上一頁。"},
    {Button::NextPage, u"往後", u"滑鼠滾輪↓/切換到下一頁。"},
    {Button::FastForward, u"快轉", u"按住的時候，文字無條件快轉。"},
    {Button::Skip, u"SKIP", u"開啟、關閉略過模式。"},
    {Button::Auto, u"AUTO", u"開啟、關閉自動模式。"},
    {Button::Backlog, u"BackLog", u"開啟文章履歷。"},
    {Button::ToggleWindows, u"顯示/隱藏視窗", u"顯示、隱藏文字視窗等各種遊戲內視窗。"},
    {Button::Settings, u"設定", u"開啟設定視窗。"},
    {Button::Save, u"儲存", u"開啟儲存畫面。"},
    {Button::Load, u"讀取", u"開啟讀取畫面。"},
    {Button::Strafe, u"橫向移動", u"在地下城中與左右方向並用，可以進行橫向的平行移動。"},
    {Button::Dash, u"衝刺", u"在地下城中與前後方向並用，可以往前後移動到被阻擋為止。"},
    {Button::QuickSave, u"QUICK儲存", u"快速儲存。"},
    {Button::QuickLoad, u"QUICK讀取", u"快速讀取。"},
    {0, u"無", u""},
});

constexpr std::array<std::u16string_view, 4> Difficulties{u"N", u"H", u"SH", u"Sp"};

const Speaker* GetSpeaker(std::uint32_t speaker) {
    if (speaker >= Speakers.size()) {
        LogPrint(Here(), LogType::Error, u"error");
        return nullptr;
    }
    return &Speakers[speaker];
}

const Action* FindAction(std::uint64_t mask) {
    const auto found = std::ranges::find(Actions, mask, &Action::mask);
    return found == Actions.end() ? nullptr : &*found;
}

}  // namespace

std::u16string_view GameResGetSpeakerName(std::uint32_t speaker) {
    return speaker < Speakers.size() ? Speakers[speaker].name : Unknown;
}

std::int32_t GameResFindSpeaker(std::u16string_view name) {
    const auto found = std::ranges::find(Speakers, name, &Speaker::name);
    return found == Speakers.end() ? -1 : static_cast<std::int32_t>(found - Speakers.begin());
}

bool GameResIsSpeakerListed(std::uint32_t speaker) {
    const Speaker* row = GetSpeaker(speaker);
    return row && row->listed;
}

bool GameResHasSpeakerVoice(std::uint32_t speaker) {
    const Speaker* row = GetSpeaker(speaker);
    return row && row->voice;
}

std::uint32_t GameResGetSpeakerColor(std::uint32_t speaker) {
    return GetSpeaker(speaker) ? GameResSpeakerColors[speaker] : White;
}

std::u16string_view GameResGetActionName(std::uint64_t action) {
    const Action* row = FindAction(action);
    return row ? row->name : Unknown;
}

std::u16string_view GameResGetActionHelp(std::uint64_t action) {
    const Action* row = FindAction(action);
    return row ? row->help : Unknown;
}

std::u16string_view GameResGetDifficultyLabel(std::uint32_t difficulty) {
    return difficulty < Difficulties.size() ? Difficulties[difficulty] : u"Un";
}
