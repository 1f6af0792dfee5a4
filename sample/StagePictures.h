#pragma once

#include <filesystem>

#include "Names.h"
#include "PictureWriter.h"

/// Backgrounds, figures, faces and the theater's actors, painted by the functions of art/Pictures.h or taken from the
/// folder "pictures".
void WriteStagePictures(const SampleNames& names, const std::filesystem::path& sources,
                        const std::filesystem::path& data);

/// NAME.png of the folder, 400 x 600.
Picture ReadFigure(const std::filesystem::path& folder, const std::string& name);
/// A figure stands with the middle of its lower edge on its place.
std::vector<std::byte> EncodeFigure(const Picture& picture);
/// From head to foot in 400 x 600.
Picture FitFigure(const Picture& whole);
