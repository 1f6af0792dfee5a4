// Things that the party touches: their symbol comes near, treasures are opened, and springs heal.
#include <algorithm>

#include "DataChar.h"
#include "DungeonEncounters.h"
#include "DungeonFloors.h"
#include "DungeonVariables.h"
#include "DungeonWork.h"
#include "MsgBox.h"
#include "app/Log.h"
#include "partylist/StdPartyInfo.h"
#include "tasksystem/TaskUtility.h"
#include "text/Format.h"

namespace {

constexpr float SymbolScale = 1.2f * MazeUnit;  ///< After it has come near.
constexpr std::u16string_view Nothing = u"none";

}  // namespace

/// An object that isn't what it looked like changes on the map before anything else happens.
STaskResult CTWork_Dungeon::TMv_CellObjectChange(CTaskInfo& /*task*/) {
    constexpr std::uint32_t Duration = 500;
    UpdateFaces();
    m_stepTime += std::max(GetDungeonTime().step, 1u);
    if (m_stepTime < Duration) {
        m_view.map.SetSurprise(static_cast<float>(m_stepTime) / Duration);
        return TaskResult_Yield;
    }
    if (SMazeObject* const object = GetObjectHere()) {
        object->shownKind = object->kind;
    }
    m_view.map.SetSurprise(0);
    m_stepTime = 0;
    Enter(m_afterChange);
    return TaskResult_Yield;
}

STaskResult CTWork_Dungeon::TMv_SymbolZoomStart(CTaskInfo& /*task*/) {
    const std::int32_t kind = m_dungeon.staging.kind;
    m_sound.Play(kind == static_cast<std::int32_t>(MazeObjectKind::Blank)   ? DungeonSe::NothingThere
                 : kind == static_cast<std::int32_t>(MazeObjectKind::Quest) ? DungeonSe::QuestObject
                                                                            : DungeonSe::Encounter);
    m_stepTime = 0;
    UpdateFaces();
    GoTo<&CTWork_Dungeon::TMv_SymbolZoom>();
    return TaskResult_Yield;
}

STaskResult CTWork_Dungeon::TMv_SymbolZoom(CTaskInfo& /*task*/) {
    constexpr std::uint32_t Half = 300;
    constexpr float Growth = 5;
    CloseTalk();
    if (m_stepTime < Half) {
        m_vibration.Shake();
    }
    if (m_symbol) {
        const float share = static_cast<float>(m_stepTime % Half) / Half;
        m_view.GetSymbol(*m_symbol).SetScale(MazeUnit * (1 + Growth * share));
    }
    UpdateFaces();
    m_stepTime += std::max(GetDungeonTime().step, 1u);
    return m_stepTime < 2 * Half ? TaskResult_Yield : Done(EndSymbolZoom());
}

/// Enemies and stairs stay until after the battle.
HRESULT CTWork_Dungeon::EndSymbolZoom() {
    GoTo<&CTWork_Dungeon::TMv_Main>();
    if (m_symbol) {
        m_view.GetSymbol(*m_symbol).SetScale(SymbolScale);
        m_isSymbolGone = true;
    }
    const SMazeObject* const object = GetObjectHere();
    if (!object) {
        return S_OK;
    }
    const MazeObjectKind kind = object->kind;
    if (!EnemyErase(m_dungeon, *object) && m_dungeon.staging.leadsToBattle) {
        return LogFail(E_FAIL);
    }
    if (kind != MazeObjectKind::Enemy && kind != MazeObjectKind::RareEnemy && kind != MazeObjectKind::Stairs) {
        RemoveObjectHere();
    }
    if (kind == MazeObjectKind::Blank) {
        QuestCheckStart<&CTWork_Dungeon::TMv_Main>();
    }
    return S_OK;
}

// Treasure.

HRESULT CTWork_Dungeon::TreasureOpenQuery() {
    FaceChangeStop();
    GoTo<&CTWork_Dungeon::TMv_TreasureAnswer>();
    return Query({.text = u"是否要開啟寶箱？", .defaultButton = AnswerYes, .canCancel = true});
}

STaskResult CTWork_Dungeon::TMv_TreasureAnswer(CTaskInfo& /*task*/) {
    UpdateFaces();
    CloseTalk();
    if (m_dialog) {
        return TaskResult_Yield;
    }
    if (m_answer == AnswerYes) {
        --m_dungeon.record.keys;
        m_cockpit.StartValueFlash();
        return Done(TreasureGetDialogOpen());
    }
    ClearStaging();
    FaceChangeStop();
    GoTo<&CTWork_Dungeon::TMv_Main>();
    return TaskResult_Yield;
}

namespace {

/// Puts it into the bag. `found` stays null, without a failure, when the party can have no more equipment.
HRESULT GiveItem(const std::u16string& name, bool isUnidentified, CItemInfo*& found) {
    constexpr std::u16string_view Caption = u"CTWork_Dungeon::TreasureGetDialogOpen";
    CItemInfoCtrl& items = GetItemInfoCtrl();
    const bool isUnique = IsEquipmentItem(name);
    const HRESULT hr = isUnique ? items.AddUniqueItemByName(name, isUnidentified, &found, BagContainer)
                                : items.AddItemByName(name, isUnidentified, 1, &found, BagContainer);
    if (Failed(hr)) {
        DebugMsgBox(Here(), MB_ICONSTOP,
                    isUnique ? u"%s\nランダム道具生成失敗\n 道具名 = %s\n" : u"%s\n道具生成失敗\n 道具名 = %s\n",
                    Caption, name);
    }
    return hr;
}

}  // namespace

HRESULT CTWork_Dungeon::TreasureGetDialogOpen() {
    const SDungeonTreasure& treasure = m_dungeon.treasure;
    const bool isQuest = m_dungeon.encounter.isQuest;
    if (isQuest && treasure.item == Nothing) {
        DungeonSetVariable(DungeonVariable::QuestMessageReq, 1);
        QuestCheckStart<&CTWork_Dungeon::TMv_Main>();
        return S_OK;
    }
    CItemInfo* found = nullptr;
    m_newItem = nullptr;
    GoTo<&CTWork_Dungeon::TMv_TreasureGetWait>();
    if (treasure.item == Nothing || Failed(GiveItem(treasure.item, treasure.isUnidentified, found))) {
        m_sound.Play(DungeonSe::EmptyChest);
        return Tell(u"你什麼都沒有得到");
    }
    const std::u16string shown(found ? found->GetShownName() : std::u16string_view(treasure.item));
    if (found) {
        // Merging may leave another stack in this one's place.
        const std::u16string key(found->GetKey());
        const std::int32_t index = found->uniqueIndex;
        GetItemInfoCtrl().MergeStacks(BagContainer, &GetSkillInfoCtrl());
        m_newItem = GetItemInfoCtrl().Find(BagContainer, key, index);
    }
    m_sound.Play(DungeonSe::ItemFound);
    return Tell(Format(isQuest ? u"你發現了\n「%s」" : u"你得到了\n「%s」", shown));
}

STaskResult CTWork_Dungeon::TMv_TreasureGetWait(CTaskInfo& /*task*/) {
    UpdateFaces();
    if (m_dialog || TaskIsRootPending()) {
        return TaskResult_Yield;
    }
    FaceChangeStop();
    m_dungeon.treasure = {};
    if (const CItemInfo* const item = std::exchange(m_newItem, nullptr)) {
        LogHr(OpenStatusMenuForNewItems(&m_menu, &m_task, {item}));
    }
    QuestCheckStart<&CTWork_Dungeon::TMv_Main>();
    return TaskResult_Yield;
}

HRESULT CTWork_Dungeon::NoKeyMessage() {
    GoTo<&CTWork_Dungeon::TMv_NoKeyWait>();
    return Tell(u"因為沒有鑰匙所以無法取出寶物。");
}

STaskResult CTWork_Dungeon::TMv_NoKeyWait(CTaskInfo& /*task*/) {
    UpdateFaces();
    CloseTalk();
    if (!m_dialog) {
        ClearStaging();
        GoTo<&CTWork_Dungeon::TMv_Main>();
    }
    return TaskResult_Yield;
}

// Springs.

/// Most are weak, and turn the view a pale green; the strongest heal everything.
HRESULT CTWork_Dungeon::HealSpring() {
    struct Spring {
        std::int32_t weight;
        std::int32_t percent;
        COLORREF color;
    };
    constexpr Spring Springs[] = {{75, 33, COLORREF::Rgb(0x80, 0xFF, 0x80)},
                                  {20, 50, COLORREF::Rgb(0x40, 0xFF, 0x40)},
                                  {5, 100, COLORREF::Rgb(0, 0xFF, 0)}};
    const int drawn =
        FindWeighted(m_dungeon.draws() % Percent, std::size(Springs), [&](std::size_t i) { return Springs[i].weight; });
    const Spring& spring = Springs[std::max(drawn, 0)];
    HealParty(spring.percent);
    m_sound.Play(DungeonSe::Spring);
    GoTo<&CTWork_Dungeon::TMv_HealWait>();
    TRY(Reveal(FadeMask::Spring, spring.color));
    return Tell(u"體力與技能次數恢復了。");
}

void CTWork_Dungeon::HealParty(std::int32_t percent) {
    for (std::int32_t number = 1; number <= static_cast<std::int32_t>(CStdPartyInfo::PlaceCount); ++number) {
        if (CCharInfo* const member = FindPartyMember(number)) {
            member->HealByPercent(percent);
            member->RecoverSkillCharges(percent);
        }
    }
}

STaskResult CTWork_Dungeon::TMv_HealWait(CTaskInfo& /*task*/) {
    UpdateFaces();
    if (!m_dialog) {
        GoTo<&CTWork_Dungeon::TMv_Main>();
    }
    return TaskResult_Yield;
}
