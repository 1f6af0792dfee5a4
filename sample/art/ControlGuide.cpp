#include <algorithm>
#include <string>

#include "Pictures.h"
#include "systemoption/KeyAssignNames.h"
#include "window/KeyCodes.h"
#include "windowcontrol/ControlGuide.h"

namespace {

constexpr Ink Cap = Ink::Hex(0xFFF6DC);
constexpr Ink Letters = Ink::Hex(0x1B2550);

std::u16string CapText(std::uint32_t key) {
    if (key == VK_PRIOR || key == VK_NEXT) {
        return key == VK_PRIOR ? u"PgUp" : u"PgDn";
    }
    std::u16string name;
    KeyboardKeyName(name, key);
    constexpr std::u16string_view NumPad = u"NumPad ";
    return name.starts_with(NumPad) ? u"Num" + name.substr(NumPad.size()) : name;
}

void PaintKey(Canvas& canvas, const SControlGuideIcon& icon) {
    const auto left = static_cast<float>(icon.source.x), top = static_cast<float>(icon.source.y);
    const auto width = static_cast<float>(icon.size.cx), height = static_cast<float>(icon.size.cy);
    canvas.Fill(RoundBox(left + 0.5f, top + 0.5f, left + width - 0.5f, top + height - 0.5f, 3), Cap);
    const std::u16string text = CapText(icon.key);
    const int fitting = static_cast<int>(1.8f * width / static_cast<float>(text.size()));
    canvas.Write(text, {left + width / 2, top + height / 2}, std::clamp(fitting, 6, 11), Letters);
}

}  // namespace

Picture PaintControlGuide() {
    Canvas canvas(512, 512);
    for (const SControlGuideIcon& icon : ControlGuideIcons()) {
        PaintKey(canvas, icon);
    }
    const auto middle = [](const SControlGuideEntry& entry) {
        return Spot{static_cast<float>(CUserControlGuide::Captions.x + entry.source.x + entry.size.cx / 2),
                    static_cast<float>(CUserControlGuide::Captions.y + entry.source.y + entry.size.cy / 2)};
    };
    canvas.Write(u"決定", middle(GuideDecide), 13, Cap);
    canvas.Write(u"取消", middle(GuideCancel), 13, Cap);
    canvas.Write(u"選擇", middle(GuideSelect), 13, Cap);
    canvas.Write(u"換頁", middle(GuideTurnPage), 13, Cap);
    canvas.Write(u"±1", middle(GuideByOne), 13, Cap);
    canvas.Write(u"±10", middle(GuideByTen), 13, Cap);
    canvas.Write(u"詳細", middle(GuideDetails), 13, Cap);
    canvas.Write(u"縮放", middle(GuideZoom), 13, Cap);
    canvas.Write(u"換人", middle(GuideTurnMember), 13, Cap);
    return canvas.Finish();
}
