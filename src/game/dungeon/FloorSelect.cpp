#include "FloorSelect.h"

#include <array>
#include <optional>

#include "CockpitObject.h"
#include "DungeonSaveData.h"
#include "DungeonTables.h"
#include "FloorSelectArt.h"
#include "VGSSVTexture.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "directgraphics/Scene.h"
#include "directgraphics/SpriteQuad.h"
#include "soundcontrol/StaticSe.h"

namespace {

using namespace FloorSelectArt;

enum class Choice : std::uint8_t { None, Up, Down, Ok, Cancel };

struct ChoiceArt {
    RECT area;  ///< Where the mouse hits it, from the panel's corner.
    Piece hover, pressed;
};
/// In the order of their choices.
constexpr std::array<ChoiceArt, 4> Choices{{{CockpitArt::Cell(269, 7, 16, 11), UpHover, UpPressed},
                                            {CockpitArt::Cell(269, 30, 16, 11), DownHover, DownPressed},
                                            {CockpitArt::Cell(124, 48, 130, 15), OkHover, OkPressed},
                                            {CockpitArt::Cell(299, 48, 130, 15), CancelHover, CancelPressed}}};
constexpr const ChoiceArt& ArtOf(Choice choice) {
    return Choices[static_cast<std::size_t>(choice) - 1];
}

class CTWork_FloorSelect final : public ITaskWork {
public:
    HRESULT Start(const SFloorSelect& choice);
    STaskResult Step(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);

    SFloorSelectResult result;

private:
    static constexpr std::int32_t FloorsOfAStep = 5;

    /// The floor after a step. None when there is no further one.
    std::optional<std::int32_t> FloorAt(Choice direction) const;
    bool IsOffered(Choice choice) const;
    Choice FindUnderMouse() const;
    /// What Enter takes, also while an arrow has the focus.
    Choice GetAnswer() const { return m_hovered == Choice::Cancel ? Choice::Cancel : Choice::Ok; }
    void HoverByMouse();
    Choice ChooseByKeys() const;
    void Take(Choice choice);
    void ShowPieces(Choice pressed);
    HRESULT DrawPanel();

    SFloorSelect m_choice;
    std::size_t m_point = 0;
    Choice m_hovered = Choice::Ok;
    POINT m_mouse{-1, -1};
    bool m_isArrowHeld = false;

    CVGSSVTexture m_picture, m_digitPicture;
    std::array<SCockpitObject, PieceCount> m_objects;
    CNumberSprite m_digits;
};

HRESULT CTWork_FloorSelect::Start(const SFloorSelect& choice) {
    if (choice.place < 1 || choice.place > static_cast<std::int32_t>(SDungeonRecord::PlaceCount)) {
        return LogFail(E_INVALIDARG);
    }
    m_choice = choice;
    result.floor = choice.warpPoints.empty() ? 1 : choice.warpPoints.front();
    MayFail(m_picture.Load(DungeonArchive, CockpitPictures, Picture));
    MayFail(m_picture.UpdateTexture());
    MayFail(m_digitPicture.Load(DungeonArchive, CockpitPictures, CockpitImageNames[0]));
    MayFail(m_digitPicture.UpdateTexture());
    m_digits.SetGlyphs(CockpitArt::BannerDigits);
    for (std::size_t piece = 0; piece < m_objects.size(); ++piece) {
        SCockpitObject& object = m_objects.at(piece);
        object.texture = &m_picture;
        object.position = Pieces.at(piece).position;
        object.source = Pieces.at(piece).source;
    }
    m_objects[Place].source = PlaceName(choice.place);
    constexpr float Pressed = 0.7f;
    m_objects[DownPressed].SetAlpha(Pressed);
    m_objects[UpPressed].SetAlpha(Pressed);
    if (choice.mustGo) {
        m_objects[CancelFace].color = COLORREF::Rgb(90, 90, 90);
        m_objects[CancelFace].alpha = 90;
    }
    ShowPieces(Choice::None);
    return S_OK;
}

std::optional<std::int32_t> CTWork_FloorSelect::FloorAt(Choice direction) const {
    const bool isUp = direction == Choice::Up;
    const std::vector<std::int32_t>& points = m_choice.warpPoints;
    if (!points.empty()) {
        const std::size_t next = isUp ? m_point + 1 : m_point - 1;  // below the first one it is huge
        return next < points.size() ? std::optional(points[next]) : std::nullopt;
    }
    const std::int32_t next = result.floor + (isUp ? FloorsOfAStep : -FloorsOfAStep);
    return next >= 1 && next <= m_choice.highestFloor ? std::optional(next) : std::nullopt;
}

bool CTWork_FloorSelect::IsOffered(Choice choice) const {
    const bool isArrow = choice == Choice::Up || choice == Choice::Down;
    return isArrow ? FloorAt(choice).has_value() : choice != Choice::Cancel || !m_choice.mustGo;
}

Choice CTWork_FloorSelect::FindUnderMouse() const {
    const POINT corner = Pieces[Back].position;
    for (const Choice choice : {Choice::Up, Choice::Down, Choice::Ok, Choice::Cancel}) {
        if (IsOffered(choice) && ArtOf(choice).area.Contains({m_mouse.x - corner.x, m_mouse.y - corner.y})) {
            return choice;
        }
    }
    return Choice::None;
}

void CTWork_FloorSelect::HoverByMouse() {
    const POINT mouse = TheInput.GetMousePos();
    if (mouse == m_mouse) {
        return;
    }
    m_mouse = mouse;
    const Choice found = FindUnderMouse();
    const Choice before = std::exchange(m_hovered, found == Choice::None ? GetAnswer() : found);
    if (found != Choice::None && found != before) {
        PlaySystemSe(SystemSe::FocusMoved);
    }
}

Choice CTWork_FloorSelect::ChooseByKeys() const {
    for (const auto& [button, choice] :
         {std::pair(Button::Right, Choice::Cancel), std::pair(Button::Left, Choice::Ok)}) {
        if (TheInput.IsButtonDown(button) && IsOffered(choice)) {
            if (TheInput.IsButtonPushed(button)) {
                PlaySystemSe(SystemSe::FocusMoved);
            }
            return choice;
        }
    }
    for (const auto& [button, choice] : {std::pair(Button::Down, Choice::Down), std::pair(Button::Up, Choice::Up)}) {
        if (TheInput.IsButtonRepeat(button) && IsOffered(choice)) {
            return choice;
        }
    }
    return Choice::None;
}

STaskResult CTWork_FloorSelect::Step(CTaskInfo& task) {
    if (result.isDone || !task.Has(TaskFlag::Visible)) {
        return TaskResult_Yield;
    }
    HoverByMouse();
    const Choice byKeys = ChooseByKeys();
    const bool isArrowHeld = TheInput.IsButtonDown(Button::Up | Button::Down);
    if (byKeys != Choice::None) {
        m_hovered = byKeys;
    } else if (m_isArrowHeld && !isArrowHeld) {
        m_hovered = GetAnswer();
    }
    m_isArrowHeld = isArrowHeld;

    const bool isStep = byKeys == Choice::Up || byKeys == Choice::Down || TheInput.IsButtonRepeat(Button::MouseLeft);
    const std::optional<std::int32_t> next = isStep ? FloorAt(m_hovered) : std::nullopt;
    if (next && (m_hovered == Choice::Up || m_hovered == Choice::Down)) {
        m_point += m_hovered == Choice::Up ? 1 : -1;
        result.floor = *next;
        PlaySystemSe(SystemSe::FocusMoved);
    }
    ShowPieces(isArrowHeld || TheInput.IsButtonDown(Button::MouseLeft) ? m_hovered : Choice::None);

    if (TheInput.IsButtonPushed(Button::Cancel)) {
        Take(Choice::Cancel);
    } else if (TheInput.IsButtonPushed(Button::Confirm)) {
        Take(GetAnswer());
    } else if (TheInput.IsButtonReleased(Button::MouseLeft)) {
        Take(FindUnderMouse());
    }
    return TaskResult_Yield;
}

void CTWork_FloorSelect::Take(Choice choice) {
    const bool isAccepted = choice == Choice::Ok;
    if (isAccepted || (choice == Choice::Cancel && IsOffered(choice))) {
        PlaySystemSe(isAccepted ? SystemSe::Decide : SystemSe::Cancel);
        result.isAccepted = isAccepted;
        result.isDone = true;
    }
}

void CTWork_FloorSelect::ShowPieces(Choice pressed) {
    ShowObjects(m_objects, false);
    for (const Piece piece : {Back, CancelButton, OkButton, Down, Up, Place, Stage, CancelFace, OkFace}) {
        m_objects.at(piece).isVisible = true;
    }
    m_objects[Stage].source = StageName(m_choice.place, (result.floor - 1) / 30);
    m_objects[UpNone].isVisible = !IsOffered(Choice::Up);
    m_objects[DownNone].isVisible = !IsOffered(Choice::Down);
    if (IsOffered(m_hovered)) {
        m_objects.at(ArtOf(m_hovered).hover).isVisible = true;
    }
    if (pressed != Choice::None && IsOffered(pressed)) {
        m_objects.at(ArtOf(pressed).pressed).isVisible = true;
    }
}

HRESULT CTWork_FloorSelect::DrawPanel() {
    constexpr SNumberPlace Floor{.x = 402, .y = 210, .align = NumberAlign::Right};
    TRY(DrawObjects(m_objects));
    CSpriteQuad quad;
    quad.Init(TheGraphics.GetDevice());
    return m_digitPicture.GetVTexture() ? m_digits.DrawNumber(quad, m_digitPicture.GetVTexture(), Floor, result.floor)
                                        : S_FALSE;
}

STaskResult CTWork_FloorSelect::Draw(CTaskInfo& /*task*/) {
    if (const CScene scene; scene) {
        MayFail(DrawPanel());
    }
    return TaskResult_Yield;
}

}  // namespace

HRESULT FloorSelectCreate(const SEffectPlace& place, const SFloorSelect& choice) {
    if (CTWork_FloorSelect* const panel = FindWork<CTWork_FloorSelect>(place.slot)) {
        panel->result.isDone = false;
        place.slot->Show();
        return S_OK;
    }
    return EffectStart<CTWork_FloorSelect>(place, choice);
}

HRESULT FloorSelectGetResult(const CTaskInfo* task, SFloorSelectResult& result) {
    CTWork_FloorSelect* panel = nullptr;
    if (!TaskIsActive(task) || Failed(GetWork(task, panel))) {
        return LogFail(E_FAIL);
    }
    result = panel->result;
    return S_OK;
}
