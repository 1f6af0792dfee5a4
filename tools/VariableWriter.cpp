#include "VariableWriter.h"

#include <bit>
#include <stdexcept>

#include "ScenarioTokens.h"
#include "ScenarioWriter.h"
#include "SourceText.h"
#include "app/DataKeys.h"
#include "savecontrol/ScenarioVariable.h"

CTevVariableDataBase ParseVariableSource(std::string_view source) {
    CTevVariableDataBase variables;
    std::uint16_t nextGlobal = 0;
    std::uint16_t nextLocal = LocalVariableBit;
    ReadSourceLines(source, [&](std::string_view line, std::size_t /*number*/) {
        ScenarioTokens words(line);
        if (words.AtEnd()) {
            return;
        }
        const std::string kind = words.Next(), name = words.AtEnd() ? "" : words.Next();
        const bool isKnown = kind == "global" || kind == "local";
        if (!isKnown || name.empty() ||
            !variables.emplace(FromUtf8(name), kind == "global" ? nextGlobal++ : nextLocal++).second) {
            throw std::runtime_error("\"global\" or \"local\" and a new name expected");
        }
        if (nextGlobal > GlobalVariableCount || nextLocal > LocalVariableBit + LocalVariableCount) {
            throw std::runtime_error("there is room for " + std::to_string(GlobalVariableCount) +
                                     " global variables and " + std::to_string(LocalVariableCount) + " local ones");
        }
        if (EncodeGameText(FromUtf8(name)).size() > VariableNameBytes) {
            throw std::runtime_error("the name \"" + name + "\" is too long");
        }
    });
    return variables;
}

std::vector<std::byte> WriteVariableFile(const CTevVariableDataBase& variables) {
    ByteWriter plain;
    plain.Write(VariableFileMagic);
    plain.Write(VariableFileVersion);
    plain.Fill(2 * sizeof(std::uint32_t));
    plain.Write(static_cast<std::uint32_t>(variables.size()));
    plain.Fill(3 * sizeof(std::uint32_t));
    const std::size_t entries = plain.Size();
    for (const auto& [name, id] : variables) {
        const std::string encoded = EncodeGameText(name);
        plain.Write(std::uint32_t{id});
        plain.Write(static_cast<std::uint32_t>(encoded.size()));
        plain.WriteText(encoded);
    }
    const std::size_t end = plain.Size();
    plain.WriteCrc();
    std::vector<std::byte> file = plain.Take();
    for (std::byte& byte : std::span(file).subspan(entries, end - entries)) {
        const auto value = static_cast<std::uint8_t>(byte) ^ DataKeys::ScenarioContainer;
        byte = std::byte{std::rotl(static_cast<std::uint8_t>(value), 1)};
    }
    return file;
}
