#include "MazeScene.h"

#include <algorithm>
#include <cmath>

#include "BloomTexture.h"
#include "DungeonTables.h"
#include "DungeonTime.h"
#include "app/Log.h"
#include "app/StringUtility.h"
#include "direct3d/Direct3DX.h"
#include "directgraphics/Graphics.h"

namespace {

/// What cells are made of. The names of their meshes end with the number of the look.
struct Piece {
    std::u16string_view mesh;
    int firstLook = 1;
    bool isWall = false;        ///< One for each side, else one for the whole cell.
    bool isDecoration = false;  ///< Has the look of the decoration, else of the cell.
    bool isOptional = false;    ///< A look that the scene doesn't have isn't drawn; else the first one takes its place.
};
/// In the order of drawing: walls hide most of the others. Floors have a light of their own.
constexpr std::array<Piece, 10> Pieces{{
    {.mesh = u":壁_", .isWall = true},
    {.mesh = u":下_"},
    {.mesh = u":上_"},
    {.mesh = u":暗示上下_", .isDecoration = true},
    {.mesh = u":暗示壁_", .isWall = true, .isDecoration = true},
    {.mesh = u":加算上下_"},
    {.mesh = u":暗示加算上下_", .isDecoration = true},
    {.mesh = u":加算壁_", .isWall = true, .isOptional = true},
    {.mesh = u":暗示加算壁_", .isWall = true, .isDecoration = true},
    {.mesh = u":暗示加算壁_", .firstLook = 4, .isWall = true, .isDecoration = true},
}};
constexpr std::size_t FloorPiece = 1;

constexpr std::size_t SideCount = 4;
constexpr std::int32_t Glow = 1;  // the second bloom in the order of their names; a scene may have none

/// Turned and moved to its side of the cell; the whole cell for no side.
D3DMATRIX PlaceInCell(const D3DVECTOR& cell, std::optional<std::size_t> side) {
    constexpr float Across = 1.2f * MazeUnit, Floor = -144;
    const float angle = side ? D3DXToRadian(static_cast<float>(*side) * 90) : 0;
    const float distance = side ? MazeCellSize / 2 : 0;
    return D3DXMatrixMultiply(
        D3DXMatrixMultiply(D3DXMatrixScaling(Across, MazeUnit, Across), D3DXMatrixRotationY(angle)),
        D3DXMatrixTranslation(cell.x + std::sin(angle) * distance, Floor, cell.z + std::cos(angle) * distance));
}

/// Walls are seen from inside their cell only.
bool IsSeenFrom(const D3DVECTOR& eye, const D3DVECTOR& cell, std::size_t side) {
    const float angle = D3DXToRadian(static_cast<float>(side) * 90);
    return (eye.x - cell.x) * std::sin(angle) + (eye.z - cell.z) * std::cos(angle) < MazeCellSize / 2;
}

std::uint8_t Brighten(std::uint8_t value, float brightness) {
    return static_cast<std::uint8_t>(static_cast<float>(value) * brightness);
}

}  // namespace

bool SMazeCamera::Sees(const D3DVECTOR& middle, float radius) const {
    constexpr float HalfAngle = D3DXToRadian(28.96f);  // from the middle of the screen to its side
    const float sine = std::sin(D3DXToRadian(turned)), cosine = std::cos(D3DXToRadian(turned));
    const D3DVECTOR way = middle - eye;
    const float ahead = way.x * sine + way.z * cosine;
    const float aside = std::abs(way.x * cosine - way.z * sine);
    return ahead > -radius && aside * std::cos(HalfAngle) - ahead * std::sin(HalfAngle) < radius;
}

HRESULT CMazeScene::Load(std::u16string_view name) {
    m_extra.ReleaseAll();
    m_extraName.clear();
    SetBloomTarget(&TheBloomTextures[0], &TheBloomTextures[1]);
    TRY(CVGSSVScene::Load(DungeonArchive, name, false));
    const D3DTEXTUREFILTERTYPE filter = TheGraphics.GetMinFilter();
    m_filters = {.mag = std::min(filter, D3DTEXF_LINEAR), .min = filter};
    SetTextureFilter(m_filters);
    return S_OK;
}

HRESULT CMazeScene::CreateTextures(std::u16string_view extraPictures) {
    if (extraPictures.empty()) {
        m_extra.ReleaseAll();
        m_extraName.clear();
        return CVGSSVScene::CreateTextures();
    }
    if (m_extraName != extraPictures) {
        m_extra.CreateFromNames(CollectTextureNames());
        m_extraName = extraPictures;
        if (Failed(m_extra.LoadAll(DungeonArchive, extraPictures))) {
            return CreateTextures();
        }
    }
    return CVGSSVScene::CreateTextures(&m_extra);
}

HRESULT CMazeScene::SurrenderTextures() {
    TRY(m_extra.RequestSurrenderAll());
    return RequestSurrenderTextures();
}

HRESULT CMazeCells::Load(std::u16string_view name) {
    m_meshes = {};
    m_seen.reserve(m_cells.size());
    TRY(scene.Load(name));
    for (std::size_t piece = 0; piece < Pieces.size(); ++piece) {
        std::array<CVGSMesh*, CMazeMesh::LookCount>& looks = m_meshes.at(piece);
        for (std::size_t look = 0; look < looks.size(); ++look) {
            looks.at(look) = scene.FindMesh(
                FormatString(u"%s%02d", Pieces.at(piece).mesh, Pieces.at(piece).firstLook + static_cast<int>(look)));
            if (!looks.at(look) && !Pieces.at(piece).isOptional) {
                looks.at(look) = looks.front();
            }
        }
    }
    return S_OK;
}

void CMazeCells::FindSeen(const SMazeCamera& camera) {
    constexpr float Radius = 261;  // of a ball around a cell
    constexpr std::int32_t Farthest = Size / 2;
    m_seen.clear();
    for (POINT distance{0, -Farthest}; distance.y <= Farthest; ++distance.y) {
        for (distance.x = -Farthest; distance.x <= Farthest; ++distance.x) {
            if (At(distance).parts != 0 && camera.Sees(MazePlaceOf(distance), Radius)) {
                m_seen.push_back(distance);
            }
        }
    }
    std::ranges::sort(m_seen, {}, [](POINT distance) { return distance.x * distance.x + distance.y * distance.y; });
}

HRESULT CMazeCells::Draw(IDirect3DDevice9& device, const SMazeCamera& camera, std::optional<float> light) {
    FindSeen(camera);
    scene.UpdateAnimation(GetDungeonTime().step);
    device.SetRenderState(D3DRS_NORMALIZENORMALS, true);
    for (std::size_t piece = 0; piece < Pieces.size(); ++piece) {
        if (light) {
            ApplyLight(device, camera, piece == FloorPiece ? 1 : 0, *light);
        }
        TRY(DrawPiece(device, piece, camera, light ? 0u : std::uint32_t{CVGSMaterial::Lit}));
    }
    device.SetRenderState(D3DRS_NORMALIZENORMALS, false);
    return light ? scene.SelectBloom(true, Glow) : S_OK;
}

/// The party carries its light: it shines where they look.
void CMazeCells::ApplyLight(IDirect3DDevice9& device, const SMazeCamera& camera, std::int32_t number,
                            float brightness) const {
    const CVGSLight* const source = scene.GetLight(number);
    if (!source) {
        return;
    }
    CVGSLight light;
    const SVGSColor& color = source->diffuse;
    light.diffuse = {Brighten(color.r, brightness), Brighten(color.g, brightness), Brighten(color.b, brightness), 255};
    light.specular = {0, 0, 0, 255};
    light.ambient = {255, 255, 255, 255};
    light.direction = D3DXVec3TransformNormal(source->direction, D3DXMatrixRotationY(D3DXToRadian(camera.turned)));
    light.Apply(device);
}

HRESULT CMazeCells::DrawPiece(IDirect3DDevice9& device, std::size_t number, const SMazeCamera& camera,
                              std::uint32_t suppressed) {
    const Piece& piece = Pieces.at(number);
    const auto draw = [&](CVGSMesh& mesh, const D3DVECTOR& place, std::optional<std::size_t> side) {
        device.SetTransform(D3DTS_WORLD, PlaceInCell(place, side));
        return mesh.Render(device, suppressed, scene.GetFilters());
    };
    for (const POINT distance : m_seen) {
        const CMazeMesh& cell = At(distance);
        const int look = piece.isDecoration ? cell.decoration - 1 : cell.variant;
        CVGSMesh* const mesh = look < 0 ? nullptr : m_meshes.at(number).at(static_cast<std::size_t>(look));
        if (!mesh) {
            continue;
        }
        const D3DVECTOR place = MazePlaceOf(distance);
        if (!piece.isWall) {
            TRY(draw(*mesh, place, std::nullopt));
            continue;
        }
        for (std::size_t side = 0; side < SideCount; ++side) {
            if ((cell.parts & CMazeMesh::NorthWall << side) != 0 && IsSeenFrom(camera.eye, place, side)) {
                TRY(draw(*mesh, place, side));
            }
        }
    }
    return S_OK;
}

/// Twenty pieces: seven and one are always there, three belong to each look.
bool CMazeSymbols::IsOfLook(std::size_t piece, CEnemyMesh::Look look) const {
    constexpr std::size_t FirstOfLook[] = {7, 10, 13, 17};
    constexpr std::size_t Common = 16, PiecesOfLook = 3;
    const std::size_t first = FirstOfLook[look];
    return !m_hasLooks || piece < FirstOfLook[0] || piece == Common || (piece >= first && piece < first + PiecesOfLook);
}

HRESULT CMazeSymbols::Draw(IDirect3DDevice9& device, const SMazeCamera& camera, std::span<const CEnemyMesh> meshes) {
    constexpr float Radius = 300;
    m_seen.clear();
    for (const CEnemyMesh& mesh : meshes) {
        if (mesh.isVisible && camera.Sees(mesh.position, Radius)) {
            m_seen.push_back(&mesh);
        }
    }
    if (m_seen.empty()) {
        return S_OK;
    }
    std::ranges::sort(m_seen, std::greater(),
                      [&camera](const CEnemyMesh* mesh) { return D3DXVec3Length(mesh->position - camera.eye); });
    scene.UpdateAnimation(GetDungeonTime().step);
    TRY(scene.SelectLight(0));
    for (const CEnemyMesh* const mesh : m_seen) {
        TRY(DrawMesh(device, *mesh));
    }
    return scene.SelectBloom(true, Glow);
}

HRESULT CMazeSymbols::DrawMesh(IDirect3DDevice9& device, const CEnemyMesh& mesh) {
    constexpr std::u16string_view OnGround = u"jimen";
    constexpr float Ground = -138;
    const std::span<CVGSObject> pieces = scene.GetObjects();
    for (std::size_t piece = 0; piece < pieces.size(); ++piece) {
        if (IsOfLook(piece, mesh.look)) {
            const bool isOnGround = pieces[piece].meshName.find(OnGround) != std::u16string::npos;
            const D3DVECTOR& at = mesh.position;
            const D3DMATRIX place = D3DXMatrixMultiply(D3DXMatrixScaling(mesh.scale.x, mesh.scale.y, mesh.scale.z),
                                                       D3DXMatrixTranslation(at.x, isOnGround ? Ground : at.y, at.z));
            TRY(pieces[piece].Render(device, place, CVGSObject::NoCulling));
        }
    }
    return S_OK;
}
