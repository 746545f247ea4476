/*
 * Reads and writes files in one go and tells of failure by the returned value. The file system is
 * asked through the overloads that fill an error code instead of throwing.
 */
#include "engine/base/Files.h"

#include <filesystem>
#include <fstream>

bool Files::Exists(const std::string& path) {
    std::error_code ignored;
    return std::filesystem::is_regular_file(path, ignored);
}

std::optional<Bytes> Files::Read(const std::string& path) {
    std::error_code error;
    const std::uintmax_t size = std::filesystem::file_size(path, error);
    if (error)
        return {};
    Bytes bytes(size);
    std::ifstream file(path, std::ios::binary);
    // Fails if the file has become shorter since it was measured. An empty file gives empty bytes,
    // not nothing.
    if (!file.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(size)))
        return {};
    return bytes;
}

std::optional<std::string> Files::ReadText(const std::string& path) {
    return Read(path).transform([](const Bytes& bytes) { return std::string(AsText(bytes)); });
}

bool Files::Write(const std::string& path, std::string_view content) {
    std::ofstream file(path, std::ios::binary);
    file.write(content.data(), static_cast<std::streamsize>(content.size()));
    // Closed before the check, because the last buffered bytes may only fail to be written here.
    file.close();
    return file.good();
}
