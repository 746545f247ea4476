#include "engine/base/PrivateFile.h"

#include "engine/base/Descriptor.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>

namespace {

bool WriteAll(const Descriptor& file, std::string_view content) {
    while (!content.empty()) {
        const ssize_t count = write(file.Number(), content.data(), content.size());
        if (count >= 0)
            content.remove_prefix(size_t(count));
        else if (errno != EINTR)
            return false;
    }
    return fsync(file.Number()) == 0;
}

} // namespace

std::expected<void, std::string> WritePrivateFile(const std::filesystem::path& path, std::string_view content,
                                                  IfPresent ifPresent) {
    const auto failure = [&] {
        return std::unexpected(std::system_category().message(errno) + " when writing " + path.string());
    };
    const std::filesystem::path folderPath = std::filesystem::absolute(path).parent_path();
    std::error_code ignored;
    std::filesystem::create_directories(folderPath, ignored);

    // The lock keeps two programs that share the folder from writing into the same draft.
    const Descriptor folder(open(folderPath.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    if (!folder || flock(folder.Number(), LOCK_EX) != 0)
        return failure();
    if (ifPresent == IfPresent::Keep && std::filesystem::exists(path, ignored))
        return {};

    const std::string draftPath = path.string() + ".new";
    unlink(draftPath.c_str());
    const Descriptor draft(open(draftPath.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, S_IRUSR | S_IWUSR));
    if (!draft || !WriteAll(draft, content) || rename(draftPath.c_str(), path.c_str()) != 0 ||
        fsync(folder.Number()) != 0)
        return failure();
    return {};
}
