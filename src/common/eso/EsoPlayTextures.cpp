// How a player loads the pictures of its animation before they are shown.
#include <algorithm>

#include "EsoPlay.h"
#include "app/Log.h"

namespace {

/// What one job loads. A picture that is needed at once meanwhile is loaded by whoever comes first.
class CThreadJob_LoadEsoTextures final : public IThreadJob {
public:
    explicit CThreadJob_LoadEsoTextures(std::vector<std::shared_ptr<CTestTexture>> textures)
        : m_textures(std::move(textures)) {}

    HRESULT Run(IThreadJobHandlerInterface& handler) override {
        for (const std::shared_ptr<CTestTexture>& texture : m_textures) {
            if (texture->Load([&handler] { return handler.IsCancelRequested(); }) == E_CANCELLED) {
                return E_CANCELLED;
            }
        }
        return S_OK;
    }
    std::u16string GetInfo() const override { return Format(u"count=%u", m_textures.size()); }

private:
    const std::vector<std::shared_ptr<CTestTexture>> m_textures;
};

/// Of the played layer and of those that it plays inside.
std::vector<const SEsoCommand*> FindTextureCommands(const SEsoFileData& file) {
    std::vector<std::size_t> layers{file.played};
    for (const SEsoCommand& command : file.PlayedLayer().commands) {
        const auto* const set = std::get_if<SEsoObjectSet>(&command.data);
        const std::int32_t nested = set ? set->nestedLayer : -1;
        if (nested >= 0 && std::ranges::find(layers, static_cast<std::size_t>(nested)) == layers.end()) {
            layers.push_back(static_cast<std::size_t>(nested));
        }
    }
    std::vector<const SEsoCommand*> commands;
    for (const std::size_t layer : layers) {
        for (const SEsoCommand& command : file.layers[layer].commands) {
            if (command.kind == EsoKind::Texture) {
                commands.push_back(&command);
            }
        }
    }
    return commands;
}

}  // namespace

HRESULT CTestESOPlay::LoadTextureList(bool shared, bool inBackground) {
    ForgetTextureLoad();
    if (!m_isStarted) {
        return LogFail(E_NOT_INITIALISED);
    }
    std::vector<std::shared_ptr<CTestTexture>> textures;
    const std::int32_t owner = shared ? CTestTexture::Shared : m_state.textureOwner;
    for (const SEsoLayerSet& set : m_sets) {
        for (const SEsoCommand* command : FindTextureCommands(set.file)) {
            textures.push_back(TheEsoTextures.Get(m_state.archive, std::get<std::u16string>(command->data), owner));
        }
    }
    std::erase(textures, nullptr);
    if (inBackground) {
        constexpr std::uint32_t Budget = 1000;
        return JobAdd(&m_textureJob, std::make_unique<CThreadJob_LoadEsoTextures>(std::move(textures)), Budget);
    }
    for (const std::shared_ptr<CTestTexture>& texture : textures) {
        MayFail(texture->Load());
    }
    return S_OK;
}

HRESULT CTestESOPlay::CheckTextureLoad() {
    const HRESULT hr = m_textureJob == 0 ? S_OK : JobPoll(m_textureJob);
    if (hr != S_FALSE) {
        m_textureJob = 0;
    }
    return hr;
}

void CTestESOPlay::ForgetTextureLoad() {
    if (m_textureJob != 0) {
        MayFail(JobRemove(std::exchange(m_textureJob, 0)));
    }
}

void CTestESOPlay::ReleaseOwnTextures() {
    ForgetTextureLoad();
    TheEsoTextures.ReleaseTexturesOf(m_state.textureOwner);
}
