#pragma once

#include <filesystem>

#include "Names.h"
#include "PictureWriter.h"

/// Backgrounds, figures, faces and the theater's actors. Those without a file in the folder "pictures" are painted by
/// the functions of art/Pictures.h.
void WriteStagePictures(const SampleNames& names, const std::filesystem::path& sources,
                        const std::filesystem::path& data);

/// False where the sample has to paint it.
bool HasPicture(const std::filesystem::path& folder, const std::string& name);
/// NAME.png of the folder, 400 x 600.
Picture ReadFigure(const std::filesystem::path& folder, const std::string& name);
/// The same, or else what the sample paints under that name, which may be taller.
Picture GetFigure(const std::filesystem::path& folder, const std::string& name);
/// A figure stands with the middle of its lower edge on its place.
std::vector<std::byte> EncodeFigure(const Picture& picture);
/// From head to foot in 400 x 600.
Picture FitFigure(const Picture& whole);
