// The maps that the player travels on, each described by a file in "fm.arc":
//
//     Bg "town.wag";                       # and / or: Scene "town.vgs"; Camera { Position 0 300 -500; Look 0 0 0; }
//     Place "Harbour" { Position 100 200; }
//     Alias "Pier" { Place "Harbour"; }    # events may name the place so, too
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "direct3d/Direct3D.h"
#include "files/File.h"
#include "user/DefFileFormA.h"

struct SFieldMapPlace {
    std::u16string name;
    POINT position;  ///< Where its marker is on the screen.
};

struct SFieldMapCamera {
    D3DVECTOR position, look;
};

class CFieldMapDefData {
public:
    static constexpr std::size_t Limit = 32;  ///< For places, and for aliases.

    void Reset() { *this = {}; }
    /// From the file's position on. After a failure it holds what stood before the mistake.
    HRESULT Parse(const File& file, std::uint32_t size, bool isBinary);

    const std::vector<SFieldMapPlace>& GetPlaces() const { return m_places; }
    /// Null when there is none. Only the first 31 characters count.
    const SFieldMapPlace* FindPlace(std::u16string_view name, bool followAlias) const;

    const std::u16string& GetScene() const { return m_scene; }            ///< Empty for none.
    const std::u16string& GetBackground() const { return m_background; }  ///< Empty for none.
    const std::optional<SFieldMapCamera>& GetCamera() const { return m_camera; }

private:
    struct SSchema;
    struct SAlias {
        std::u16string name;
        std::optional<std::size_t> place;
    };

    template <std::u16string CFieldMapDefData::*Text>
    HRESULT OnText(const SDefStatement& statement);
    HRESULT OnNameList(const SDefStatement& statement);
    HRESULT OnCamera(const SDefStatement& statement);
    template <D3DVECTOR SFieldMapCamera::*Point>
    HRESULT OnCameraPoint(const SDefStatement& statement);
    HRESULT OnPlace(const SDefStatement& statement);
    HRESULT OnPosition(const SDefStatement& statement);
    HRESULT OnAlias(const SDefStatement& statement);
    HRESULT OnAliasPlace(const SDefStatement& statement);
    HRESULT OnAliasEnd(const SDefStatement& statement);

    HRESULT CheckNewName(std::u16string_view keyword, std::u16string_view name, std::size_t count) const;
    const SAlias* FindAlias(std::u16string_view name) const;

    std::vector<SFieldMapPlace> m_places;
    std::vector<SAlias> m_aliases;
    std::u16string m_scene;
    std::u16string m_background;
    std::optional<SFieldMapCamera> m_camera;
};

/// The current map's definition. The game state knows the map's name.
extern CFieldMapDefData TheFieldMapDefinition;

/// Reads the file of the game state's map. E_NO_MORE_ITEMS: it has none yet.
HRESULT FieldMapLoadDefData(CFieldMapDefData& definition);
/// Loads the game state's map when a game begins or goes on. A map that can't be read any more is then an empty one.
void FieldMapRestoreDefinition();
