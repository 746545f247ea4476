#pragma once

#include "engine/base/Bytes.h"
#include "engine/documents/Json.h"

#include <initializer_list>
#include <string>
#include <vector>

/// The files that assets are read from, by their paths below the content folder.
namespace Content {

/// A file is taken from the first of these folders that has it, so tests can lay their own over the game's.
void SetFolders(std::vector<std::string> folders);
/// The folder "content" beside the running program.
std::string FolderBesideProgram();

/// The path in the file system; empty if there is no such file, or if `path` leads out of the content.
std::string Locate(std::string_view path);
bool Exists(std::string_view path);
/// `path` itself if that exists, else with the first of `extensions` with which it does; else `path`.
std::string Complete(std::string_view path, std::initializer_list<std::string_view> extensions);

// These throw if the file is missing or broken.
Bytes ReadBytes(std::string_view path);
Json ReadJson(std::string_view path);

enum class Depth { Here, Below };
/// The paths of the files in `folder`, sorted.
std::vector<std::string> List(std::string_view folder, Depth depth = Depth::Here);
/// Without folder and extension.
std::string NameOf(std::string_view path);

} // namespace Content
