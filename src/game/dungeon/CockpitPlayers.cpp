#include "CockpitPlayers.h"

#include "app/Log.h"
#include "text/Format.h"

namespace {

constexpr std::u16string_view Archive = u"dgsg.arc", Folder = u"dgcp", MainLayer = u"出力";
constexpr std::uint32_t LeavingTime = 400;

struct SMemberFiles {
    std::u16string_view walk, remarks;
    std::array<std::u16string_view, 2> looks;  ///< From the side, and to the player.
};
constexpr std::array<SMemberFiles, CockpitArt::Members> Files{
    {{u"dlv", u"dlw", {u"D_歩き_Dalva_横.png", u"D_歩き_Dalva_振り向き.png"}},
     {u"svl", u"svl", {u"D_歩き_Sarvel_横.png", u"D_歩き_Sarvel_振り向き.png"}},
     {u"mrl", u"mrl", {u"D_歩き_Mirel_横.png", u"D_歩き_Mirel_振り向き.png"}},
     {u"otr", u"otr", {u"D_歩き_Ottra_横.png", u"D_歩き_Ottra_頭正面.png"}}}};
constexpr std::array<std::u16string_view, 2> RemarkFiles{u"12_fall_%s.eso", u"11_under_%s.eso"};

void LoadInWindow(CEsoOnePlay& player, const std::u16string& file) {
    DungeonCutinSetup(player);
    MayFail(player.Load(file, MainLayer));
    player.SetLoop(true);
}

/// Where somebody goes who leaves the window; the outer ones can do so to the side.
D3DVECTOR GetWayOut(std::size_t member, CockpitComment kind) {
    constexpr float Side = 256, Down = -128;
    const bool isAtSide = member == 0 || member == CockpitArt::Members - 1;
    if (kind == CockpitComment::Sinks && isAtSide) {
        return {member == 0 ? -Side : Side, 0, 0};
    }
    return {0, Down, 0};
}

D3DVECTOR Scaled(const D3DVECTOR& vector, float factor) {
    return {vector.x * factor, vector.y * factor, vector.z * factor};
}

}  // namespace

void DungeonCutinSetup(CEsoOnePlay& player) {
    constexpr RECT Window = CockpitArt::Window;
    constexpr float Width = 800, Height = 600;
    player.Initialize();
    CEsoOnePlay::SetArchive(Archive, Folder);
    player.SetViewport({Window.left, Window.top, Window.Width(), Window.Height(), 0, 1});
    player.SetScale({Width / Window.Width(), Height / Window.Height(), 1});
}

bool DungeonCutinUpdate(CEsoOnePlay& player, std::uint32_t milliseconds) {
    return player.Update(static_cast<std::int32_t>(milliseconds), false) || !player.IsStarted();
}

CCockpitPlayers::CCockpitPlayers(std::int32_t place) {
    constexpr std::array<std::u16string_view, 4> RemarkLayers{u"演出１", u"演出２", u"演出３", u"演出４"};
    for (std::size_t member = 0; member < m_members.size(); ++member) {
        LoadWalker(member);
        LoadRemarks(member, RemarkLayers[static_cast<std::size_t>(place - 1)]);
    }
    DungeonCutinSetup(m_staging);
}

void CCockpitPlayers::LoadWalker(std::size_t number) {
    constexpr float First = -300, Distance = 200;
    Member& member = m_members[number];
    const SMemberFiles& files = Files[number];
    LoadInWindow(member.steps, Format(u"walk_%s_null.eso", files.walk));
    LoadInWindow(member.body, Format(u"walk_%s_img.eso", files.walk));
    member.steps.SetPosition({First + Distance * static_cast<float>(number), 0, 0});
    member.body.SetScale({1, 1, 1});
    for (std::size_t look = 0; look < member.looks.size(); ++look) {
        member.looks[look] = TheEsoTextures.Get(Archive, files.looks[look], CTestTexture::Shared);
        if (member.looks[look]) {
            MayFail(member.looks[look]->Load());
        }
    }
    Attach(member);
}

/// The body then moves with the steps' animation.
void CCockpitPlayers::Attach(Member& member) {
    member.steps.Update(0, false);
    member.body.Update(0, false);
    CTest3DObject* const carrier = member.steps.GetLastShownObject();
    if (carrier && member.body.GetRoot()) {
        member.body.GetRoot()->SetBaseObject(*carrier);
    }
}

void CCockpitPlayers::LoadRemarks(std::size_t member, std::u16string_view layer) {
    for (std::size_t kind = 0; kind < RemarkFiles.size(); ++kind) {
        CEsoOnePlay& remark = m_members[member].remarks[kind];
        remark.Initialize();
        MayFail(remark.Load(Format(RemarkFiles[kind], Files[member].remarks), layer));
        remark.SetVisible(false);
    }
}

void CCockpitPlayers::ShowMembers(const std::array<bool, CockpitArt::Members>& visible) {
    for (std::size_t i = 0; i < m_members.size(); ++i) {
        m_members[i].isVisible = visible[i];
        m_members[i].body.SetVisible(visible[i]);
    }
}

void CCockpitPlayers::SetWalkTexture(std::size_t number, bool turned) {
    Member& member = m_members[number];
    CTest3DObject* const picture = member.body.GetLastShownObject();
    if (!picture || !member.body.IsStarted()) {
        return;
    }
    picture->ShowTexture(member.looks[turned ? 1 : 0]);
    if (turned) {
        member.steps.Restart(true);
        member.steps.SetLoop(true);
        Attach(member);
    }
}

void CCockpitPlayers::StartComment(std::size_t member, CockpitComment kind) {
    if (m_members[member].isVisible) {
        AbortComment();
        m_comment = {CommentState::Leaves, 0, member, kind};
    }
}

void CCockpitPlayers::AbortComment() {
    if (IsCommentRunning()) {
        GetRemark().SetVisible(false);
        m_members[m_comment.member].body.SetPosition({});
        m_comment = {};
    }
}

void CCockpitPlayers::UpdateComment(std::uint32_t step) {
    const auto enter = [this](CommentState state) { m_comment.state = state, m_comment.time = 0; };
    const float share = static_cast<float>(std::min(m_comment.time, LeavingTime)) / LeavingTime;
    const D3DVECTOR out = GetWayOut(m_comment.member, m_comment.kind);
    CEsoOnePlay& body = m_members[m_comment.member].body;
    switch (m_comment.state) {
        case CommentState::Leaves:
            body.SetPosition(Scaled(out, share));
            if (share == 1) {
                enter(CommentState::Plays);
                GetRemark().Restart(true);
            }
            break;
        case CommentState::Plays:
            if (DungeonCutinUpdate(GetRemark(), step)) {
                GetRemark().SetVisible(false);
                enter(CommentState::Returns);
            }
            break;
        case CommentState::Returns:
            // Whoever fell out of the window comes back from above.
            body.SetPosition(Scaled(out, m_comment.kind == CockpitComment::Falls ? share - 1 : 1 - share));
            if (share == 1) {
                enter(CommentState::None);
            }
            break;
        case CommentState::None:
            return;
    }
    m_comment.time += step;
}

void CCockpitPlayers::StartCutIn(std::u16string_view file) {
    m_cutIn.Initialize();
    CEsoOnePlay::SetArchive(Archive, Folder);
    m_isCutInRunning = Succeeded(m_cutIn.Load(file, MainLayer));
}

void CCockpitPlayers::StopCutIn() {
    m_cutIn.Release();
    m_isCutInRunning = false;
}

void CCockpitPlayers::Update(std::uint32_t step) {
    for (Member& member : m_members) {
        member.steps.Update(static_cast<std::int32_t>(step), false);
        member.body.Update(static_cast<std::int32_t>(step), false);
    }
    UpdateComment(step);
    if (m_isCutInRunning && DungeonCutinUpdate(m_cutIn, step)) {
        StopCutIn();
    }
}
