#include "battlecommon/BattleOrders.h"

#include <utility>

#include "CharDataAccess.h"
#include "battlecommon/BattleElement.h"
#include "battlecommon/BattleMenuArt.h"

namespace {

using enum BattleOrder;

constexpr std::array<std::u16string_view, CBattleOrders::Count> HelpTexts{
    u"攻擊技能\n\n　請選擇要使用的攻擊技能。\n\n　選好技能之後，\n　自動換到下一個角色。\n",
    u"後排技能\n\n　選擇要使用的後排技能。\n\n　選好技能之後，\n　自動換到下一個角色。\n",
    u"防禦技能\n\n　受到對手攻擊時\n　將自動發動所選擇的防禦技能。\n\n　選好之後，\n　回到這個選單。\n",
    u"道具\n\n　使用所持有的道具。\n　位於後排的角色\n　才可以自由地使用道具。\n\n　選擇要使用的道具之後\n　自動換到"
    u"下一個角色。\n",
    u"待機\n\n　不做任何行動進行待機。\n",
    u"實行\n\n　使用已經準備好的技能。\n",
    u"繼續\n\n　繼續發動使用中的持續性技能。\n\n　要解除的時候請使用其他技能、\n　使用任何道具、待機等。\n　之後就會自"
    u"動解除持續狀態。\n"};
constexpr std::array<SBtlButtonWays, CBattleOrders::Count + 1> Ways{
    {{6, 0, 0, 0}, {6, 1, 0, 0}, {0, 2, 1, 1}, {1, 3, 2, 2}, {2, 4, 3, 3}, {3, 5, 4, 4}, {4, 6, 5, 5}, {5, 0, 6, 6}}};

constexpr std::int32_t NumberOf(BattleOrder order) {
    return static_cast<std::int32_t>(order);
}
constexpr std::size_t ButtonOf(BattleOrder order) {
    return static_cast<std::size_t>(order);
}

/// The first two stand in one place, and so do the last two: a character has only one of each.
constexpr std::int32_t RowOf(std::int32_t order) {
    return order == NumberOf(FrontSkill) ? 0 : order == NumberOf(Continue) ? 4 : order - 1;
}

SBtlButtonLooks MakeLooks(std::int32_t order) {
    const auto look = [&](bool isLit) {
        return BattlePiece(243, 450 + 28 * RowOf(order), MenuButtonArt::Order(order, isLit));
    };
    SBattleSprite disabled = look(false);
    disabled.alpha = 128;
    return {look(false), look(true), look(true), disabled};
}

HRESULT DrawFace(const CBattleChar& character) {
    const std::int32_t face = CharDataGetFaceId(*character.data) - 1;
    return face >= 0 && face < BattleCommandFaceCount
               ? BattleDrawOne(BattleImage::CmdFace, BattlePiece(0, 442, BattleCommandFace(face)), 255)
               : S_OK;
}

}  // namespace

HRESULT CBattleOrders::Create() {
    for (std::size_t i = 0; i < Count; ++i) {
        m_buttons.SetLooks(i, MakeLooks(static_cast<std::int32_t>(i)));
    }
    m_buttons.SetWays(Ways);
    return m_help.Create(256, {.size = 16, .shadowAlpha = 224});
}

void CBattleOrders::Setup(CBattleChar& character, bool canRepeat) {
    const bool isFront = character.IsFront();
    const BattleOrder skill = isFront ? FrontSkill : BackSkill;
    const bool hasNewOrder = character.chosen.specialSkill >= 0 || character.useItem;  // it ends what goes on
    const BattleOrder again = !isFront && character.GetContinuedSkill() && !hasNewOrder ? Continue : Repeat;
    const bool isNext = std::exchange(m_character, &character) != &character;
    const std::int32_t before = m_buttons.GetHovered();
    const std::int32_t focus = isNext                                    ? NumberOf(canRepeat ? skill : Standby)
                               : RowOf(before) == RowOf(NumberOf(again)) ? NumberOf(again)
                                                                         : before;
    m_buttons.ClearStates();
    m_buttons.SetHidden(ButtonOf(isFront ? BackSkill : FrontSkill), true);
    m_buttons.SetHidden(ButtonOf(again == Continue ? Repeat : Continue), true);
    m_buttons.SetGreyed(ButtonOf(Item), isFront);
    m_buttons.SetGreyed(ButtonOf(again), !canRepeat);
    m_buttons.RestoreHovered(focus);
}

HRESULT CBattleOrders::Draw(const CBattleChar& character, bool withOrders) {
    const CVTexture* const image = BattleGetImage(BattleImage::MenuButton);
    if (!image) {
        return S_OK;
    }
    TRY(DrawBottomPanel());
    TRY(DrawFace(character));
    for (const std::int32_t x : {153, 233, 427}) {
        TRY(BattleDrawOne(BattleImage::MenuButton, BattlePiece(x, 442, MenuButtonArt::Separator), 255));
    }
    if (!withOrders) {
        return S_OK;
    }
    const std::int32_t order = m_buttons.GetHovered();
    if (order >= 0) {
        TRY(BattleDrawLight([&] {
            return BattleDrawOne(BattleImage::MenuButton,
                                 BattlePiece(238, 448 + 28 * RowOf(order), MenuButtonArt::Highlight), 255);
        }));
    }
    TRY(m_buttons.DrawAll(image));
    if (order < 0) {
        return S_OK;
    }
    if (std::exchange(m_helpOrder, order) != order) {
        TRY(m_help.SetText(HelpTexts.at(static_cast<std::size_t>(order))));
    }
    return m_help.Draw(438, 450);
}
