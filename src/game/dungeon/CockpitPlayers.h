// The cockpit's animations: the party walks in the window, its members make remarks, and stagings are played there.
//
// Members count from 0. A member without an animation isn't seen, and nothing waits for it.
#pragma once

#include <array>

#include "CockpitArt.h"
#include "EsoOnePlay.h"

/// For an animation that is shown in the cockpit's window.
void DungeonCutinSetup(CEsoOnePlay& player);
/// True once the animation has ended, or when the player has none.
bool DungeonCutinUpdate(CEsoOnePlay& player, std::uint32_t milliseconds);

/// How a member leaves the window to make a remark.
enum class CockpitComment : std::uint8_t { Falls, Sinks };

class CCockpitPlayers {
public:
    explicit CCockpitPlayers(std::int32_t place);

    /// All others are hidden, and make no remarks.
    void ShowMembers(const std::array<bool, CockpitArt::Members>& visible);
    /// `turned`: the member looks at the player, and begins its walk anew.
    void SetWalkTexture(std::size_t number, bool turned);

    void StartComment(std::size_t member, CockpitComment kind);
    void AbortComment();
    bool IsCommentRunning() const { return m_comment.state != CommentState::None; }

    /// Over the whole screen; see CDungeonCockpit::StartScreenCutIn.
    void StartCutIn(std::u16string_view file);
    void StopCutIn();
    bool IsCutInRunning() const { return m_isCutInRunning; }
    CEsoOnePlay& GetStaging() { return m_staging; }

    /// All but the staging.
    void Update(std::uint32_t step);
    /// To be called before the window is drawn: whoever makes a remark comes out from behind it.
    void DrawRemarks() { m_remarks.Draw(); }
    void DrawWalkers() { m_walk.Draw(); }
    /// Cut-ins and stagings.
    void DrawStage() { m_stage.Draw(); }
    void DrawPass2() { m_stage.DrawPass2(); }

private:
    struct Member {
        Member(CEsoScene& walk, CEsoScene& outside)
            : steps(walk), body(walk), remarks{{CEsoOnePlay(outside), CEsoOnePlay(outside)}} {}

        CEsoOnePlay steps;  ///< It moves the body.
        CEsoOnePlay body;
        std::array<std::shared_ptr<CTestTexture>, 2> looks;
        std::array<CEsoOnePlay, 2> remarks;
        bool isVisible = true;
    };
    enum class CommentState : std::uint8_t { None, Leaves, Plays, Returns };
    struct Comment {
        CommentState state = CommentState::None;
        std::uint32_t time = 0;
        std::size_t member = 0;
        CockpitComment kind{};
    };

    void LoadWalker(std::size_t number);
    static void Attach(Member& member);
    void LoadRemarks(std::size_t member, std::u16string_view layer);
    void UpdateComment(std::uint32_t step);
    CEsoOnePlay& GetRemark() { return m_members[m_comment.member].remarks[static_cast<std::size_t>(m_comment.kind)]; }

    CEsoScene m_remarks, m_walk, m_stage;
    std::array<Member, CockpitArt::Members> m_members{
        {{m_walk, m_remarks}, {m_walk, m_remarks}, {m_walk, m_remarks}, {m_walk, m_remarks}}};
    CEsoOnePlay m_staging{m_stage}, m_cutIn{m_stage};
    Comment m_comment;
    bool m_isCutInRunning = false;
};
