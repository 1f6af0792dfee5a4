// The page for skills: what a character carries, and the party's store of them.
#pragma once

#include "SlotPage.h"
#include "animationcontrol/CircularBlinkMotion.h"

class CCharSkillData;
class CSkillInfo;

class CSkillWindow final : public CSlotPage {
public:
    explicit CSkillWindow(SStatusMenuContext& menu);
    ~CSkillWindow() override;

    HRESULT Open(std::size_t member) override;
    void Close() override;
    HRESULT HandleInput(StatusMenuPageEnd& end) override;
    HRESULT Update(std::uint32_t elapsed) override;
    HRESULT Draw() override;

private:
    enum class Command : std::uint8_t { PutIn, Details, Abilities, Discard };

    std::u16string GetName(SRow row) const override;
    COLORREF GetColor(SRow row) const override;
    std::int32_t GetRoomBehindName(SRow row) const override;
    std::u16string GetExplanation(SRow row) const override;
    HRESULT DrawMarks(CGsSprite& sprites, SRow row, POINT at) override;
    std::size_t FillStore() override;
    std::size_t FindFitting() const override;
    HRESULT Decide(SRow row) override;
    HRESULT ShowDetails(SRow row) override;
    HRESULT TryToLeave(bool& mayLeave) override;
    std::u16string GetRemark() const override;

    bool MayChange() const;
    bool MayDiscard() const;
    bool IsOverfull() const;
    /// Null for an empty place, and for the row that takes a skill out.
    const CSkillInfo* GetSkill(SRow row) const;
    bool MayPutIn(const CSkillInfo& skill) const;
    bool IsNew(const CSkillInfo& skill) const;
    std::size_t GetFirstSkillRow() const { return MayChange() ? 1 : 0; }

    HRESULT AskWhatToDo(SRow row);
    HRESULT Do(Command command, SRow row);
    HRESULT PutIn(CSkillInfo* skill);
    HRESULT AskToDiscard(SRow row);
    HRESULT Discard(SRow row);
    /// The place of the heroine whose abilities it is made of; the count of all without her.
    std::size_t FindLearner(const CSkillInfo& skill) const;
    /// Whether this member only has to learn its ability before it can go into the chosen place.
    bool IsLearnable(const CSkillInfo& skill) const;
    HRESULT AskToLearn(const CSkillInfo& skill);
    HRESULT ShowAbilities(const CSkillInfo& skill);
    HRESULT LeaveAbilities();

    std::vector<CSkillInfo*> m_stock;  ///< Of the store.
    CCircularBlinkMotion m_badge;
    std::unique_ptr<IStatusMenuPage> m_abilities;  ///< Over this page.
    const CSkillInfo* m_studied = nullptr;         ///< Whose abilities are shown; else null.
};
