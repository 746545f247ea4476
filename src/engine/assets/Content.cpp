/*
 * Turns paths below the content folders into real files and reads or lists them. Lookups and reads
 * go through `Locate`, which tries the folders in order, and `List` merges the folders; both first
 * refuse paths that `StaysInside` rejects. The folders are shared state, so `SetFolders` has to
 * come before anything is looked up.
 */
#include "engine/assets/Content.h"

#include "engine/base/Files.h"
#include "engine/base/Strings.h"

#include <fmt/core.h>

#include <algorithm>
#include <filesystem>
#include <set>

namespace {

std::vector<std::string> contentFolders;

/// Paths are also put together from ids that other players send.
bool StaysInside(std::string_view path) {
    // Whole names are compared, so "a/../b" is refused while "a..b/c" is allowed. A zero character
    // would end the path early in system calls that take C strings.
    const std::vector<std::string_view> names = Split(path, '/');
    return !path.starts_with('/') && !path.contains('\0') && std::ranges::find(names, "..") == names.end();
}

} // namespace

void Content::SetFolders(std::vector<std::string> folders) {
    contentFolders = std::move(folders);
}

std::string Content::FolderBesideProgram() {
    std::error_code ignored;
    // If the link can't be read the result is just "content", relative to the working directory.
    return std::filesystem::read_symlink("/proc/self/exe", ignored).parent_path() / "content";
}

std::string Content::Locate(std::string_view path) {
    // A refused path looks the same to callers as a missing file.
    if (StaysInside(path))
        for (const std::string& folder : contentFolders)
            if (std::string file = fmt::format("{}/{}", folder, path); Files::Exists(file))
                return file;
    return {};
}

bool Content::Exists(std::string_view path) {
    return !Locate(path).empty();
}

std::string Content::Complete(std::string_view path, std::initializer_list<std::string_view> extensions) {
    if (!Exists(path))
        for (const std::string_view extension : extensions)
            if (std::string longer = fmt::format("{}{}", path, extension); Exists(longer))
                return longer;
    return std::string(path);
}

Bytes Content::ReadBytes(std::string_view path) {
    std::optional<Bytes> bytes = Files::Read(Locate(path));
    // The message leaves out the path, because the loaders in Assets.cpp and Theme.cpp put the
    // file before it.
    if (!bytes)
        throw std::runtime_error("there is no such file");
    return std::move(*bytes);
}

Json Content::ReadJson(std::string_view path) {
    return Json::ParseOrThrow(AsText(ReadBytes(path)), Json::Twins::Refused);
}

std::vector<std::string> Content::List(std::string_view folder, Depth depth) {
    if (!StaysInside(folder))
        return {};
    // A file that several folders have is listed once, and the set also does the sorting.
    std::set<std::string> paths;
    for (const std::filesystem::path root : contentFolders) {
        std::error_code missing;
        // With the error code, a folder that a root lacks gives the end iterator at once instead
        // of throwing.
        for (std::filesystem::recursive_directory_iterator entry(root / folder, missing), end; entry != end; ++entry) {
            if (depth == Depth::Here)
                entry.disable_recursion_pending();
            if (entry->is_regular_file())
                paths.insert(entry->path().lexically_relative(root));
        }
    }
    return {paths.begin(), paths.end()};
}

std::string Content::NameOf(std::string_view path) {
    // Only the last extension goes: "a/Tree.model.json" gives "Tree.model".
    return std::filesystem::path(path).stem();
}
