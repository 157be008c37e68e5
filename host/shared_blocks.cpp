#include "host/shared_blocks.h"

#include <dirent.h>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>
#include <cerrno>
#include <cstring>
#include <utility>

namespace host {

// Each block is a file in a folder in memory. Its holders keep a shared lock on it, so whoever gets the exclusive one
// knows that nobody else holds it. The folder is locked while anybody makes, takes or gives back a block.

namespace {

class LockedFolder {
public:
    explicit LockedFolder(const std::string& path) {
        const bool isThere = mkdir(path.c_str(), 0700) == 0 || errno == EEXIST;
        if (isThere) m_nFolder = open(path.c_str(), O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC);
        m_nError = errno;
        if (m_nFolder >= 0) flock(m_nFolder, LOCK_EX);
    }
    ~LockedFolder() {
        if (m_nFolder >= 0) close(m_nFolder);
    }
    LockedFolder(const LockedFolder&) = delete;
    LockedFolder& operator=(const LockedFolder&) = delete;

    int Open(const std::string& file, int flags) const {
        return openat(m_nFolder, file.c_str(), O_RDWR | O_NOFOLLOW | O_CLOEXEC | flags, 0600);
    }
    /// Answers 0, or why there is no such file.
    int Make(const std::string& name, std::size_t bytes, int& file) const {
        file = Open(name, O_CREAT | O_EXCL);
        if (file < 0) return m_nFolder < 0 ? m_nError : errno;
        const int error = posix_fallocate(file, 0, static_cast<off_t>(bytes));
        if (error != 0) {
            Remove(name);
            close(file);
        }
        return error;
    }
    void Remove(const std::string& file) const { unlinkat(m_nFolder, file.c_str(), 0); }

    /// Takes a file away if nobody holds it any more, also after a server was killed.
    void RemoveIfAbandoned(const std::string& name) const {
        const int file = Open(name, 0);
        if (file < 0) return;
        if (flock(file, LOCK_EX | LOCK_NB) == 0) Remove(name);
        close(file);
    }
    void RemoveAllAbandoned() const {
        DIR* listing = fdopendir(openat(m_nFolder, ".", O_RDONLY | O_DIRECTORY | O_CLOEXEC));
        if (!listing) return;
        while (const dirent* entry = readdir(listing)) {
            if (entry->d_type == DT_REG) RemoveIfAbandoned(entry->d_name);
        }
        closedir(listing);
    }

private:
    int m_nFolder = -1;
    int m_nError = 0;  ///< why there is no folder
};

/// Any text as a file name.
std::string FileName(std::string_view name) {
    std::string result = "block-";
    for (const char c : name) {
        const bool isPlain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_';
        if (isPlain)
            result += c;
        else
            result += "." + std::to_string(static_cast<unsigned char>(c)) + ".";
    }
    return result;
}

std::size_t FileSize(int file) {
    struct stat status {};
    return fstat(file, &status) == 0 ? static_cast<std::size_t>(status.st_size) : 0;
}

}  // namespace

SharedBlocks::~SharedBlocks() { ReleaseAll(); }

void SharedBlocks::SetPrefix(std::string_view prefix) {
    ReleaseAll();
    m_FolderPath = "/dev/shm/" + std::string(prefix) + "-" + std::to_string(getuid());
}

std::span<std::byte> SharedBlocks::Create(std::string_view name, std::size_t bytes) {
    if (bytes == 0) return {};
    const std::span<std::byte> block = Take(name, bytes);
    return block.size() >= bytes ? block : std::span<std::byte>();
}

std::span<std::byte> SharedBlocks::Find(std::string_view name) { return Take(name, 0); }

std::span<std::byte> SharedBlocks::Take(std::string_view name, std::size_t bytes) {
    if (const auto held = m_Blocks.find(name); held != m_Blocks.end()) return held->second.memory;

    const LockedFolder folder(m_FolderPath);
    if (m_Blocks.empty()) folder.RemoveAllAbandoned();  // once is enough: there may be thousands
    const std::string fileName = FileName(name);
    folder.RemoveIfAbandoned(fileName);
    int file = folder.Open(fileName, 0);
    if (file < 0 && bytes > 0) {
        if (const int error = folder.Make(fileName, bytes, file); error != 0) {
            Fail(error);
            return {};
        }
    }
    if (file < 0) return {};

    const std::size_t size = FileSize(file);
    void* memory = size < bytes ? MAP_FAILED : mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_SHARED, file, 0);
    if (memory == MAP_FAILED) {
        close(file);
        return {};
    }
    flock(file, LOCK_SH);
    const Block block{file, {static_cast<std::byte*>(memory), size}};
    m_Blocks.emplace(name, block);
    return block.memory;
}

/// A server shares many tables, and all of them fail alike.
void SharedBlocks::Fail(int error) {
    if (onFailure && std::exchange(m_nToldError, error) != error)
        onFailure("Nothing can be shared in " + m_FolderPath + ": " + std::strerror(error));
}

void SharedBlocks::Release(std::string_view name) {
    const auto held = m_Blocks.find(name);
    if (held == m_Blocks.end()) return;
    const std::string fileName = FileName(name);
    munmap(held->second.memory.data(), held->second.memory.size());
    close(held->second.file);
    m_Blocks.erase(held);
    LockedFolder(m_FolderPath).RemoveIfAbandoned(fileName);
}

void SharedBlocks::ReleaseAll() {
    while (!m_Blocks.empty()) Release(std::string(m_Blocks.begin()->first));
}

}  // namespace host
