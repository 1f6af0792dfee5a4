// What the comparisons with bare OpenGL share: a program, a texture, and a picture to draw into.
#pragma once

#include <epoxy/gl.h>

struct SDL_Window;

/// In use afterwards.
GLuint MakeBareProgram(const char* vertexText, const char* fragmentText);
/// White, or without texels.
void FillBareTexture(GLuint name, GLsizei width, GLsizei height, bool isWhite = true);
/// As large as the window, with a depth buffer; bound afterwards.
GLuint MakeBareFramebuffer();
/// Shows what is drawn into the bound framebuffer.
void PresentBareFramebuffer(SDL_Window* window);
