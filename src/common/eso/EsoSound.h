// The sound effects of all animations. Like pictures they are shared by name and live as long as somebody holds them.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "dx/OVStatic.h"

/// An effect that can overlap itself. Where its file is missing, a substitute is heard.
class CEsoSound {
public:
    /// In the archive of that name, or in the folder.
    explicit CEsoSound(std::u16string_view name, std::u16string_view folder = CommonFolder);

    const std::u16string& GetName() const { return m_name; }
    void Play();
    void Stop() { m_players.StopAll(); }

private:
    static constexpr std::u16string_view CommonFolder = u"BtlSe";

    HRESULT Open(CPartialFile& file);

    const std::u16string m_name;
    COVlist m_players;
};

/// Finds sounds by their names, so that each is loaded once.
class CEsoSounds {
public:
    static constexpr std::size_t Limit = 256;

    /// Null without a sound device and when there are too many.
    std::shared_ptr<CEsoSound> Get(std::u16string_view name);
    void StopAll();
    void ReleaseAll();

private:
    std::vector<std::shared_ptr<CEsoSound>> m_sounds;
    bool m_fullWasLogged = false;
};

extern CEsoSounds TheEsoSounds;
